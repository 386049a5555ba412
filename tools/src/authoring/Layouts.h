// Turns window layouts (content/interface/layouts) into templates. A layout lists the nodes of a window with
// their positions, sprites, texts and colours; the README in that folder explains the fields. Which
// components make up a button or a progress bar is defined only here.
#pragma once

#include <functional>
#include <map>
#include <set>
#include <string>
#include <vector>

#include "engine/reflect/Json.h"

#include <nlohmann/json.hpp>

namespace engine {
struct ComponentType;
}

namespace tools {

using engine::Json;

class Layouts {
  public:
    // `readFile` returns the text of a file of content/; `assetExists` returns whether the package has an
    // asset.
    Layouts(std::function<std::string(const std::string&)> readFile,
            std::function<bool(const std::string&)> assetExists);

    // Returns the template of a window, in one of its `States`; empty = as the file describes it.
    // `addsSampleRows` adds sample rows to its lists.
    Json Template(const std::string& window, const std::string& state = {}, bool addsSampleRows = false);
    // Translates sample texts, if set. `key` is the text's language key; empty = it has none.
    std::function<std::string(const std::string& sample, const std::string& key)> translate;
    // Returns the names of a window's states. The first one is the state that the file describes.
    std::vector<std::string> States(const std::string& window);

    // ---- Missing code, collected over all calls of `Template` ----
    struct Fault {
        std::string file; // below content/
        int line;
        std::string message;
    };
    std::vector<Fault> faults;             // handlers and fields that a view class lacks
    std::set<std::string> views, handlers; // view classes that aren't written yet, and their handlers

  private:
    struct EnclosingView { // the view class of the current node or of one above it
        std::string name;
        const engine::ComponentType* type; // null if the class isn't written yet
    };

    Json ReadLayout(const std::string& window);
    Json ExpandPieces(Json node); // replaces each "use" by a copy of the piece with that name
    Json WriteNode(const Json& node, double parentWidth, double parentHeight);

    // Each adds components or children to `output`.
    void WriteNodeComponents(const Json& node, Json& output);
    void WriteChildren(const Json& node, Json& output);
    void WriteImage(const Json& node, Json& output);
    void WriteCutMask(const Json& node, Json& output);
    void WriteRawImage(const Json& node, Json& output);
    void WriteText(const Json& node, Json& output);
    void WriteButton(const Json& node, Json& output);
    void WriteSlider(const Json& node, Json& output);
    void WriteToggle(const Json& node, Json& output);
    void WriteInputField(const Json& node, Json& output);
    void WriteScrollArea(const Json& node, Json& output);
    void WriteRowGroup(const Json& scrollArea, const Json& node, Json& output);
    void WriteLineGroup(const Json& node, const std::string& axis, Json& output);
    void WriteFlowGroup(const Json& node, Json& output);
    void WriteTweens(const Json& tween, Json& output);
    void WriteViewClass(const Json& node, Json& output);

    Json HandlerOf(const Json& node, const char* trigger = "do"); // null if no view class has it
    void AddFault(const Json& node, const std::string& message);
    std::string HexColor(const std::string& name, double alpha = 1) const;
    std::string SpriteLocation(const Json& node) const;
    std::string PictureLocation(const std::string& name) const;
    Json ConvertValue(const Json& value, const engine::Type& type) const;

    std::function<std::string(const std::string&)> readFile_;
    std::function<bool(const std::string&)> assetExists_;
    Json sharedLayout_, colorsByName_;
    std::map<std::string, Json> pieces_; // parts that several nodes use, by name
    std::vector<EnclosingView> enclosingViews_;
    bool includesSamples_ = false;
};

} // namespace tools
