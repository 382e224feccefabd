#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/WakingCall.h"

namespace qd {

// A question to a server that may never answer it. It ends once for everybody who asked: with the answer, or with null
// when it was refused or its time is over. Once disposed, as with the session, it tells nobody. Main thread.
//
//     mQuestion = New<Question<Price>>();
//     mQuestion->Join(Call...::Make<&Shop::ShowPrice>(this));    // void ShowPrice(const Price* price)
//     ...
//     mQuestion->End(&price);                                    // what came
template <class Answer> class Question : public Disposable {
public:
    using Asker = CallWith<const Answer*>;
    static constexpr double SECONDS = 30;

    Question() { LimitTo(SECONDS); }
    void LimitTo(double seconds) {  // counted from now on
        mLimit = New<WakingCall>(Call::Make<&Question::GiveUp>(this), seconds);
    }
    bool IsOpen() const { return mIsOpen; }
    bool IsWanted() const {  // somebody still wants to know
        return IsOpen() && std::ranges::any_of(mAskers, [](const Ref<Asker>& asker) {
            return asker && !asker->IsCallbackTargetDisposed();
        });
    }
    void Join(Ref<Asker> asker) { mAskers.push_back(std::move(asker)); }
    void End(const Answer* answer) {
        if (!std::exchange(mIsOpen, false)) return;  // the answer is too late, or has come twice
        mLimit = nullptr;
        // an asker may ask again, or dispose this question
        for (const Ref<Asker>& asker : std::exchange(mAskers, {})) {
            if (IsDisposed()) return;
            try {
                if (asker) asker->Process(answer);
            } catch (const std::exception& error) {
                log.Remote("CRITICAL.Question.End", asker->TextForm(), " failed with its answer. Exception: ", error);
            }
        }
    }
    void GiveUp() { End(nullptr); }
    void Dispose() override {
        mIsOpen = false;
        mAskers.clear();
        Disposable::Dispose();
    }
private:
    static constexpr Logger log = Log::GetLoggerForClass<Question>();
    bool mIsOpen = true;
    RunningTimer mLimit;
    std::vector<Ref<Asker>> mAskers;
};

}  // namespace qd
