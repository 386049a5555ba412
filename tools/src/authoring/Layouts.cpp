#include "tools/src/authoring/Layouts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include <fmt/core.h>

#include "engine/scene/Component.h"

namespace tools {

namespace {

const std::string kInterface = "Assets/HotRes/UI/";

// How a node follows its parent's size: the shares of the parent's extra width that are added to the node's x
// and width, and of its extra height that are added to the node's y and height.
using Hang = std::array<double, 4>;
Hang HangOf(const Json& node) {
    static const std::map<std::string, Hang> hangs = {
        {"top-left", {0, 0, 0, 0}},    {"top", {.5, 0, 0, 0}},      {"top-right", {1, 0, 0, 0}},
        {"left", {0, 0, .5, 0}},       {"centre", {.5, 0, .5, 0}},  {"right", {1, 0, .5, 0}},
        {"bottom-left", {0, 0, 1, 0}}, {"bottom", {.5, 0, 1, 0}},   {"bottom-right", {1, 0, 1, 0}},
        {"stretch", {0, 1, 0, 1}},     {"top-wide", {0, 1, 0, 0}},  {"wide", {0, 1, .5, 0}},
        {"bottom-wide", {0, 1, 1, 0}}, {"left-tall", {0, 0, 0, 1}}, {"tall", {.5, 0, 0, 1}},
        {"right-tall", {1, 0, 0, 1}}};
    return hangs.at(node.value("hang", "top-left"));
}

std::string Text(const Json& node, const char* key, const std::string& otherwise = {}) {
    auto found = node.find(key);
    return found == node.end() || found->is_null() ? otherwise : found->get<std::string>();
}

double At(const Json& node, int part) {
    return node.at("at").at(static_cast<size_t>(part)).get<double>();
}

// Resizes a node, and moves and resizes its children according to their "hang".
void Resize(Json& node, double width, double height) {
    double wider = width - At(node, 2), higher = height - At(node, 3);
    node["at"][2] = width;
    node["at"][3] = height;
    if ((wider == 0 && higher == 0) || !node.contains("nodes")) return;
    for (Json& child : node["nodes"]) {
        auto [x, w, y, h] = HangOf(child);
        child["at"][0] = At(child, 0) + wider * x;
        child["at"][1] = At(child, 1) + higher * y;
        Resize(child, At(child, 2) + wider * w, At(child, 3) + higher * h);
    }
}

// Returns the first node with that name in drawing order, or null. "A/B" is a node B below A.
Json* Find(Json& node, const std::string& path) {
    if (!node.contains("nodes")) return nullptr;
    size_t slash = path.find('/');
    for (Json& child : node["nodes"]) {
        if (Text(child, "name") == path.substr(0, slash))
            return slash == std::string::npos ? &child : Find(child, path.substr(slash + 1));
        if (Json* found = Find(child, path)) return found;
    }
    return nullptr;
}

void Apply(Json& node) {
    if (node.contains("changes")) {
        const Json changes = node["changes"];
        node.erase("changes");
        for (const Json& change : changes) {
            if (change.contains("at")) Resize(node, At(change, 2), At(change, 3));
            node.update(change);
        }
    }
    if (node.contains("nodes"))
        for (Json& child : node["nodes"]) Apply(child);
}

void Change(Json& node, const Json& changes) {
    // Finds all nodes before changing any, because a change may rename a node that a later one looks for.
    for (const auto& [path, change] : changes.items()) {
        Json* target = Find(node, path);
        if (!target) throw std::runtime_error("no node " + path);
        (*target)["changes"].push_back(change);
    }
    Apply(node);
}

void GatherRows(const Json& node, std::map<std::string, Json>& pieces) {
    if (!node.contains("nodes")) return;
    for (const Json& child : node["nodes"]) {
        if (Text(child, "kind") == "row") pieces[Text(child, "name")] = child;
        GatherRows(child, pieces);
    }
}

// Calls `visit` for each node that refers to code (a class, a handler or a field), in the order of the file.
void ForEachBoundNode(Json& json, const std::function<void(Json&)>& visit) {
    if (json.is_object() && (json.contains("do") || json.contains("enter") || json.contains("view") ||
                             json.contains("values") || json.contains("refs")))
        visit(json);
    if (json.is_structured())
        for (Json& child : json) ForEachBoundNode(child, visit);
}

Json& Components(Json& out) {
    return out["components"];
}

// Whether a node covers the whole screen, as backgrounds and screen-wide touch areas do.
bool FillsScreen(const Json& node) {
    return Text(node, "hang") == "stretch" && At(node, 0) == 0 && At(node, 2) == 2160;
}
bool HasBackground(const Json& node) {
    const Json none = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : none)
        if (FillsScreen(child) && (Text(child, "kind") != "group" || HasBackground(child))) return true;
    return false;
}

// Whether the background is a picture, as in menus. The hunt and the main screen show the 3D scene instead.
bool IsMenu(const Json& parent) {
    for (const Json& child : parent["nodes"])
        if (FillsScreen(child) && Text(child, "picture").starts_with("scenes/")) return true;
    return false;
}

// Keeps nodes clear of a phone's notch, except backgrounds and bars. In a menu, also keeps them within the
// width of the design, so that titles and buttons stay in line with the lists on very wide displays.
void KeepClear(Json& parent, bool inMenu = false) {
    if (!parent.contains("nodes")) return;
    inMenu |= IsMenu(parent);
    for (Json& node : parent["nodes"]) {
        const std::string kind = Text(node, "kind"), hang = Text(node, "hang", "top-left");
        auto hangs = [&](const char* edge) { return hang.find(edge) != std::string::npos; };
        if (kind == "row" || node.value("whole", false)) continue;
        if (FillsScreen(node) ? HasBackground(node) || (inMenu && kind == "group") : hang.ends_with("wide"))
            KeepClear(node, inMenu);
        else if (FillsScreen(node) && kind == "group")
            node["clear"] = {{"type", "UIFitTools"}, {"fitType", "Fit_Both"}};
        else if (inMenu && (hangs("left") || hangs("right")))
            node["hang"] = hangs("top")      ? "top"
                           : hangs("bottom") ? "bottom"
                           : hangs("tall")   ? "tall"
                                             : "centre";
        else if (hangs("left"))
            node["clear"] = {{"type", "UIFitTools_Pos"}, {"fitType", "Pos_Left"}};
        else if (hangs("right"))
            node["clear"] = {{"type", "UIFitTools_Pos"}, {"fitType", "Pos_Right"}};
    }
}

// Whether a group is a section of a list: a heading, and the rows that the game adds below it.
bool IsListSection(const Json& node) {
    return Text(node, "kind") == "group" && node.contains("axis") && !node.contains("flow");
}

// Returns the group in a scroll area that the game fills with rows. Null for lists with a class of their own,
// which position their rows themselves.
const Json* RowsOf(const Json& scroll) {
    const Json* rows = nullptr;
    if (scroll.contains("nodes"))
        for (const Json& child : scroll["nodes"])
            if (Text(child, "kind") == "group" && !child.contains("sample")) rows = &child;
    return rows;
}

// Returns the rectangle of a scroll area's content. It begins at the upper left corner, and is as wide as the
// area, or as high if the area scrolls sideways.
Json ContentRect(const Json& scroll) {
    bool across = Text(scroll, "axis") == "x";
    return {{"anchorMin", across ? Json{0, 0} : Json{0, 1}},
            {"anchorMax", across ? Json{0, 1} : Json{1, 1}},
            {"pivot", {0, 1}},
            {"anchoredPosition", {0, 0}},
            {"sizeDelta", across ? Json{At(scroll, 2), 0} : Json{0, At(scroll, 3)}}};
}

// Returns how long a window's opening or closing animation takes, in seconds. Touches are blocked meanwhile.
double AnimationSeconds(const Json& node, bool leaving) {
    double longest = 0;
    Json tweens = node.value("tween", Json::array());
    if (tweens.is_object()) tweens = Json::array({tweens});
    for (const Json& tween : tweens)
        if (!tween.contains("loop") && !tween.contains("name") && (!leaving || tween.value("leaves", false)))
            longest = std::max(longest, tween.value("time", 0.2) + tween.value("delay", 0.0));
    const Json none = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : none)
        if (!child.value("hidden", false)) longest = std::max(longest, AnimationSeconds(child, leaving));
    return longest;
}

// Makes the parts of a full-screen window appear one after another. Touches aren't blocked meanwhile.
void StaggerFadeIn(Json& parent, double& delay) {
    for (Json& node : parent["nodes"]) {
        if (node.value("hidden", false) || node.contains("tween") || Text(node, "kind") == "row") continue;
        if (FillsScreen(node)) {
            if (Text(node, "kind") == "group" && node.contains("nodes") && !HasBackground(node))
                StaggerFadeIn(node, delay);
            continue;
        }
        // Bars across the whole window are there at once, because they look the same in all windows.
        if (Text(node, "hang").ends_with("wide")) continue;
        // An image with children is faded in by a CanvasGroup. The group's alpha ends at 1, because the
        // image's own alpha is part of its colour.
        const bool carries = Text(node, "kind") != "group" && node.contains("nodes");
        const double alpha = carries ? 1 : node.value("alpha", 1.0);
        node["tween"] = {{"alpha", {0, alpha}}, {"scale", {0.94, 1}}, {"time", 0.15}, {"delay", delay}};
        delay += 0.012;
    }
}

Json Part(const std::string& name, std::array<double, 4> at, const std::string& hang, Json more) {
    Json node{{"name", name}, {"kind", "image"}, {"at", at}, {"hang", hang}};
    node.update(more);
    return node;
}

} // namespace

Layouts::Layouts(std::function<std::string(const std::string&)> read,
                 std::function<bool(const std::string&)> exists)
    : read_(std::move(read)), exists_(std::move(exists)) {
    shared_ = Read("shared");
    colors_ = engine::ParseJson(read_("builtin/Config/Colors.json"));
}

// Nodes are copied and changed while they become a template. So each one gets a field "from", by which
// `AddFault` finds its line in the file.
Json Layouts::Read(const std::string& window) {
    std::string file = "interface/layouts/" + window + ".json";
    Json layout = engine::ParseJson(read_(file));
    int count = 0;
    ForEachBoundNode(layout, [&](Json& node) { node["from"] = {file, count++}; });
    return layout;
}

void Layouts::AddFault(const Json& node, const std::string& what) {
    const std::string file = node.at("from").at(0), text = read_(file);
    Json layout = engine::ParseJson(text);
    int line = 0, left = node["from"][1];
    ForEachBoundNode(layout, [&](Json& each) {
        if (left-- == 0) line = engine::LineOf(text, layout, each);
    });
    faults.push_back({file, line, what});
}

std::vector<std::string> Layouts::States(const std::string& window) {
    Json layout = Read(window);
    std::vector<std::string> states{Text(layout, "state")};
    for (const Json& state : layout.value("states", Json::array()))
        if (Text(state, "state") != states[0]) states.push_back(Text(state, "state"));
    return states;
}

Json Layouts::Unfold(Json node) {
    Json children = node.value("nodes", Json::array());
    node.erase("nodes");
    if (node.contains("samples")) {
        for (Json& sample : node["samples"]) {
            sample["sample"] = true;
            if (samples_) children.push_back(sample);
        }
        if (!node["samples"].empty()) node["row"] = node["samples"][0]["at"]; // all have the same size
        node.erase("samples");
    }
    if (node.contains("use")) {
        Json base = Unfold(pieces_.at(Text(node, "use")));
        Json changes = node.value("with", Json::object());
        if (!node.contains("name")) node["name"] = node["use"];
        node.erase("use");
        node.erase("with");
        if (node.contains("at")) Resize(base, At(node, 2), At(node, 3));
        Change(base, changes);
        if (Text(base, "kind") == "row") {
            base["kind"] = "group";
            base.erase("hidden");
        }
        for (const char* fields : {"values", "refs"}) // adds the node's entries to those of the piece
            if (node.contains(fields) && base.contains(fields)) {
                Json all = base[fields];
                all.update(node[fields]);
                node[fields] = all;
            }
        base.update(node);
        node = std::move(base);
    }
    for (const Json& child : children) node["nodes"].push_back(Unfold(child));
    return node;
}

Json Layouts::Template(const std::string& window, const std::string& state, bool samples) {
    Json layout = Read(window);
    samples_ = samples;
    pieces_.clear();
    for (const auto& [name, piece] : shared_.at("pieces").items()) pieces_[name] = piece;
    if (layout.contains("pieces"))
        for (const auto& [name, piece] : layout["pieces"].items()) pieces_[name] = piece;
    GatherRows(layout, pieces_);
    Json root = Unfold({{"name", window},
                        {"kind", "group"},
                        {"at", {0, 0, 2160, 1080}},
                        {"hang", "stretch"},
                        {"nodes", layout.at("nodes")},
                        {"view", layout.contains("view") ? layout["view"] : Json(window)},
                        {"values", layout.value("values", Json::object())},
                        {"refs", layout.value("refs", Json::object())},
                        {"from", layout.value("from", Json())}});
    for (const Json& each : layout.value("states", Json::array()))
        if (!state.empty() && Text(each, "state") == state) Change(root, each.at("with"));
    // A window that begins with a veil lies above another one. It fades in and out.
    if (Text(root["nodes"][0], "name") == "Veil")
        root["tween"] = {{"alpha", {0, 1}}, {"time", 0.15}, {"leaves", true}};
    if (!layout.value("whole", false)) KeepClear(root);
    const engine::ComponentType* view = engine::ComponentType::Find(Text(root, "view"));
    for (auto [time, leaving] : {std::pair("openAnimationTime", false), {"closeAnimationTime", true}})
        if (view && view->record().FindField(time) && !root["values"].contains(time))
            root["values"][time] = AnimationSeconds(root, leaving);
    double delay = 0;
    if (view && HasBackground(root) && Text(root["nodes"][0], "name") != "Veil") StaggerFadeIn(root, delay);
    owners_.clear();
    return Write(root, 2160, 1080);
}

// ---- One node ----

// Returns the node with its name and rectangle, without components and children.
static Json Placed(const Json& node, double parentWidth, double parentHeight) {
    const std::string kind = Text(node, "kind");
    auto [fromX, wide, fromY, tall] = HangOf(node);
    double x = At(node, 0), width = At(node, 2), height = At(node, 3),
           y = parentHeight - At(node, 1) - height;
    // The code that positions rows counts from the upper left corner.
    double pivotX = kind == "row" ? 0 : node.value("holds", .5), pivotY = kind == "row" ? 1 : .5;
    if (kind == "row") fromX = fromY = 0;

    double minX = wide != 0 ? 0 : fromX, maxX = wide != 0 ? 1 : fromX;
    double minY = tall != 0 ? 0 : 1 - fromY, maxY = tall != 0 ? 1 : 1 - fromY;
    double hangsX = parentWidth * (minX + (maxX - minX) * pivotX),
           hangsY = parentHeight * (minY + (maxY - minY) * pivotY);
    Json out{{"name", Text(node, "name", kind)},
             {"rect",
              {{"anchorMin", {minX, minY}},
               {"anchorMax", {maxX, maxY}},
               {"pivot", {pivotX, pivotY}},
               {"anchoredPosition", {x + width * pivotX - hangsX, y + height * pivotY - hangsY}},
               {"sizeDelta", {width - parentWidth * (maxX - minX), height - parentHeight * (maxY - minY)}}}}};
    if (node.value("hidden", false)) out["active"] = false;
    if (node.contains("scale")) out["scale"] = {node["scale"], node["scale"], 1};
    if (node.contains("turn")) out["rotation"] = {0, 0, -node["turn"].get<double>()};
    return out;
}

Json Layouts::Write(const Json& node, double parentWidth, double parentHeight) {
    Json out = Placed(node, parentWidth, parentHeight);
    Components(out) = Json::array();

    std::string view = Text(node, "view");
    const engine::ComponentType* type = view.empty() ? nullptr : engine::ComponentType::Find(view);
    if (!view.empty()) owners_.push_back({view, type});
    if (!view.empty() && !type) views.insert(view);

    WriteKind(node, out);
    WriteNodes(node, out);

    const Json tweens = node.value("tween", Json());
    if (tweens.is_object()) WriteTweens(tweens, out);
    if (tweens.is_array())
        for (const Json& tween : tweens) WriteTweens(tween, out);
    if (node.contains("clear")) Components(out).push_back(node["clear"]);
    if (type) WriteView(node, out);
    if (!view.empty()) owners_.pop_back();
    if (Components(out).empty()) out.erase("components");
    return out;
}

void Layouts::WriteKind(const Json& node, Json& out) {
    const std::string kind = Text(node, "kind");
    if (kind == "image") WriteImage(node, out);
    if (kind == "text") WriteText(node, out);
    if (kind == "raw") WriteRaw(node, out);
    if (kind == "button") WriteButton(node, out);
    if (kind == "slider") WriteSlider(node, out);
    if (kind == "toggle") WriteToggle(node, out);
    if (kind == "input") WriteInput(node, out);
    if (kind == "scroll") WriteScroll(node, out);
    if (node.contains("flow")) WriteFlow(node, out);
    if (IsListSection(node)) WriteLine(node, "y", out);
    if (node.contains("mask")) Components(out).push_back({{"type", "RectMask"}, {"inset", node["mask"]}});
    if (kind == "group" && node.contains("alpha"))
        Components(out).push_back({{"type", "CanvasGroup"}, {"alpha", node["alpha"]}});
    if (!node.value("touches", true))
        Components(out).push_back({{"type", "CanvasGroup"}, {"blocksTouches", false}});
}

void Layouts::WriteNodes(const Json& node, Json& out) {
    const std::string kind = Text(node, "kind");
    const double width = At(node, 2), height = At(node, 3);
    // A list with a class of its own has its rows in the node "Content", which `WriteScroll` has made.
    const Json* rows = kind == "scroll" ? RowsOf(node) : nullptr;
    Json& below = kind == "scroll" && !rows ? out["children"][0] : out;
    if (!below.contains("children")) below["children"] = Json::array();
    const Json none = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : none) {
        Json written = Write(child, width, height);
        if (&child == rows) WriteRows(node, child, written);
        // The heading of a list section isn't moved by the layout of its rows.
        if (IsListSection(node) && !child.contains("sample"))
            Components(written).push_back({{"type", "LayoutElement"}, {"ignored", true}});
        // In a flow, texts are as wide as their words, and all other nodes as wide as designed. If the line
        // is too long, only the texts shrink.
        if (node.contains("flow") && Text(child, "kind") != "text" && !child.contains("flow"))
            Components(written).push_back(
                {{"type", "LayoutElement"}, {"minWidth", At(child, 2)}, {"preferredWidth", At(child, 2)}});
        below["children"].push_back(written);
    }
    if (kind == "button" && Text(node, "look") == "main") { // draws stripes behind the button's text
        double stripes = (height - 10) * .62;
        Json tape = Part("Tape", {width - 16 - stripes, 0, stripes, height - 10}, "top-right",
                         {{"sprite", "tape"}, {"tint", "tapeStripe"}, {"alpha", .75}});
        below["children"].insert(below["children"].begin(), Write(tape, width, height));
    }
    if (below["children"].empty()) below.erase("children");
}

std::string Layouts::Color(const std::string& name, double alpha) const {
    std::string color = name.starts_with('#') ? name : colors_.at(name).get<std::string>();
    return alpha >= 1 ? color : color + fmt::format("{:02X}", static_cast<int>(std::lround(alpha * 255)));
}

std::string Layouts::Picture(const std::string& name) const {
    // The tables expect portraits in a folder of their own.
    if (name.starts_with("portraits/portrait-"))
        return kInterface + "Jibie/touxiang_" + fmt::format("{:03}", std::stoi(name.substr(19)) + 1);
    if (const Json& drawn = shared_.at("samplePictures"); samples_ && drawn.contains(name))
        return kInterface + drawn[name].get<std::string>();
    if (name.starts_with("icons/")) return kInterface + "Icons/" + name.substr(6);
    if (name.starts_with("emoji/")) return kInterface + "NewHuntUI/Common/" + name.substr(6);
    return kInterface + "Pictures/" + name;
}

std::string Layouts::SpriteAt(const Json& node) const {
    std::string location;
    if (node.contains("sprite")) location = kInterface + "Sprites/" + Text(node, "sprite");
    if (node.contains("icon")) location = kInterface + "Icons/" + Text(node, "icon");
    if (node.contains("picture")) {
        location = Picture(Text(node, "picture"));
        if (!exists_(location)) return {}; // a sample picture; the game sets the real one
    }
    return location;
}

void Layouts::WriteImage(const Json& node, Json& out) {
    std::string sprite = SpriteAt(node);
    std::string tint = Text(node, "tint", "#FFFFFF");
    Json image{{"type", "Image"}, {"color", Color(tint, node.value("alpha", 1.0))}};
    if (node.contains("icon")) image["catchesTouches"] = false;
    // Repeated images, such as the stars of a class or the dots of pages, in a line that ends at the right
    // edge. The game may show more of them than the layout does.
    if (node.contains("repeat")) {
        int shown = node["repeat"].get<int>(), all = std::max(shown, 6);
        double step = node["step"].get<double>(), width = At(node, 2), height = At(node, 3),
               each = height * 20 / 28;
        for (int i = all - 1; i >= 0; --i) {
            Json pip = Part(std::to_string(i), {width - each - i * step, 0, each, height}, "top-right",
                            {{"sprite", node["sprite"]}, {"tint", tint}, {"hidden", i >= shown}});
            out["children"].push_back(Write(pip, width, height));
        }
        return;
    }
    if (!sprite.empty())
        image["sprite"] = sprite;
    else if (node.contains("picture"))
        image["needsSprite"] = true;
    // Pictures that the game shows keep their aspect ratio. In a frame they are cropped, elsewhere they fit
    // inside.
    const std::string name = Text(node, "picture");
    if (name.starts_with("scenes/") || node.contains("cut"))
        image["covers"] = true;
    else if (node.value("shape", false) || name.starts_with("prey/") || name.starts_with("rifles/") ||
             name.starts_with("bullets/"))
        image["keepsShape"] = true;
    if (node.contains("fill")) {
        image["fill"] = node["fill"];
        if (Text(node, "axis") == "y") image["fillFrom"] = "Bottom";
    }
    Components(out).push_back(image);
    WriteCut(node, out);
    Json button;
    for (auto [when, event] : {std::pair("do", "onClick"), {"enter", "onEnter"}, {"exit", "onExit"}}) {
        if (!node.contains(when)) continue;
        button["type"] = "UIBtnBase";
        if (Json handler = Handler(node, when); !handler.is_null()) button[event] = handler;
    }
    if (!button.is_null()) Components(out).push_back(button);
}

// Masks a picture, so that its corner is cut off like that of its frame.
void Layouts::WriteCut(const Json& node, Json& out) {
    if (node.contains("cut"))
        Components(out).push_back({{"type", "SpriteMask"}, {"sprite", kInterface + "Sprites/slab"}});
}

// For images that the game renders itself, such as a 3D model.
void Layouts::WriteRaw(const Json& node, Json& out) {
    if (samples_ && !SpriteAt(node).empty()) return WriteImage(node, out);
    Components(out).push_back({{"type", "RawImage"}, {"covers", node.contains("cut")}});
    WriteCut(node, out);
}

void Layouts::WriteText(const Json& node, Json& out) {
    static const std::map<std::string, std::string> aligns{
        {"left", "Left"}, {"centre", "Centre"}, {"right", "Right"}};
    static const std::map<std::string, std::string> verticals{
        {"top", "Top"}, {"middle", "Middle"}, {"bottom", "Bottom"}};
    std::string words = Text(node, "text"), key = Text(node, "key");
    if (samples_ && translate) words = translate(words, key);
    Json text{{"type", "Text"},
              {"text", words},
              {"font", node["font"]},
              {"size", node["size"]},
              {"color", Color(Text(node, "colour"))},
              {"align", aligns.at(Text(node, "align"))},
              {"catchesTouches", false}};
    if (node.value("wrap", false)) {
        text["wrap"] = true;
        text["lineSpacing"] = 0.9; // as in the design: a little less than the font's own
    }
    if (node.contains("outline")) text["outline"] = node["outline"];
    // Texts shrink if they are too long for their place.
    if (node.contains("smallest"))
        text["smallestSize"] = node["smallest"];
    else if (!node.value("wrap", false))
        text["smallestSize"] = std::round(node["size"].get<double>() / 2);
    if (node.contains("valign")) text["vertical"] = verticals.at(Text(node, "valign"));
    Components(out).push_back(text);
    if (!samples_ && !key.empty() && engine::ComponentType::Find("Label"))
        Components(out).push_back({{"type", "Label"}, {"Key", key}, {"StringDefault", words}});
}

void Layouts::WriteButton(const Json& node, Json& out) {
    const Json& look = shared_.at("looks").at(Text(node, "look"));
    Json face{{"type", "Image"}};
    if (look.contains("sprite")) {
        face["sprite"] = kInterface + "Sprites/" + Text(look, "sprite");
        face["color"] = Color(Text(node, "tint", Text(look, "tint")));
    } else {
        face["color"] = "#00000000"; // an invisible touch area
    }
    Components(out).push_back(face);
    std::string view = Text(node, "view");
    const engine::ComponentType* viewType = view.empty() ? nullptr : engine::ComponentType::Find(view);
    Json button{{"type", viewType ? view : "UIBtnBase"}};
    if (look.contains("sprite")) button["sink"] = 8;
    if (node.value("off", false)) button["interactable"] = false;
    if (Json handler = Handler(node); !handler.is_null()) button["onClick"] = handler;
    Components(out).push_back(button);
}

void Layouts::WriteSlider(const Json& node, Json& out) {
    double width = At(node, 2), height = At(node, 3);
    out["children"] = Json::array();
    if (node.contains("track")) // missing if the slider lies on another one, which has the track
        out["children"].push_back(Write(
            Part("Track", {0, 0, width, height}, "stretch", {{"sprite", "bar"}, {"tint", node["track"]}}),
            width, height));
    Json fill =
        Part("Fill", {4, 4, width - 8, height - 8}, "stretch", {{"sprite", "bar"}, {"tint", node["colour"]}});
    out["children"].push_back(Write(fill, width, height));
    Json slider{{"type", "Slider"},   {"value", node["value"]}, {"fill", "Fill"},   {"handle", nullptr},
                {"smallestFill", 18}, {"interactable", false},  {"greysOut", false}};
    if (node.value("flip", false)) slider["from"] = "Right";
    if (node.contains("handle")) {
        double wide = node["handle"][0], high = node["handle"][1];
        Json knob = Part("Handle", {(width - wide) / 2, (height - high) / 2, wide, high}, "centre",
                         {{"sprite", "button_flat"}, {"tint", "bone"}});
        out["children"].push_back(Write(knob, width, height));
        slider.update({{"handle", "Handle"}, {"interactable", true}, {"whole", true}});
        slider["minimum"] = node["range"][0];
        slider["maximum"] = node["range"][1];
    }
    Components(out).push_back(slider);
}

void Layouts::WriteToggle(const Json& node, Json& out) {
    Components(out).push_back({{"type", "Image"}, {"color", "#00000000"}});
    Json toggle{{"type", "Toggle"}, {"mark", "On"}};
    for (const Json& child : node.value("nodes", Json::array()))
        if (Text(child, "name") == "On") toggle["on"] = !child.value("hidden", false);
    if (Json handler = Handler(node); !handler.is_null()) toggle["onChanged"] = handler;
    Components(out).push_back(toggle);
}

void Layouts::WriteInput(const Json& node, Json& out) {
    std::vector<std::string> texts; // names of the two texts: first the hint, then the value
    for (const Json& child : node.at("nodes"))
        if (Text(child, "kind") == "text") texts.push_back(Text(child, "name"));
    if (samples_) return; // an input field would clear the sample text
    Components(out).push_back({{"type", "InputField"}, {"hint", texts.at(0)}, {"value", texts.at(1)}});
}

void Layouts::WriteScroll(const Json& node, Json& out) {
    bool across = Text(node, "axis") == "x";
    std::string view =
        Text(node, "view", Text(node, "name") == "InfiniteList" ? "InfiniteListScrollRect" : "");
    bool isComponent = !view.empty() && engine::ComponentType::Find(view);
    const Json* rows = RowsOf(node);
    Components(out) = {{{"type", "Image"}, {"color", "#00000000"}}, {{"type", "RectMask"}}};
    Json area{{"type", isComponent ? view : "ScrollArea"},
              {"content", rows ? Text(*rows, "name") : "Content"},
              {"horizontal", across},
              {"vertical", !across}};
    if (!isComponent) area["viewport"] = nullptr;
    if (view == "InfiniteListScrollRect") {
        for (const Json& child : node.value("nodes", Json::array()))
            if (Text(child, "kind") == "row") area["ElementTemplate"] = child["name"];
        const Json values = node.value("values", Json::object());
        for (const auto& [name, value] : values.items()) area[name] = value;
    }
    Components(out).push_back(area);
    if (!rows) out["children"] = Json::array({{{"name", "Content"}, {"rect", ContentRect(node)}}});
}

void Layouts::WriteRows(const Json& scroll, const Json& node, Json& out) {
    out["rect"] = ContentRect(scroll);
    if (scroll.value("columns", 1) > 1) {
        const Json gap = scroll.value("gap", Json(0)), row = node.at("row");
        Components(out).push_back(
            {{"type", "GridGroup"},
             {"padding", scroll.value("padding", Json{0, 0, 0, 0})},
             {"columns", scroll["columns"]},
             {"alignment", Text(scroll, "align") == "centre" ? "UpperCentre" : "UpperLeft"},
             {"cellSize", {row[2], row[3]}},
             {"spacing", gap.is_array() ? gap : Json{gap, gap}}});
        Components(out).push_back({{"type", "SizeFitter"}, {"height", "Preferred"}});
    } else {
        WriteLine(scroll, Text(scroll, "axis"), out);
    }
}

// Puts the children in a line, and makes the node as long as all of them.
void Layouts::WriteLine(const Json& node, const std::string& axis, Json& out) {
    bool across = axis == "x";
    Components(out).push_back({{"type", across ? "HorizontalGroup" : "VerticalGroup"},
                               {"padding", node.value("padding", Json{0, 0, 0, 0})},
                               {"spacing", node.value("gap", Json(0))}});
    Components(out).push_back({{"type", "SizeFitter"}, {across ? "width" : "height", "Preferred"}});
}

void Layouts::WriteFlow(const Json& node, Json& out) {
    static const std::map<std::string, std::string> aligns{
        {"left", "MiddleLeft"}, {"centre", "MiddleCentre"}, {"right", "MiddleRight"}};
    bool down = Text(node, "axis") == "y";
    Json padding = node.value("padding", Json{0, 0, 0, 0});
    Components(out).push_back({{"type", down ? "VerticalGroup" : "HorizontalGroup"},
                               {"spacing", node.value("gap", Json(0))},
                               {"padding", padding},
                               {"controlsWidth", !down},
                               {"alignment", down ? "UpperLeft" : aligns.at(Text(node, "flow"))}});
}

void Layouts::WriteTweens(const Json& tween, Json& out) {
    // Code starts the tweens that move another node.
    if (tween.contains("of") || tween.contains("events")) return;
    Json common{{"type", "TweenComponent"}, {"seconds", tween.value("time", 0.2)}, {"realTime", true}};
    if (tween.value("leaves", false)) common["closeAutoPlay"] = common["closeReverse"] = true;
    if (tween.contains("delay")) common["delay"] = tween["delay"];
    if (tween.contains("name")) common["autoPlay"] = false; // the window's class starts it
    if (const std::string loop = Text(tween, "loop"); !loop.empty()) {
        bool back = loop.starts_with("back and forth");
        common["loops"] = loop.ends_with("once") ? 2 : loop.ends_with("three times") ? 6 : -1;
        common["thereAndBack"] = back;
        common["ease"] = back ? "InOutSine" : "Linear";
    }
    for (auto [key, property] : {std::pair("alpha", "alpha"), {"scale", "scale"}, {"turn", "rotation"}}) {
        if (!tween.contains(key)) continue;
        Json one = common;
        one["property"] = property;
        auto value = [&](int end) {
            double number = tween[key][static_cast<size_t>(end)].get<double>();
            return key == std::string("turn") ? Json{0, 0, -number} : Json{number};
        };
        one["from"] = value(0);
        one["to"] = value(1);
        Components(out).push_back(one);
    }
}

// ---- References to the view classes around a node ----

Json Layouts::Handler(const Json& node, const char* when) {
    std::string method = Text(node, when);
    if (method.empty()) return nullptr;
    Json constant; // the 3 of "ChatIconClick(3)"
    if (size_t open = method.find('('); open != std::string::npos && method.ends_with(')')) {
        constant = engine::ParseJson(method.substr(open + 1, method.size() - open - 2));
        method.resize(open);
    }
    const Owner* waiting = nullptr;
    for (auto owner = owners_.rbegin(); owner != owners_.rend(); ++owner) {
        if (owner->type && owner->type->record().FindMethod(method))
            return constant.is_null() ? Json(method) : Json{method, constant};
        if (!owner->type && !waiting) waiting = &*owner;
    }
    if (waiting)
        handlers.insert(waiting->name + "." + method);
    else
        AddFault(node, "no class around has the handler \"" + method + "\"");
    return nullptr;
}

// Converts the value of a field that isn't a node. Colours and icons are given by name.
Json Layouts::Value(const Json& value, const engine::Type& type) const {
    if (value.is_array() && type.kind == engine::Type::Kind::List) {
        Json list = Json::array();
        for (const Json& each : value) list.push_back(Value(each, *type.element()));
        return list;
    }
    if (!value.is_string()) return value;
    std::string name = value;
    if (type.kind == engine::Type::Kind::Color) return Color(name);
    if (type.kind == engine::Type::Kind::Written) {
        for (const std::string& location :
             {kInterface + "Icons/" + name, kInterface + "Sprites/" + name, Picture(name)})
            if (exists_(location)) return location;
        return nullptr;
    }
    return value;
}

void Layouts::WriteView(const Json& node, Json& out) {
    const std::string view = Text(node, "view");
    Json* component = nullptr;
    for (Json& each : Components(out)) // for buttons and lists, the component is there already
        if (each.value("type", "") == view) component = &each;
    if (!component) component = &Components(out).emplace_back(Json{{"type", view}});
    const engine::RecordType& record = engine::ComponentType::Find(view)->record();
    const Json values = node.value("values", Json::object()), refs = node.value("refs", Json::object());
    for (const Json* fields : {&values, &refs})
        for (const auto& [name, value] : fields->items()) {
            const engine::Field* field = record.FindField(name);
            if (!field) {
                AddFault(node, view + " has no field \"" + name + "\"");
                continue;
            }
            Json& written = (*component)[name] = fields == &refs ? value : Value(value, *field->type);
            if (written.is_null() && !value.is_null())
                AddFault(node, name + ": there is no picture " + value.dump());
        }
}

} // namespace tools
