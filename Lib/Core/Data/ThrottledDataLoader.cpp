/*
 * Limits how many loads run at once and gives each a time limit. A request starts immediately if
 * there is room, or else waits until `Update` moves it up, oldest first. Results are matched by
 * address and not by request, so one finished load answers all requests for that address. Requests
 * leave the lists before their callbacks run, since callbacks may add or cancel others.
 * `Preloader` doesn't use this queue: it passes its files straight to the data manager and counts
 * the answers.
 */
#include "Lib/Core/Data/ThrottledDataLoader.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Clock.h"

namespace qd {

static constexpr Logger throttledLog = Log::GetLoggerForClass<ThrottledDataLoader>();

Ref<ThrottledRequest> ThrottledDataLoader::AddToLoadQueue(
    std::string_view url, Ref<ThrottledRequest::SuccessCall> onSuccess, Ref<DataManager::ErrorCall> onError) {
    auto request = New<ThrottledRequest>();
    request->URL = url;
    request->OnSuccessCallback = std::move(onSuccess);
    request->OnErrorCallback = std::move(onError);
    if (mActiveRequests.size() < MAX_REQUESTS) LoadRequest(request);
    else mPendingRequests.push_back(request);
    return request;
}

void ThrottledDataLoader::LoadRequest(const Ref<ThrottledRequest>& request) {
    // The time limit starts here, so time spent waiting in the queue doesn't count.
    request->RequestTime = Clock::Seconds();
    mActiveRequests.push_back(request);
    DataManager::Inst().Load(request->URL,
        DataManager::LoadedCall::Make<&ThrottledDataLoader::OnRequestComplete>(this, request->URL),
        DataManager::ErrorCall::Make<&ThrottledDataLoader::OnRequestFailed>(this, request->URL));
}

// A waiting request is removed at once. A running one keeps its place among the active ones until
// its load ends or times out, and the flag silences its callbacks. The flag also works for a
// request that has already left the lists and is about to be answered.
void ThrottledDataLoader::CancelRequest(ThrottledRequest* request) {
    if (!request) return;
    request->Cancelled = true;
    std::erase_if(mPendingRequests, [&](const auto& pending) { return pending.Get() == request; });
}

void ThrottledDataLoader::Update() {
    while (!mPendingRequests.empty() && mActiveRequests.size() < MAX_REQUESTS) {
        // A copy and not a reference, because `erase` moves the other elements down.
        const Ref<ThrottledRequest> next = mPendingRequests.front();
        mPendingRequests.erase(mPendingRequests.begin());
        LoadRequest(next);
    }
    // With a limit of 30 seconds, an update at 140 has `oldest` at 110. If the previous update was
    // at 100, all requests start again at 140; if it was at 139, those started before 110 are
    // late.
    const double now = Clock::Seconds(), oldest = now - TIMEOUT_VALUE;
    // If so much time has passed since the last update, the device was asleep, and the time limits of all requests
    // begin again.
    if (std::exchange(mUpdatedAt, now) < oldest)
        for (const auto& request : mActiveRequests) request->RequestTime = now;
    // Collected first and reported afterwards, because a callback that adds a request would change
    // `mActiveRequests` during the loop.
    Requests late;
    std::erase_if(mActiveRequests, [&](const auto& request) {
        const bool isLate = request->RequestTime < oldest;
        if (isLate) late.push_back(request);
        return isLate;
    });
    for (const auto& request : late) {
        throttledLog.Warn("Throttled request timeout : ", request->URL);
        if (!request->Cancelled && request->OnErrorCallback) request->OnErrorCallback->Process(request->URL);
    }
}

// Removes and returns all requests for this address, so that their callbacks may make or cancel requests.
ThrottledDataLoader::Requests ThrottledDataLoader::TakeAll(std::string_view url) {
    // Waiting requests are taken as well, so they are answered without a load of their own.
    Requests taken;
    for (Requests* list : {&mPendingRequests, &mActiveRequests})
        std::erase_if(*list, [&](const auto& request) {
            const bool isWanted = request->URL == url;
            if (isWanted) taken.push_back(request);
            return isWanted;
        });
    return taken;
}

// The success callback is called without a null check, so each request needs one. `Cancelled` is
// checked just before each call, because an earlier callback may have cancelled a later request.
void ThrottledDataLoader::OnRequestComplete(Ref<ZelObject> asset, const std::string& url) {
    for (const auto& request : TakeAll(url))
        if (!request->Cancelled) request->OnSuccessCallback->Process(asset, url);
}

void ThrottledDataLoader::OnRequestFailed(std::string_view, const std::string& url) {
    for (const auto& request : TakeAll(url))
        if (!request->Cancelled && request->OnErrorCallback) request->OnErrorCallback->Process(url);
}

// Requests that are still open are dropped, and none of their callbacks run here.
void ThrottledDataLoader::Dispose() {
    Singleton::Dispose();
    mActiveRequests.clear();
    mPendingRequests.clear();
}

void Preloader::Init(Ref<Call> callback, const std::vector<std::string>& urls) {
    mCallback = std::move(callback);
    // one more than the number of files, so that the callback can't run before this loop ends
    mLeft = urls.size() + 1;
    for (const std::string& url : urls)
        DataManager::Inst().Load(url, DataManager::LoadedCall::Make<&Preloader::OnLoaded>(this),
            DataManager::ErrorCall::Make<&Preloader::OnFailed>(this));
    // Takes away the extra one. With an empty list this is the only count, so the callback runs
    // inside `Init`.
    CountOne();
}

void Preloader::CountOne() {
    // The member is emptied before the call, so the callback may use `Init` again. Before that, a
    // second `Init` would mix its count with the answers still to come.
    if (--mLeft == 0) std::exchange(mCallback, nullptr)->Process();
}

}  // namespace qd
