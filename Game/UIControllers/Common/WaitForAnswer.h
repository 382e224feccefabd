#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"

namespace qd {

// Sends a request and shows that the player has to wait for the answer. If there is no answer in time, a text says so,
// and the player can try again. Call `Finish` when the answer arrives, even if it is late.
class WaitForAnswer : public ZelBehaviour {
    DESCRIBED(WaitForAnswer, ZelBehaviour)
public:
    FIELD(float, m_Seconds) = 10;
    FIELD(WeakRef<SceneObject>, m_Hides);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Turning);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Silent);  // shown if there is no answer in time
    METHOD(OnAgainClick);
    DESCRIBED_END
    void Ask(Ref<Call> request);  // replaces the last request
    void Finish() { Show(State::DONE); }
    void GiveUp() {  // Call this when the server has refused the request. The player can then try again.
        if (IsWaiting()) Show(State::SILENT);
    }
    bool IsWaiting() const { return mState == State::WAITING; }
    void OnAgainClick() { Ask(mRequest); }
protected:
    void OnFrame() override;
private:
    enum class State { DONE, WAITING, SILENT };
    void Show(State state);
    Ref<Call> mRequest;
    State mState = State::DONE;
    float mLeft = 0;
};

}  // namespace qd
