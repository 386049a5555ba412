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
    // `read` returns the text of a file of content/; `exists` returns whether the package has an asset.
    Layouts(std::function<std::string(const std::string&)> read,
            std::function<bool(const std::string&)> exists);

    // Returns the template of a window, in one of its `States`; empty = as the file describes it. `samples`
    // adds sample rows to its lists.
    Json Template(const std::string& window, const std::string& state = {}, bool samples = false);
    // Translates sample texts, if set. `key` is the text's language key; empty = it has none.
    std::function<std::string(const std::string& sample, const std::string& key)> translate;
    // Returns the names of a window's states. The first one is the state that the file describes.
    std::vector<std::string> States(const std::string& window);

    // ---- Missing code, collected over all calls of `Template` ----
    struct Fault {
        std::string file; // below content/
        int line;
        std::string what;
    };
    std::vector<Fault> faults;             // handlers and fields that a view class lacks
    std::set<std::string> views, handlers; // view classes that aren't written yet, and their handlers

  private:
    struct Owner { // the view class of the current node or of one above it
        std::string name;
        const engine::ComponentType* type; // null if the class isn't written yet
    };

    Json Read(const std::string& window);
    Json Unfold(Json node); // replaces each "use" by a copy of the piece with that name
    Json Write(const Json& node, double parentWidth, double parentHeight);

    // Each adds components or children to `out`.
    void WriteKind(const Json& node, Json& out);  // by the node's kind
    void WriteNodes(const Json& node, Json& out); // the node's children
    void WriteImage(const Json& node, Json& out);
    void WriteCut(const Json& node, Json& out);
    void WriteRaw(const Json& node, Json& out);
    void WriteText(const Json& node, Json& out);
    void WriteButton(const Json& node, Json& out);
    void WriteSlider(const Json& node, Json& out);
    void WriteToggle(const Json& node, Json& out);
    void WriteInput(const Json& node, Json& out);
    void WriteScroll(const Json& node, Json& out);
    void WriteRows(const Json& scroll, const Json& node, Json& out);
    void WriteLine(const Json& node, const std::string& axis, Json& out);
    void WriteFlow(const Json& node, Json& out);
    void WriteTweens(const Json& tween, Json& out);
    void WriteView(const Json& node, Json& out);

    Json Handler(const Json& node, const char* when = "do"); // null if no view class has it
    void AddFault(const Json& node, const std::string& what);
    std::string Color(const std::string& name, double alpha = 1) const;
    std::string SpriteAt(const Json& node) const;
    std::string Picture(const std::string& name) const;
    Json Value(const Json& value, const engine::Type& type) const;

    std::function<std::string(const std::string&)> read_;
    std::function<bool(const std::string&)> exists_;
    Json shared_, colors_;
    std::map<std::string, Json> pieces_;
    std::vector<Owner> owners_;
    bool samples_ = false;
};

} // namespace tools
