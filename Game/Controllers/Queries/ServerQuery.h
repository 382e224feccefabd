#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/AnswerTimeout.h"

namespace qd {

// A request to a server that may never answer, with its callbacks and a time limit. When it ends, all callbacks get the
// answer, or null if the server has refused or the time is over. After `Dispose`, no callback is called. Main thread.
//
//     mQuery = New<ServerQuery<Price>>();
//     mQuery->Join(CallWith<const Price*>::Make<&Shop::ShowPrice>(this));  // void ShowPrice(const Price* price)
//     ...
//     mQuery->End(&price);                                                 // the answer
template <class Answer> class ServerQuery : public Disposable {
public:
    using Callback = CallWith<const Answer*>;
    static constexpr double SECONDS = 30;

    ServerQuery() { LimitTo(SECONDS); }
    void LimitTo(double seconds) {  // the time begins with this call
        mLimit = New<AnswerTimeout>(Call::Make<&ServerQuery::GiveUp>(this), seconds);
    }
    bool IsOpen() const { return mIsOpen; }
    bool IsWanted() const {  // an object that waits for the answer still exists
        return IsOpen() && std::ranges::any_of(mCallbacks, [](const Ref<Callback>& callback) {
            return callback && !callback->IsCallbackTargetDisposed();
        });
    }
    void Join(Ref<Callback> callback) { mCallbacks.push_back(std::move(callback)); }
    void End(const Answer* answer) {
        if (!std::exchange(mIsOpen, false)) return;  // the answer is too late, or has come twice
        mLimit = nullptr;
        // a callback may start another query or dispose this one
        for (const Ref<Callback>& callback : std::exchange(mCallbacks, {})) {
            if (IsDisposed()) return;
            try {
                if (callback) callback->Process(answer);
            } catch (const std::exception& error) {
                log.Remote(
                    "CRITICAL.ServerQuery.End", callback->TextForm(), " failed with its answer. Exception: ", error);
            }
        }
    }
    void GiveUp() { End(nullptr); }
    void Dispose() override {
        mIsOpen = false;
        mCallbacks.clear();
        Disposable::Dispose();
    }
private:
    static constexpr Logger log = Log::GetLoggerForClass<ServerQuery>();
    bool mIsOpen = true;
    RunningTimer mLimit;
    std::vector<Ref<Callback>> mCallbacks;
};

}  // namespace qd
