/*
 * Fetches bundles from the disk or the server and answers each request with the opened bundle or
 * null. `Load` joins equal requests, then reads a stored file on a worker thread or puts the
 * request in `mWaiting`. Downloads start only in `Update`, so it has to be called repeatedly.
 * Workers check the bytes and post the result to the main thread, where the request ends in
 * `Finish` or goes back to `mWaiting`. It stays in `mFetches` all that time, which lets later
 * equal requests join it.
 */
#include "Lib/Core/Data/BundleLoader.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Profile/ResourceProfiler.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Http/Address.h"

namespace qd {

static constexpr Logger bundleLog = Log::GetLoggerForClass<BundleLoader>();
constexpr std::ptrdiff_t MAX_DOWNLOADS = 8;
constexpr double TIMEOUT_SECONDS = 600;

BundleLoader::BundleLoader() : mCache(Paths::Cache + "/bundles") {}

// Only `url` is changed; slashes in the prefix stay. "ships/rebel.kapsel" becomes the prefix
// followed by "ships_rebel.kapsel". The disk cache is asked with this same address.
std::string BundleLoader::AddressOf(std::string_view url) const {
    std::string file(url);
    std::ranges::replace(file, '/', '_');
    return mPrefix + file;
}

void BundleLoader::Load(std::string_view url, std::string_view hash, int priority, Ref<Answer> answer) {
    const auto same = std::ranges::find_if(
        mFetches, [&](const auto& fetch) { return fetch->Url == url && fetch->Hash == hash; });
    // A joined request keeps the priority of the first one; the new `priority` is ignored.
    if (same != mFetches.end()) return (*same)->Answers.push_back(std::move(answer));
    auto fetch = New<Fetch>();
    fetch->Url = url;
    fetch->Address = AddressOf(url);
    fetch->Hash = hash;
    fetch->Priority = priority;
    fetch->Answers.push_back(std::move(answer));
    mFetches.push_back(fetch);
    // Without a hash a stored file can't be matched, so the disk isn't tried. Disk reads don't
    // count towards `MAX_DOWNLOADS`.
    if (!fetch->Hash.empty() && mCache.Has(fetch->Address, fetch->Hash)) ReadFromDisk(fetch);
    else mWaiting.push_back(fetch);
}

void BundleLoader::Update() {
    for (const auto& fetch : mFetches)
        if (fetch->Transfer) {
            int64_t& bytes = mDownloadedData[fetch->Url];
            // A retry starts counting from zero again. The maximum keeps the number from falling,
            // so it is the largest single transfer for this address and not the sum of them.
            bytes = std::max(bytes, static_cast<int64_t>(fetch->Transfer->BytesReceived()));
        }
    // Smaller numbers go first. The sort is stable, so requests of equal priority start in the
    // order in which they were queued.
    std::ranges::stable_sort(mWaiting, {}, [](const auto& fetch) { return fetch->Priority; });
    while (!mWaiting.empty()
        && std::ranges::count_if(mFetches, [](const auto& fetch) { return bool(fetch->Transfer); }) < MAX_DOWNLOADS) {
        // This copy keeps the request at hand after its entry is erased from the list.
        const Ref<Fetch> fetch = mWaiting.front();
        mWaiting.erase(mWaiting.begin());
        Download(fetch);
    }
}

BundleLoader::Checked BundleLoader::Check(std::string bytes, const std::string& hash) {
    // This result keeps the default `RETRY`, since the bytes may have been damaged on the way. An
    // empty hash skips the test.
    if (!hash.empty() && DigestOf(bytes) != hash) return {nullptr, "its bytes aren't what the manifest says"};
    Checked checked;
    checked.File = Bundle::Open(std::move(bytes), &checked.Problem);
    checked.OnProblem = Checked::Next::FAIL;  // a new download would bring the same bytes
    return checked;
}

void BundleLoader::ReadFromDisk(const Ref<Fetch>& fetch) {
    // The captured references keep the loader and the request alive until the worker and the
    // posted call are done.
    Workers::Run([self = Ref(this), fetch] {
        std::string bytes;
        Checked checked;
        if (self->mCache.Read(fetch->Address, fetch->Hash, bytes, &checked.Problem))
            checked = Check(std::move(bytes), fetch->Hash);
        MainThread::Post([self, fetch, checked] {
            if (checked.File) return self->Finish(*fetch, checked.File);
            bundleLog.Warn("The stored bundle ", fetch->Url, " is broken and comes anew: ", checked.Problem);
            // A broken stored file costs none of `RetriesLeft`. The download starts in a later
            // `Update`.
            self->mWaiting.push_back(fetch);
        });
    });
}

void BundleLoader::Dispose() {
    Disposable::Dispose();
    // the callbacks and the requests keep each other alive; this breaks the cycle
    for (const auto& fetch : std::exchange(mFetches, {})) fetch->Answers.clear();
    mWaiting.clear();
}

void BundleLoader::Download(const Ref<Fetch>& fetch) {
    fetch->Transfer = HttpTransfer::Start(
        {.Address = fetch->Address, .TimeoutSeconds = TIMEOUT_SECONDS, .MaxBytes = Bundle::MAX_FILE_SIZE},
        [self = Ref(this), fetch](HttpTransfer& transfer) { self->OnDownloaded(fetch, transfer); });
}

void BundleLoader::OnDownloaded(const Ref<Fetch>& fetch, HttpTransfer& transfer) {
    // This frees one of the `MAX_DOWNLOADS` places, and ends the cycle in which the request holds
    // the transfer and the transfer's callback holds the request.
    fetch->Transfer = nullptr;
    if (IsDisposed()) return;
    int64_t& size = mDownloadedData[fetch->Url];
    size = std::max(size, static_cast<int64_t>(transfer.BytesReceived()));
    ResourceProfiler::AddDownload(fetch->Url, transfer.BytesReceived());
    if (!transfer.Error().empty()) return Retry(fetch, transfer.Error());
    Workers::Run([self = Ref(this), fetch, bytes = transfer.TakeBody()] {
        // `Check` gets a copy, because the bytes are needed again to store the file.
        const Checked checked = Check(bytes, fetch->Hash);
        std::string problem;
        // Only a bundle that matched its hash and could be opened is stored. If storing fails, the
        // bundle is still delivered.
        if (checked.File && !fetch->Hash.empty() && !self->mCache.Write(fetch->Address, fetch->Hash, bytes, &problem))
            bundleLog.Warn("The bundle ", fetch->Url, " can't be stored: ", problem);
        MainThread::Post([self, fetch, checked] { self->OnChecked(fetch, checked); });
    });
}

void BundleLoader::OnChecked(const Ref<Fetch>& fetch, const Checked& checked) {
    if (checked.File) return Finish(*fetch, checked.File);
    if (checked.OnProblem == Checked::Next::RETRY) return Retry(fetch, checked.Problem);
    bundleLog.Error("Unable to download non bundle asset:", fetch->Url, " ", checked.Problem);
    Finish(*fetch, nullptr);
}

void BundleLoader::Retry(const Ref<Fetch>& fetch, std::string_view problem) {
    // With `RetriesLeft` at 3, a request is downloaded at most four times: once, and then three
    // more times.
    if (fetch->RetriesLeft-- > 0) {
        bundleLog.Warn("Unable to load [", fetch->Url, "], retrying. ErrorMessage:", problem);
        mWaiting.push_back(fetch);
        return;
    }
    bundleLog.Error("Error Loading [", fetch->Url, "] ErrorMessage:", problem);
    Finish(*fetch, nullptr);
}

// Callers must hold their own reference to the request, as erasing it from `mFetches` may drop the
// list's last one.
void BundleLoader::Finish(Fetch& fetch, const Ref<Bundle>& bundle) {
    // The request is removed first, since its callbacks may request the same bundle again.
    std::erase_if(mFetches, [&](const auto& other) { return other.Get() == &fetch; });
    // The answers are moved out before they are called, so none of them can be called twice.
    for (const auto& answer : std::exchange(fetch.Answers, {})) answer->Process(bundle);
}

}  // namespace qd
