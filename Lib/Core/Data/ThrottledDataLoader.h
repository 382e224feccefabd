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

// For widgets that need many small pictures at once. At most 64 requests run at the same time, and a request fails
// after half a minute. Main thread.
class ThrottledDataLoader : public Singleton<ThrottledDataLoader> {
public:
    static constexpr size_t MAX_REQUESTS = 64;
    static constexpr double TIMEOUT_VALUE = 30;
    Ref<ThrottledRequest> AddToLoadQueue(std::string_view url, Ref<ThrottledRequest::SuccessCall> onSuccess,
        Ref<DataManager::ErrorCall> onError = nullptr);
    void CancelRequest(ThrottledRequest* request);  // no callback runs
    void Update();                                  // call this once a frame, after `DataManager::Update`
    void Dispose() override;

private:
    using Requests = std::vector<Ref<ThrottledRequest>>;
    void LoadRequest(const Ref<ThrottledRequest>& request);
    void OnRequestComplete(Ref<ZelObject> asset, const std::string& url);
    // The first parameter is the address that the data manager has tried, which may differ from `url`.
    void OnRequestFailed(std::string_view, const std::string& url);
    Requests TakeAll(std::string_view url);
    Requests mActiveRequests, mPendingRequests;
    double mUpdatedAt = 0;
};

// Loads a list of files. The callback runs once, when every file has been loaded or has failed.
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
