// Window layouts (content/interface/layouts) say what a window holds: named nodes with their places, sprites,
// words and colours. This turns one into a template, so that how a button or a progress bar is drawn stands
// in one place.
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
    // `read` gives the text of a file of content/; `exists` tells whether the package has an asset.
    Layouts(std::function<std::string(const std::string&)> read,
            std::function<bool(const std::string&)> exists);

    // The template of a window. `samples`: with sample entries in its lists, and in one of its states.
    Json Template(const std::string& window, const std::string& state = {}, bool samples = false);
    // Says a sample text, which may have a language key, in other words.
    std::function<std::string(const std::string& sample, const std::string& key)> translate;
    // What a window can look like; first what it is shown in.
    std::vector<std::string> States(const std::string& window);

    // ---- What the templates made so far name and the game hasn't ----
    struct Fault {
        std::string file; // below content/
        int line;
        std::string what;
    };
    std::vector<Fault> faults;             // handlers and fields that the classes around lack
    std::set<std::string> views, handlers; // these wait: their class is still to come

  private:
    struct Owner { // a view class around the node being written
        std::string name;
        const engine::ComponentType* type; // none while the class is still to come
    };

    Json Read(const std::string& window);
    Json Unfold(Json node);
    Json Write(const Json& node, double parentWidth, double parentHeight);

    // Each adds what its kind of node is made of.
    void WriteKind(const Json& node, Json& out);  // what it shows
    void WriteNodes(const Json& node, Json& out); // what hangs below it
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

    Json Handler(const Json& node, const char* when = "do"); // null while nobody can do it
    void Complain(const Json& node, const std::string& what);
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
