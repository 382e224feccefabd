#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"

namespace qd {

// Asks the server and shows that the answer is on its way. When none comes in time the player reads so and may ask
// again: no dialog waits without an end. Whoever hears the answer calls `Finish`, also one that was late.
class WaitForAnswer : public ZelBehaviour {
    DESCRIBED(WaitForAnswer, ZelBehaviour)
public:
    FIELD(float, m_Seconds) = 10;
    FIELD(WeakRef<SceneObject>, m_Hides);  // what the answer fills, hidden until then
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Turning);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Silent);  // seen when there was no answer
    METHOD(OnAgainClick);
    DESCRIBED_END
    void Ask(Ref<Call> question);  // in place of the one before
    void Finish() { Show(State::DONE); }
    void GiveUp() {  // it was refused; the player may ask again
        if (IsWaiting()) Show(State::SILENT);
    }
    bool IsWaiting() const { return mState == State::WAITING; }
    void OnAgainClick() { Ask(mQuestion); }
protected:
    void OnFrame() override;
private:
    enum class State { DONE, WAITING, SILENT };
    void Show(State state);
    Ref<Call> mQuestion;
    State mState = State::DONE;
    float mLeft = 0;
};

}  // namespace qd
