// Loads assets by location from the package that tools/pack builds from content/.
//
// A location is a path such as "Assets/HotRes/UI/HunterMainUI". Backslashes count as slashes. The extension
// may be left out: an exact match comes first, then the first file with that name and a fitting kind.
// Locations are looked up only in the package's manifest, so none can lead outside the package.
//
// Assets are shared pointers. `UnloadUnused` frees those that nothing else refers to; copies made from a
// template stay usable without the template. Loading a missing asset, or one of another kind, returns null
// and logs it once. Nothing is thrown.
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
    std::string location; // empty for assets that are created at runtime
    // Mistakes in a file that can be used nevertheless, each with its line. tools/pack refuses such a file.
    std::vector<std::string> faults;
    // The other assets in the same file, for `LoadSub`: the clips and meshes of a model, the sprites of an
    // atlas. Their `location` is only their name in the file; loading turns it into "file#name".
    virtual std::vector<std::shared_ptr<Asset>> Parts() const { return {}; }
};

// Thrown for a damaged file, with a text that says what is wrong. tools/pack refuses the file; the running
// game shows a stand-in, if this kind of asset has one.
class AssetError : public std::runtime_error {
  public:
    using std::runtime_error::runtime_error;
};

// What `AssetKind::read` gets.
struct AssetSource {
    std::string location;
    std::string bytes;
    // Returns the bytes of another file, relative to this one's folder, such as a model's texture. Empty if
    // it doesn't exist.
    std::function<std::string(std::string_view relativePath)> sibling;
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

// An asynchronous load. It never completes inside the call that started it. Loads complete in the order in
// which they were started.
class AssetLoad {
  public:
    bool IsBusy() const { return !isDone_; }
    std::shared_ptr<Asset> Result() const { return result_; } // null while busy, missing or of another kind
    template <class T>
    std::shared_ptr<T> ResultAs() const {
        return std::dynamic_pointer_cast<T>(result_);
    }
    void OnDone(std::function<void(AssetLoad&)> callback); // called at once if already done

  private:
    friend class Assets;
    bool isDone_ = false;
    std::shared_ptr<Asset> result_;
    std::vector<std::function<void(AssetLoad&)>> doneCallbacks_;
};

class Scene;

// A scene being loaded. When it isn't busy any more, its objects exist and their first callbacks have run.
class SceneLoad {
  public:
    bool IsBusy() const { return !isDone_; }
    float Progress() const { return isDone_ ? 1.0f : isAssetLoaded_ ? 0.9f : 0.0f; }
    // Makes a scene appear that was loaded with `isHeldBack`.
    void Show() { waitsForShow_ = false; }
    Scene* Result() const; // null if missing or unloaded
    // Removes the scene in the next frame. If it is still loading, it never appears. `IsBusy` returns true
    // until this is done.
    void Unload();

  private:
    friend class Assets;
    bool isDone_ = false, isAssetLoaded_ = false, waitsForShow_ = false, isUnloadRequested_ = false;
    Scene* scene_ = nullptr;
    std::weak_ptr<SceneLoad> self_;
};

// Downloads the files with certain tags that aren't on disk yet. Files that are shipped with the game never
// need to be downloaded.
class AssetDownload {
  public:
    enum class Status { Waiting, Running, Succeeded, Failed };

    Status State() const { return status_; }
    bool IsBusy() const { return status_ == Status::Running; }
    int FileCount() const { return static_cast<int>(fileLocations_.size()); }
    int64_t TotalBytes() const { return totalBytes_; }
    int64_t CurrentBytes() const { return downloadedBytes_; }
    void Begin(); // can be repeated after a failure; completes in a later frame

    std::function<void(AssetDownload&)> onProgress;
    std::function<void(const std::string& file)> onFile;
    std::function<void(const std::string& file, const std::string& message)> onError;
    Event<AssetDownload&> onDone; // raised when the download has ended, successful or not

  private:
    friend class Assets;
    Status status_ = Status::Waiting;
    std::vector<std::string> fileLocations_;
    int64_t totalBytes_ = 0, downloadedBytes_ = 0;
    std::weak_ptr<AssetDownload> self_;
};

class Assets {
  public:
    // Opens a package folder with its "manifest.json". Returns false and logs an error if that can't be read.
    static bool Open(const std::string& folder);
    static bool OpenBuiltIn(const std::string& folder);
    // Opens the folder as the main package, and its subfolder "builtin" as the built-in resources.
    static bool OpenAll(const std::string& folder);

    template <class T>
    static std::shared_ptr<T> Load(std::string_view location) {
        return std::dynamic_pointer_cast<T>(Load(location, typeid(T)));
    }
    template <class T>
    static std::shared_ptr<AssetLoad> LoadAsync(std::string_view location) {
        return LoadAsync(location, typeid(T));
    }
    // Returns all assets of one kind in the file at this location: the sprites of an atlas, the clips of a
    // model.
    template <class T>
    static std::vector<std::shared_ptr<T>> LoadSub(std::string_view location) {
        std::vector<std::shared_ptr<T>> found;
        for (const auto& part : LoadSub(location, typeid(T)))
            found.push_back(std::static_pointer_cast<T>(part));
        return found;
    }
    // Built-in resources are a package of their own, which is available before the main one is opened.
    template <class T>
    static std::shared_ptr<T> LoadBuiltIn(std::string_view location) {
        return std::dynamic_pointer_cast<T>(LoadBuiltIn(location, typeid(T)));
    }

    static bool Exists(std::string_view location);
    static void UnloadUnused();

    // A scene is a template; the children of its top node become root objects. Without `additive` it replaces
    // all other scenes. With `isHeldBack` it doesn't appear until `SceneLoad::Show` is called.
    static std::shared_ptr<SceneLoad> LoadScene(std::string_view location, bool additive,
                                                bool isHeldBack = false);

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
        static const TextAccess textAccess{
            [](void* field, std::string_view location) {
                auto& asset = *static_cast<std::shared_ptr<T>*>(field);
                asset = location.empty() ? nullptr : Assets::Load<T>(location);
                return location.empty() || asset;
            },
            [](const void* field) {
                const auto& asset = *static_cast<const std::shared_ptr<T>*>(field);
                return asset ? asset->location : std::string();
            },
        };
        Type type = BasicType<std::shared_ptr<T>>(Type::Kind::Written, ReadableName(typeid(T).name()));
        type.text = &textAccess;
        return type;
    }
};

} // namespace engine
