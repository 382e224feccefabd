#include "Game/Data/StatusFxParams.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(IconStatusParam)
DESCRIBE_RECORD(MetaStatusFxParams::ProgressFx)
DESCRIBE_RECORD(MetaStatusFxParams::OnCompleteState)
DESCRIBE(MetaStatusFxParams)
DESCRIBE_RECORD(ModuleStatusFxParams::StateIcons)
DESCRIBE_RECORD(ModuleStatusFxParams::ProgressFx)
DESCRIBE_RECORD(ModuleStatusFxParams::ProgressAdditionalFx)
DESCRIBE_RECORD(ModuleStatusFxParams::ProcessCompleteCondFx)
DESCRIBE_RECORD(ModuleStatusFxParams::ProcessCompleteStateFx)
DESCRIBE(ModuleStatusFxParams)

float MetaStatusFxParams::GetAnimationTime(std::string_view name) const {
    const auto found = std::ranges::find(m_ProgressFxTimes, name, &ProgressFx::FxName);
    return found == m_ProgressFxTimes.end() ? -1 : found->AnimationTime;
}

std::string_view MetaStatusFxParams::GetOnComplete(std::string_view name) const {
    const auto found = std::ranges::find(m_OnCompleteState, name, &OnCompleteState::FxName);
    return found == m_OnCompleteState.end() ? std::string_view() : found->OnCompleteStateName;
}

std::string ModuleStatusFxParams::ProgressFxBindString() const {
    std::string text;
    for (const ProgressFx& fx : m_ProgressFxConditions) text += fx.Condition.Name();
    for (const ProgressAdditionalFx& fx : m_AdditionalProgressFx) text += fx.Condition.Name();
    return text;
}

std::string_view ModuleStatusFxParams::GetAdditionalProgressFx(const Context& context) const {
    for (const ProgressAdditionalFx& fx : m_AdditionalProgressFx)
        if (fx.Condition.Holds(context)) return fx.FxName;
    return {};
}

const ModuleStatusFxParams::ProcessCompleteCondFx* ModuleStatusFxParams::GetProcessCompleteFx(
    std::string_view stateName, const Context& context) const {
    const auto found = std::ranges::find(m_ProcessCompleteFx, stateName, &ProcessCompleteStateFx::State);
    if (found != m_ProcessCompleteFx.end())
        for (const ProcessCompleteCondFx& fx : found->Conditions)
            if (fx.Condition.Name().empty() || fx.Condition.Holds(context)) return &fx;
    return nullptr;
}

}  // namespace qd
