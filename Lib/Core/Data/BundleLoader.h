#pragma once
#include "Lib/Core/Data/BundleManifest.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Http/Transfer.h"

namespace qd {

// Downloads bundles (files with many assets) from the content server, and keeps them on the disk. If a download fails
// or doesn't match its hash, it is tried again. Main thread; worker threads read and check the files.
class BundleLoader : public Disposable {
public:
    using Answer = CallWith<Ref<Bundle>>;  // receives null if the download has failed

    BundleLoader();
    void Dispose() override;
    void SetPrefix(std::string prefix) { mPrefix = std::move(prefix); }
    // The bundle's address on the server, which keeps all bundles in one folder: each "/" in `url` becomes a "_".
    std::string AddressOf(std::string_view url) const;
    // Without a `hash` the bundle is always downloaded. `answer` is never called before `Load` returns.
    void Load(std::string_view url, std::string_view hash, int priority, Ref<Answer> answer);
    void Update();  // starts as many of the waiting downloads as may run at once

    bool IsOnDisk(const AssetBundleInfo& info) const { return mCache.Has(AddressOf(info.Url), info.Hash); }
    void ClearCache() { mCache.Clear(); }
    // how many bytes were downloaded from each address
    const std::map<std::string, int64_t>& DownloadedData() const { return mDownloadedData; }

private:
    struct Fetch : ZelObject {
        std::string Url, Address, Hash;
        int Priority = 0;
        int RetriesLeft = 3;
        std::vector<Ref<Answer>> Answers;
        Ref<HttpTransfer> Transfer;
    };
    // What a worker thread has found out about a file.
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
    std::vector<Ref<Fetch>> mFetches;  // requests that haven't been answered
    std::vector<Ref<Fetch>> mWaiting;  // requests whose download hasn't started
    std::map<std::string, int64_t> mDownloadedData;
};

}  // namespace qd
