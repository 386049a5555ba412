#include "tools/src/authoring/Layouts.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <stdexcept>

#include <fmt/core.h>

#include "engine/scene/Component.h"

namespace tools {

namespace {

const std::string kInterfaceFolder = "Assets/HotRes/UI/";

// How a node follows its parent's size: the shares of the parent's extra width that are added to the node's x
// and width, and of its extra height that are added to the node's y and height.
using Hang = std::array<double, 4>;
Hang HangOf(const Json& node) {
    static const std::map<std::string, Hang> hangsByName = {
        {"top-left", {0, 0, 0, 0}},    {"top", {.5, 0, 0, 0}},      {"top-right", {1, 0, 0, 0}},
        {"left", {0, 0, .5, 0}},       {"centre", {.5, 0, .5, 0}},  {"right", {1, 0, .5, 0}},
        {"bottom-left", {0, 0, 1, 0}}, {"bottom", {.5, 0, 1, 0}},   {"bottom-right", {1, 0, 1, 0}},
        {"stretch", {0, 1, 0, 1}},     {"top-wide", {0, 1, 0, 0}},  {"wide", {0, 1, .5, 0}},
        {"bottom-wide", {0, 1, 1, 0}}, {"left-tall", {0, 0, 0, 1}}, {"tall", {.5, 0, 0, 1}},
        {"right-tall", {1, 0, 0, 1}}};
    return hangsByName.at(node.value("hang", "top-left"));
}

std::string TextValue(const Json& node, const char* key, const std::string& fallback = {}) {
    auto found = node.find(key);
    return found == node.end() || found->is_null() ? fallback : found->get<std::string>();
}

// Returns a value of the node's rectangle: 0 = x, 1 = y, 2 = width, 3 = height.
double RectValue(const Json& node, int index) {
    return node.at("at").at(static_cast<size_t>(index)).get<double>();
}

// Resizes a node, and moves and resizes its children according to their "hang".
void ResizeNode(Json& node, double width, double height) {
    double extraWidth = width - RectValue(node, 2), extraHeight = height - RectValue(node, 3);
    node["at"][2] = width;
    node["at"][3] = height;
    if ((extraWidth == 0 && extraHeight == 0) || !node.contains("nodes")) return;
    for (Json& child : node["nodes"]) {
        auto [xShare, widthShare, yShare, heightShare] = HangOf(child);
        child["at"][0] = RectValue(child, 0) + extraWidth * xShare;
        child["at"][1] = RectValue(child, 1) + extraHeight * yShare;
        ResizeNode(child, RectValue(child, 2) + extraWidth * widthShare,
                   RectValue(child, 3) + extraHeight * heightShare);
    }
}

// Returns the first node with that name in drawing order, or null. "A/B" is a node B below A.
Json* FindNode(Json& node, const std::string& path) {
    if (!node.contains("nodes")) return nullptr;
    size_t slash = path.find('/');
    for (Json& child : node["nodes"]) {
        if (TextValue(child, "name") == path.substr(0, slash))
            return slash == std::string::npos ? &child : FindNode(child, path.substr(slash + 1));
        if (Json* found = FindNode(child, path)) return found;
    }
    return nullptr;
}

void ApplyChanges(Json& node) {
    if (node.contains("changes")) {
        const Json changes = node["changes"];
        node.erase("changes");
        for (const Json& change : changes) {
            if (change.contains("at")) ResizeNode(node, RectValue(change, 2), RectValue(change, 3));
            node.update(change);
        }
    }
    if (node.contains("nodes"))
        for (Json& child : node["nodes"]) ApplyChanges(child);
}

void ChangeNodes(Json& root, const Json& changes) {
    // Finds all nodes before changing any, because a change may rename a node that a later one looks for.
    for (const auto& [path, change] : changes.items()) {
        Json* changedNode = FindNode(root, path);
        if (!changedNode) throw std::runtime_error("no node " + path);
        (*changedNode)["changes"].push_back(change);
    }
    ApplyChanges(root);
}

void MakeRowsReusable(const Json& node, std::map<std::string, Json>& pieces) {
    if (!node.contains("nodes")) return;
    for (const Json& child : node["nodes"]) {
        if (TextValue(child, "kind") == "row") pieces[TextValue(child, "name")] = child;
        MakeRowsReusable(child, pieces);
    }
}

// Calls `onNode` for each node that refers to code (a class, a handler or a field), in the order of the file.
void ForEachBoundNode(Json& json, const std::function<void(Json&)>& onNode) {
    if (json.is_object() && (json.contains("do") || json.contains("enter") || json.contains("view") ||
                             json.contains("values") || json.contains("refs")))
        onNode(json);
    if (json.is_structured())
        for (Json& child : json) ForEachBoundNode(child, onNode);
}

Json& Components(Json& output) {
    return output["components"];
}

// Whether a node covers the whole screen, as backgrounds and screen-wide touch areas do.
bool FillsScreen(const Json& node) {
    return TextValue(node, "hang") == "stretch" && RectValue(node, 0) == 0 && RectValue(node, 2) == 2160;
}
bool HasBackground(const Json& node) {
    const Json noNodes = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : noNodes)
        if (FillsScreen(child) && (TextValue(child, "kind") != "group" || HasBackground(child))) return true;
    return false;
}

// Whether the background is a picture, as in menus. The hunt and the main screen show the 3D scene instead.
bool IsMenu(const Json& parent) {
    for (const Json& child : parent["nodes"])
        if (FillsScreen(child) && TextValue(child, "picture").starts_with("scenes/")) return true;
    return false;
}

// Keeps nodes clear of a phone's notch, except backgrounds and bars. In a menu, also keeps them within the
// width of the design, so that titles and buttons stay in line with the lists on very wide displays.
void KeepClearOfNotch(Json& parent, bool isInMenu = false) {
    if (!parent.contains("nodes")) return;
    isInMenu |= IsMenu(parent);
    for (Json& node : parent["nodes"]) {
        const std::string kind = TextValue(node, "kind"), hang = TextValue(node, "hang", "top-left");
        auto isAtEdge = [&](const char* edge) { return hang.find(edge) != std::string::npos; };
        if (kind == "row" || node.value("whole", false)) continue;
        if (FillsScreen(node) ? HasBackground(node) || (isInMenu && kind == "group") : hang.ends_with("wide"))
            KeepClearOfNotch(node, isInMenu);
        else if (FillsScreen(node) && kind == "group")
            node["clear"] = {{"type", "UIFitTools"}, {"fitType", "Fit_Both"}};
        else if (isInMenu && (isAtEdge("left") || isAtEdge("right")))
            node["hang"] = isAtEdge("top")      ? "top"
                           : isAtEdge("bottom") ? "bottom"
                           : isAtEdge("tall")   ? "tall"
                                                : "centre";
        else if (isAtEdge("left"))
            node["clear"] = {{"type", "UIFitTools_Pos"}, {"fitType", "Pos_Left"}};
        else if (isAtEdge("right"))
            node["clear"] = {{"type", "UIFitTools_Pos"}, {"fitType", "Pos_Right"}};
    }
}

// Whether a group is a section of a list: a heading, and the rows that the game adds below it.
bool IsListSection(const Json& node) {
    return TextValue(node, "kind") == "group" && node.contains("axis") && !node.contains("flow");
}

// Returns the group in a scroll area that the game fills with rows. Null for lists with a class of their own,
// which position their rows themselves.
const Json* RowGroupOf(const Json& scrollArea) {
    const Json* rowGroup = nullptr;
    if (scrollArea.contains("nodes"))
        for (const Json& child : scrollArea["nodes"])
            if (TextValue(child, "kind") == "group" && !child.contains("sample")) rowGroup = &child;
    return rowGroup;
}

// Returns the rectangle of a scroll area's content. It begins at the upper left corner, and is as wide as the
// area, or as high if the area scrolls sideways.
Json ContentRect(const Json& scrollArea) {
    bool isHorizontal = TextValue(scrollArea, "axis") == "x";
    return {
        {"anchorMin", isHorizontal ? Json{0, 0} : Json{0, 1}},
        {"anchorMax", isHorizontal ? Json{0, 1} : Json{1, 1}},
        {"pivot", {0, 1}},
        {"anchoredPosition", {0, 0}},
        {"sizeDelta", isHorizontal ? Json{RectValue(scrollArea, 2), 0} : Json{0, RectValue(scrollArea, 3)}}};
}

// Returns how long a window's opening or closing animation takes, in seconds. Touches are blocked meanwhile.
double AnimationSeconds(const Json& node, bool isClosing) {
    double maxSeconds = 0;
    Json tweens = node.value("tween", Json::array());
    if (tweens.is_object()) tweens = Json::array({tweens});
    for (const Json& tween : tweens)
        if (!tween.contains("loop") && !tween.contains("name") &&
            (!isClosing || tween.value("leaves", false)))
            maxSeconds = std::max(maxSeconds, tween.value("time", 0.2) + tween.value("delay", 0.0));
    const Json noNodes = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : noNodes)
        if (!child.value("hidden", false))
            maxSeconds = std::max(maxSeconds, AnimationSeconds(child, isClosing));
    return maxSeconds;
}

// Makes the parts of a full-screen window appear one after another. Touches aren't blocked meanwhile.
void StaggerFadeIn(Json& parent, double& fadeInDelay) {
    for (Json& node : parent["nodes"]) {
        if (node.value("hidden", false) || node.contains("tween") || TextValue(node, "kind") == "row")
            continue;
        if (FillsScreen(node)) {
            if (TextValue(node, "kind") == "group" && node.contains("nodes") && !HasBackground(node))
                StaggerFadeIn(node, fadeInDelay);
            continue;
        }
        // Bars across the whole window are there at once, because they look the same in all windows.
        if (TextValue(node, "hang").ends_with("wide")) continue;
        // An image with children is faded in by a CanvasGroup. The group's alpha ends at 1, because the
        // image's own alpha is part of its colour.
        const bool hasChildren = TextValue(node, "kind") != "group" && node.contains("nodes");
        const double endAlpha = hasChildren ? 1 : node.value("alpha", 1.0);
        node["tween"] = {
            {"alpha", {0, endAlpha}}, {"scale", {0.94, 1}}, {"time", 0.15}, {"delay", fadeInDelay}};
        fadeInDelay += 0.012;
    }
}

Json ImageNode(const std::string& name, std::array<double, 4> rect, const std::string& hang,
               Json otherFields) {
    Json node{{"name", name}, {"kind", "image"}, {"at", rect}, {"hang", hang}};
    node.update(otherFields);
    return node;
}

} // namespace

Layouts::Layouts(std::function<std::string(const std::string&)> readFile,
                 std::function<bool(const std::string&)> assetExists)
    : readFile_(std::move(readFile)), assetExists_(std::move(assetExists)) {
    sharedLayout_ = ReadLayout("shared");
    colorsByName_ = engine::ParseJson(readFile_("builtin/Config/Colors.json"));
}

// Nodes are copied and changed while they become a template. So each one gets a field "from", by which
// `AddFault` finds its line in the file.
Json Layouts::ReadLayout(const std::string& window) {
    std::string file = "interface/layouts/" + window + ".json";
    Json layout = engine::ParseJson(readFile_(file));
    int boundNodeIndex = 0;
    ForEachBoundNode(layout, [&](Json& node) { node["from"] = {file, boundNodeIndex++}; });
    return layout;
}

void Layouts::AddFault(const Json& node, const std::string& message) {
    const std::string file = node.at("from").at(0), text = readFile_(file);
    Json layout = engine::ParseJson(text);
    int line = 0, boundNodesLeft = node["from"][1];
    ForEachBoundNode(layout, [&](Json& boundNode) {
        if (boundNodesLeft-- == 0) line = engine::LineOf(text, layout, boundNode);
    });
    faults.push_back({file, line, message});
}

std::vector<std::string> Layouts::States(const std::string& window) {
    Json layout = ReadLayout(window);
    std::vector<std::string> states{TextValue(layout, "state")};
    for (const Json& state : layout.value("states", Json::array()))
        if (TextValue(state, "state") != states[0]) states.push_back(TextValue(state, "state"));
    return states;
}

Json Layouts::ExpandPieces(Json node) {
    Json children = node.value("nodes", Json::array());
    node.erase("nodes");
    if (node.contains("samples")) {
        for (Json& sample : node["samples"]) {
            sample["sample"] = true;
            if (includesSamples_) children.push_back(sample);
        }
        if (!node["samples"].empty()) node["row"] = node["samples"][0]["at"]; // all have the same size
        node.erase("samples");
    }
    if (node.contains("use")) {
        Json piece = ExpandPieces(pieces_.at(TextValue(node, "use")));
        Json changes = node.value("with", Json::object());
        if (!node.contains("name")) node["name"] = node["use"];
        node.erase("use");
        node.erase("with");
        if (node.contains("at")) ResizeNode(piece, RectValue(node, 2), RectValue(node, 3));
        ChangeNodes(piece, changes);
        if (TextValue(piece, "kind") == "row") {
            piece["kind"] = "group";
            piece.erase("hidden");
        }
        for (const char* fieldListName : {"values", "refs"}) // adds the node's entries to those of the piece
            if (node.contains(fieldListName) && piece.contains(fieldListName)) {
                Json mergedFields = piece[fieldListName];
                mergedFields.update(node[fieldListName]);
                node[fieldListName] = mergedFields;
            }
        piece.update(node);
        node = std::move(piece);
    }
    for (const Json& child : children) node["nodes"].push_back(ExpandPieces(child));
    return node;
}

Json Layouts::Template(const std::string& window, const std::string& state, bool addsSampleRows) {
    Json layout = ReadLayout(window);
    includesSamples_ = addsSampleRows;
    pieces_.clear();
    for (const auto& [name, piece] : sharedLayout_.at("pieces").items()) pieces_[name] = piece;
    if (layout.contains("pieces"))
        for (const auto& [name, piece] : layout["pieces"].items()) pieces_[name] = piece;
    MakeRowsReusable(layout, pieces_);
    Json root = ExpandPieces({{"name", window},
                              {"kind", "group"},
                              {"at", {0, 0, 2160, 1080}},
                              {"hang", "stretch"},
                              {"nodes", layout.at("nodes")},
                              {"view", layout.contains("view") ? layout["view"] : Json(window)},
                              {"values", layout.value("values", Json::object())},
                              {"refs", layout.value("refs", Json::object())},
                              {"from", layout.value("from", Json())}});
    for (const Json& stateChange : layout.value("states", Json::array()))
        if (!state.empty() && TextValue(stateChange, "state") == state)
            ChangeNodes(root, stateChange.at("with"));
    // A window that begins with a veil lies above another one. It fades in and out.
    if (TextValue(root["nodes"][0], "name") == "Veil")
        root["tween"] = {{"alpha", {0, 1}}, {"time", 0.15}, {"leaves", true}};
    if (!layout.value("whole", false)) KeepClearOfNotch(root);
    const engine::ComponentType* viewType = engine::ComponentType::Find(TextValue(root, "view"));
    for (auto [fieldName, isClosing] : {std::pair("openAnimationTime", false), {"closeAnimationTime", true}})
        if (viewType && viewType->record().FindField(fieldName) && !root["values"].contains(fieldName))
            root["values"][fieldName] = AnimationSeconds(root, isClosing);
    double fadeInDelay = 0;
    if (viewType && HasBackground(root) && TextValue(root["nodes"][0], "name") != "Veil")
        StaggerFadeIn(root, fadeInDelay);
    enclosingViews_.clear();
    return WriteNode(root, 2160, 1080);
}

// ---- One node ----

// Returns the node with its name and rectangle, without components and children.
static Json NodeWithRect(const Json& node, double parentWidth, double parentHeight) {
    const std::string kind = TextValue(node, "kind");
    auto [xShare, widthShare, yShare, heightShare] = HangOf(node);
    double x = RectValue(node, 0), width = RectValue(node, 2), height = RectValue(node, 3),
           y = parentHeight - RectValue(node, 1) - height;
    // The code that positions rows counts from the upper left corner.
    double pivotX = kind == "row" ? 0 : node.value("holds", .5), pivotY = kind == "row" ? 1 : .5;
    if (kind == "row") xShare = yShare = 0;

    double anchorMinX = widthShare != 0 ? 0 : xShare, anchorMaxX = widthShare != 0 ? 1 : xShare;
    double anchorMinY = heightShare != 0 ? 0 : 1 - yShare, anchorMaxY = heightShare != 0 ? 1 : 1 - yShare;
    double anchorX = parentWidth * (anchorMinX + (anchorMaxX - anchorMinX) * pivotX),
           anchorY = parentHeight * (anchorMinY + (anchorMaxY - anchorMinY) * pivotY);
    Json output{{"name", TextValue(node, "name", kind)},
                {"rect",
                 {{"anchorMin", {anchorMinX, anchorMinY}},
                  {"anchorMax", {anchorMaxX, anchorMaxY}},
                  {"pivot", {pivotX, pivotY}},
                  {"anchoredPosition", {x + width * pivotX - anchorX, y + height * pivotY - anchorY}},
                  {"sizeDelta",
                   {width - parentWidth * (anchorMaxX - anchorMinX),
                    height - parentHeight * (anchorMaxY - anchorMinY)}}}}};
    if (node.value("hidden", false)) output["active"] = false;
    if (node.contains("scale")) output["scale"] = {node["scale"], node["scale"], 1};
    if (node.contains("turn")) output["rotation"] = {0, 0, -node["turn"].get<double>()};
    return output;
}

Json Layouts::WriteNode(const Json& node, double parentWidth, double parentHeight) {
    Json output = NodeWithRect(node, parentWidth, parentHeight);
    Components(output) = Json::array();

    std::string viewName = TextValue(node, "view");
    const engine::ComponentType* viewType =
        viewName.empty() ? nullptr : engine::ComponentType::Find(viewName);
    if (!viewName.empty()) enclosingViews_.push_back({viewName, viewType});
    if (!viewName.empty() && !viewType) views.insert(viewName);

    WriteNodeComponents(node, output);
    WriteChildren(node, output);

    const Json tweens = node.value("tween", Json());
    if (tweens.is_object()) WriteTweens(tweens, output);
    if (tweens.is_array())
        for (const Json& tween : tweens) WriteTweens(tween, output);
    if (node.contains("clear")) Components(output).push_back(node["clear"]);
    if (viewType) WriteViewClass(node, output);
    if (!viewName.empty()) enclosingViews_.pop_back();
    if (Components(output).empty()) output.erase("components");
    return output;
}

void Layouts::WriteNodeComponents(const Json& node, Json& output) {
    const std::string kind = TextValue(node, "kind");
    if (kind == "image") WriteImage(node, output);
    if (kind == "text") WriteText(node, output);
    if (kind == "raw") WriteRawImage(node, output);
    if (kind == "button") WriteButton(node, output);
    if (kind == "slider") WriteSlider(node, output);
    if (kind == "toggle") WriteToggle(node, output);
    if (kind == "input") WriteInputField(node, output);
    if (kind == "scroll") WriteScrollArea(node, output);
    if (node.contains("flow")) WriteFlowGroup(node, output);
    if (IsListSection(node)) WriteLineGroup(node, "y", output);
    if (node.contains("mask")) Components(output).push_back({{"type", "RectMask"}, {"inset", node["mask"]}});
    if (kind == "group" && node.contains("alpha"))
        Components(output).push_back({{"type", "CanvasGroup"}, {"alpha", node["alpha"]}});
    if (!node.value("touches", true))
        Components(output).push_back({{"type", "CanvasGroup"}, {"blocksTouches", false}});
}

void Layouts::WriteChildren(const Json& node, Json& output) {
    const std::string kind = TextValue(node, "kind");
    const double width = RectValue(node, 2), height = RectValue(node, 3);
    // A list with a class of its own has its rows in the node "Content", which `WriteScrollArea` has made.
    const Json* rowGroup = kind == "scroll" ? RowGroupOf(node) : nullptr;
    Json& parentOutput = kind == "scroll" && !rowGroup ? output["children"][0] : output;
    if (!parentOutput.contains("children")) parentOutput["children"] = Json::array();
    const Json noNodes = Json::array();
    for (const Json& child : node.contains("nodes") ? node["nodes"] : noNodes) {
        Json childOutput = WriteNode(child, width, height);
        if (&child == rowGroup) WriteRowGroup(node, child, childOutput);
        // The heading of a list section isn't moved by the layout of its rows.
        if (IsListSection(node) && !child.contains("sample"))
            Components(childOutput).push_back({{"type", "LayoutElement"}, {"ignored", true}});
        // In a flow, texts are as wide as their words, and all other nodes as wide as designed. If the line
        // is too long, only the texts shrink.
        if (node.contains("flow") && TextValue(child, "kind") != "text" && !child.contains("flow"))
            Components(childOutput)
                .push_back({{"type", "LayoutElement"},
                            {"minWidth", RectValue(child, 2)},
                            {"preferredWidth", RectValue(child, 2)}});
        parentOutput["children"].push_back(childOutput);
    }
    if (kind == "button" && TextValue(node, "look") == "main") { // draws stripes behind the button's text
        double stripeWidth = (height - 10) * .62;
        Json tape = ImageNode("Tape", {width - 16 - stripeWidth, 0, stripeWidth, height - 10}, "top-right",
                              {{"sprite", "tape"}, {"tint", "tapeStripe"}, {"alpha", .75}});
        parentOutput["children"].insert(parentOutput["children"].begin(), WriteNode(tape, width, height));
    }
    if (parentOutput["children"].empty()) parentOutput.erase("children");
}

std::string Layouts::HexColor(const std::string& name, double alpha) const {
    std::string color = name.starts_with('#') ? name : colorsByName_.at(name).get<std::string>();
    return alpha >= 1 ? color : color + fmt::format("{:02X}", static_cast<int>(std::lround(alpha * 255)));
}

std::string Layouts::PictureLocation(const std::string& name) const {
    // The tables expect portraits in a folder of their own.
    if (name.starts_with("portraits/portrait-"))
        return kInterfaceFolder + "Jibie/touxiang_" + fmt::format("{:03}", std::stoi(name.substr(19)) + 1);
    if (const Json& samplePictures = sharedLayout_.at("samplePictures");
        includesSamples_ && samplePictures.contains(name))
        return kInterfaceFolder + samplePictures[name].get<std::string>();
    if (name.starts_with("icons/")) return kInterfaceFolder + "Icons/" + name.substr(6);
    if (name.starts_with("emoji/")) return kInterfaceFolder + "NewHuntUI/Common/" + name.substr(6);
    return kInterfaceFolder + "Pictures/" + name;
}

std::string Layouts::SpriteLocation(const Json& node) const {
    std::string location;
    if (node.contains("sprite")) location = kInterfaceFolder + "Sprites/" + TextValue(node, "sprite");
    if (node.contains("icon")) location = kInterfaceFolder + "Icons/" + TextValue(node, "icon");
    if (node.contains("picture")) {
        location = PictureLocation(TextValue(node, "picture"));
        if (!assetExists_(location)) return {}; // a sample picture; the game sets the real one
    }
    return location;
}

void Layouts::WriteImage(const Json& node, Json& output) {
    std::string spriteLocation = SpriteLocation(node);
    std::string tint = TextValue(node, "tint", "#FFFFFF");
    Json image{{"type", "Image"}, {"color", HexColor(tint, node.value("alpha", 1.0))}};
    if (node.contains("icon")) image["catchesTouches"] = false;
    // Repeated images, such as the stars of a class or the dots of pages, in a line that ends at the right
    // edge. The game may show more of them than the layout does.
    if (node.contains("repeat")) {
        int shownCount = node["repeat"].get<int>(), imageCount = std::max(shownCount, 6);
        double imageDistance = node["step"].get<double>(), width = RectValue(node, 2),
               height = RectValue(node, 3), imageWidth = height * 20 / 28;
        for (int i = imageCount - 1; i >= 0; --i) {
            Json repeatedImage = ImageNode(
                std::to_string(i), {width - imageWidth - i * imageDistance, 0, imageWidth, height},
                "top-right", {{"sprite", node["sprite"]}, {"tint", tint}, {"hidden", i >= shownCount}});
            output["children"].push_back(WriteNode(repeatedImage, width, height));
        }
        return;
    }
    if (!spriteLocation.empty())
        image["sprite"] = spriteLocation;
    else if (node.contains("picture"))
        image["needsSprite"] = true;
    // Pictures that the game shows keep their aspect ratio. In a frame they are cropped, elsewhere they fit
    // inside.
    const std::string pictureName = TextValue(node, "picture");
    if (pictureName.starts_with("scenes/") || node.contains("cut"))
        image["covers"] = true;
    else if (node.value("shape", false) || pictureName.starts_with("prey/") ||
             pictureName.starts_with("rifles/") || pictureName.starts_with("bullets/"))
        image["keepsShape"] = true;
    if (node.contains("fill")) {
        image["fill"] = node["fill"];
        if (TextValue(node, "axis") == "y") image["fillFrom"] = "Bottom";
    }
    Components(output).push_back(image);
    WriteCutMask(node, output);
    Json button;
    for (auto [trigger, event] : {std::pair("do", "onClick"), {"enter", "onEnter"}, {"exit", "onExit"}}) {
        if (!node.contains(trigger)) continue;
        button["type"] = "UIBtnBase";
        if (Json handler = HandlerOf(node, trigger); !handler.is_null()) button[event] = handler;
    }
    if (!button.is_null()) Components(output).push_back(button);
}

// Masks a picture, so that its corner is cut off like that of its frame.
void Layouts::WriteCutMask(const Json& node, Json& output) {
    if (node.contains("cut"))
        Components(output).push_back({{"type", "SpriteMask"}, {"sprite", kInterfaceFolder + "Sprites/slab"}});
}

// For images that the game renders itself, such as a 3D model.
void Layouts::WriteRawImage(const Json& node, Json& output) {
    if (includesSamples_ && !SpriteLocation(node).empty()) return WriteImage(node, output);
    Components(output).push_back({{"type", "RawImage"}, {"covers", node.contains("cut")}});
    WriteCutMask(node, output);
}

void Layouts::WriteText(const Json& node, Json& output) {
    static const std::map<std::string, std::string> alignments{
        {"left", "Left"}, {"centre", "Centre"}, {"right", "Right"}};
    static const std::map<std::string, std::string> verticalAlignments{
        {"top", "Top"}, {"middle", "Middle"}, {"bottom", "Bottom"}};
    std::string defaultText = TextValue(node, "text"), languageKey = TextValue(node, "key");
    if (includesSamples_ && translate) defaultText = translate(defaultText, languageKey);
    Json text{{"type", "Text"},
              {"text", defaultText},
              {"font", node["font"]},
              {"size", node["size"]},
              {"color", HexColor(TextValue(node, "colour"))},
              {"align", alignments.at(TextValue(node, "align"))},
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
    if (node.contains("valign")) text["vertical"] = verticalAlignments.at(TextValue(node, "valign"));
    Components(output).push_back(text);
    if (!includesSamples_ && !languageKey.empty() && engine::ComponentType::Find("Label"))
        Components(output).push_back(
            {{"type", "Label"}, {"Key", languageKey}, {"StringDefault", defaultText}});
}

void Layouts::WriteButton(const Json& node, Json& output) {
    const Json& buttonLook = sharedLayout_.at("looks").at(TextValue(node, "look"));
    Json background{{"type", "Image"}};
    if (buttonLook.contains("sprite")) {
        background["sprite"] = kInterfaceFolder + "Sprites/" + TextValue(buttonLook, "sprite");
        background["color"] = HexColor(TextValue(node, "tint", TextValue(buttonLook, "tint")));
    } else {
        background["color"] = "#00000000"; // an invisible touch area
    }
    Components(output).push_back(background);
    std::string viewName = TextValue(node, "view");
    const engine::ComponentType* viewType =
        viewName.empty() ? nullptr : engine::ComponentType::Find(viewName);
    Json button{{"type", viewType ? viewName : "UIBtnBase"}};
    if (buttonLook.contains("sprite")) button["sink"] = 8;
    if (node.value("off", false)) button["interactable"] = false;
    if (Json handler = HandlerOf(node); !handler.is_null()) button["onClick"] = handler;
    Components(output).push_back(button);
}

void Layouts::WriteSlider(const Json& node, Json& output) {
    double width = RectValue(node, 2), height = RectValue(node, 3);
    output["children"] = Json::array();
    if (node.contains("track")) // missing if the slider lies on another one, which has the track
        output["children"].push_back(WriteNode(ImageNode("Track", {0, 0, width, height}, "stretch",
                                                         {{"sprite", "bar"}, {"tint", node["track"]}}),
                                               width, height));
    Json fill = ImageNode("Fill", {4, 4, width - 8, height - 8}, "stretch",
                          {{"sprite", "bar"}, {"tint", node["colour"]}});
    output["children"].push_back(WriteNode(fill, width, height));
    Json slider{{"type", "Slider"},   {"value", node["value"]}, {"fill", "Fill"},   {"handle", nullptr},
                {"smallestFill", 18}, {"interactable", false},  {"greysOut", false}};
    if (node.value("flip", false)) slider["from"] = "Right";
    if (node.contains("handle")) {
        double handleWidth = node["handle"][0], handleHeight = node["handle"][1];
        Json handle = ImageNode(
            "Handle", {(width - handleWidth) / 2, (height - handleHeight) / 2, handleWidth, handleHeight},
            "centre", {{"sprite", "button_flat"}, {"tint", "bone"}});
        output["children"].push_back(WriteNode(handle, width, height));
        slider.update({{"handle", "Handle"}, {"interactable", true}, {"whole", true}});
        slider["minimum"] = node["range"][0];
        slider["maximum"] = node["range"][1];
    }
    Components(output).push_back(slider);
}

void Layouts::WriteToggle(const Json& node, Json& output) {
    Components(output).push_back({{"type", "Image"}, {"color", "#00000000"}});
    Json toggle{{"type", "Toggle"}, {"mark", "On"}};
    for (const Json& child : node.value("nodes", Json::array()))
        if (TextValue(child, "name") == "On") toggle["on"] = !child.value("hidden", false);
    if (Json handler = HandlerOf(node); !handler.is_null()) toggle["onChanged"] = handler;
    Components(output).push_back(toggle);
}

void Layouts::WriteInputField(const Json& node, Json& output) {
    std::vector<std::string> textNames; // first that of the hint, then that of the value
    for (const Json& child : node.at("nodes"))
        if (TextValue(child, "kind") == "text") textNames.push_back(TextValue(child, "name"));
    if (includesSamples_) return; // an input field would clear the sample text
    Components(output).push_back(
        {{"type", "InputField"}, {"hint", textNames.at(0)}, {"value", textNames.at(1)}});
}

void Layouts::WriteScrollArea(const Json& node, Json& output) {
    bool isHorizontal = TextValue(node, "axis") == "x";
    std::string viewClass =
        TextValue(node, "view", TextValue(node, "name") == "InfiniteList" ? "InfiniteListScrollRect" : "");
    bool hasViewClass = !viewClass.empty() && engine::ComponentType::Find(viewClass);
    const Json* rowGroup = RowGroupOf(node);
    Components(output) = {{{"type", "Image"}, {"color", "#00000000"}}, {{"type", "RectMask"}}};
    Json scrollArea{{"type", hasViewClass ? viewClass : "ScrollArea"},
                    {"content", rowGroup ? TextValue(*rowGroup, "name") : "Content"},
                    {"horizontal", isHorizontal},
                    {"vertical", !isHorizontal}};
    if (!hasViewClass) scrollArea["viewport"] = nullptr;
    if (viewClass == "InfiniteListScrollRect") {
        for (const Json& child : node.value("nodes", Json::array()))
            if (TextValue(child, "kind") == "row") scrollArea["ElementTemplate"] = child["name"];
        const Json values = node.value("values", Json::object());
        for (const auto& [name, value] : values.items()) scrollArea[name] = value;
    }
    Components(output).push_back(scrollArea);
    if (!rowGroup) output["children"] = Json::array({{{"name", "Content"}, {"rect", ContentRect(node)}}});
}

void Layouts::WriteRowGroup(const Json& scrollArea, const Json& node, Json& output) {
    output["rect"] = ContentRect(scrollArea);
    if (scrollArea.value("columns", 1) > 1) {
        const Json gap = scrollArea.value("gap", Json(0)), rowRect = node.at("row");
        Components(output).push_back(
            {{"type", "GridGroup"},
             {"padding", scrollArea.value("padding", Json{0, 0, 0, 0})},
             {"columns", scrollArea["columns"]},
             {"alignment", TextValue(scrollArea, "align") == "centre" ? "UpperCentre" : "UpperLeft"},
             {"cellSize", {rowRect[2], rowRect[3]}},
             {"spacing", gap.is_array() ? gap : Json{gap, gap}}});
        Components(output).push_back({{"type", "SizeFitter"}, {"height", "Preferred"}});
    } else {
        WriteLineGroup(scrollArea, TextValue(scrollArea, "axis"), output);
    }
}

// Puts the children in a line, and makes the node as long as all of them.
void Layouts::WriteLineGroup(const Json& node, const std::string& axis, Json& output) {
    bool isHorizontal = axis == "x";
    Components(output).push_back({{"type", isHorizontal ? "HorizontalGroup" : "VerticalGroup"},
                                  {"padding", node.value("padding", Json{0, 0, 0, 0})},
                                  {"spacing", node.value("gap", Json(0))}});
    Components(output).push_back({{"type", "SizeFitter"}, {isHorizontal ? "width" : "height", "Preferred"}});
}

void Layouts::WriteFlowGroup(const Json& node, Json& output) {
    static const std::map<std::string, std::string> alignments{
        {"left", "MiddleLeft"}, {"centre", "MiddleCentre"}, {"right", "MiddleRight"}};
    bool isVertical = TextValue(node, "axis") == "y";
    Json padding = node.value("padding", Json{0, 0, 0, 0});
    Components(output).push_back(
        {{"type", isVertical ? "VerticalGroup" : "HorizontalGroup"},
         {"spacing", node.value("gap", Json(0))},
         {"padding", padding},
         {"controlsWidth", !isVertical},
         {"alignment", isVertical ? "UpperLeft" : alignments.at(TextValue(node, "flow"))}});
}

void Layouts::WriteTweens(const Json& tween, Json& output) {
    // Code starts the tweens that move another node.
    if (tween.contains("of") || tween.contains("events")) return;
    Json commonFields{{"type", "TweenComponent"}, {"seconds", tween.value("time", 0.2)}, {"realTime", true}};
    if (tween.value("leaves", false)) commonFields["closeAutoPlay"] = commonFields["closeReverse"] = true;
    if (tween.contains("delay")) commonFields["delay"] = tween["delay"];
    if (tween.contains("name")) commonFields["autoPlay"] = false; // the window's class starts it
    if (const std::string loop = TextValue(tween, "loop"); !loop.empty()) {
        bool isBackAndForth = loop.starts_with("back and forth");
        commonFields["loops"] = loop.ends_with("once") ? 2 : loop.ends_with("three times") ? 6 : -1;
        commonFields["thereAndBack"] = isBackAndForth;
        commonFields["ease"] = isBackAndForth ? "InOutSine" : "Linear";
    }
    for (auto [key, property] : {std::pair("alpha", "alpha"), {"scale", "scale"}, {"turn", "rotation"}}) {
        if (!tween.contains(key)) continue;
        Json component = commonFields;
        component["property"] = property;
        auto valueAt = [&](int index) {
            double number = tween[key][static_cast<size_t>(index)].get<double>();
            return key == std::string("turn") ? Json{0, 0, -number} : Json{number};
        };
        component["from"] = valueAt(0);
        component["to"] = valueAt(1);
        Components(output).push_back(component);
    }
}

// ---- References to the view classes around a node ----

Json Layouts::HandlerOf(const Json& node, const char* trigger) {
    std::string method = TextValue(node, trigger);
    if (method.empty()) return nullptr;
    Json argument; // the 3 of "ChatIconClick(3)"
    if (size_t parenthesis = method.find('('); parenthesis != std::string::npos && method.ends_with(')')) {
        argument = engine::ParseJson(method.substr(parenthesis + 1, method.size() - parenthesis - 2));
        method.resize(parenthesis);
    }
    const EnclosingView* viewWithoutClass = nullptr;
    for (auto view = enclosingViews_.rbegin(); view != enclosingViews_.rend(); ++view) {
        if (view->type && view->type->record().FindMethod(method))
            return argument.is_null() ? Json(method) : Json{method, argument};
        if (!view->type && !viewWithoutClass) viewWithoutClass = &*view;
    }
    if (viewWithoutClass)
        handlers.insert(viewWithoutClass->name + "." + method);
    else
        AddFault(node, "no class around has the handler \"" + method + "\"");
    return nullptr;
}

// Converts the value of a field that isn't a node. Colours and icons are given by name.
Json Layouts::ConvertValue(const Json& value, const engine::Type& type) const {
    if (value.is_array() && type.kind == engine::Type::Kind::List) {
        Json list = Json::array();
        for (const Json& item : value) list.push_back(ConvertValue(item, *type.element()));
        return list;
    }
    if (!value.is_string()) return value;
    std::string name = value;
    if (type.kind == engine::Type::Kind::Color) return HexColor(name);
    if (type.kind == engine::Type::Kind::Written) {
        for (const std::string& location : {kInterfaceFolder + "Icons/" + name,
                                            kInterfaceFolder + "Sprites/" + name, PictureLocation(name)})
            if (assetExists_(location)) return location;
        return nullptr;
    }
    return value;
}

void Layouts::WriteViewClass(const Json& node, Json& output) {
    const std::string viewName = TextValue(node, "view");
    Json* component = nullptr;
    for (Json& each : Components(output)) // for buttons and lists, the component is there already
        if (each.value("type", "") == viewName) component = &each;
    if (!component) component = &Components(output).emplace_back(Json{{"type", viewName}});
    const engine::RecordType& viewClass = engine::ComponentType::Find(viewName)->record();
    const Json values = node.value("values", Json::object()), refs = node.value("refs", Json::object());
    for (const Json* fields : {&values, &refs})
        for (const auto& [name, value] : fields->items()) {
            const engine::Field* field = viewClass.FindField(name);
            if (!field) {
                AddFault(node, viewName + " has no field \"" + name + "\"");
                continue;
            }
            Json& fieldValue = (*component)[name] =
                fields == &refs ? value : ConvertValue(value, *field->type);
            if (fieldValue.is_null() && !value.is_null())
                AddFault(node, name + ": there is no picture " + value.dump());
        }
}

} // namespace tools
