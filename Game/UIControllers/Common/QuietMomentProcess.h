#pragma once
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Event/ISchedule.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"

namespace qd {

// Waits for a quiet moment in the player's base, then calls: for questions that can wait, such as whether a guest links
// an account.
class QuietMomentProcess : public Disposable, public ISchedule {
public:
    static constexpr float POST_SCRIPT_DELAY = 5, POST_BATTLE_DELAY = 30, POST_LOADING_SCREEN_DELAY = 5,
                           POST_PRESS_DELAY = 1;  // seconds
    explicit QuietMomentProcess(Ref<Call> onComplete);
    bool OnUpdate(float deltaTime) override;
    void OnDone() override {}
    void Dispose() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<QuietMomentProcess>();
    Ref<Call> mOnComplete;
};

}  // namespace qd
