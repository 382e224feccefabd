#pragma once
#include "Game/Controllers/Queries/ServerQuery.h"
#include <functional>

namespace qd {

// Sends one query at a time. Queries with the same key share one answer. If there is no answer within `SECONDS`, the
// next query is sent, but a late answer is still used. Main thread.
template <class Answer> class QueryQueue : public Disposable {
public:
    using Query = ServerQuery<Answer>;
    static constexpr double SECONDS = 10;

    void Ask(const std::string& key, std::function<void()> send, Ref<typename Query::Callback> callback) {
        if (const Ref<Query> same = Find(key)) {
            same->Join(std::move(callback));
            // the first request may have been lost, so it is sent again
            if (same != mSent) std::ranges::find(mQueue, same, &Waiting::Query)->IsSent = false;
        } else {
            const auto query = New<Query>();
            query->Join(std::move(callback));
            mQueue.push_back({key, std::move(send), query});
        }
        SendNext();
    }
    Ref<Query> Find(std::string_view key) const {  // null: no such query waits for an answer
        const auto found = std::ranges::find_if(
            mQueue, [&](const Waiting& waiting) { return waiting.Query->IsOpen() && waiting.Key == key; });
        return found == mQueue.end() ? nullptr : found->Query;
    }
    void Dispose() override {
        for (const Waiting& waiting : std::exchange(mQueue, {})) waiting.Query->Dispose();
        Disposable::Dispose();
    }
private:
    struct Waiting {
        std::string Key;
        std::function<void()> Send;
        Ref<ServerQuery<Answer>> Query;
        bool IsSent = false;
    };
    void SendNext() {
        if (mSent) return;
        std::erase_if(mQueue, [](const Waiting& waiting) {
            const bool isOver = !waiting.Query->IsWanted();
            if (isOver) waiting.Query->Dispose();
            return isOver;
        });
        const auto next = std::ranges::find(mQueue, false, &Waiting::IsSent);
        if (next == mQueue.end()) return;
        next->IsSent = true;
        mSent = next->Query;
        mSent->LimitTo(Query::SECONDS);
        mSent->Join(Query::Callback::template Make<&QueryQueue::OnEnded>(this));
        mWaitTimer = New<AnswerTimeout>(Call::Make<&QueryQueue::OnSentIsOver>(this), SECONDS);
        const std::function<void()> send = next->Send;
        send();
    }
    void OnSentIsOver() {
        mSent = nullptr;
        SendNext();
    }
    void OnEnded(const Answer*) {
        std::erase_if(mQueue, [](const Waiting& waiting) { return !waiting.Query->IsOpen(); });
        if (mSent && mSent->IsOpen()) return;  // the answer was for an earlier query
        mWaitTimer = nullptr;
        OnSentIsOver();
    }

    std::vector<Waiting> mQueue;
    Ref<Query> mSent;  // the last query that was sent; when it ends, the next one is sent
    RunningTimer mWaitTimer;
};

}  // namespace qd
