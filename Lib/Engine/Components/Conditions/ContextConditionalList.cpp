#include "Lib/Engine/Components/Conditions/ContextConditionalList.h"
#include "Lib/Engine/Components/Binding/UIUtils.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextConditionalListSetPath)

std::string_view ContextConditionalListSetPath::GetBindString() {
    std::vector<std::string> keys;
    for (const std::string& name : m_CompiledConditions) ContextUtils::GetUniqueKeysFromContextString(ExpressionManager::Inst().Lookup(name).Binds, keys);
    mBindString.clear();
    for (int element = CountKeys() - 1; element >= 0; --element)
        for (const std::string& key : keys)
            if (!key.starts_with('/')) mBindString += "[" + ToText(element) + "." + key + "]";
            else if (element == 0) mBindString += "[" + key + "]";
    return mBindString;
}

void ContextConditionalListSetPath::UpdateValue(Context& context) {
    const auto* list = dynamic_cast<const ContextList*>(&context);
    if (!list) return log.Error(FullContextPath(), " is not a list");
    if (mCurrentlyUpdating) return log.Remote("CRITICAL.ContextConditionalListSetPath.UpdateValue", "Target path must not be in this items bind");
    const auto holds = [](const Context& element) {
        return [&element](const std::string& name) { return ExpressionManager::Inst().Lookup(name).Holds(element); };
    };
    std::string found;
    for (std::string_view key : list->Keys()) {
        const Context* element = list->Exists(key);
        if (!element || !std::ranges::all_of(m_CompiledConditions, holds(*element))) continue;
        found = key;
        break;
    }
    const bool isFound = !found.empty();
    const std::string path = !isFound ? m_DefaultPath : m_SetFullPath ? (FullContextPath().starts_with('/') ? "" : "/") + FullContextPath() + "." + found : found;
    if (m_TargetPath && !path.empty()) {
        mCurrentlyUpdating = true;
        m_TargetPath->SetPath(path);                    // shows all below it, and throws nothing
        mCurrentlyUpdating = false;
    }
    UIUtils::SetEngineObjectArrayActive(m_EnableWhenFound, isFound);
    UIUtils::SetEngineObjectArrayActive(m_DisableWhenFound, !isFound);
}

}  // namespace qd
