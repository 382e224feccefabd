#include "Game/UIControllers/Common/RequirementLink.h"
#include "Game/Data/DefinitionCreation.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Label.h"

namespace qd {

DESCRIBE(RequirementLink)

void RequirementLink::UpdateValue(Context& context) {
    if (m_Text) m_Text->SetText(DependencyUtils::NameOf(context));
    const std::string tag = context.GetValueOrElse("tag", "");
    const bool isMissing = context.GetValueOrElse("cur", 0) < 1;
    if (m_Arrow) m_Arrow->SetActive(isMissing && (tag == "Tech" || tag == "Blueprint" || IsModuleTag(tag)));
}

void RequirementLink::OnCreated() {
    ContextBindComponent::OnCreated();
    if (auto* label = m_Arrow && m_Text ? m_Text->Object().Get<Label>() : nullptr)
        label->OnProcessed.Add<&RequirementLink::PlaceArrow>(this);
}

void RequirementLink::PlaceArrow() {
    constexpr float GAP = 14;
    auto* label = m_Text->Object().Get<Label>();
    const float end = label->PositionOf(label->ProcessedText().size()).x;
    m_Arrow->SetLocalPosition({label->Object().LocalPosition().x + end + GAP, 0, 0});
}

void RequirementLink::OnClicked() {
    const Context* need = BoundContext();
    if (!need || need->GetValueOrElse("cur", 0) > 0) return;
    const std::string type = need->GetValueOrElse("type", ""), tag = need->GetValueOrElse("tag", "");
    if (tag == "Tech") OpenDialog<ResearchDialogInitData>("", type);
    else if (IsModuleTag(tag)) ResearchHelper::LeadToModule(type);
    if (tag != "Blueprint") return;
    const auto blueprint = New<ItemPopupInitData>("/objects." + type);
    PutInFront(*blueprint);
    UIManager::Inst().QueueDialog(blueprint);
}

}  // namespace qd
