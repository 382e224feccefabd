#pragma once
#include "Lib/Core/Data/DataManager.h"

namespace qd {

struct ThrottledRequest : ZelObject {
    using SuccessCall = CallWith<Ref<ZelObject>, std::string_view>;  // the asset and its address
    std::string URL;
    Ref<SuccessCall> OnSuccessCallback;
    Ref<DataManager::ErrorCall> OnErrorCallback;  // may be null
    double RequestTime = 0;
    bool Cancelled = false;
};

// Limits the requests to the data manager where many small pictures are wanted at once: 64 at most run at a time, and
// one that takes longer than half a minute fails. Main thread.
class ThrottledDataLoader : public Singleton<ThrottledDataLoader> {
public:
    static constexpr size_t MAX_REQUESTS = 64;
    static constexpr double TIMEOUT_VALUE = 30;
    Ref<ThrottledRequest> AddToLoadQueue(std::string_view url, Ref<ThrottledRequest::SuccessCall> onSuccess,
        Ref<DataManager::ErrorCall> onError = nullptr);
    void CancelRequest(ThrottledRequest* request);  // for a widget that has gone; no callback runs
    void Update();                                  // once a frame, after the data manager
    void Dispose() override;

private:
    using Requests = std::vector<Ref<ThrottledRequest>>;
    void LoadRequest(const Ref<ThrottledRequest>& request);
    void OnRequestComplete(Ref<ZelObject> asset, const std::string& url);
    // The first value is the address that the data manager has used, which may differ from `url`.
    void OnRequestFailed(std::string_view, const std::string& url);
    Requests TakeAll(std::string_view url);
    Requests mActiveRequests, mPendingRequests;
    double mUpdatedAt = 0;
};

// Loads a list of files before something is shown, and calls back once each has come or failed.
class Preloader : public ZelObject {
public:
    void Init(Ref<Call> callback, const std::vector<std::string>& urls);
private:
    void OnLoaded(Ref<ZelObject>) { CountOne(); }
    void OnFailed(std::string_view) { CountOne(); }
    void CountOne();
    Ref<Call> mCallback;
    size_t mLeft = 0;
};

}  // namespace qd
