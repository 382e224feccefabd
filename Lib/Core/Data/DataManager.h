// Loads everything that the game shows, plays or reads, by its address: "GameAssets/Ships/Lance.moldex".
#pragma once
#include "Lib/Core/Data/BundleManifest.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Event.h"

namespace qd {

class BinaryDescriptorPack;
class BundleLoader;

// A request for the asset at one address, with all callers that wait for it.
struct URLRequest : ZelObject {
    struct Caller {
        Ref<CallWith<Ref<ZelObject>>> OnLoaded;
        Ref<CallWith<std::string_view>> OnError;  // may be null
    };
    std::string Url;
    ResourceType Type = ResourceType::None;
    int Priority = 0;  // the smallest is served first
    std::vector<Caller> Callers;
};

// Loads all content. Each call of `Load` is answered exactly once, with the asset or with the address that failed. If
// the asset is loaded already, the callback runs before `Load` returns. Texts and packs come as a `BytesAsset`,
// templates as a `Template`, records and pictures as their own class. Callbacks may call any method here; their
// exceptions are logged. Main thread.
class DataManager : public Singleton<DataManager> {
public:
    using LoadedCall = CallWith<Ref<ZelObject>>;
    using ErrorCall = CallWith<std::string_view>;

    DataManager();
    ~DataManager() override;
    // `basePath` is the name of a folder for the built-in set, or an address with "://" for the content network. There
    // the manifest is loaded first.
    void Init(std::string_view basePath);
    // raised when the download has failed for good, with the address of the missing file
    Event<std::string_view> OnManifestDownloadFailed;
    void Update();  // once a frame
    void Dispose() override;

    void Load(std::string_view url, Ref<LoadedCall> onLoaded, Ref<ErrorCall> onError = nullptr);
    // `Load<&Card::OnPicture>(url, this, 5)` calls `OnPicture(picture, 5)`. If the picture can't be loaded, there is no
    // call.
    template <auto M, class... V> void Load(std::string_view url, ClassOf<M>* target, V&&... values) {
        Load(url, LoadedCall::Make<M>(target, std::forward<V>(values)...));
    }
    // Loads at once, from built-in or preloaded content. Null, with a report, when the asset isn't there.
    Ref<ZelObject> LoadFromResourcesImmediately(std::string_view url);
    bool FileExists(std::string_view url) const;
    bool IsFileOnDisk(std::string_view url) const;  // false if the file must be downloaded first

    // Some devices need other files: maps exact addresses to the addresses that are loaded instead.
    void SetDataOverrides(std::map<std::string, std::string> overrides);

    static std::string_view GetPlatformToken();
    std::string GetDescriptorPackUrl(std::string_view pack) const;
    void RemoveDescriptorPack(std::string_view pack);

    // The full name ends in "_" and the language: "gamestate_en_US".
    static constexpr std::string_view GAME_STATE_PACK_FILENAME = "gamestate";

    size_t PendingCount() const { return mPendingSearch.size(); }
    size_t CurrentCacheQueueCount() const { return mAssetCacheWeak.size() + mAssetCacheHard.size(); }
    void LogPendingRequests() const;
    const std::map<std::string, int64_t>& DownloadedData() const;  // bytes of each bundle so far
    void ClearCache();  // removes cached sounds; all other assets are only kept while they are in use
    void Reset();       // forgets all loaded assets; requests that are still open fail

private:
    void UpdatePendingRequests();
    void Route(URLRequest& request);
    bool IsAwaited(const URLRequest& request) const;
    void Finish(URLRequest& request, const Ref<ZelObject>& asset);
    void Fail(URLRequest& request);

    void StartManifestDownload();
    void OnManifestDownloaded(Ref<ZelObject> file, const std::string& url);
    void OnPreloadBundleDownloaded(Ref<ZelObject> file);
    void OnManifestFailed(std::string_view url);
    bool IsReadyFor(const URLRequest& request) const;
    void OnBundleLoaded(Ref<Bundle> bundle, URLRequest& request);
    Ref<ZelObject> FindPreloaded(std::string_view url, ResourceType type);

    void LoadBuiltIn(URLRequest& request);
    void OnAssetLoaded(Ref<ZelObject> asset, URLRequest& request);

    void LoadDescriptor(URLRequest& request);
    void OnDescriptorPackLoaded(Ref<ZelObject> bytes, const std::string& pack, URLRequest& request);
    void OnDescriptorPackFailed(std::string_view url, URLRequest& request);
    void Answer(BinaryDescriptorPack& pack, URLRequest& request);
    void UpdateDescriptorPackCache();

    Ref<ZelObject> FindInCache(std::string_view url, ResourceType type);
    void AddToCache(std::string_view url, ResourceType type, const Ref<ZelObject>& asset);
    void UpdateCache();

    bool mHttpRequests = false;
    bool mManifestDownloadStarted = false, mManifestDownloaded = false;
    Ref<Bundle> mManifestOld, mManifestNew;  // the two files of the manifest, kept until both are loaded
    BundleManifest mManifest;
    Ref<Bundle> mPreloadBundle;
    Ref<BundleLoader> mBundles;
    std::map<std::string, std::string, std::less<>> mDataOverrides;
    std::vector<Ref<URLRequest>> mPendingRequests;  // requests that wait for their turn
    // all requests that aren't answered yet, by address
    std::map<std::string, Ref<URLRequest>, std::less<>> mPendingSearch;
    std::map<std::string, Ref<BinaryDescriptorPack>, std::less<>> mDescriptorPacks;

    struct CacheObjectInfo {
        Ref<ZelObject> Data;
        double LastCachedTime;
    };
    std::map<std::string, WeakRef<ZelObject>> mAssetCacheWeak;
    std::map<std::string, CacheObjectInfo> mAssetCacheHard;  // sounds, which are kept for a while
};

}  // namespace qd
