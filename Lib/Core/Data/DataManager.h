// Loads all of the game's content files by their address, such as "GameAssets/Ships/Lance.moldex".
#pragma once
#include "Lib/Core/Data/BundleManifest.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Core/Singleton.h"
#include "Platform/Base/Event.h"

namespace qd {

class BinaryDescriptorPack;
class BundleLoader;

// A request for one file, with all callers that wait for it.
struct URLRequest : ZelObject {
    struct Caller {
        Ref<CallWith<Ref<ZelObject>>> OnLoaded;
        Ref<CallWith<std::string_view>> OnError;  // may be null
    };
    std::string Url;
    ResourceType Type = ResourceType::None;
    int Priority = 0;  // the lowest number is loaded first
    std::vector<Caller> Callers;
};

// Loads content files. Each call of `Load` is answered exactly once: with the asset, or with the address that couldn't
// be loaded. If the asset is in memory already, the callback runs before `Load` returns. Exceptions in callbacks are
// logged. Main thread.
class DataManager : public Singleton<DataManager> {
public:
    using LoadedCall = CallWith<Ref<ZelObject>>;
    using ErrorCall = CallWith<std::string_view>;

    DataManager();
    ~DataManager() override;
    // `basePath` is a folder with the content that the client was built with, or the address of the content server.
    void Init(std::string_view basePath);
    // Raised if the manifest or the preload bundle can't be downloaded, or if the manifest is broken. The text is the
    // file's address.
    Event<std::string_view> OnManifestDownloadFailed;
    void Update();  // call this once a frame
    void Dispose() override;

    void Load(std::string_view url, Ref<LoadedCall> onLoaded, Ref<ErrorCall> onError = nullptr);
    // `Load<&Card::OnPicture>(url, this, 5)` calls `OnPicture(picture, 5)`. If the file can't be loaded, the method
    // isn't called.
    template <auto M, class... V> void Load(std::string_view url, ClassOf<M>* target, V&&... values) {
        Load(url, LoadedCall::Make<M>(target, std::forward<V>(values)...));
    }
    // Returns an asset without waiting for a download. If the file isn't on the disk, reports an error and returns
    // null.
    Ref<ZelObject> LoadFromResourcesImmediately(std::string_view url);
    bool FileExists(std::string_view url) const;
    bool IsFileOnDisk(std::string_view url) const;  // false if the file would have to be downloaded
    // Whether the game's texts exist in a language such as "de_DE". All languages count until the content server has
    // said which files there are.
    bool HasLanguage(std::string_view code) const;

    // Replaces files by others that suit this device. The keys are exact addresses, the values are the addresses that
    // are loaded instead.
    void SetDataOverrides(std::map<std::string, std::string> overrides);

    static std::string_view GetPlatformToken();
    std::string GetDescriptorPackUrl(std::string_view pack) const;
    void RemoveDescriptorPack(std::string_view pack);

    // the name of the file with the game's definitions, to which the language is added: "gamestate_en_US"
    static constexpr std::string_view GAME_STATE_PACK_FILENAME = "gamestate";

    size_t PendingCount() const { return mPendingSearch.size(); }
    size_t CurrentCacheQueueCount() const { return mAssetCacheWeak.size() + mAssetCacheHard.size(); }
    void LogPendingRequests() const;
    const std::map<std::string, int64_t>& DownloadedData() const;  // how many bytes of each bundle were downloaded
    void ClearCache();  // removes unused sounds; other assets are removed as soon as nothing uses them
    void Reset();       // removes all assets; requests that haven't been answered fail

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
    // the two files of the manifest, kept until both have been downloaded
    Ref<Bundle> mManifestOld, mManifestNew;
    BundleManifest mManifest;
    Ref<Bundle> mPreloadBundle;
    Ref<BundleLoader> mBundles;
    std::map<std::string, std::string, std::less<>> mDataOverrides;
    std::vector<Ref<URLRequest>> mPendingRequests;  // requests that haven't started
    // All requests that haven't been answered, by address.
    std::map<std::string, Ref<URLRequest>, std::less<>> mPendingSearch;
    std::map<std::string, Ref<BinaryDescriptorPack>, std::less<>> mDescriptorPacks;

    struct CacheObjectInfo {
        Ref<ZelObject> Data;
        double LastCachedTime;
    };
    std::map<std::string, WeakRef<ZelObject>> mAssetCacheWeak;
    // sounds, which stay in memory for a while after their last use
    std::map<std::string, CacheObjectInfo> mAssetCacheHard;
};

}  // namespace qd
