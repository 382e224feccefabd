#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

DESCRIBE(WaitForAnswer)

void WaitForAnswer::Ask(Ref<Call> request) {
    mRequest = std::move(request);
    mLeft = m_Seconds;
    Show(State::WAITING);  // called before the request, since the answer may arrive immediately
    if (mRequest) mRequest->Process();
}

void WaitForAnswer::OnFrame() {
    const float dt = TimeManager::GetDtAwake();
    if (IsWaiting() && (mLeft -= dt) <= 0) Show(State::SILENT);
}

void WaitForAnswer::Show(State state) {
    mState = state;
    m_Turning->SetActive(state == State::WAITING);
    m_Silent->SetActive(state == State::SILENT);
    if (m_Hides) m_Hides->SetActive(state == State::DONE);
}

}  // namespace qd
