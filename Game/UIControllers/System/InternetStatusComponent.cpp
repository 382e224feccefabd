#include "Game/UIControllers/System/InternetStatusComponent.h"
#include "Game/Doors/Hud.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(InternetStatusComponent)

static constexpr Logger statusLog = Log::GetLoggerForClass<InternetStatusComponent>();

void InternetStatusComponent::Set(bool& issue, bool isOverdue) {
    issue = isOverdue;
    if (!mGatewayIssue && !mCombatIssue) return;
    const double now = Clock::Seconds();
    if (mHideTime <= now)
        statusLog.Info("Connection Warning Shown. GatewayIssue: ", mGatewayIssue, ", CombatIssue: ", mCombatIssue);
    mHideTime = now + TIMEOUT;
}

void InternetStatusComponent::Reset() {
    if (!sInst) return;
    sInst->mGatewayIssue = sInst->mCombatIssue = false;
    sInst->mHideTime = 0;
}

// Updates the warning. It is hidden while a view is being loaded, since answers are always late then.
void InternetStatusComponent::OnFrame() {
    const bool isQuiet = doors::Hud::IsLoadingScreenActive()
        || doors::Hud::TimeSinceLoadingScreenDisabled() < POST_LOADING_SCREEN_DELAY;
    if (Panel) Panel->SetActive(!isQuiet && Clock::Seconds() < mHideTime);
    // if both connections work again, the warning doesn't change until it is hidden
    if (!mGatewayIssue && !mCombatIssue) return;
    if (m_GatewayIndicator) m_GatewayIndicator->SetActive(mGatewayIssue);
    // if neither server answers, there is only the warning about the gateway
    if (m_CombatIndicator) m_CombatIndicator->SetActive(mCombatIssue && !mGatewayIssue);
}

}  // namespace qd
