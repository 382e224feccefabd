/*
 * Answers requests for assets by address, from memory where possible. Load looks in the caches and
 * the preload bundle, and otherwise files a request that callers of the same address share. Update
 * then sorts the waiting requests and Route sends each one to a bundle download, a pack of text
 * documents or the built-in files. These paths meet again in Finish and Fail, which tell the
 * callers and take the request out of mPendingSearch. With a content server, other requests wait
 * until the two manifest files and then the preload bundle have arrived.
 */
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/BundleLoader.h"
#include "Lib/Core/Data/GameAssetReference.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Templates/Template.h"
#include <malloc.h>

namespace qd {

DESCRIBE(GameAssetReference)

using namespace ContentAddress;
static constexpr Logger log = Log::GetLoggerForClass<DataManager>();
constexpr double TIME_TO_KEEP_IN_CACHE_HARD = 30, PACK_IDLE_SECONDS = 7;

// ---- Requests ----

// Definitions are loaded first, then small pictures, then the rest, each group in the order of this list.
static int CalcRequestPriority(std::string_view url) {
    // The first part found in the address decides its place, from 0 to 8, and 9 stands for no
    // match. The comparison is case-sensitive. "GameAssets/Ships/Lance.moldex" contains "Ship", so
    // its place is 1 and its priority 21. With "mips" in the address it would be 11, and with
    // "descriptors" 1.
    static constexpr std::string_view SORT_PRIORITY[] = {
        "fxsystem", "Ship", "Planets", "background", "module", "UIComponent", "bonusnode", "component", "Audio"};
    const auto has = [&](std::string_view part) { return url.find(part) != std::string_view::npos; };
    const auto place = static_cast<int>(std::ranges::find_if(SORT_PRIORITY, has) - SORT_PRIORITY);
    if (has("descriptors")) return place;
    return place + (has("mips") ? 10 : 20);
}

// A null callback is skipped, because onError is optional. A standard exception is logged here so
// that it can't stop the loops that tell the other callers or route the other requests.
static void Tell(std::string_view url, const auto& call, const auto& value) {
    try {
        if (call) call->Process(value);
    } catch (const std::exception& error) {
        log.Remote("CRITICAL.DataManager.Load", "The callback for ", url, " failed: ", error);
    }
}

DataManager::DataManager() : mBundles(New<BundleLoader>()) {}

DataManager::~DataManager() = default;

void DataManager::Init(std::string_view basePath) {
    // A base path without "://" is a plain folder. Then no manifest is downloaded, and Route uses
    // just the packs and the built-in files. For a server the path must end in "/", because its
    // last character is cut off below.
    mHttpRequests = basePath.find("://") != std::string_view::npos;
    if (!mHttpRequests) return;
    // The address of a bundle begins with the base path, but with "_" in place of the last "/".
    mBundles->SetPrefix(std::string(basePath.substr(0, basePath.size() - 1)) + "_");
    // The flag is cleared again on success and on failure, so a later Init starts a new download,
    // but two can't overlap.
    if (!mManifestDownloadStarted) StartManifestDownload();
}

void DataManager::Load(std::string_view url, Ref<LoadedCall> onLoaded, Ref<ErrorCall> onError) {
    // An override is followed once; the new address isn't looked up again. From here on the new
    // address counts for the cache, for the request and for the text that onError gets.
    if (const auto other = mDataOverrides.find(url); other != mDataOverrides.end()) {
        log.Info("Dialog Override: ", url, " -> ", other->second);
        url = other->second;
    }
    const ResourceType type = GetResourceType(url);
    Ref<ZelObject> asset = FindInCache(url, type);
    if (!asset) asset = FindPreloaded(url, type);
    if (asset) {
        log.Info("Loaded from Cache: ", url);
        return Tell(url, onLoaded, asset);
    }
    // The entry is null if nobody waits for this address yet. Later callers join the same request,
    // so the file is loaded once for all of them. The key is the address exactly as written: two
    // spellings that differ in case make two requests, although they share one cache entry.
    Ref<URLRequest>& request = mPendingSearch[std::string(url)];
    if (!request) {
        request = New<URLRequest>();
        request->Url = url;
        request->Type = type;
        request->Priority = CalcRequestPriority(url);
        mPendingRequests.push_back(request);
    }
    request->Callers.push_back({std::move(onLoaded), std::move(onError)});
}

// Comparing the address isn't enough. After Reset, the same address may have a new request while
// the answer to the old one is still on its way, and that late answer must not end the new
// request.
bool DataManager::IsAwaited(const URLRequest& request) const {
    const auto pending = mPendingSearch.find(request.Url);
    return pending != mPendingSearch.end() && pending->second.Get() == &request;
}

void DataManager::Finish(URLRequest& request, const Ref<ZelObject>& asset) {
    // The entry in mPendingSearch may be the last reference to the request, so this one keeps it
    // alive until the method returns.
    const Ref<URLRequest> held = &request;
    if (!IsAwaited(request)) return;
    // This comes before the callbacks, so that a callback that loads the same address is served
    // from the cache. For types that aren't cached, such a call adds a caller to this request, and
    // the loop below reaches it too. Each caller is taken out of the list before it is told, so a
    // Reset inside its callback can't report an error to it as well.
    AddToCache(request.Url, request.Type, asset);
    // Don't use iterators here: a callback may add a caller or remove all of them.
    for (size_t i = 0; i < request.Callers.size(); ++i)
        Tell(request.Url, std::exchange(request.Callers[i], {}).OnLoaded, asset);
    // Checked again because a callback may have called Reset and then loaded the address anew.
    // That new request must stay.
    if (IsAwaited(request)) mPendingSearch.erase(request.Url);
}

void DataManager::Fail(URLRequest& request) {
    const Ref<URLRequest> held = &request;
    if (!IsAwaited(request)) return;
    mPendingSearch.erase(request.Url);  // the callbacks may load the same address again
    for (const auto& caller : std::exchange(request.Callers, {}))
        Tell(request.Url, caller.OnError, std::string_view(request.Url));
}

// ---- Loading the requested files ----

void DataManager::Update() {
    // Until Init has been given a server address, requests just collect in mPendingRequests.
    if (Config::Inst().WAIT_FOR_CDN_PATH && !mHttpRequests) return;
    UpdatePendingRequests();
    mBundles->Update();
    UpdateDescriptorPackCache();
    UpdateCache();
}

void DataManager::UpdatePendingRequests() {
    // The list is taken out first because Route can run callbacks, and these may call Load, which
    // appends to mPendingRequests. Such new requests are handled in the next Update. The sort is
    // stable, so requests of equal priority keep the order in which they were made.
    auto pending = std::exchange(mPendingRequests, {});
    std::ranges::stable_sort(pending, {}, [](const Ref<URLRequest>& request) { return request->Priority; });
    for (const auto& request : pending) {
        // A request that has to wait for the manifest or the preload bundle goes back into the
        // list and is tested again in the next Update.
        if (IsReadyFor(*request)) Route(*request);
        else mPendingRequests.push_back(request);
    }
}

void DataManager::Route(URLRequest& request) {
    const auto fetch = [&](std::string_view url, std::string_view hash) {
        mBundles->Load(
            url, hash, request.Priority, BundleLoader::Answer::Make<&DataManager::OnBundleLoaded>(this, &request));
    };
    // A bundle that is requested by its own address is downloaded directly, without a search in
    // the manifest. This is how the manifest files themselves can be loaded. Of these bundles,
    // just the preload bundle gets a hash, which the manifest supplies.
    if (request.Type == ResourceType::AssetBundle && mHttpRequests) {
        const bool isPreload = request.Url == BundleManifest::PRELOAD_FILE && mManifest.Preload();
        fetch(request.Url, isPreload ? mManifest.Preload()->Hash : std::string());
    } else if (const AssetBundleInfo* info = mHttpRequests ? mManifest.Find(request.Url) : nullptr) {
        // The asset is inside this bundle. The manifest goes first, so a text document that it
        // lists comes from its bundle and not from a pack.
        fetch(info->Url, info->Hash);
    } else if (request.Type == ResourceType::Text) {
        LoadDescriptor(request);
    } else {
        LoadBuiltIn(request);
    }
}

// ---- Downloads from the content server ----

static bool IsManifest(std::string_view url) {
    return url == BundleManifest::OLD_FILE || url == BundleManifest::ManifestFileName;
}

// Nothing else can be loaded until the manifest and the preload bundle have been downloaded.
bool DataManager::IsReadyFor(const URLRequest& request) const {
    // The manifest files and the preload bundle are let through because the other conditions
    // depend on them. If they waited too, nothing would ever start.
    return !mHttpRequests || (mManifestDownloaded && mPreloadBundle) || IsManifest(request.Url)
        || request.Url == BundleManifest::PRELOAD_FILE;
}

void DataManager::StartManifestDownload() {
    log.Info("StartManifestDownload");
    // During a reload this makes other requests wait again until the new manifest has been read.
    mManifestDownloaded = false;
    mManifestDownloadStarted = true;
    // After a failure, both files of the manifest are downloaded again. Files from different attempts may not fit
    // together.
    mManifestOld = mManifestNew = nullptr;
    // The address is passed along so that the handler can tell the two files apart. They may
    // arrive in either order.
    for (std::string_view url : {BundleManifest::OLD_FILE, BundleManifest::ManifestFileName})
        Load(url, LoadedCall::Make<&DataManager::OnManifestDownloaded>(this, url),
            ErrorCall::Make<&DataManager::OnManifestFailed>(this));
}

void DataManager::OnManifestDownloaded(Ref<ZelObject> file, const std::string& url) {
    (url == BundleManifest::OLD_FILE ? mManifestOld : mManifestNew) = dynamic_cast<Bundle*>(file.Get());
    // The first file to arrive stops here, and the second one goes on with both.
    if (!mManifestOld || !mManifestNew) return;
    std::string problem;
    // Both members are emptied here, so the bundles are released after reading, whether it
    // succeeds or not.
    const bool isGood = mManifest.Read(
        *std::exchange(mManifestOld, nullptr), *std::exchange(mManifestNew, nullptr), problem);
    if (!isGood) {
        log.Error("The manifest is broken: ", problem);
        return OnManifestFailed(url);
    }
    log.Info("The manifest knows ", mManifest.Count(), " files");
    mManifestDownloaded = true;
    mManifestDownloadStarted = false;
    if (mManifest.Count() == 0) mBundles->ClearCache();
    // On a reload the old preload bundle stays in use, and IsReadyFor is already true again at
    // this point.
    if (mPreloadBundle) return log.Warn("Preload Bundle already downloaded. This must be a reload");
    // The preload bundle can't be requested earlier, because Route takes its hash from the
    // manifest.
    Load(BundleManifest::PRELOAD_FILE, LoadedCall::Make<&DataManager::OnPreloadBundleDownloaded>(this),
        ErrorCall::Make<&DataManager::OnManifestFailed>(this));
}

// Once mPreloadBundle is set, IsReadyFor lets the waiting requests through in the following
// updates.
void DataManager::OnPreloadBundleDownloaded(Ref<ZelObject> file) {
    mPreloadBundle = dynamic_cast<Bundle*>(file.Get());
    log.Info("OnPreloadBundleDownloaded: ", mPreloadBundle->Names().size(), " files");
}

void DataManager::OnManifestFailed(std::string_view url) {
    // Both flags are cleared before the event is raised, so that a listener can call Init at once
    // to try again. Nothing here repeats the download by itself. A failed preload bundle ends here
    // too, and then the manifest is also downloaded again.
    mManifestDownloaded = mManifestDownloadStarted = false;
    OnManifestDownloadFailed.Raise(url);
}

// Finds an asset's file in a bundle by the asset's whole address, or else by its file name alone. Null if there is
// none.
static const std::string* FindIn(const Bundle& bundle, std::string_view url, const AssetKind& kind) {
    // For "GameAssets/Ships/Lance.moldex" the first stem is "assets/gameassets/ships/lance" and
    // the second one is "lance". The whole address is tried with each ending of the kind before
    // the bare name gets its turn.
    const std::string whole = "assets/" + std::string(StripExtension(KeyOf(url)));
    for (const std::string& stem : {whole, whole.substr(whole.rfind('/') + 1)})
        for (std::string_view ending : kind.Endings)
            if (const std::string* found = bundle.Find(stem + std::string(ending))) return found;
    return nullptr;
}

void DataManager::OnBundleLoaded(Ref<Bundle> bundle, URLRequest& request) {
    if (!bundle) return Fail(request);
    // Here the bundle itself was requested. In other cases it is just the container, and the asset
    // still has to be loaded from it, which ends in OnAssetLoaded.
    if (request.Type == ResourceType::AssetBundle) return Finish(request, bundle);
    const AssetKind* kind = KindOf(request.Type);
    const std::string* name = kind ? FindIn(*bundle, request.Url, *kind) : nullptr;
    if (name)
        return Assets::LoadFrom(bundle, *name, *kind, LoadedCall::Make<&DataManager::OnAssetLoaded>(this, &request));
    log.Error("The manifest's bundle has no ", request.Url);
    Fail(request);
}

static const std::string* FindPreloadedName(const Bundle* preloaded, std::string_view url, ResourceType type) {
    const AssetKind* kind = KindOf(type);
    if (!preloaded || !kind || type == ResourceType::AssetBundle) return nullptr;
    const std::string* name = FindIn(*preloaded, url, *kind);
    // ignores a file with the same name in another folder
    return name && name->starts_with("assets/" + std::string(StripExtension(KeyOf(url)))) ? name : nullptr;
}

Ref<ZelObject> DataManager::FindPreloaded(std::string_view url, ResourceType type) {
    const std::string* name = FindPreloadedName(mPreloadBundle.Get(), url, type);
    if (!name) return nullptr;
    // KindOf can't be null here, because FindPreloadedName finds nothing for a type without a
    // kind.
    Ref<ZelObject> asset = Assets::LoadNowFrom(mPreloadBundle, *name, *KindOf(type));
    if (asset) AddToCache(url, type, asset);
    return asset;
}

const std::map<std::string, int64_t>& DataManager::DownloadedData() const { return mBundles->DownloadedData(); }

bool DataManager::IsFileOnDisk(std::string_view url) const {
    const AssetBundleInfo* info = mManifest.Find(url);
    // An address that the manifest doesn't list counts as being on the disk, even if there is no
    // such file. Whether a file exists is a question for FileExists.
    return !info || mBundles->IsOnDisk(*info);
}

// ---- Files that the client was built with ----

struct BuiltInFile {
    std::string Path;  // empty if the file doesn't exist
    const AssetKind* Kind;
};

static BuiltInFile FindBuiltIn(std::string url, ResourceType type) {
    // A reference can lead back to itself, so at most ten are followed.
    for (int step = 0; step < 10; ++step) {
        const AssetKind* kind = KindOf(type);
        // A record is looked for before the file itself, whatever the type is. If
        // "Old/Chat.moldex.asset" is a reference to "New/Chat.moldex", the loop starts again with
        // that address and its type. A record that isn't a reference is the result. The address of
        // a DataAsset is used as it stands, without a second ending.
        const std::string record = url + (type == ResourceType::DataAsset ? "" : ".asset");
        if (Assets::Has(record, RECORD_KIND)) {
            const Ref<ZelObject> found = Assets::LoadNow(record, RECORD_KIND);
            const auto* reference = dynamic_cast<GameAssetReference*>(found.Get());
            if (!reference) return {record, &RECORD_KIND};
            url = reference->Asset;
            type = GetResourceType(url);
            continue;
        }
        if (!kind) return {};
        const std::string bare(StripExtension(url));
        // The first path that exists wins. For "New/Chat.moldex" these are "data/New/Chat",
        // "New/Chat" and "data/data/New/Chat". Templates have a fourth path; for other types it is
        // empty and skipped.
        for (const std::string& path : {"data/" + bare, bare, "data/data/" + bare,
                 type == ResourceType::Template ? TemplatePath(url) : std::string()})
            if (!path.empty() && Assets::Has(path, *kind)) return {path, kind};
        break;
    }
    return {};
}

void DataManager::LoadBuiltIn(URLRequest& request) {
    // An unknown type is only logged, because the address may still have a record beside it.
    if (request.Type == ResourceType::None)
        log.Info("Loading resource with unknown type [", request.Type, "], url is ", request.Url);
    const BuiltInFile file = FindBuiltIn(request.Url, request.Type);
    if (!file.Path.empty())
        return Assets::Load(file.Path, *file.Kind, LoadedCall::Make<&DataManager::OnAssetLoaded>(this, &request));
    log.Error("DataManager loading error: Unable to load from resources:", request.Url);
    Fail(request);
}

void DataManager::OnAssetLoaded(Ref<ZelObject> asset, URLRequest& request) {
    if (asset) Finish(request, asset);
    else Fail(request);
}

Ref<ZelObject> DataManager::LoadFromResourcesImmediately(std::string_view url) {
    ResourceType type = GetResourceType(url);
    // An address of unknown type is taken for a template. This also ensures that there is a kind
    // whose name the error message below can use. Data overrides aren't applied in this method,
    // and apart from the preload bundle no bundle is searched.
    if (type == ResourceType::None) type = ResourceType::Template;
    if (Ref<ZelObject> asset = FindInCache(url, type)) return asset;
    if (Ref<ZelObject> asset = FindPreloaded(url, type)) return asset;
    const BuiltInFile file = FindBuiltIn(std::string(url), type);
    Ref<ZelObject> asset = file.Path.empty() ? nullptr : Assets::LoadNow(file.Path, *file.Kind);
    if (asset) AddToCache(url, type, asset);
    else
        log.Remote("CRITICAL.DataManager.LoadFromResourcesImmediately", "Failed loading resource [", url, "] of type [",
            KindOf(type)->Name, "]");
    return asset;
}

// Looks in the manifest, then in the preload bundle, then among the built-in files, and loads at
// most some records on the way. Packs aren't opened, so to learn about packed documents, ask for
// the address of their pack, as HasLanguage does.
bool DataManager::FileExists(std::string_view url) const {
    const ResourceType type = GetResourceType(url);
    if (mManifest.Find(url) || FindPreloadedName(mPreloadBundle.Get(), url, type)) return true;
    if (type == ResourceType::None) return log.Error("Null type for resource: ", url), false;
    return !FindBuiltIn(std::string(url), type).Path.empty();
}

bool DataManager::HasLanguage(std::string_view code) const {
    const bool isBuiltIn = !mHttpRequests && !Config::Inst().WAIT_FOR_CDN_PATH;
    return (!isBuiltIn && !mManifestDownloaded)
        || FileExists(GetDescriptorPackUrl(FillPlaceholders("{0}_{1}", GAME_STATE_PACK_FILENAME, code)));
}

// ---- Packs of text documents ----

// Text documents are stored in packs, which have the name of the documents' top folder. Only documents of the interface
// have a pack for each of their subfolders.
static std::string GetPackName(std::string_view url) {
    std::string name(url);
    std::ranges::replace(name, '\\', '/');
    const auto folders = Split(name, '/');
    // "ui\Shop\Main.txt" belongs to the pack "ui_Shop", but "fx/Laser/Main.txt" to the pack "fx".
    return std::string(folders[0]) + (folders[0] == "ui" && folders.size() > 1 ? "_" + std::string(folders[1]) : "");
}

std::string_view DataManager::GetPlatformToken() { return Config::PLATFORM_TOKEN; }

std::string DataManager::GetDescriptorPackUrl(std::string_view pack) const {
    const bool isBuiltIn = !mHttpRequests && !Config::Inst().WAIT_FOR_CDN_PATH;
    // For built-in content the platform part is empty but its "_" stays: "gamestate_en_US" gives
    // "descriptors/gamestate_en_US/gamestate_en_US_.bytes". While the client still waits for a
    // server address, the name already has the platform token.
    return FillPlaceholders("descriptors/{0}/{0}_{1}.bytes", pack, isBuiltIn ? std::string_view() : GetPlatformToken());
}

void DataManager::RemoveDescriptorPack(std::string_view pack) {
    if (const auto found = mDescriptorPacks.find(pack); found != mDescriptorPacks.end()) mDescriptorPacks.erase(found);
}

void DataManager::LoadDescriptor(URLRequest& request) {
    const std::string name = GetPackName(request.Url);
    if (const auto pack = mDescriptorPacks.find(name); pack != mDescriptorPacks.end())
        return Answer(*pack->second, request);
    // The document's request stays in mPendingSearch while its pack is loaded by a second request.
    // Several documents of one pack join that same second request, and each is answered by its own
    // callback.
    Load(GetDescriptorPackUrl(name), LoadedCall::Make<&DataManager::OnDescriptorPackLoaded>(this, name, &request),
        ErrorCall::Make<&DataManager::OnDescriptorPackFailed>(this, &request));
}

void DataManager::OnDescriptorPackLoaded(Ref<ZelObject> bytes, const std::string& name, URLRequest& request) {
    // This adds an empty entry if the pack is new. The first waiting document reads the pack, and
    // the others find it here. If it can't be read, the entry must be erased again, because
    // LoadDescriptor takes any entry for a usable pack.
    Ref<BinaryDescriptorPack>& pack = mDescriptorPacks[name];
    std::string problem;
    if (!pack) pack = BinaryDescriptorPack::Read(dynamic_cast<BytesAsset&>(*bytes).Bytes, &problem);
    // The extra Ref keeps the pack alive while it answers, since a callback may call
    // RemoveDescriptorPack.
    if (pack) return Answer(*Ref(pack), request);
    mDescriptorPacks.erase(name);
    log.Error("The pack ", name, " can't be read: ", problem);
    Fail(request);
}

void DataManager::OnDescriptorPackFailed(std::string_view, URLRequest& request) { Fail(request); }

void DataManager::Answer(BinaryDescriptorPack& pack, URLRequest& request) {
    pack.LastAccessedTime = TimeManager::GetTimeSeconds();
    std::string document;
    // Text isn't kept in the asset caches, so each new request for a document makes a new asset
    // from the pack.
    if (pack.Find(request.Url, document)) return Finish(request, New<BytesAsset>(std::move(document)));
    log.Error("DataManager loading error: Unable to load from resources:", request.Url);
    Fail(request);
}

void DataManager::UpdateDescriptorPackCache() {
    // Other devices keep their packs until RemoveDescriptorPack or Reset. On these, at second 100,
    // a pack that was last used before second 93 is removed.
    if (!GfxQualitySettings::Inst().IsLowMemoryDevice()) return;
    const double oldest = TimeManager::GetTimeSeconds() - PACK_IDLE_SECONDS;
    std::erase_if(mDescriptorPacks, [&](const auto& entry) { return entry.second->LastAccessedTime < oldest; });
}

// ---- Assets in memory ----

Ref<ZelObject> DataManager::FindInCache(std::string_view url, ResourceType type) {
    const std::string key = KeyOf(url);
    if (type == ResourceType::Audio) {
        const auto sound = mAssetCacheHard.find(key);
        return sound == mAssetCacheHard.end() ? nullptr : sound->second.Data;
    }
    const auto found = mAssetCacheWeak.find(key);
    if (found == mAssetCacheWeak.end()) return nullptr;
    // The asset is gone because nothing used it any more, so its entry is dropped and the caller
    // has to load it again.
    if (!found->second) return mAssetCacheWeak.erase(found), nullptr;
    return found->second.Get();
}

void DataManager::AddToCache(std::string_view url, ResourceType type, const Ref<ZelObject>& asset) {
    if (type == ResourceType::Text || type == ResourceType::BinaryDescriptorPack || type == ResourceType::AssetBundle)
        return;
    // A sound is held by a strong reference and so outlives its users, whereas other assets live
    // only as long as something else holds them. Adding a sound again restarts its time.
    if (type == ResourceType::Audio) mAssetCacheHard[KeyOf(url)] = {asset, Clock::Seconds()};
    else mAssetCacheWeak[KeyOf(url)] = asset;
}

void DataManager::UpdateCache() {
    if (!TimeManager::TimeTenSecondPassed) return;
    const double oldest = Clock::Seconds() - TIME_TO_KEEP_IN_CACHE_HARD;
    constexpr size_t TRIM_FROM = 20;
    // At second 130, sounds that were cached at second 100 or before are removed. One that is
    // still in use elsewhere lives on, but Load no longer finds it.
    const size_t gone = std::erase_if(
        mAssetCacheHard, [&](const auto& entry) { return entry.second.LastCachedTime <= oldest; });
    // FindInCache drops just the dead entries that someone asks for. This removes the rest, which
    // would otherwise pile up.
    std::erase_if(mAssetCacheWeak, [](const auto& entry) { return !entry.second; });
    // Many sounds are removed at once after the player has left a view. This call returns the free memory to the
    // system.
    if (gone >= TRIM_FROM) malloc_trim(0);
}

// The weak cache can stay, because it keeps no asset alive.
void DataManager::ClearCache() { mAssetCacheHard.clear(); }

void DataManager::Reset() {
    mPendingRequests.clear();
    mDescriptorPacks.clear();
    mAssetCacheWeak.clear();
    mAssetCacheHard.clear();
    // The map is emptied before the callbacks run, so requests that they make are new ones and
    // survive the Reset. Answers that still arrive for the old requests are ignored through
    // IsAwaited. The manifest and the preload bundle are kept.
    for (const auto& [url, request] : std::exchange(mPendingSearch, {}))
        for (const auto& caller : std::exchange(request->Callers, {})) Tell(url, caller.OnError, std::string_view(url));
}

void DataManager::Dispose() {
    Singleton::Dispose();
    mBundles->Dispose();
    Reset();
}

void DataManager::SetDataOverrides(std::map<std::string, std::string> overrides) {
    // Replaces the earlier overrides as a whole. The map is rebuilt because mDataOverrides has
    // another comparator, which lets Load search with a string_view.
    mDataOverrides = {std::make_move_iterator(overrides.begin()), std::make_move_iterator(overrides.end())};
}

void DataManager::LogPendingRequests() const {
    // Counts the requests that are already being loaded as well as those that haven't started.
    log.Info("DataManager pending requests: ", mPendingSearch.size());
    for (const auto& [url, request] : mPendingSearch) log.Info("url:", url);
}

}  // namespace qd
