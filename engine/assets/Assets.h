// What the game shows and reads: loaded by location from the package that tools/pack makes of content/.
//
// A location is a path such as "Assets/HotRes/UI/HunterMainUI". Back-slashes count as slashes, and the
// extension may be missing: the exact name goes first, then the first file of that name whose kind fits.
// Locations resolve only through the package's own list, so no location leads outside.
//
// Handles are shared pointers. What no handle holds goes with the next `UnloadUnused`; copies made of a
// template stay usable without it. A missing asset or one of another kind gives none and one log line, never
// an error.
#pragma once

#include <functional>
#include <memory>
#include <stdexcept>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "engine/base/Event.h"
#include "engine/reflect/Type.h"

namespace engine {

class Asset {
  public:
    virtual ~Asset() = default;
    std::string location; // empty for assets made while running
    // What is wrong in a file that can be used all the same, each with its line. The package tool refuses it.
    std::vector<std::string> faults;
    // What else the file holds, for `LoadSub`: the clips and meshes of a model, the sprites of an atlas. Each
    // bears its name in the file as its location until the package makes "file#name" of it.
    virtual std::vector<std::shared_ptr<Asset>> Parts() const { return {}; }
};

// A file is damaged: says what is wrong in it. The package tool refuses it; the running game shows a
// stand-in.
class AssetError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// What a reader of some kind of asset gets to see.
struct AssetSource {
    std::string location;
    std::string bytes;
    // The bytes of a file beside this one (a model's texture, say); empty when it isn't there.
    std::function<std::string(std::string_view relative)> sibling;
};

struct AssetKind {
    std::string name;                    // "texture", "sound" …
    std::vector<std::string> extensions; // ".png" …
    std::type_index type;
    std::shared_ptr<Asset> (*read)(const AssetSource&); // throws AssetError
    std::shared_ptr<Asset> (*standIn)();                // shown for a damaged file; may be null

    static void Register(AssetKind kind);
    static const std::vector<AssetKind>& All();
};

// In a .cpp file: REGISTER_ASSET(Texture, "texture", (".png", ".jpg"), ReadTexture, MakeMissingTexture)
#define ENGINE_LIST(...) {__VA_ARGS__}
#define REGISTER_ASSET(TYPE, NAME, EXTENSIONS, READ, STAND_IN)                                               \
    [[maybe_unused]] static const bool registeredAsset##TYPE =                                               \
        (engine::AssetKind::Register({NAME, ENGINE_LIST EXTENSIONS, typeid(TYPE), READ, STAND_IN}), true);

// A load under way. It never answers inside the call that began it; loads answer in the order in which they
// began.
class AssetLoad {
  public:
    bool IsBusy() const { return !done_; }
    std::shared_ptr<Asset> Result() const { return result_; } // none while busy, missing or of another kind
    template <class T>
    std::shared_ptr<T> ResultAs() const {
        return std::dynamic_pointer_cast<T>(result_);
    }
    void OnDone(std::function<void(AssetLoad&)> callback); // at once when it is done already

  private:
    friend class Assets;
    bool done_ = false;
    std::shared_ptr<Asset> result_;
    std::vector<std::function<void(AssetLoad&)>> callbacks_;
};

class Scene;

// A scene being loaded. Its objects are there, and their first callbacks have run, when it is no longer busy.
class SceneLoad {
  public:
    bool IsBusy() const { return !done_; }
    float Progress() const { return done_ ? 1.0f : loaded_ ? 0.9f : 0.0f; }
    // Lets a scene that was begun held back appear.
    void Show() { held_ = false; }
    Scene* Result() const; // null when it is missing, or gone again
    void Unload();         // in the next frame, or instead of appearing; busy until then

  private:
    friend class Assets;
    bool done_ = false, loaded_ = false, held_ = false, left_ = false;
    Scene* scene_ = nullptr;
    std::weak_ptr<SceneLoad> self_;
};

// Fetches the files with some tags that are not here yet. What is shipped with the game never needs it.
class AssetDownload {
  public:
    enum class Status { Waiting, Running, Succeeded, Failed };

    Status State() const { return status_; }
    bool IsBusy() const { return status_ == Status::Running; }
    int FileCount() const { return static_cast<int>(files_.size()); }
    int64_t TotalBytes() const { return totalBytes_; }
    int64_t CurrentBytes() const { return currentBytes_; }
    void Begin(); // again after a failure; answers in a later frame

    std::function<void(AssetDownload&)> onProgress;
    std::function<void(const std::string& file)> onFile;
    std::function<void(const std::string& file, const std::string& what)> onError;
    Event<AssetDownload&> onDone; // after each run, whether it has all files or not

  private:
    friend class Assets;
    Status status_ = Status::Waiting;
    std::vector<std::string> files_;
    int64_t totalBytes_ = 0, currentBytes_ = 0;
    std::weak_ptr<AssetDownload> self_;
};

class Assets {
  public:
    // Opens the folder of a package, whose list is "manifest.json". False, with a log line, when it can't be
    // read.
    static bool Open(const std::string& folder);
    static bool OpenBuiltIn(const std::string& folder);
    static bool OpenAll(const std::string& folder); // both; what is built in lies in the package's "builtin"

    template <class T>
    static std::shared_ptr<T> Load(std::string_view location) {
        return std::dynamic_pointer_cast<T>(Load(location, typeid(T)));
    }
    template <class T>
    static std::shared_ptr<AssetLoad> LoadAsync(std::string_view location) {
        return LoadAsync(location, typeid(T));
    }
    // Everything that the file at this location holds of one kind: the sprites of an atlas, the clips of a
    // model.
    template <class T>
    static std::vector<std::shared_ptr<T>> LoadSub(std::string_view location) {
        std::vector<std::shared_ptr<T>> found;
        for (const auto& part : LoadSub(location, typeid(T)))
            found.push_back(std::static_pointer_cast<T>(part));
        return found;
    }
    // Built-in resources lie beside the package and are there before it is opened.
    template <class T>
    static std::shared_ptr<T> LoadBuiltIn(std::string_view location) {
        return std::dynamic_pointer_cast<T>(LoadBuiltIn(location, typeid(T)));
    }

    static bool Exists(std::string_view location);
    static void UnloadUnused();

    // A scene is a template whose top node's children become root objects. Unless it is added, it takes the
    // place of all others. Held back, it waits ready for `Show`.
    static std::shared_ptr<SceneLoad> LoadScene(std::string_view location, bool additive,
                                                bool heldBack = false);

    static bool NeedsDownload(std::string_view location);
    static std::shared_ptr<AssetDownload> DownloadByTags(const std::vector<std::string>& tags);

    static std::shared_ptr<Asset> Load(std::string_view location, std::type_index type);
    static std::shared_ptr<AssetLoad> LoadAsync(std::string_view location, std::type_index type);
    static std::vector<std::shared_ptr<Asset>> LoadSub(std::string_view location, std::type_index type);
    static std::shared_ptr<Asset> LoadBuiltIn(std::string_view location, std::type_index type);
};

// A text file: levels, tables, languages.
class TextAsset : public Asset {
  public:
    std::string text;
};

// Asset fields of components are written as locations in templates.
template <class T>
    requires std::derived_from<T, Asset>
struct TypeMaker<std::shared_ptr<T>> {
    static Type Make() {
        static const TextAccess access{
            [](void* field, std::string_view location) {
                auto& handle = *static_cast<std::shared_ptr<T>*>(field);
                handle = location.empty() ? nullptr : Assets::Load<T>(location);
                return location.empty() || handle;
            },
            [](const void* field) {
                const auto& handle = *static_cast<const std::shared_ptr<T>*>(field);
                return handle ? handle->location : std::string();
            },
        };
        Type type = BasicType<std::shared_ptr<T>>(Type::Kind::Written, ReadableName(typeid(T).name()));
        type.text = &access;
        return type;
    }
};

} // namespace engine
