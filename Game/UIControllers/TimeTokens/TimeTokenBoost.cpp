#include "Game/UIControllers/TimeTokens/TimeTokenBoost.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BuildQueues.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Base/TimeTokens.h"
#include "Game/Doors/RootView.h"
#include "Platform/Base/TypeInfo.h"
#include <fmt/format.h>

namespace qd {

DESCRIBE(TimeTokenOffer)
DESCRIBE(ContextInstantButtonBoostComponent)
DESCRIBE(ContextDialogInstantCompleteBoostComponent)

// ---- Coins or tokens ----

void TimeTokenOffer::OnEnabled() {
    if (const Ref<BaseController> base = doors::RootView::Base())
        for (Event<std::string_view>* change : {&base->OnTimeTokenCreated, &base->OnTimeTokenDestroyed})
            change->Add<&TimeTokenOffer::UpdateBind>(this);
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
    const std::vector<std::string_view> path = Split(FullContextPath(), '.');
    if (path.size() < 2) return false;
    const bool isQueue = path[0] == BuildQueues::BUILD_QUEUE;  // "buildqueues.build", "instances.base.12"
    std::string building;
    if (isQueue) building = fmt::format("{}.{}.building", path[0], path[1]);
    else if (path.size() >= 3) building = fmt::format("{}.{}.{}", path[0], path[1], path[2]);
    const Context* node = building.empty() ? nullptr : Context::Root().Exists(building);
    const Context* product = node ? node->Exists("product") : nullptr;
    return product && !TimeTokens::GetTimeTokensForQueue(base, node, product, {}).empty();
}

bool ContextDialogInstantCompleteBoostComponent::HasToken(const BaseController& base, Context& context) {
    const Context* product = m_ObjectContextPath.empty() ? &context : context.Exists(m_ObjectContextPath);
    const std::string_view refitPath = m_ProcessQueueName == "conship" ? "dialog.ShipFactory.isRefit" : "";
    return product && !m_ProcessQueueName.empty()
        && !TimeTokens::GetTimeTokensForQueue(base, m_ProcessQueueName, product, refitPath).empty();
}

}  // namespace qd
