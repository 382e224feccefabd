#include "Game/UIControllers/System/MaintenancePageBypass.h"
#include "Game/Doors/Session.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Device.h"
#include "Platform/Graphics/Screen.h"

namespace qd {

DESCRIBE(MaintenancePageBypass)

constexpr float SMALLEST_RANGE = 50;

void MaintenancePageBypass::Init(Ref<Call> onBypassed) {
    mOnBypassed = std::move(onBypassed);
    const float width = static_cast<float>(Screen::Width()), height = static_cast<float>(Screen::Height());
    mCorners = {Vector2(0, height), {width, height}, {width, 0}, {0, 0}};
    mRange = std::max(Device::Profile().Dpi, SMALLEST_RANGE);  // one inch
    InputManager::Inst().Register(this);
    // Without this call, this component wouldn't notice when the player touches its widget.
    InputManager::Inst().RegisterWidgetForActions(this);
}

void MaintenancePageBypass::OnZelDestroy() {
    InputManager::Inst().Unregister(this);
    InputManager::Inst().UnregisterWidgetForActions(this);
    mOnBypassed = nullptr;
    ZelBehaviour::OnZelDestroy();
}

bool MaintenancePageBypass::OnInputChanged(ACTION_TYPE action) {
    if (action != ACTION_TYPE::GoBackDialog) return false;
    doors::Session::DelayedGameQuit();
    return true;
}

void MaintenancePageBypass::OnMove() {
    if (!mOnBypassed || distance(InputManager::Inst().AbsoluteCurrentPosition(), mCorners[mReached]) >= mRange) return;
    if (++mReached < mCorners.size()) return;
    mReached = 0;
    const Ref<Call> onBypassed = std::exchange(mOnBypassed, nullptr);
    Destroy();
    onBypassed->Process();
}

}  // namespace qd
