#include "Game/UIControllers/Common/RequirementPanel.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/EditModuleController.h"
#include "Game/Controllers/Base/Modules/ModuleKinds.h"
#include "Game/Controllers/Base/ResearchRules.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/ResearchHelper.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/Needs/DependencyUtils.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(RequirementPanel)
DESCRIBE(ResearchItem)

// ---- The research for an item ----

Ref<ModuleController> ResearchItem::Lab() const { return ResearchHelper::GetResearchLabForItem(mType); }

void ResearchItem::Init(std::string_view researchType) {
    if (std::exchange(mType, researchType) != researchType) m_Research->SetPath("/objects." + mType);
    Refresh();
}

void ResearchItem::OnCreated() { doors::RootView::OnBaseChanged.Add<&ResearchItem::Refresh>(this); }

void ResearchItem::Refresh() {
    if (mType.empty()) return;
    const Ref<ModuleController> lab = Lab();
    const std::string work(lab ? lab->GetCurrentStateTag() : ""),
        process = lab ? std::string(lab->ProgressFullContextStr()) : "";
    const bool hasPower = lab && lab->IsPowered() && work != "unpow", isFree = work == "idle" && hasPower,
               isOwn = work == "research" && lab->Node().GetValueOrElse("researching.type", "") == mType;
    m_Start->SetActive(isFree);
    m_Process->Object().SetActive(isOwn && !process.empty());
    if (isOwn && !process.empty() && m_Process->Path() != "/" + process) m_Process->SetPath("/" + process);
    const bool isDamaged = hasPower && work == "repair";
    if (m_Busy) m_Busy->SetActive(hasPower && !isFree && !isOwn && !isDamaged);
    if (m_Damaged) m_Damaged->SetActive(isDamaged);
    if (m_NoPower) m_NoPower->SetActive(lab && !hasPower && !isOwn);
    if (m_NoLab) m_NoLab->Object().SetActive(!lab);
    if (m_NoLab && !lab) {
        const std::string techType = Context::Root().GetValueOrElse("objects." + mType + ".techType", ""),
                          first = "/objects." + ResearchHelper::FirstStepTo(ResearchHelper::FirstLabOf(techType));
        if (m_NoLab->Path() != first) m_NoLab->SetPath(first);
    }
    if (lab) m_Order->SetOrder(ResearchOrder(*lab, mType));
}

void ResearchItem::OnAccelCurProcessClicked() {
    if (const Ref<ModuleController> lab = Lab()) FinishNow(*lab, &Object(), "research_accelerate");
}

void ResearchItem::OnCancelCurProcessClicked() {
    if (const Ref<ModuleController> lab = Lab()) BaseOrders::OnCancelProcess(*lab);
}

// A player without a laboratory sees in the research dialog how to build one.
void ResearchItem::OnBuildLabClicked() { OpenDialog<ResearchDialogInitData>("", mType); }

// ---- Everything that the item requires ----

void RequirementPanel::UpdateValue(Context& context) {
    mType = context.GetValueOrElse("type", "");
    InitPanelVisuals();
}

void RequirementPanel::OnCreated() {
    ContextBindComponent::OnCreated();
    doors::RootView::OnBaseChanged.Add<&RequirementPanel::InitPanelVisuals>(this);
}

void RequirementPanel::InitPanelVisuals() {
    if (mType.empty()) return;
    using enum DependencyObjectState;
    const Context* item = DefinitionOf(mType);
    const bool isMissing = item && item->GetValueOrElse("cb", 0) != 1;
    const DependencyData needs = isMissing ? DependencyUtils::GetDependencies(mType) : DependencyData();
    const std::string& first = needs.PrimaryRequirementContextString;
    const bool isBlueprint = needs.State == UnfinishedBlueprint
        || (needs.State == UndiscoveredBlueprint && m_ShowsUndiscovered),
               isResearch = needs.State == Researchable && ResearchRules::CanBegin(Context::Root().At(first));
    m_Blueprint->Object().SetActive(isMissing && isBlueprint);
    m_ResearchItem->Object().SetActive(isMissing && isResearch);
    m_PreReqs->SetActive(isMissing && !isBlueprint && !isResearch && needs.State != UndiscoveredBlueprint
        && !DependencyUtils::GetFirstMissing(mType).empty());
    if (isBlueprint && m_Blueprint->Path() != first) m_Blueprint->SetPath(first);
    if (isResearch) m_ResearchItem->Init(first.substr(first.rfind('.') + 1));
}

}  // namespace qd
