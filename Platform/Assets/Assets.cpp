/*
 * Turns paths, bundle entries and raw bytes into assets. `Start` reads and decodes a request on a
 * worker thread; the main thread then takes it through `FinishWithinFrameBudget` and
 * `DependencyWait` to `Finish` and the waiting answers. `LoadNow` and `LoadNowFrom` call `Read`
 * and `Finish` directly instead. Assets of the folder are shared through `sRequested` while they
 * load and through weak references in `sInUse` afterwards, while those from bundles or `Decode`
 * are made anew for each request. `sKept` holds strong references, which keeps unused assets alive
 * within a limit.
 */
#include "Platform/Assets/Assets.h"
#include "Platform/Assets/AssetFiles.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include <filesystem>
#include <list>
#include <shared_mutex>

namespace qd {

// Has no `Finish`, so the object made by `Read` is already the asset.
const AssetKind BYTES_KIND{"file", {".txt", ".json", ".bytes"},
    [](std::string bytes, std::string&) -> Ref<ZelObject> { return New<BytesAsset>(std::move(bytes)); }};
const AssetKind BUNDLE_KIND{"bundle", {".kapsel"},
    [](std::string bytes, std::string& problem) -> Ref<ZelObject> { return Bundle::Open(std::move(bytes), &problem); }};

using AssetSource = std::function<bool(std::string& bytes, std::string& problem)>;

// Bytes of pictures that worker threads have read, but that the main thread hasn't finished yet.
static std::atomic<size_t> sWaiting = 0;

struct AssetRequest {
    // Subtracting here rather than in `Finish` also covers requests that are dropped because
    // nobody wants them. Otherwise `sWaiting` would stay too high and could hold up the workers
    // for good.
    ~AssetRequest() { sWaiting -= Waiting; }

    // Used in error messages, and to find this request when the same file of the assets' folder is requested again.
    std::string Name;
    // Kinds are held by reference and compared by address, so a kind must be a constant that
    // outlives its requests and its entries in `sLoaded`.
    const AssetKind& Kind;
    AssetSource Source;
    // Belongs to the main thread. The worker doesn't touch it, so `Load` can add answers while the
    // file is still being read.
    std::vector<Ref<Assets::Answer>> Answers = {};
    // First what `Kind.Read` has returned, later what `Kind.Finish` makes of it. Null after
    // reading means that it failed.
    Ref<ZelObject> Asset = {};
    std::vector<AssetNeed> Needs = {};
    std::string Problem = {};
    // `Waiting` is the share of this request in `sWaiting`. It stays 0 if reading failed or the
    // kind isn't kept, so the destructor subtracts exactly what was added.
    size_t FileSize = 0, Waiting = 0;
};

// The paths of all files in the assets' folder, by their names in lower case.
static std::map<std::string, std::string, std::less<>> sFiles;
static std::shared_mutex sFilesLock;  // worker threads look for files, too
// Weak references by `KeyOf`, so that this map doesn't keep an asset alive. Entries of deleted
// assets stay until `Remember` tidies up.
static std::map<std::string, WeakRef<ZelObject>> sInUse;
// Requests that `Load` has started and that aren't finished yet, by `KeyOf`. Later calls for the
// same key join them.
static std::map<std::string, std::shared_ptr<AssetRequest>> sRequested;

// The kind is part of the key because one file can be loaded as two kinds, which gives two
// different objects.
static std::string KeyOf(const std::string& file, const AssetKind& kind) { return file + ":" + std::string(kind.Name); }

// ---- One request ----

static void Read(AssetRequest& request) {
    // An exception counts as a broken file: `Asset` stays null, and `Finish` reports the text
    // later on the main thread.
    try {
        std::string bytes;
        if (request.Source(bytes, request.Problem)) {
            request.FileSize = bytes.size();
            request.Asset = request.Kind.Read(std::move(bytes), request.Problem);
        }
    } catch (const std::exception& error) {
        request.Problem = error.what();
    }
}

// ---- Loaded assets ----

struct Loaded {
    std::string Name;
    const AssetKind& Kind;
    WeakRef<ZelObject> Asset;
    size_t FileSize;
};

// A list, since the reference in `Loaded` rules out assignment, which erasing from the middle of a
// vector would need.
static std::list<Loaded> sLoaded;

static void NoteLoaded(const AssetRequest& request) {
    static size_t sTidyAt = 256;
    sLoaded.push_back({request.Name, request.Kind, request.Asset, request.FileSize});
    // Tidies up only after the list has grown well beyond what was left last time, so that adding
    // stays cheap. If 300 entries are left, the next time is at 600; if 100 are left, at 256.
    if (sLoaded.size() < sTidyAt) return;
    std::erase_if(sLoaded, [](const Loaded& loaded) { return !loaded.Asset; });
    sTidyAt = std::max<size_t>(256, sLoaded.size() * 2);
}

std::vector<LoadedAsset> Assets::ListLoaded(const AssetKind& kind) {
    std::vector<LoadedAsset> list;
    for (const Loaded& loaded : sLoaded)
        if (loaded.Asset && &loaded.Kind == &kind)
            list.push_back({loaded.Name, kind.MemorySize ? kind.MemorySize(*loaded.Asset) : loaded.FileSize});
    return list;
}

static std::string_view sFinished;
static size_t sBytesFinished = 0;  // bytes of the assets that were finished in this frame

std::string_view Assets::NameOfFinished() { return sFinished; }

// Must run on the main thread. Returns the asset, or the placeholder after any failure in `Read`
// or `Kind.Finish`; a kind without a placeholder gives null.
static Ref<ZelObject> Finish(AssetRequest& request) {
    struct Naming {  // remembers which asset `Finish` is making, since `Finish` may load another one meanwhile

        ~Naming() { sFinished = Outer; }

        std::string_view Outer;
    } naming{std::exchange(sFinished, request.Name)};

    try {
        if (request.Asset && request.Kind.Finish) request.Asset = request.Kind.Finish(*request.Asset);
    } catch (const std::exception& error) {
        request.Asset = nullptr;
        request.Problem = error.what();
    }
    if (request.Asset) {
        if (request.Kind.MemorySize) {
            // The first bytes of a frame post the reset, so there is nothing to reset in frames
            // that finish nothing.
            if (sBytesFinished == 0) MainThread::Post([] { sBytesFinished = 0; });
            sBytesFinished += request.Kind.MemorySize(*request.Asset);
        }
        NoteLoaded(request);
        // The request gives up its reference, so it doesn't keep the asset alive if it lives
        // longer than the callers need it.
        return std::exchange(request.Asset, nullptr);
    }
    Console::Problem(
        FillPlaceholders("The {0} {1} can't be read: {2}", request.Kind.Name, request.Name, request.Problem));
    return request.Kind.Placeholder ? request.Kind.Placeholder() : nullptr;
}

// Catches exceptions for each answer, so that one failing callback doesn't keep the others from
// getting theirs.
static void Give(const Ref<ZelObject>& asset, const Ref<Assets::Answer>& answer) {
    try {
        answer->Process(asset);
    } catch (const std::exception& error) {
        Console::Write(Console::Level::EXCEPTION, "Assets: " + answer->TextForm() + ": " + error.what());
    }
}

static void GiveAll(const Ref<ZelObject>& asset, AssetRequest& request) {
    for (const auto& answer : std::exchange(request.Answers, {})) Give(asset, answer);
}

// False as well if there are no answers.
static bool IsWanted(const AssetRequest& request) {
    return std::ranges::any_of(request.Answers, [](const auto& answer) { return !answer->IsCallbackTargetDisposed(); });
}

// Holds a request until all assets that it needs are loaded, then finishes it.
class DependencyWait : public ZelObject {
public:
    DependencyWait(std::shared_ptr<AssetRequest> request, void (*finish)(AssetRequest&))
        : mRequest(std::move(request)), mFinish(finish) {}

    void Ask() {
        // An unwanted request loads nothing more but still reaches `mFinish`, which has to remove
        // it from `sRequested`.
        const auto needs = IsWanted(*mRequest) ? std::move(mRequest->Needs) : std::vector<AssetNeed>();
        // With two needs, this makes 3. If both are answered during the loop, 1 is left for the
        // last call below.
        mMissing += needs.size();
        for (const AssetNeed& need : needs)
            Assets::Load(need.Path, *need.Kind, Assets::Answer::Make<&DependencyWait::OnLoaded>(this));
        // `mMissing` is one more than the number of needed assets, and this call subtracts that one. Otherwise, answers
        // that came during the loop above could finish the request too early.
        OnLoaded(nullptr);
    }
private:
    void OnLoaded(Ref<ZelObject> asset) {
        mHeld.push_back(std::move(asset));
        if (--mMissing == 0) mFinish(*mRequest);
    }

    const std::shared_ptr<AssetRequest> mRequest;
    void (*const mFinish)(AssetRequest&);
    // Keeps the needed assets alive until the request is finished. `sInUse` holds them weakly, so
    // `Kind.Finish` might otherwise have to load them again.
    std::vector<Ref<ZelObject>> mHeld;
    size_t mMissing = 1;
};

// Finishes pictures over several frames. Each picture is copied to the graphics device, and too many in one frame would
// delay that frame.
static void FinishWithinFrameBudget(const std::shared_ptr<AssetRequest>& request, void (*finish)(AssetRequest&)) {
    constexpr size_t MAX_BYTES_A_FRAME = 4 << 20;
    // Looks at what is already finished, not at the size of this asset. After 3 MB, another asset
    // of 3 MB still goes through, and the next one waits. So even an asset above the limit gets
    // its turn.
    if (sBytesFinished < MAX_BYTES_A_FRAME) New<DependencyWait>(request, finish)->Ask();
    else MainThread::Post([request, finish] { FinishWithinFrameBudget(request, finish); });
}

// Reads the file on a worker thread, then finishes the asset on the main thread. The workers pause while many pictures
// wait to be finished, since these take up memory twice.
static void Start(const std::shared_ptr<AssetRequest>& request, void (*finish)(AssetRequest&)) {
    constexpr size_t MAX_WAITING_BYTES = 16 << 20;
    Workers::Run([request, finish] {
        // Goes back through the main thread instead of blocking the worker, which stays free for
        // other work. Nothing has been read at this point, so starting over is harmless.
        if (sWaiting > MAX_WAITING_BYTES) return MainThread::Post([request, finish] { Start(request, finish); });
        Read(*request);
        if (request->Asset && request->Kind.IsKept)
            sWaiting += request->Waiting = request->Kind.MemorySize(*request->Asset);
        if (request->Asset && request->Kind.ListNeeds) request->Needs = request->Kind.ListNeeds(*request->Asset);
        // Failed requests take this way too, since the problem is reported and the placeholder
        // made in `Finish`.
        MainThread::Post([request, finish] { FinishWithinFrameBudget(request, finish); });
    });
}

static void FinishAndGive(AssetRequest& request) {
    if (IsWanted(request)) GiveAll(Finish(request), request);
}

// The source holds a `Ref` to the bundle, so the caller may drop its own before the worker has
// read the entry.
static std::shared_ptr<AssetRequest> RequestFrom(
    const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind) {
    const std::string* found = bundle->Find(name);
    if (!found) return nullptr;
    return std::make_shared<AssetRequest>(*found, kind,
        [bundle, found](std::string& bytes, std::string& problem) { return bundle->Read(*found, bytes, &problem); });
}

void Assets::LoadFrom(
    const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind, const Ref<Answer>& answer) {
    const auto request = RequestFrom(bundle, name, kind);
    if (!request) return Give(nullptr, answer);
    request->Answers.push_back(answer);
    Start(request, FinishAndGive);
}

Ref<ZelObject> Assets::LoadNowFrom(const Ref<Bundle>& bundle, std::string_view name, const AssetKind& kind) {
    const auto request = RequestFrom(bundle, name, kind);
    if (!request) return nullptr;
    Read(*request);
    return Finish(*request);
}

// The source moves the bytes out and so works only once. That is enough, because `Start` calls it
// only after the check of `sWaiting` has let the request through.
void Assets::Decode(std::string_view name, std::string bytes, const AssetKind& kind, const Ref<Answer>& answer) {
    Start(std::make_shared<AssetRequest>(
              std::string(name), kind,
              [held = std::move(bytes)](
                  std::string& given, std::string&) mutable { return given = std::move(held), true; },
              std::vector{answer}),
        FinishAndGive);
}

// ---- Unused assets that are kept ----

struct KeptAsset {
    Ref<ZelObject> Asset;
    // Measured once when the asset is added, so that removing it subtracts the same number from
    // `sBytesKept`.
    size_t Bytes;
};

// assets that stay in memory when they aren't used any more; the one that was requested last comes first
static std::list<KeptAsset> sKept;
// `sBytesKept` is the sum of `Bytes` in `sKept`, including assets that are still in use. Each
// change of the list has to update it.
static size_t sMostKept = 0, sBytesKept = 0;

// Removes unused assets until `sKept` takes up no more memory than allowed. Those that were requested the longest ago
// go first.
static void EvictUnusedAssets() {
    for (auto kept = sKept.end(); sBytesKept > sMostKept && kept != sKept.begin();) {
        --kept;
        // Held once means that only `sKept` still has the asset. Removing one that is in use would
        // free no memory. With a limit of 0 the list is emptied anyway, and assets in use live on
        // through their other owners.
        if (sMostKept > 0 && !kept->Asset->GetObjectHeader()->IsHeldOnce()) continue;
        sBytesKept -= kept->Bytes;
        // `erase` returns the entry behind the removed one, and the next `--kept` steps from there
        // to the one before it.
        kept = sKept.erase(kept);
    }
}

// Moves the asset to the front, or adds it there. The caller still holds a reference, so the
// eviction below can't remove this very asset.
static void Keep(const Ref<ZelObject>& asset, const AssetKind& kind) {
    if (!asset || !kind.IsKept || sMostKept == 0) return;
    const auto known = std::ranges::find(sKept, asset, &KeptAsset::Asset);
    if (known != sKept.end()) {
        sKept.splice(sKept.begin(), sKept, known);
    } else {
        sKept.push_front({asset, kind.MemorySize(*asset)});
        sBytesKept += sKept.front().Bytes;
    }
    EvictUnusedAssets();
}

void Assets::KeepUnused(size_t bytes) { sMostKept = bytes, EvictUnusedAssets(); }

// ---- The assets' folder ----

static std::string NormalizedPath(std::string_view path) {
    // Files and requested paths both go through here, so they match: "Assets\UI\Logo.PNG" becomes
    // "ui/logo.png".
    std::string name;
    AppendLower(name, path);
    std::ranges::replace(name, '\\', '/');
    return name.starts_with("assets/") ? name.substr(7) : name;
}

void Assets::SetFolder(const std::string& folder) {
    const std::unique_lock lock(sFilesLock);
    sFiles.clear();
    sInUse.clear();  // the names now stand for files in another folder
    sKept.clear();
    sBytesKept = 0;
    if (folder.empty()) return;
    std::error_code error;
    // An error while moving on ends the search, but files found so far stay available. If two
    // names differ only in case, `emplace` keeps the first.
    for (std::filesystem::recursive_directory_iterator file(folder, error), end; !error && file != end;
        file.increment(error))
        if (file->is_regular_file(error))
            sFiles.emplace(
                NormalizedPath(file->path().lexically_relative(folder).generic_string()), file->path().string());
    if (error) Console::Problem("The folder " + folder + " can't be read: " + error.message());
}

static std::string FileOf(std::string_view path, const AssetKind& kind) {
    const std::string name = NormalizedPath(path);
    const std::shared_lock lock(sFilesLock);
    // An exact match wins, whatever its ending, even one that the kind doesn't list.
    if (const auto file = sFiles.find(name); file != sFiles.end()) return file->second;
    // Looking for the slash too keeps a dot in a folder's name from counting as an ending:
    // "v1.2/readme" stays whole.
    const size_t dot = name.find_last_of("./");
    const std::string bare = dot != std::string::npos && name[dot] == '.' ? name.substr(0, dot) : name;
    // For "list.csv" and `BYTES_KIND`, this tries "list.csv.txt", "list.csv.json" and
    // "list.csv.bytes", then "list.txt" and so on.
    for (const std::string& stem : {name, bare})
        for (std::string_view ending : kind.Endings)
            if (const auto file = sFiles.find(stem + std::string(ending)); file != sFiles.end()) return file->second;
    return {};
}

std::string Assets::FindFile(std::string_view path, const AssetKind& kind) { return FileOf(path, kind); }

// Reads the file anew on each call and touches no state of the main thread. `FileOf` releases the
// lock before the reading starts.
bool ReadAssetBytes(std::string_view path, const AssetKind& kind, std::string& bytes) {
    const std::string file = FileOf(path, kind);
    return !file.empty() && ReadFile(file, bytes);
}

// Finding an asset counts as a request, so it also moves to the front of `sKept`.
static Ref<ZelObject> FindInUse(const std::string& key, const AssetKind& kind) {
    const auto found = sInUse.find(key);
    Ref<ZelObject> asset = found == sInUse.end() ? nullptr : found->second.Get();
    Keep(asset, kind);
    return asset;
}

// Placeholders are remembered too, so a broken file isn't read and reported again while its
// placeholder is in use.
static void Remember(const std::string& key, const Ref<ZelObject>& asset, const AssetKind& kind) {
    static size_t sTidyAt = 64;
    if (!asset) return;
    Keep(asset, kind);
    sInUse[key] = asset;
    if (sInUse.size() < sTidyAt) return;
    std::erase_if(sInUse, [](const auto& entry) { return !entry.second; });
    sTidyAt = std::max<size_t>(64, sInUse.size() * 2);
}

static std::shared_ptr<AssetRequest> RequestFor(const std::string& file, const AssetKind& kind) {
    return std::make_shared<AssetRequest>(
        file, kind, [file](std::string& bytes, std::string& problem) { return ReadFile(file, bytes, &problem); });
}

// Doesn't wait for a running `Load` of the same file but reads it itself. That `Load` then finds
// this asset and gives it to its callers.
Ref<ZelObject> Assets::LoadNow(std::string_view path, const AssetKind& kind) {
    const std::string file = FindFile(path, kind), key = KeyOf(file, kind);
    if (file.empty()) return nullptr;
    if (Ref<ZelObject> asset = FindInUse(key, kind)) return asset;
    const auto request = RequestFor(file, kind);
    Read(*request);
    Ref<ZelObject> asset = Finish(*request);
    Remember(key, asset, kind);
    return asset;
}

// Searches `sLoaded` and then `sFiles` from start to end, so it is slow for frequent calls. Assets
// from bundles are noted under names that normally aren't paths in `sFiles`, which gives an empty
// result.
std::string Assets::NameOf(const ZelObject& asset, const AssetKind& kind) {
    const auto loaded = std::ranges::find_if(
        sLoaded, [&](const Loaded& each) { return &each.Kind == &kind && each.Asset.Get() == &asset; });
    if (loaded == sLoaded.end()) return {};
    const std::shared_lock lock(sFilesLock);
    const auto file = std::ranges::find_if(sFiles, [&](const auto& each) { return each.second == loaded->Name; });
    return file == sFiles.end() ? std::string() : file->first;
}

void Assets::Load(std::string_view path, const AssetKind& kind, const Ref<Answer>& answer) {
    const std::string file = FindFile(path, kind), key = KeyOf(file, kind);
    if (file.empty()) return Give(nullptr, answer);
    if (const Ref<ZelObject> asset = FindInUse(key, kind)) return Give(asset, answer);
    auto& request = sRequested[key];
    if (request) return request->Answers.push_back(answer);
    request = RequestFor(file, kind);
    request->Answers.push_back(answer);
    Start(request, [](AssetRequest& done) {
        // `finish` is a plain function pointer and can't capture the key. It is built again from
        // `Name`, which therefore has to be the full path that `RequestFor` was given.
        const std::string doneKey = KeyOf(done.Name, done.Kind);
        // the request is removed before the callers get their answers, since they may request the asset again
        sRequested.erase(doneKey);
        if (!IsWanted(done)) return;
        // `LoadNow` may have made the asset in the meantime. Using that one keeps a single object
        // for the file, and the newly read data is dropped.
        Ref<ZelObject> asset = FindInUse(doneKey, done.Kind);
        if (!asset) Remember(doneKey, asset = Finish(done), done.Kind);
        GiveAll(asset, done);
    });
}

}  // namespace qd
