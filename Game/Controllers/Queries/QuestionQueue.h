#pragma once
#include "Game/Controllers/Queries/Question.h"
#include <functional>

namespace qd {

// Sends one question at a time, and once for all who ask the same. Without an answer the next one is sent after a
// while. A late answer still counts, and a question that is asked again meanwhile is sent again. Main thread.
template <class Answer> class QuestionQueue : public Disposable {
public:
    using Query = Question<Answer>;
    static constexpr double SECONDS = 10;  // without an answer, the next question is sent after this time

    void Ask(const std::string& key, std::function<void()> send, Ref<typename Query::Asker> asker) {
        if (const Ref<Query> same = Find(key)) {
            same->Join(std::move(asker));
            // it is sent again, as it may be lost
            if (same != mAsked) std::ranges::find(mQueue, same, &Waiting::Question)->IsSent = false;
        } else {
            const auto question = New<Query>();
            question->Join(std::move(asker));
            mQueue.push_back({key, std::move(send), question});
        }
        SendNext();
    }
    Ref<Query> Find(std::string_view key) const {  // a question that still waits, or null
        const auto found = std::ranges::find_if(
            mQueue, [&](const Waiting& waiting) { return waiting.Question->IsOpen() && waiting.Key == key; });
        return found == mQueue.end() ? nullptr : found->Question;
    }
    void Dispose() override {
        for (const Waiting& waiting : std::exchange(mQueue, {})) waiting.Question->Dispose();
        Disposable::Dispose();
    }
private:
    struct Waiting {
        std::string Key;
        std::function<void()> Send;
        Ref<Query> Question;
        bool IsSent = false;
    };
    void SendNext() {
        if (mAsked) return;
        std::erase_if(mQueue, [](const Waiting& waiting) {
            const bool isOver = !waiting.Question->IsWanted();
            if (isOver) waiting.Question->Dispose();
            return isOver;
        });
        const auto next = std::ranges::find(mQueue, false, &Waiting::IsSent);
        if (next == mQueue.end()) return;
        next->IsSent = true;
        mAsked = next->Question;
        mAsked->LimitTo(Query::SECONDS);
        mAsked->Join(Query::Asker::template Make<&QuestionQueue::OnEnded>(this));
        mPatience = New<WakingCall>(Call::Make<&QuestionQueue::GoOn>(this), SECONDS);
        const std::function<void()> send = next->Send;
        send();
    }
    void GoOn() {
        mAsked = nullptr;
        SendNext();
    }
    void OnEnded(const Answer*) {
        std::erase_if(mQueue, [](const Waiting& waiting) { return !waiting.Question->IsOpen(); });
        if (mAsked && mAsked->IsOpen()) return;  // the answer was to an earlier question
        mPatience = nullptr;
        GoOn();
    }

    std::vector<Waiting> mQueue;
    Ref<Query> mAsked;  // the question that was sent; the others wait for its end
    RunningTimer mPatience;
};

}  // namespace qd
