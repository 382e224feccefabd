#include "Game/UIControllers/TimeTokens/TimeTokenBoost.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(TimeTokenOffer)
DESCRIBE(ContextInstantButtonBoostComponent)
DESCRIBE(ContextDialogInstantCompleteBoostComponent)

// ---- Choosing between coins and tokens ----

void TimeTokenOffer::OnEnabled() {
    doors::RootView::OnBaseChanged.Add<&TimeTokenOffer::UpdateBind>(this);
    ContextBindComponent::OnEnabled();
}

std::string_view TimeTokenOffer::GetBindString() {
    mBindString = m_InstantCostContextPath.empty() ? "" : "[" + m_InstantCostContextPath + "]";
    return mBindString;
}

void TimeTokenOffer::UpdateValue(Context& context) {
    const Ref<BaseController> base = doors::RootView::Base();
    const bool canHave = base && doors::RootView::FeatureState(GameFeatureController::FLAG_TIME_TOKENS) != 0
        && context.GetValueOrElse(m_InstantCostContextPath, -1) > 0;
    SetButtonDefaultState(!canHave || !HasToken(*base, context));
}

void TimeTokenOffer::SetButtonDefaultState(bool defaultState) const {
    for (const auto& part : m_Coins)
        if (part) part->SetActive(defaultState);
    for (const auto& part : m_Boost)
        if (part) part->SetActive(!defaultState);
}

bool ContextInstantButtonBoostComponent::HasToken(const BaseController& base, Context& context) {
    if (m_OverrideCurrentContextProcess) doors::RootView::Base()->Queues().UpdateActiveProcessRedirect(&context, true);
    if (context.Exists("activeProcess"))
        return TimeTokens::HasTokenFor(base, context, context.GetValueOrElse("activeProcess.tag", ""));
    // If `context` isn't a building, it is a queue, or the entry "build" in a queue. The player needs time tokens for
    // the building that works for this queue.
    const Context* queues = Context::Root().Exists(BuildQueues::BUILD_QUEUE);
    if (!queues) return false;
    for (const std::string_view name : queues->Keys()) {
        const Context* queue = queues->Exists(name);
        if (!queue || (queue != &context && queue->Exists("build") != &context)) continue;
        const Context* building = queue->Exists("building");
        return building && TimeTokens::HasTokenFor(base, *building, queue->GetValueOrElse("contype", ""));
    }
    return false;
}

bool ContextDialogInstantCompleteBoostComponent::HasToken(const BaseController& base, Context& context) {
    const Context* product = m_ObjectContextPath.empty() ? &context : context.Exists(m_ObjectContextPath);
    const std::string_view refitPath = m_ProcessQueueName == "conship" ? "dialog.ShipFactory.isRefit" : "";
    return product && !m_ProcessQueueName.empty() && product->GetValueOrElse("instantOnlyCost", 0) == 0
        && !TimeTokens::GetTimeTokensForQueue(base, m_ProcessQueueName, product, refitPath).empty();
}

}  // namespace qd
