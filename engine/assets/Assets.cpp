#include "engine/assets/Assets.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <filesystem>
#include <map>
#include <set>
#include <thread>
#include <utility>

#include "engine/assets/AddPackage.h"
#include "engine/assets/Fetching.h"
#include "engine/assets/ObjectTree.h"
#include "engine/assets/Package.h"
#include "engine/base/Guard.h"
#include "engine/base/Log.h"
#include "engine/frame/Runtime.h"
#include "engine/frame/Time.h"
#include "engine/reflect/Json.h"

namespace engine {

namespace {

std::vector<AssetKind>& AssetKinds() {
    static std::vector<AssetKind> kinds;
    return kinds;
}

std::string NormalizeSlashes(std::string_view location) {
    std::string normalizedLocation(location);
    std::ranges::replace(normalizedLocation, '\\', '/');
    return normalizedLocation;
}

// A background thread that reads and parses files, one job after the other.
class Worker {
  public:
    ~Worker() {
        {
            std::lock_guard lock(mutex_);
            isEnding_ = true;
        }
        wakeSignal_.notify_one();
        if (thread_.joinable()) thread_.join();
    }
    void AddJob(std::function<void()> job) {
        {
            std::lock_guard lock(mutex_);
            jobs_.push_back(std::move(job));
        }
        if (!thread_.joinable()) thread_ = std::thread([this] { RunJobs(); });
        wakeSignal_.notify_one();
    }

  private:
    void RunJobs() {
        std::unique_lock lock(mutex_);
        while (true) {
            wakeSignal_.wait(lock, [this] { return isEnding_ || !jobs_.empty(); });
            if (isEnding_) return;
            auto job = std::move(jobs_.front());
            jobs_.pop_front();
            lock.unlock();
            job();
            lock.lock();
        }
    }

    std::mutex mutex_; // for `jobs_` and `isEnding_`
    std::condition_variable wakeSignal_;
    std::deque<std::function<void()>> jobs_;
    std::thread thread_;
    bool isEnding_ = false;
};

// Returns whether assets of this kind need only the file's bytes, no scene objects and no other assets. Then
// the worker thread can build them.
bool CanReadOnWorker(const AssetKind& kind) {
    for (const char* name : {"model", "sprite", "texture", "sound"})
        if (kind.name == name) return true;
    return false;
}

// An open package and the packages below it. Immutable, so that the worker thread can read it, too.
struct Layer;
using Stack = std::shared_ptr<const Layer>;
struct Layer {
    std::shared_ptr<Package> package;
    Stack layerBelow;
};

// A request after its lookup: a file that is read as one kind of asset, or a part of such a file.
struct Request {
    Stack packageLayer; // the package with the file
    const PackedFile* file = nullptr;
    const AssetKind* kind = nullptr;
    std::string partName; // empty = the whole file
};

// All loaded assets.
class Store {
  public:
    Stack topMainLayer, topBuiltInLayer; // the topmost packages

    // Looks the location up in the topmost package first. A file that isn't downloaded yet gives way to one
    // in a package below. If there is no such asset, `file` is null and the location is logged once.
    Request ResolveLocation(const Stack& topLayer, std::string_view requestedLocation, std::type_index type) {
        Request request;
        if (!topLayer || requestedLocation.empty()) return request;
        const std::string location = NormalizeSlashes(requestedLocation);
        for (Stack layer = topLayer; layer; layer = layer->layerBelow) {
            Request found = FindInLayer(layer, location, type);
            if (!found.file) continue;
            const bool isAvailable = !layer->layerBelow || layer->package->Has(*found.file);
            if (isAvailable || !request.file) request = std::move(found);
            if (isAvailable) break;
        }
        if (!request.file && missingLocations_.insert(location.substr(0, location.find('#'))).second)
            Log::Info("there is no such asset: " + std::string(requestedLocation));
        return request;
    }

    std::shared_ptr<Asset> FindLoadedAsset(const Request& request) const {
        if (!request.file) return nullptr;
        auto found = loadedAssets_.find({request.packageLayer->package.get(), request.file, request.kind});
        return found == loadedAssets_.end() ? nullptr : found->second;
    }

    // What the worker thread has read of a file.
    struct PreparedFile {
        std::string bytes;
        std::shared_ptr<Asset> asset; // null: the main thread must build it from `bytes`
    };
    // Runs on the worker thread.
    std::shared_ptr<PreparedFile> PrepareFile(const Request& request) {
        auto preparedFile = std::make_shared<PreparedFile>();
        if (!request.packageLayer->package->Read(*request.file, preparedFile->bytes)) return nullptr;
        if (Time::simulated || !CanReadOnWorker(*request.kind)) return preparedFile;
        std::weak_ptr<Asset>& cachedAsset =
            preparedAssets_[{request.packageLayer->package.get(), request.file, request.kind}];
        preparedFile->asset = cachedAsset.lock(); // requested again before the first request was done
        if (!preparedFile->asset)
            cachedAsset = preparedFile->asset = ReadAsset(request, &preparedFile->bytes);
        return preparedFile;
    }

    // Returns the whole file as an asset, from the cache if possible. `preparedFile` is what the worker
    // thread has already read of the file, or null.
    std::shared_ptr<Asset> LoadFile(const Request& request, PreparedFile* preparedFile = nullptr) {
        if (!request.file) return nullptr;
        if (auto asset = FindLoadedAsset(request)) return asset;
        Key cacheKey{request.packageLayer->package.get(), request.file, request.kind};
        const std::string& location = request.file->location;
        if (!keysBeingRead_.insert(cacheKey).second) {
            Log::Error(location + ": contains itself");
            return nullptr;
        }
        std::shared_ptr<Asset> asset =
            preparedFile && preparedFile->asset
                ? preparedFile->asset
                : ReadAsset(request, preparedFile ? &preparedFile->bytes : nullptr);
        keysBeingRead_.erase(cacheKey);
        if (!asset) return nullptr;
        asset->location = location;
        for (const auto& part : asset->Parts())
            if (part) part->location = location + "#" + part->location;
        for (const std::string& fault : asset->faults) Log::Error(fault);
        return loadedAssets_[cacheKey] = asset;
    }

    // Returns the requested part of the file, or the whole file if no part was requested. Null if there is no
    // such part of this type.
    std::shared_ptr<Asset> PickPart(const Request& request, const std::shared_ptr<Asset>& fileAsset,
                                    std::type_index type) {
        if (!fileAsset || request.partName.empty()) return fileAsset;
        for (const auto& part : fileAsset->Parts()) {
            if (!part || !HasType(*part, type)) continue;
            if (part->location == fileAsset->location + "#" + request.partName) return part;
        }
        return nullptr;
    }

    void UnloadUnused() {
        bool needsAnotherPass = true, hasUnloadedTree = false;
        while (needsAnotherPass) { // an asset may have held the last reference to another one
            needsAnotherPass = false;
            for (auto cacheEntry = loadedAssets_.begin(); cacheEntry != loadedAssets_.end();) {
                if (cacheEntry->second.use_count() > 1) {
                    ++cacheEntry;
                    continue;
                }
                needsAnotherPass = true;
                hasUnloadedTree = hasUnloadedTree || dynamic_cast<ObjectTree*>(cacheEntry->second.get());
                cacheEntry = loadedAssets_.erase(cacheEntry);
            }
        }
        // The objects of a template keep their textures and sounds until the end of the frame, so try again
        // then.
        if (hasUnloadedTree) Runtime::Current().Post([this] { UnloadUnused(); });
    }

    static bool HasType(const Asset& asset, std::type_index type) {
        return type == typeid(Asset) || type == typeid(asset) ||
               (type == typeid(ObjectTree) && dynamic_cast<const ObjectTree*>(&asset));
    }

  private:
    using Key = std::tuple<const Package*, const PackedFile*, const AssetKind*>;

    static Request FindInLayer(const Stack& layer, std::string location, std::type_index type) {
        Request request{layer, nullptr, nullptr, {}};
        const Package& package = *layer->package;
        if (size_t partSeparator = location.find('#'); partSeparator != std::string::npos) {
            request.partName = location.substr(partSeparator + 1);
            location.resize(partSeparator);
        }
        if (!request.partName.empty()) {
            request.file = package.Find(location);
            request.kind = request.file ? KindOf(*request.file) : nullptr;
        } else {
            for (const PackedFile* file : CandidateFiles(package, location, type))
                if (const AssetKind* kind = KindForType(*file, type)) {
                    request.file = file;
                    request.kind = kind;
                    break;
                }
            if (request.file && !request.file->in.empty()) {
                const std::string& partLocation = request.file->in;
                request.partName = partLocation.substr(partLocation.find('#') + 1);
                request.file = package.Find(partLocation.substr(0, partLocation.find('#')));
                request.kind = request.file ? KindOf(*request.file) : nullptr;
            }
        }
        if (!request.kind) request.file = nullptr;
        return request;
    }

    static const AssetKind* KindOf(const PackedFile& file) {
        for (const AssetKind& kind : AssetKinds())
            if (kind.name == file.type) return &kind;
        return nullptr;
    }

    // Returns the kind whose `read` turns this file into an asset of the requested type, or null if there is
    // none.
    static const AssetKind* KindForType(const PackedFile& file, std::type_index type) {
        if (type == typeid(Asset) || type == typeid(ObjectTree)) return KindOf(file);
        for (const AssetKind& kind : AssetKinds())
            if (kind.type == type)
                for (const std::string& extension : kind.extensions)
                    if (file.location.ends_with(extension) || (!file.in.empty() && file.type == kind.name))
                        return &kind;
        return nullptr;
    }

    // Returns the files that the location can mean: the exact name first, then the name plus an extension. If
    // there are none, tries other extensions: a texture "a.png" may also be the file "a.jpg".
    static std::vector<const PackedFile*> CandidateFiles(const Package& package, const std::string& location,
                                                         std::type_index type) {
        std::vector<const PackedFile*> files = package.WithoutExtension(location);
        if (const PackedFile* exactMatch = package.Find(location)) files.insert(files.begin(), exactMatch);
        if (!files.empty()) return files;
        for (const AssetKind& kind : AssetKinds())
            if (kind.type == type)
                for (const std::string& extension : kind.extensions)
                    if (location.ends_with(extension))
                        return package.WithoutExtension(
                            location.substr(0, location.size() - extension.size()));
        return files;
    }

    static std::shared_ptr<Asset> ReadAsset(const Request& request, std::string* bytes) {
        AssetSource source;
        source.location = request.file->location;
        source.sibling = [layer = request.packageLayer,
                          ownLocation = source.location](std::string_view relativePath) {
            std::string location = ownLocation.substr(0, ownLocation.rfind('/') + 1) +
                                   NormalizeSlashes(relativePath),
                        siblingBytes;
            for (const Layer* currentLayer = layer.get(); currentLayer;
                 currentLayer = currentLayer->layerBelow.get())
                if (const PackedFile* file = currentLayer->package->Find(location);
                    file && currentLayer->package->Read(*file, siblingBytes))
                    break;
            return siblingBytes;
        };
        try {
            if (bytes)
                source.bytes = std::move(*bytes);
            else if (!request.packageLayer->package->Read(*request.file, source.bytes))
                throw AssetError("the file can't be read");
            return request.kind->read(source);
        } catch (const std::exception& error) {
            std::string message = error.what(); // may begin with a line number
            Log::Error(source.location +
                       (message.find_first_not_of("0123456789") == message.find(':') ? ":" : ": ") + message);
            return request.kind->standIn ? request.kind->standIn() : nullptr;
        }
    }

    std::map<Key, std::shared_ptr<Asset>> loadedAssets_;
    std::set<Key> keysBeingRead_;
    std::map<Key, std::weak_ptr<Asset>> preparedAssets_; // used only by the worker thread
    std::set<std::string> missingLocations_;             // logged already

  public:
    Worker worker; // last, so that its thread ends before the members above are destroyed
};

Store& CurrentAssetStore() {
    return Runtime::Current().Part<Store>();
}

std::shared_ptr<Asset> LoadFromLayers(const Stack& topLayer, std::string_view location,
                                      std::type_index type) {
    Request request = CurrentAssetStore().ResolveLocation(topLayer, location, type);
    return CurrentAssetStore().PickPart(request, CurrentAssetStore().LoadFile(request), type);
}

// Returns the topmost file at this location and the package that lists it, or nulls.
std::pair<const Package*, const PackedFile*> FindFile(std::string_view requestedLocation) {
    const std::string location = NormalizeSlashes(requestedLocation);
    for (const Layer* layer = CurrentAssetStore().topMainLayer.get(); layer;
         layer = layer->layerBelow.get()) {
        const Package& package = *layer->package;
        if (const PackedFile* exactMatch = package.Find(location)) return {&package, exactMatch};
        if (auto files = package.WithoutExtension(location); !files.empty()) return {&package, files.front()};
    }
    return {};
}

// Returns null if it can't be read.
Stack OpenLayer(const std::string& folder, Stack layerBelow = nullptr) {
    auto package = Package::Open(folder);
    return package ? std::make_shared<const Layer>(std::move(package), std::move(layerBelow)) : nullptr;
}

std::shared_ptr<Asset> ReadText(const AssetSource& source) {
    auto asset = std::make_shared<TextAsset>();
    asset->text = source.bytes;
    return asset;
}

REGISTER_ASSET(TextAsset, "text", (".json", ".txt", ".csv", ".xml"), ReadText, nullptr)

} // namespace

// ---- Kinds ----

void AssetKind::Register(AssetKind kind) {
    AssetKinds().push_back(std::move(kind));
}
const std::vector<AssetKind>& AssetKind::All() {
    return AssetKinds();
}

// ---- Loading ----

void AssetLoad::OnDone(std::function<void(AssetLoad&)> callback) {
    if (isDone_)
        callback(*this);
    else
        doneCallbacks_.push_back(std::move(callback));
}

bool Assets::Open(const std::string& folder) {
    return bool(CurrentAssetStore().topMainLayer = OpenLayer(folder));
}

bool Assets::OpenBuiltIn(const std::string& folder) {
    CurrentAssetStore().topBuiltInLayer = OpenLayer(folder);
    if (!CurrentAssetStore().topBuiltInLayer) return false;
    if (auto colorTheme = LoadBuiltIn<TextAsset>("Config/Colors"))
        for (const std::string& fault : DefineColors(colorTheme->text))
            Log::Error(colorTheme->location + ":" + fault);
    return true;
}

bool Assets::OpenAll(const std::string& folder) {
    return OpenBuiltIn(folder + "/builtin") && Open(folder);
}

bool AddPackage(const std::string& folder) {
    Store& store = CurrentAssetStore();
    const std::string builtInFolder = folder + "/builtin";
    Stack newBuiltInLayer = store.topBuiltInLayer, newMainLayer = OpenLayer(folder, store.topMainLayer);
    if (std::filesystem::exists(builtInFolder + "/manifest.json"))
        newBuiltInLayer = OpenLayer(builtInFolder, newBuiltInLayer);
    if (!newMainLayer || (!newBuiltInLayer && store.topBuiltInLayer)) return false;
    store.topMainLayer = std::move(newMainLayer);
    store.topBuiltInLayer = std::move(newBuiltInLayer);
    return true;
}

std::shared_ptr<Asset> Assets::Load(std::string_view location, std::type_index type) {
    return LoadFromLayers(CurrentAssetStore().topMainLayer, location, type);
}

std::shared_ptr<Asset> Assets::LoadBuiltIn(std::string_view location, std::type_index type) {
    return LoadFromLayers(CurrentAssetStore().topBuiltInLayer, location, type);
}

std::shared_ptr<AssetLoad> Assets::LoadAsync(std::string_view location, std::type_index type) {
    auto load = std::make_shared<AssetLoad>();
    Store& store = CurrentAssetStore();
    Request request = store.ResolveLocation(store.topMainLayer, location, type);
    auto loadedAsset = store.FindLoadedAsset(request);
    auto loadFile = [load, request, loadedAsset, type, &store, &runtime = Runtime::Current()] {
        auto preparedFile = request.file && !loadedAsset ? store.PrepareFile(request) : nullptr;
        runtime.Post([load, request, type, &store, preparedFile] {
            load->result_ = store.PickPart(request, store.LoadFile(request, preparedFile.get()), type);
            load->isDone_ = true;
            auto callbacks = std::move(load->doneCallbacks_);
            for (const auto& callback : callbacks)
                Guarded("a loaded asset", nullptr, [&] { callback(*load); });
        });
    };
    if (Time::simulated)
        loadFile();
    else
        store.worker.AddJob(loadFile);
    return load;
}

std::vector<std::shared_ptr<Asset>> Assets::LoadSub(std::string_view location, std::type_index type) {
    std::vector<std::shared_ptr<Asset>> subAssets;
    auto fileAsset = Load(location, typeid(Asset));
    if (!fileAsset) return subAssets;
    if (Store::HasType(*fileAsset, type)) subAssets.push_back(fileAsset);
    for (const auto& part : fileAsset->Parts())
        if (part && Store::HasType(*part, type)) subAssets.push_back(part);
    return subAssets;
}

bool Assets::Exists(std::string_view location) {
    return FindFile(location).second != nullptr;
}

void Assets::UnloadUnused() {
    CurrentAssetStore().UnloadUnused();
}

// ---- Scenes ----

Scene* SceneLoad::Result() const {
    if (!World::Exists()) return nullptr;
    for (const auto& scene : World::Current().Scenes())
        if (scene.get() == scene_) return scene_;
    return nullptr;
}

void SceneLoad::Unload() {
    if (!isDone_) { // still loading: won't appear
        isUnloadRequested_ = true;
        return;
    }
    isDone_ = false;
    Runtime::Current().Post([self = self_.lock()] {
        if (Scene* scene = self->Result()) World::Current().RemoveScene(*scene);
        self->scene_ = nullptr;
        self->isDone_ = true;
    });
}

std::shared_ptr<SceneLoad> Assets::LoadScene(std::string_view location, bool additive, bool isHeldBack) {
    auto load = std::make_shared<SceneLoad>();
    load->self_ = load;
    load->waitsForShow_ = isHeldBack;
    auto showWhenLoaded = [](std::shared_ptr<SceneLoad> sceneLoad, std::shared_ptr<AssetLoad> assetLoad,
                             bool isAdditive) -> Routine {
        co_await assetLoad;
        sceneLoad->isAssetLoaded_ = true;
        if (sceneLoad->waitsForShow_)
            co_await Until(
                [sceneLoad] { return !sceneLoad->waitsForShow_ || sceneLoad->isUnloadRequested_; });
        if (auto sceneTemplate = assetLoad->ResultAs<ObjectTree>();
            !sceneLoad->isUnloadRequested_ && sceneTemplate && sceneTemplate->Original()) {
            World& world = World::Current();
            std::string fileName = sceneTemplate->location.substr(sceneTemplate->location.rfind('/') + 1);
            std::vector<Scene*> oldScenes;
            for (const auto& each : world.Scenes())
                if (each.get() != &world.KeptScene()) oldScenes.push_back(each.get());
            sceneLoad->scene_ = &world.AddScene(fileName.substr(0, fileName.find('.')));
            if (!isAdditive) {
                world.SetActiveScene(*sceneLoad->scene_);
                for (Scene* oldScene : oldScenes) world.RemoveScene(*oldScene);
            }
            world.InstantiateChildren(sceneTemplate->Original(), *sceneLoad->scene_);
        }
        sceneLoad->isDone_ = true;
        // The scene's own objects may have called `Unload` while they started.
        if (sceneLoad->isUnloadRequested_ && sceneLoad->scene_) sceneLoad->Unload();
    };
    Routines::Current().StartFree(showWhenLoaded(load, LoadAsync(location, typeid(ObjectTree)), additive));
    return load;
}

// ---- Downloads ----

// Returns the topmost file at exactly this location if it has to be downloaded. Returns null if its content
// is already on disk, in its own package or in one below.
static const PackedFile* FindFileToDownload(std::string_view location) {
    const PackedFile* topFile = nullptr;
    for (const Layer* layer = CurrentAssetStore().topMainLayer.get(); layer;
         layer = layer->layerBelow.get()) {
        const PackedFile* file = layer->package->Find(location);
        if (!file) continue;
        if (!topFile) topFile = file;
        const bool hasSameContent = file == topFile || (!file->hash.empty() && file->hash == topFile->hash);
        if (hasSameContent && layer->package->Has(*file)) return nullptr;
    }
    return topFile;
}

bool Assets::NeedsDownload(std::string_view location) {
    auto [package, file] = FindFile(location);
    return file && FindFileToDownload(file->location);
}

std::shared_ptr<AssetDownload> Assets::DownloadByTags(const std::vector<std::string>& tags) {
    auto download = std::make_shared<AssetDownload>();
    download->self_ = download;
    for (const Layer* layer = CurrentAssetStore().topMainLayer.get(); layer; layer = layer->layerBelow.get())
        for (const PackedFile& file : layer->package->Files()) {
            bool isRequested = std::ranges::any_of(file.tags, [&](const std::string& tag) {
                return std::ranges::find(tags, tag) != tags.end();
            });
            if (!isRequested || !file.in.empty() || FindFileToDownload(file.location) != &file) continue;
            download->fileLocations_.push_back(file.location);
            download->totalBytes_ += file.size;
        }
    if (download->fileLocations_.empty()) download->status_ = AssetDownload::Status::Succeeded;
    return download;
}

void AssetDownload::Begin() {
    if (IsBusy()) return;
    status_ = Status::Running;
    std::vector<PackedFile> missingFiles;
    int64_t missingBytes = 0;
    for (const std::string& location : fileLocations_)
        if (const PackedFile* file = FindFileToDownload(location)) {
            missingFiles.push_back(*file);
            missingBytes += file->size;
        }
    const std::shared_ptr<AssetDownload> self = self_.lock();
    auto fetching =
        Fetching::Begin(missingFiles, {[self](const std::string& location) {
                                           if (self->onFile) self->onFile(location);
                                       },
                                       [self](const std::string& location, const std::string& message) {
                                           if (self->onError) self->onError(location, message);
                                       }});
    auto watchProgress = [](std::shared_ptr<AssetDownload> download, std::shared_ptr<Fetching> activeFetching,
                            int64_t bytesOnDisk) -> Routine {
        while (activeFetching->IsBusy()) {
            co_await NextFrame();
            const int64_t downloadedBytes = bytesOnDisk + activeFetching->BytesDone();
            if (downloadedBytes == std::exchange(download->downloadedBytes_, downloadedBytes) ||
                !download->onProgress)
                continue;
            Guarded("a download's progress", nullptr, [&] { download->onProgress(*download); });
        }
        download->status_ = activeFetching->HasAll() ? Status::Succeeded : Status::Failed;
        download->onDone.Raise(*download);
    };
    Routines::Current().StartFree(watchProgress(self, fetching, totalBytes_ - missingBytes));
}

} // namespace engine
