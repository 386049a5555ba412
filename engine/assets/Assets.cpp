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

std::vector<AssetKind>& Kinds() {
    static std::vector<AssetKind> kinds;
    return kinds;
}

std::string Slashes(std::string_view location) {
    std::string clean(location);
    std::ranges::replace(clean, '\\', '/');
    return clean;
}

// A background thread that reads and parses files, one job after the other.
class Worker {
  public:
    ~Worker() {
        {
            std::lock_guard lock(mutex_);
            ending_ = true;
        }
        wake_.notify_one();
        if (thread_.joinable()) thread_.join();
    }
    void Do(std::function<void()> job) {
        {
            std::lock_guard lock(mutex_);
            jobs_.push_back(std::move(job));
        }
        if (!thread_.joinable()) thread_ = std::thread([this] { Work(); });
        wake_.notify_one();
    }

  private:
    void Work() {
        std::unique_lock lock(mutex_);
        while (true) {
            wake_.wait(lock, [this] { return ending_ || !jobs_.empty(); });
            if (ending_) return;
            auto job = std::move(jobs_.front());
            jobs_.pop_front();
            lock.unlock();
            job();
            lock.lock();
        }
    }

    std::mutex mutex_;
    std::condition_variable wake_;
    std::deque<std::function<void()>> jobs_;
    std::thread thread_;
    bool ending_ = false;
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
    Stack below;
};

// A request after its lookup: a file that is read as one kind of asset, or a part of such a file.
struct Request {
    Stack layer; // the package with the file
    const PackedFile* file = nullptr;
    const AssetKind* kind = nullptr;
    std::string part; // its name in the file; empty = the whole file
};

// All loaded assets.
class Store {
  public:
    Stack package, builtIn; // the topmost packages

    // Looks the location up in the topmost package first. A file that isn't downloaded yet gives way to one
    // in a package below. If there is no such asset, `file` is null and the location is logged once.
    Request Find(const Stack& from, std::string_view asked, std::type_index type) {
        Request wanted;
        if (!from || asked.empty()) return wanted;
        const std::string location = Slashes(asked);
        for (Stack each = from; each; each = each->below) {
            Request found = FindIn(each, location, type);
            if (!found.file) continue;
            const bool isHere = !each->below || each->package->Has(*found.file);
            if (isHere || !wanted.file) wanted = std::move(found);
            if (isHere) break;
        }
        if (!wanted.file && missing_.insert(location.substr(0, location.find('#'))).second)
            Log::Info("there is no such asset: " + std::string(asked));
        return wanted;
    }

    std::shared_ptr<Asset> Loaded(const Request& wanted) const {
        if (!wanted.file) return nullptr;
        auto found = loaded_.find({wanted.layer->package.get(), wanted.file, wanted.kind});
        return found == loaded_.end() ? nullptr : found->second;
    }

    // What the worker thread has read of a file.
    struct Prepared {
        std::string bytes;
        std::shared_ptr<Asset> asset; // null: the main thread must build it from `bytes`
    };
    // Runs on the worker thread.
    std::shared_ptr<Prepared> Prepare(const Request& wanted) {
        auto prepared = std::make_shared<Prepared>();
        if (!wanted.layer->package->Read(*wanted.file, prepared->bytes)) return nullptr;
        if (Time::simulated || !CanReadOnWorker(*wanted.kind)) return prepared;
        std::weak_ptr<Asset>& known = prepared_[{wanted.layer->package.get(), wanted.file, wanted.kind}];
        prepared->asset = known.lock(); // requested again before the first request was done
        if (!prepared->asset) known = prepared->asset = Read(wanted, &prepared->bytes);
        return prepared;
    }

    // Returns the whole file as an asset, from the cache if possible. `prepared` is what the worker thread
    // has already read of the file, or null.
    std::shared_ptr<Asset> Get(const Request& wanted, Prepared* prepared = nullptr) {
        if (!wanted.file) return nullptr;
        if (auto asset = Loaded(wanted)) return asset;
        Key key{wanted.layer->package.get(), wanted.file, wanted.kind};
        const std::string& location = wanted.file->location;
        if (!reading_.insert(key).second) {
            Log::Error(location + ": contains itself");
            return nullptr;
        }
        std::shared_ptr<Asset> asset = prepared && prepared->asset
                                           ? prepared->asset
                                           : Read(wanted, prepared ? &prepared->bytes : nullptr);
        reading_.erase(key);
        if (!asset) return nullptr;
        asset->location = location;
        for (const auto& part : asset->Parts())
            if (part) part->location = location + "#" + part->location;
        for (const std::string& fault : asset->faults) Log::Error(fault);
        return loaded_[key] = asset;
    }

    // Returns the requested part of the file, or the whole file if no part was requested. Null if there is no
    // such part of this type.
    std::shared_ptr<Asset> Pick(const Request& wanted, const std::shared_ptr<Asset>& whole,
                                std::type_index type) {
        if (!whole || wanted.part.empty()) return whole;
        for (const auto& part : whole->Parts()) {
            if (!part || !Is(*part, type)) continue;
            if (part->location == whole->location + "#" + wanted.part) return part;
        }
        return nullptr;
    }

    void UnloadUnused() {
        bool more = true, trees = false;
        while (more) { // an asset may have held the last reference to another one
            more = false;
            for (auto each = loaded_.begin(); each != loaded_.end();) {
                if (each->second.use_count() > 1) {
                    ++each;
                    continue;
                }
                more = true;
                trees = trees || dynamic_cast<ObjectTree*>(each->second.get());
                each = loaded_.erase(each);
            }
        }
        // The objects of a template keep their textures and sounds until the end of the frame, so try again
        // then.
        if (trees) Runtime::Current().Post([this] { UnloadUnused(); });
    }

    static bool Is(const Asset& asset, std::type_index type) {
        return type == typeid(Asset) || type == typeid(asset) ||
               (type == typeid(ObjectTree) && dynamic_cast<const ObjectTree*>(&asset));
    }

  private:
    using Key = std::tuple<const Package*, const PackedFile*, const AssetKind*>;

    static Request FindIn(const Stack& layer, std::string location, std::type_index type) {
        Request wanted{layer, nullptr, nullptr, {}};
        const Package& from = *layer->package;
        if (size_t hash = location.find('#'); hash != std::string::npos) {
            wanted.part = location.substr(hash + 1);
            location.resize(hash);
        }
        if (!wanted.part.empty()) {
            wanted.file = from.Find(location);
            wanted.kind = wanted.file ? KindOf(*wanted.file) : nullptr;
        } else {
            for (const PackedFile* file : Candidates(from, location, type))
                if (const AssetKind* kind = KindFor(*file, type)) {
                    wanted.file = file;
                    wanted.kind = kind;
                    break;
                }
            if (wanted.file && !wanted.file->in.empty()) {
                const std::string& in = wanted.file->in;
                wanted.part = in.substr(in.find('#') + 1);
                wanted.file = from.Find(in.substr(0, in.find('#')));
                wanted.kind = wanted.file ? KindOf(*wanted.file) : nullptr;
            }
        }
        if (!wanted.kind) wanted.file = nullptr;
        return wanted;
    }

    static const AssetKind* KindOf(const PackedFile& file) {
        for (const AssetKind& kind : Kinds())
            if (kind.name == file.type) return &kind;
        return nullptr;
    }

    // Returns the kind whose `read` turns this file into an asset of the requested type, or null if there is
    // none.
    static const AssetKind* KindFor(const PackedFile& file, std::type_index type) {
        if (type == typeid(Asset) || type == typeid(ObjectTree)) return KindOf(file);
        for (const AssetKind& kind : Kinds())
            if (kind.type == type)
                for (const std::string& extension : kind.extensions)
                    if (file.location.ends_with(extension) || (!file.in.empty() && file.type == kind.name))
                        return &kind;
        return nullptr;
    }

    // Returns the files that the location can mean: the exact name first, then the name plus an extension. If
    // there are none, tries other extensions: a texture "a.png" may also be the file "a.jpg".
    static std::vector<const PackedFile*> Candidates(const Package& package, const std::string& location,
                                                     std::type_index type) {
        std::vector<const PackedFile*> files = package.WithoutExtension(location);
        if (const PackedFile* exact = package.Find(location)) files.insert(files.begin(), exact);
        if (!files.empty()) return files;
        for (const AssetKind& kind : Kinds())
            if (kind.type == type)
                for (const std::string& extension : kind.extensions)
                    if (location.ends_with(extension))
                        return package.WithoutExtension(
                            location.substr(0, location.size() - extension.size()));
        return files;
    }

    static std::shared_ptr<Asset> Read(const Request& wanted, std::string* bytes) {
        AssetSource source;
        source.location = wanted.file->location;
        source.sibling = [layer = wanted.layer, from = source.location](std::string_view relative) {
            std::string beside = from.substr(0, from.rfind('/') + 1) + Slashes(relative), found;
            for (const Layer* each = layer.get(); each; each = each->below.get())
                if (const PackedFile* file = each->package->Find(beside);
                    file && each->package->Read(*file, found))
                    break;
            return found;
        };
        try {
            if (bytes)
                source.bytes = std::move(*bytes);
            else if (!wanted.layer->package->Read(*wanted.file, source.bytes))
                throw AssetError("the file can't be read");
            return wanted.kind->read(source);
        } catch (const std::exception& error) {
            std::string what = error.what(); // may begin with a line number
            Log::Error(source.location +
                       (what.find_first_not_of("0123456789") == what.find(':') ? ":" : ": ") + what);
            return wanted.kind->standIn ? wanted.kind->standIn() : nullptr;
        }
    }

    std::map<Key, std::shared_ptr<Asset>> loaded_;
    std::set<Key> reading_;
    std::map<Key, std::weak_ptr<Asset>> prepared_; // used only by the worker thread
    std::set<std::string> missing_;                // logged already

  public:
    Worker worker; // last, so that its thread ends before the members above are destroyed
};

Store& Current() {
    return Runtime::Current().Part<Store>();
}

std::shared_ptr<Asset> LoadFrom(const Stack& layers, std::string_view location, std::type_index type) {
    Request wanted = Current().Find(layers, location, type);
    return Current().Pick(wanted, Current().Get(wanted), type);
}

// Returns the topmost file at this location and the package that lists it, or nulls.
std::pair<const Package*, const PackedFile*> FileAt(std::string_view asked) {
    const std::string location = Slashes(asked);
    for (const Layer* layer = Current().package.get(); layer; layer = layer->below.get()) {
        const Package& package = *layer->package;
        if (const PackedFile* exact = package.Find(location)) return {&package, exact};
        if (auto files = package.WithoutExtension(location); !files.empty()) return {&package, files.front()};
    }
    return {};
}

// Returns null if it can't be read.
Stack Open(const std::string& folder, Stack below = nullptr) {
    auto package = Package::Open(folder);
    return package ? std::make_shared<const Layer>(std::move(package), std::move(below)) : nullptr;
}

std::shared_ptr<Asset> ReadText(const AssetSource& source) {
    auto text = std::make_shared<TextAsset>();
    text->text = source.bytes;
    return text;
}

REGISTER_ASSET(TextAsset, "text", (".json", ".txt", ".csv", ".xml"), ReadText, nullptr)

} // namespace

// ---- Kinds ----

void AssetKind::Register(AssetKind kind) {
    Kinds().push_back(std::move(kind));
}
const std::vector<AssetKind>& AssetKind::All() {
    return Kinds();
}

// ---- Loading ----

void AssetLoad::OnDone(std::function<void(AssetLoad&)> callback) {
    if (done_)
        callback(*this);
    else
        callbacks_.push_back(std::move(callback));
}

bool Assets::Open(const std::string& folder) {
    return bool(Current().package = engine::Open(folder));
}

bool Assets::OpenBuiltIn(const std::string& folder) {
    Current().builtIn = engine::Open(folder);
    if (!Current().builtIn) return false;
    if (auto theme = LoadBuiltIn<TextAsset>("Config/Colors"))
        for (const std::string& fault : DefineColors(theme->text)) Log::Error(theme->location + ":" + fault);
    return true;
}

bool Assets::OpenAll(const std::string& folder) {
    return OpenBuiltIn(folder + "/builtin") && Open(folder);
}

bool AddPackage(const std::string& folder) {
    Store& store = Current();
    const std::string within = folder + "/builtin";
    Stack builtIn = store.builtIn, package = Open(folder, store.package);
    if (std::filesystem::exists(within + "/manifest.json")) builtIn = Open(within, builtIn);
    if (!package || (!builtIn && store.builtIn)) return false;
    store.package = std::move(package);
    store.builtIn = std::move(builtIn);
    return true;
}

std::shared_ptr<Asset> Assets::Load(std::string_view location, std::type_index type) {
    return LoadFrom(Current().package, location, type);
}

std::shared_ptr<Asset> Assets::LoadBuiltIn(std::string_view location, std::type_index type) {
    return LoadFrom(Current().builtIn, location, type);
}

std::shared_ptr<AssetLoad> Assets::LoadAsync(std::string_view location, std::type_index type) {
    auto load = std::make_shared<AssetLoad>();
    Store& store = Current();
    Request wanted = store.Find(store.package, location, type);
    auto known = store.Loaded(wanted);
    auto read = [load, wanted, known, type, &store, &runtime = Runtime::Current()] {
        auto prepared = wanted.file && !known ? store.Prepare(wanted) : nullptr;
        runtime.Post([load, wanted, type, &store, prepared] {
            load->result_ = store.Pick(wanted, store.Get(wanted, prepared.get()), type);
            load->done_ = true;
            auto callbacks = std::move(load->callbacks_);
            for (const auto& callback : callbacks)
                Guarded("a loaded asset", nullptr, [&] { callback(*load); });
        });
    };
    if (Time::simulated)
        read();
    else
        store.worker.Do(read);
    return load;
}

std::vector<std::shared_ptr<Asset>> Assets::LoadSub(std::string_view location, std::type_index type) {
    std::vector<std::shared_ptr<Asset>> found;
    auto whole = Load(location, typeid(Asset));
    if (!whole) return found;
    if (Store::Is(*whole, type)) found.push_back(whole);
    for (const auto& part : whole->Parts())
        if (part && Store::Is(*part, type)) found.push_back(part);
    return found;
}

bool Assets::Exists(std::string_view location) {
    return FileAt(location).second != nullptr;
}

void Assets::UnloadUnused() {
    Current().UnloadUnused();
}

// ---- Scenes ----

Scene* SceneLoad::Result() const {
    if (!World::Exists()) return nullptr;
    for (const auto& scene : World::Current().Scenes())
        if (scene.get() == scene_) return scene_;
    return nullptr;
}

void SceneLoad::Unload() {
    if (!done_) { // still loading: won't appear
        unloaded_ = true;
        return;
    }
    done_ = false;
    Runtime::Current().Post([self = self_.lock()] {
        if (Scene* scene = self->Result()) World::Current().RemoveScene(*scene);
        self->scene_ = nullptr;
        self->done_ = true;
    });
}

std::shared_ptr<SceneLoad> Assets::LoadScene(std::string_view location, bool additive, bool heldBack) {
    auto load = std::make_shared<SceneLoad>();
    load->self_ = load;
    load->heldBack_ = heldBack;
    auto show = [](std::shared_ptr<SceneLoad> scene, std::shared_ptr<AssetLoad> files,
                   bool added) -> Routine {
        co_await files;
        scene->loaded_ = true;
        if (scene->heldBack_) co_await Until([scene] { return !scene->heldBack_ || scene->unloaded_; });
        if (auto tree = files->ResultAs<ObjectTree>(); !scene->unloaded_ && tree && tree->Original()) {
            World& world = World::Current();
            std::string name = tree->location.substr(tree->location.rfind('/') + 1);
            std::vector<Scene*> before;
            for (const auto& each : world.Scenes())
                if (each.get() != &world.KeptScene()) before.push_back(each.get());
            scene->scene_ = &world.AddScene(name.substr(0, name.find('.')));
            if (!added) {
                world.SetActiveScene(*scene->scene_);
                for (Scene* old : before) world.RemoveScene(*old);
            }
            world.InstantiateChildren(tree->Original(), *scene->scene_);
        }
        scene->done_ = true;
        // The scene's own objects may have called `Unload` while they started.
        if (scene->unloaded_ && scene->scene_) scene->Unload();
    };
    Routines::Current().StartFree(show(load, LoadAsync(location, typeid(ObjectTree)), additive));
    return load;
}

// ---- Downloads ----

// Returns the topmost file at exactly this location if it has to be downloaded. Returns null if its content
// is already on disk, in its own package or in one below.
static const PackedFile* MissingAt(std::string_view location) {
    const PackedFile* top = nullptr;
    for (const Layer* layer = Current().package.get(); layer; layer = layer->below.get()) {
        const PackedFile* file = layer->package->Find(location);
        if (!file) continue;
        if (!top) top = file;
        const bool isSame = file == top || (!file->hash.empty() && file->hash == top->hash);
        if (isSame && layer->package->Has(*file)) return nullptr;
    }
    return top;
}

bool Assets::NeedsDownload(std::string_view location) {
    auto [package, file] = FileAt(location);
    return file && MissingAt(file->location);
}

std::shared_ptr<AssetDownload> Assets::DownloadByTags(const std::vector<std::string>& tags) {
    auto download = std::make_shared<AssetDownload>();
    download->self_ = download;
    for (const Layer* layer = Current().package.get(); layer; layer = layer->below.get())
        for (const PackedFile& file : layer->package->Files()) {
            bool asked = std::ranges::any_of(file.tags, [&](const std::string& tag) {
                return std::ranges::find(tags, tag) != tags.end();
            });
            if (!asked || !file.in.empty() || MissingAt(file.location) != &file) continue;
            download->files_.push_back(file.location);
            download->totalBytes_ += file.size;
        }
    if (download->files_.empty()) download->status_ = AssetDownload::Status::Succeeded;
    return download;
}

void AssetDownload::Begin() {
    if (IsBusy()) return;
    status_ = Status::Running;
    std::vector<PackedFile> missing;
    int64_t bytes = 0;
    for (const std::string& location : files_)
        if (const PackedFile* file = MissingAt(location)) {
            missing.push_back(*file);
            bytes += file->size;
        }
    const std::shared_ptr<AssetDownload> me = self_.lock();
    auto fetching = Fetching::Begin(missing, {[me](const std::string& file) {
                                                  if (me->onFile) me->onFile(file);
                                              },
                                              [me](const std::string& file, const std::string& what) {
                                                  if (me->onError) me->onError(file, what);
                                              }});
    auto watch = [](std::shared_ptr<AssetDownload> self, std::shared_ptr<Fetching> files,
                    int64_t before) -> Routine {
        while (files->IsBusy()) {
            co_await NextFrame();
            const int64_t now = before + files->BytesDone();
            if (now == std::exchange(self->currentBytes_, now) || !self->onProgress) continue;
            Guarded("a download's progress", nullptr, [&] { self->onProgress(*self); });
        }
        self->status_ = files->HasAll() ? Status::Succeeded : Status::Failed;
        self->onDone.Raise(*self);
    };
    Routines::Current().StartFree(watch(me, fetching, totalBytes_ - bytes));
}

} // namespace engine
