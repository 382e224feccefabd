#include "Lib/Engine/Script/ScriptTriggers.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ScriptContinueRedirectComponent)

void ScriptContinueRedirectComponent::OnFirstFrame() {
    if (auto* trigger = m_Target ? m_Target->Get<IScriptContinueTrigger>() : nullptr)
        trigger->OnScriptContinueEvent.Add<&ScriptContinueRedirectComponent::PassOn>(this);
}

}  // namespace qd
