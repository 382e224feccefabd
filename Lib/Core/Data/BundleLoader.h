#pragma once
#include "Lib/Core/Data/BundleManifest.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Http/Transfer.h"

namespace qd {

// Downloads bundles from the content network, and keeps them on the disk, so each version is downloaded once. A
// download that breaks off or doesn't match the manifest is tried again. Main thread; workers read and check the files.
class BundleLoader : public Disposable {
public:
    using Answer = CallWith<Ref<Bundle>>;  // called with null once the download has failed for good

    BundleLoader();
    void Dispose() override;
    void SetPrefix(std::string prefix) { mPrefix = std::move(prefix); }
    // the bundle's address on the server, where "_" replaces each "/": all bundles are in one folder there
    std::string AddressOf(std::string_view url) const;
    // Without a `hash` the bundle is downloaded each time. `answer` is never called before `Load` returns.
    void Load(std::string_view url, std::string_view hash, int priority, Ref<Answer> answer);
    void Update();  // starts waiting downloads, as many as may run

    bool IsOnDisk(const AssetBundleInfo& info) const { return mCache.Has(AddressOf(info.Url), info.Hash); }
    void ClearCache() { mCache.Clear(); }
    // How many bytes were downloaded from each address.
    const std::map<std::string, int64_t>& DownloadedData() const { return mDownloadedData; }

private:
    struct Fetch : ZelObject {
        std::string Url, Address, Hash;
        int Priority = 0;
        int RetriesLeft = 3;
        std::vector<Ref<Answer>> Answers;
        Ref<HttpTransfer> Transfer;
    };
    // The result of a worker that has read and checked a file.
    struct Checked {
        Ref<Bundle> File;
        std::string Problem;
        enum class Next { RETRY, FAIL } OnProblem = Next::RETRY;
    };
    static Checked Check(std::string bytes, const std::string& hash);
    void ReadFromDisk(const Ref<Fetch>& fetch);
    void Download(const Ref<Fetch>& fetch);
    void OnDownloaded(const Ref<Fetch>& fetch, HttpTransfer& transfer);
    void OnChecked(const Ref<Fetch>& fetch, const Checked& checked);
    void Retry(const Ref<Fetch>& fetch, std::string_view problem);
    void Finish(Fetch& fetch, const Ref<Bundle>& bundle);

    std::string mPrefix;
    DownloadCache mCache;
    std::vector<Ref<Fetch>> mFetches;  // requests that aren't answered yet
    std::vector<Ref<Fetch>> mWaiting;  // requests whose download hasn't started
    std::map<std::string, int64_t> mDownloadedData;
};

}  // namespace qd
