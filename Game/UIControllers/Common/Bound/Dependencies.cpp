#include "Game/UIControllers/Common/Bound/Dependencies.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Prices/CostModifier.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextListedObjectsComponent)
DESCRIBE(ContextConditionalOnDependencies)
DESCRIBE(ContextDependsOnSpawner)
DESCRIBE(ContextCostModifierComponent)

static std::vector<std::string> SplitAtAny(std::string_view text, std::string_view separators) {
    std::vector<std::string> parts;
    for (size_t from = 0, to; (from = text.find_first_not_of(separators, from)) != text.npos; from = to) {
        to = std::min(text.find_first_of(separators, from), text.size());
        parts.emplace_back(text.substr(from, to - from));
    }
    return parts;
}

void ContextListedObjectsComponent::SetBindString(std::string_view text) {
    if (m_BindString == text) return;
    m_BindString = text;
    ForceFullRebind();
}
void ContextListedObjectsComponent::UpdateValue(Context& context) {
    bool isMissing = false;
    const std::string text = m_BindString.empty() ? std::string() : context.Process(m_BindString, isMissing);
    std::vector<std::string> ids = isMissing ? std::vector<std::string>() : SplitAtAny(text, m_SplitCharacter);
    ChangeIds(context, ids);
    std::vector<Ref<Context>> objects;
    std::string binds;
    for (const std::string& id : ids) {
        const std::string path = m_Prefix + id;
        Context* object = Context::Root().Exists(path);
        if (!object || TextAt(*object, "tag").empty()) {
            log.Error("Unable to find dependency: ", path);
            continue;
        }
        objects.emplace_back(object);
        binds += "[" + path + ".cur]";
    }
    if (std::exchange(mObjectBinds, binds) != binds) return ForceFullRebind();      // comes back here
    ShowObjects(objects);
}

void ContextConditionalOnDependencies::ChangeIds(Context& context, std::vector<std::string>& ids) {
    const std::string tag = TextAt(context, "tag");
    if (!m_UseResearchDepends || ids.empty() || tag == "Tech" || tag == "Blueprint") return;
    const Context* research = Context::Root().Exists("objects." + ids[0]);
    if (research && TextAt(*research, "tag") == "Tech" && TextAt(*research, "researchItem.type") == TextAt(context, "type")) ids = SplitAtAny(TextAt(*research, "dependsOn"), ",");
}
void ContextConditionalOnDependencies::ShowObjects(const std::vector<Ref<Context>>& objects) {
    const bool isMissing = std::ranges::any_of(objects, [](const Ref<Context>& object) { return object->GetValueOrElse("cur", 1) <= 0; });
    UIUtils::SetEngineObjectArrayActive(m_ShowOnMissingDepends, isMissing);
    UIUtils::SetEngineObjectArrayActive(m_ShowOnAllDependsOk, !isMissing);
}

void ContextDependsOnSpawner::ShowObjects(const std::vector<Ref<Context>>& objects) {
    std::vector<std::string> paths;
    for (const Ref<Context>& object : objects) paths.push_back("/objects." + TextAt(*object, "type"));
    if (std::exchange(mShownPaths, paths) == paths) return;
    for (const auto& row : std::exchange(mGeneratedChildren, {}))
        if (row) row->Destroy();
    for (size_t i = 0; i < objects.size(); ++i) {
        const bool isBlueprint = m_BlueprintTemplate && TextAt(*objects[i], "tag") == "Blueprint";
        const Template* row = (isBlueprint ? m_BlueprintTemplate : m_Template).Get();
        if (!row) return;
        SceneObject& made = AddRowTo(m_TargetPosition ? *m_TargetPosition : Object(), *row);
        made.GetOrAdd<ContextPathComponent>().SetPath(paths[i]);
        mGeneratedChildren.emplace_back(&made);
    }
}

// ---- Shorter times ----

void ContextCostModifierComponent::OnCreated() {
    CostModifier::Inst().OnModifierUpdated.Add<&ContextCostModifierComponent::Show>(this);
    SetVisualDependencyButton(m_VisualDependencyButton.Get());
}
void ContextCostModifierComponent::SetCategory(std::string_view category) {
    m_Category = category;
    Show();
}
void ContextCostModifierComponent::SetVisualDependencyButton(MultiStateButton* button) {
    if (m_VisualDependencyButton) m_VisualDependencyButton->OnActiveStateChanged.Remove<&ContextCostModifierComponent::Show>(this);
    m_VisualDependencyButton = button;
    if (button) button->OnActiveStateChanged.Add<&ContextCostModifierComponent::Show>(this);
    Show();
}
void ContextCostModifierComponent::Show() {
    const std::string path = "/modifiers." + m_Category + ".NONE.value";
    const Context* modifier = Context::Root().Exists(path);
    bool isActive = modifier && modifier->GetValueOrElse("time", 1.0f) < 1 && (!m_VisualDependencyButton || m_VisualDependencyButton->ButtonEnabled());
    if (m_Category == "refitship" && BoundContext() && BoundContext()->GetValueOrElse("isOverweight", 0) == 1) isActive = false;
    for (const auto& object : m_HighlightObjects)
        if (object) object->SetActive(isActive);
    if (modifier && m_PathComponent) m_PathComponent->SetPath(path);
}

}  // namespace qd
