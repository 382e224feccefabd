// Loads everything that the game shows, plays or reads, by its address: "GameAssets/Ships/Lance.moldex".
#pragma once
#include "Lib/Core/Data/BundleManifest.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Event.h"

namespace qd {

class BinaryDescriptorPack;
class BundleLoader;

// What is wanted of one address, and by whom.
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

// The one loader. Each call is answered exactly once, with the asset or with the address that failed; what is known
// already is answered before `Load` returns, so be ready before you ask. Texts and packs come as a `BytesAsset`,
// templates as a `Template`, records and pictures as their own class. Callbacks may do anything; what they throw is
// logged. Main thread.
class DataManager : public Singleton<DataManager> {
public:
    using LoadedCall = CallWith<Ref<ZelObject>>;
    using ErrorCall = CallWith<std::string_view>;

    DataManager();
    ~DataManager() override;
    // A folder's name for the built-in set, or an address with "://" for the content network: its manifest then comes
    // first.
    void Init(std::string_view basePath);
    Event<std::string_view> OnManifestDownloadFailed;  // for good; the address of what is missing
    void Update();                                     // once a frame
    void Dispose() override;

    void Load(std::string_view url, Ref<LoadedCall> onLoaded, Ref<ErrorCall> onError = nullptr);
    // `Load<&Card::OnPicture>(url, this, 5)` calls `OnPicture(picture, 5)`, and nothing when there is none.
    template <auto M, class... V> void Load(std::string_view url, ClassOf<M>* target, V&&... values) {
        Load(url, LoadedCall::Make<M>(target, std::forward<V>(values)...));
    }
    // At once, from what was built in or preloaded; null, with a report, when it isn't there.
    Ref<ZelObject> LoadFromResourcesImmediately(std::string_view url);
    bool FileExists(std::string_view url) const;
    bool IsFileOnDisk(std::string_view url) const;  // whether it needs no download

    // For devices that need another file: exact addresses, and what is loaded in their place.
    void SetDataOverrides(std::map<std::string, std::string> overrides);

    static std::string_view GetPlatformToken();
    std::string GetDescriptorPackUrl(std::string_view pack) const;
    void RemoveDescriptorPack(std::string_view pack);

    // The file's name goes on with "_" and the language: "gamestate_en_US".
    static constexpr std::string_view GAME_STATE_PACK_FILENAME = "gamestate";

    size_t PendingCount() const { return mPendingSearch.size(); }
    size_t CurrentCacheQueueCount() const { return mAssetCacheWeak.size() + mAssetCacheHard.size(); }
    void LogPendingRequests() const;
    const std::map<std::string, int64_t>& DownloadedData() const;  // bytes of each bundle so far
    void ClearCache();  // of sounds; the rest is kept only while somebody uses it
    void Reset();       // forgets what was loaded; what is still awaited fails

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
    Ref<Bundle> mManifestOld, mManifestNew;  // until both are there
    BundleManifest mManifest;
    Ref<Bundle> mPreloadBundle;
    Ref<BundleLoader> mBundles;
    std::map<std::string, std::string, std::less<>> mDataOverrides;
    std::vector<Ref<URLRequest>> mPendingRequests;                       // that wait for their turn
    std::map<std::string, Ref<URLRequest>, std::less<>> mPendingSearch;  // all that aren't answered yet
    std::map<std::string, Ref<BinaryDescriptorPack>, std::less<>> mDescriptorPacks;

    struct CacheObjectInfo {
        Ref<ZelObject> Data;
        double LastCachedTime;
    };
    std::map<std::string, WeakRef<ZelObject>> mAssetCacheWeak;
    std::map<std::string, CacheObjectInfo> mAssetCacheHard;  // sounds, for a while
};

}  // namespace qd
