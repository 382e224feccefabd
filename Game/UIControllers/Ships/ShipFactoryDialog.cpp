#include "Game/UIControllers/Ships/ShipFactoryDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/EditHullController.h"
#include "Game/Controllers/Base/ShipFactoryController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/Utils/DesignPrice.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ShipFactoryDialog)

static Ref<ShipFactoryController> Factory() {
    const Ref<BaseController> base = doors::RootView::Base();
    return base ? base->GetMainBaseObject<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY) : nullptr;
}
static const Context* DefinitionOf(const std::string& type) { return Context::Root().Exists("objects." + type); }

void ShipFactoryDialog::Open() { UIManager::Inst().QueueDialog("ShipFactory", "UIAssets/Templates/Ships/ShipFactoryDialog.template", DialogLoadCall::EmptyCall(), 50, 10); }
bool ShipFactoryDialog::CanOpen() { return Factory() && !doors::RootView::BaseInCombat(); }

void ShipFactoryDialog::OnCreated() {
    DialogController::OnCreated();
    if (!CanOpen()) return Close();
    doors::RootView::OnBaseCombatStateChanged.Add<&ShipFactoryDialog::ResponseOnCombat>(this);
    doors::RootView::Base()->OnNewEditHull.Add<&ShipFactoryDialog::ResponseOnDesign>(this);
    m_Hulls->OnItemSelected.Add<&ShipFactoryDialog::ResponseOnHull>(this);
    std::string first;
    for (const std::string& type : GameState::Current()->Lists().HullList) {
        const Context* hull = DefinitionOf(type);
        if (!hull || hull->GetValueOrElse("cb", 0) != 1) continue;
        if (first.empty()) first = type;
        m_Hulls->AddItem(Value("/objects." + type));
    }
    m_Hulls->OnDataUpdated();
    Refresh();
    if (!first.empty()) Factory()->EditNewHull(first);
}
void ShipFactoryDialog::ResponseOnHull(const Value& /*item*/, std::string_view path) {
    const std::string type(path.substr(path.rfind('.') + 1));
    const Ref<EditHullController> design = mDesign.Hold();
    if (design && design->ShipType() == type) return;
    if (const Ref<ShipFactoryController> factory = Factory()) factory->EditNewHull(type);
}

// The server has opened a design, perhaps in place of another one: parts are listed that its hull has slots for.
void ShipFactoryDialog::ResponseOnDesign(std::string_view id) {
    const Ref<EditHullController> design = doors::RootView::Base()->FindObj<EditHullController>(id);
    if (!design) return;
    mDesign = design.Get();
    m_Design->SetPath("/" + design->FullContextStr());
    m_Area->SetDesign(design.Get());
    const Context* hull = design->Node().Exists("type");
    const std::vector<FittedSlot> slots = hull ? SlotRules::SlotsOf(*hull) : std::vector<FittedSlot>();
    m_Parts->Clear();
    for (const std::string& type : GameState::Current()->Lists().ShipEquipmentList) {
        const Context* part = DefinitionOf(type);
        if (part && SlotRules::FindFor(slots, *part) >= 0 && design->CanEquipItem(type)) m_Parts->AddItem(Value("/objects." + type));
    }
    m_Parts->OnDataUpdated();
    Refresh();
}

// ---- Building ----

void ShipFactoryDialog::Refresh() {
    const Ref<EditHullController> design = mDesign.Hold();
    const Ref<ShipFactoryController> factory = Factory();
    const bool isPossible = design && !design->IsDisposed() && design->IsReady() && factory && factory->GetCurrentStateTag() == "idle" && design->IsMassOk() && DesignPrice::CanPay(design->Node());
    m_Build->SetButtonEnabled(isPossible);
    m_BuildNow->SetButtonEnabled(isPossible && DesignPrice::CanPayCoins(design->Node()));
}
void ShipFactoryDialog::OnFrame() {
    if (TimeManager::TimeFifthSecondPassed) Refresh();
}
void ShipFactoryDialog::OnBuildClick() { Build(false); }
void ShipFactoryDialog::OnBuildNowClick() {
    const Ref<EditHullController> design = mDesign.Hold();
    if (!design || design->IsDisposed()) return;
    const int coins = DesignPrice::Coins(design->Node());
    if (coins >= 0) UIManager::Inst().QueueDialog(New<SpendConfirmInitData>(coins, Call::Make<&ShipFactoryDialog::BuildNow>(this, design, coins), &Object(), "constructship_instant"));
}
// Hulls and parts that were on their way to the server may have changed the design since the player was asked.
void ShipFactoryDialog::BuildNow(Ref<EditHullController> design, int coins) {
    if (design->IsDisposed() || design.Get() != mDesign.Get()) return;
    const int price = DesignPrice::Coins(design->Node());
    if (price < 0 || price > coins) return OnBuildNowClick();
    Build(true);
}
void ShipFactoryDialog::Build(bool isInstant) {
    const Ref<EditHullController> design = mDesign.Hold();
    if (!design || design->IsDisposed()) return;
    m_Area->SetDesign(nullptr);
    mDesign = nullptr;
    design->BuildShip(isInstant);
    Close();
}
void ShipFactoryDialog::OnZelDestroy() {
    if (const Ref<EditHullController> design = mDesign.Hold(); design && !design->IsDisposed()) design->Cancel();
    DialogController::OnZelDestroy();
}

}  // namespace qd
