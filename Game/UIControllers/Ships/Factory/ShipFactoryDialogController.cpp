#include "Game/UIControllers/Ships/Factory/ShipFactoryDialogController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseCounts.h"
#include "Game/Controllers/Base/BaseWork.h"
#include "Game/Controllers/Base/BuyBulkResourcesController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/Ships/PartCatalogue.h"
#include "Game/Controllers/Base/Ships/PlayerHulls.h"
#include "Game/Controllers/Base/Ships/ShipFactoryController.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseRepair.h"
#include "Game/UIControllers/Common/FinishNow.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/UIControllers/Common/ShipWork.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Ships/Factory/HullSelectors.h"
#include "Game/UIControllers/Ships/Factory/ShipUpgradeDialog.h"
#include "Game/Utils/Prices/PriceQuote.h"
#include "Game/Views/Base/BaseOrders.h"
#include "Lib/Core/Utils/StringFormat.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ShipFactoryDialogController)

static constexpr Logger factoryLog{"ShipFactoryDialogController"};
static constexpr std::string_view NODE_PATH = "dialog.ShipFactory", WAITING = "[/s.ship_factory_waiting]";

static void Write(std::string_view key, ContextValue value) {
    Context::Root().SetItem(std::string(NODE_PATH) + "." + std::string(key), std::move(value));
}

static Ref<ShipFactoryController> Factory() { return MainInBase<ShipFactoryController>(BaseNames::TAG_SHIPFACTORY); }

// Some servers report missing power as a kind of work, "unpow". The player can't finish it for coins.
static bool IsWithoutPower(const ShipFactoryController* factory) {
    return factory && (!factory->IsPowered() || factory->GetCurrentStateTag() == "unpow");
}

bool ShipFactoryDialogController::CanOpen(EditNewShipInitData& record) {
    if (record.ShipType.empty()) record.ShipType = OutfitArea::WaitingShip();
    // If the present mission requires a certain hull, the dialog opens with it.
    const std::string wanted = Context::Root().GetValueOrElse("hud.missionTarget", "");
    if (record.ShipType.empty() && Context::Root().GetValueOrElse("objects." + wanted + ".tag", "") == "Hull")
        record.ShipType = wanted;
    if (!PlayerHulls::CanBuild(record.ShipType)) record.ShipType = PlayerHulls::Default();
    if (!CheckAndTell(BaseWork::SHIPS)) return false;
    if (!record.ShipType.empty()) return true;
    factoryLog.Remote("ERROR.EditNewShipInitData.CanLoadDialog", "Unable to find a valid ship to edit.");
    doors::Popups::Add({.Tag = "nohull"});
    return false;
}

bool ShipFactoryDialogController::CanOpen(RefitShipInitData& record) {
    const auto* ship = FindInBase<BaseShipController>(record.ShipId);
    return ship && ship->IsAvailableShip() && CheckAndTell(BaseWork::SHIPS);
}

ShipFactoryDialogController* ShipFactoryDialogController::Current() { return sCurrent.Get(); }

// ---- The design ----

// Prepares the request for a design. The dialog no longer waits for an earlier one.
void ShipFactoryDialogController::PrepareRequest() {
    if (mRequest) mRequest->Leave();
    mRequest = New<OpenDesignRequest>();
    mRequest->OnOpened.Add<&ShipFactoryDialogController::OnNewEditHull>(this);
    mRequest->OnFailed.Add<&ShipFactoryDialogController::OnRequestFailed>(this);
}

void ShipFactoryDialogController::OnCreated() {
    DialogController::OnCreated();
    PrepareRequest();
    sCurrent = this;
    for (const std::string_view key : {"title", "subtitle", "obstacle", "buildText", "busy", "nextMark", "design"})
        Write(key, "");
    Write("isRefit", 0);
    if (!WhyNot(BaseWork::SHIPS).empty()) return Close();
    doors::RootView::OnBaseCombatStateChanged.Add<&ShipFactoryDialogController::ResponseOnCombat>(this);
    doors::RootView::OnBaseChanged.Add<&ShipFactoryDialogController::Refresh>(this);
    m_Area->OnOrdersChanged.Add<&ShipFactoryDialogController::Refresh>(this);
    doors::RootView::Base()->OnBulkPurchaseAccept.Add<&ShipFactoryDialogController::OnBulkPurchaseAccepted>(this);
}

void ShipFactoryDialogController::LoadDialogFromIdOrType(std::string_view idOrType, bool isRefit) {
    if (IsDisposed()) return;
    factoryLog.Info("Loading ship factory for id/type '", idOrType, "' for ", isRefit ? "Refit" : "Construct");
    if (mRequest->IsWaiting()) {
        factoryLog.Info("Trying to load a second controller : ", idOrType, ". Already loading ", mRequest->Awaited());
        if (mRequest->Awaited() == idOrType) return;
        PrepareRequest();
    }
    if (const auto triggers = ScriptTriggerController::Current())
        triggers->OnUIEvent(isRefit ? "Ship Factory Refit" : "Ship Factory New");
    mIsRefit = isRefit;
    Write("isRefit", isRefit ? 1 : 0);
    Write("buildText", Context::Root().Process(isRefit ? "[/s.refit_ship]" : "[/s.build_ship]"));
    SetEditHull(nullptr);
    const Ref<BaseShipController> ship = isRefit ? doors::RootView::Base()->FindObj<BaseShipController>(idOrType)
                                                 : nullptr;
    mShipId = isRefit ? idOrType : "";
    const std::string place = ship ? ship->FullContextStr() : "objects." + std::string(idOrType);
    const Context* hull = Context::Root().Exists(ship ? place + ".type" : place);
    if (hull) {
        ShowHull(*hull);
        m_Design->SetPath("/" + place);
    }
    Write("design", "loading");
    m_Order->DisableAll();
    if (!mRequest->Ask(idOrType, isRefit)) {
        factoryLog.Remote("ERROR.ShipFactoryDialogController.LoadDialogFromIdOrType",
            isRefit ? "Unable to find refit ship to edit" : "There is no factory for a new ship");
        Close();
    }
    Refresh();
}

void ShipFactoryDialogController::ShowHull(const Context& hull) {
    Write("title", StringUtil::StripHTML(hull.Process("[name]")));
    Write("subtitle",
        hull.Process("[/s.hull_category_" + hull.GetValueOrElse("hullCategory", "") + "]")
            + hull.Process("[/s.ship_factory_mark]"));
}

// Sets the design. Disposes of the previous one, which no longer exists on the server.
void ShipFactoryDialogController::SetEditHull(EditHullController* design) {
    const Ref<EditHullController> last = mEditHull.Hold();
    mEditHull = design;
    m_Area->SetDesign(design);
    if (last && last.Get() != design) {
        last->OnDisposed.Remove<&ShipFactoryDialogController::OnEditHullDisposed>(this);
        if (!last->IsDisposed()) last->Dispose();
    }
    if (!design) return;
    mDesignId = design->Id();
    design->OnDisposed.Add<&ShipFactoryDialogController::OnEditHullDisposed>(this);
}

void ShipFactoryDialogController::OnNewEditHull(EditHullController& design) {
    design.Node().SetItem("isRefit", mIsRefit ? 1 : 0);
    m_Design->SetPath(design.Path());
    SetEditHull(&design);
    Write("design", "open");
    m_Stats->CacheStatsList();
    if (const Context* hull = design.Node().Exists("type")) ShowHull(*hull);
    mStartSkin = GetEditSkin();
    mConsumableIds = FindConsumableComponentIds();
    Refresh();
}

void ShipFactoryDialogController::OnRequestFailed() {
    Write("design", "");
    if (mIsRefit) Close();
}

void ShipFactoryDialogController::OnEditHullDisposed() {
    mEditHull = nullptr;
    Scheduler::Inst().Register(
        New<ScheduledCall>(Call::Make<&ShipFactoryDialogController::GoOnWithoutDesign>(this), 0));
}

// Called when the server has removed the design. Some servers send a second copy, which the dialog then uses. If there
// is none, the dialog closes.
void ShipFactoryDialogController::GoOnWithoutDesign() {
    if (mEditHull || IsDisposed()) return;
    if (const Ref<EditHullController> again = FindInBase<EditHullController>(mDesignId)) return OnNewEditHull(*again);
    UIManager::Inst().CloseDialogWithTag("SkinPreviewSF");
    // The player has ordered the ship, so all dialogs close, unless another one is open in front.
    if (mHasOrdered && !mIsRefit && UIManager::Inst().FrontDialog() == this) CloseAll();
    else Close();  // closes only this dialog, since the player may want to refit another ship next
}

void ShipFactoryDialogController::OnZelDestroy() {
    if (const Ref<EditHullController> design = mEditHull.Hold(); design && !design->IsDisposed()) {
        design->OnDisposed.Remove<&ShipFactoryDialogController::OnEditHullDisposed>(this);
        design->Leave();
    }
    mRequest->Leave();
    // keeps the values if another dialog of the ship factory is already open, since that dialog uses them
    if (!Current() || Current() == this) Context::Root().ClearData(NODE_PATH);
    DialogController::OnZelDestroy();
}

// ---- Whether the design can be built ----

std::string ShipFactoryDialogController::Obstacle() const {
    const Ref<EditHullController> design = mEditHull.Hold();
    if (!design || design->IsDisposed() || !design->IsReady() || design->IsOrdered() || m_Area->IsOrdering())
        return std::string(WAITING);
    if (!design->IsMassOk()) return "[/s.ship_factory_heavy]";
    if (doors::RootView::BaseInCombat()) return "[/s.ship_factory_attacked]";
    if (IsWithoutPower(Factory().Get())) return "[/s.ship_factory_unpowered]";
    if (!mIsRefit && !BaseCounts::HasRoomForShip()) return "[/s.ship_factory_full]";
    const Ref<BaseShipController> ship = mIsRefit ? doors::RootView::Base()->FindObj<BaseShipController>(mShipId)
                                                  : nullptr;
    // the player may have launched the ship's fleet on another device
    if (const std::string why = ship ? WhyNoWorkOn(*ship) : ""; !why.empty()) return why;
    return design->Node().GetValueOrElse("changed", 1) == 1 ? "" : "[/s.ship_factory_unchanged]";
}

void ShipFactoryDialogController::Refresh() {
    if (IsDisposed()) return;
    const Ref<BaseController> base = doors::RootView::Base();
    const Ref<BaseShipController> ship = mIsRefit && base ? base->FindObj<BaseShipController>(mShipId) : nullptr;
    if (mIsRefit && base && !ship) return Close();  // the player has recycled the ship on another device
    Write("nextMark", ship ? ShipUpgradeDialog::NextTypeOf(*ship) : std::string());
    const Ref<EditHullController> design = mEditHull.Hold();
    const Ref<ShipFactoryController> factory = Factory();
    const bool isBusy = factory && factory->GetCurrentStateTag() != "idle" && factory->GetCurrentStateTag() != "unpow";
    const std::string obstacle = Obstacle();
    const std::string process = isBusy ? "/" + std::string(factory->ProgressFullContextStr()) : "";
    if (isBusy && m_Factory->Path() != process) m_Factory->SetPath(process);
    std::string busy;
    if (isBusy) {
        const std::string_view tag = factory->GetCurrentStateTag();
        // "constructing" is only up to date while the factory builds or refits a ship
        const bool isShip = (tag == "conship" || tag == "refitship")
            && !factory->Node().GetValueOrElse("constructing.type.name", "").empty();
        std::string_view work = "[/s.ship_factory_busy]";
        if (tag == "repair") work = WaitsForRepair(*factory) ? "[/s.empty_queue_damaged]" : "[/s.ship_factory_repair]";
        if (tag == "upgrade") work = "[/s.contextbutton_upgrade]";
        busy = factory->Node().Process(isShip ? "[constructing.type.name]" : work);
    }
    Write("busy", busy);
    if (design && !design->IsDisposed())
        m_Order->SetOrder({.Item = design->Path(),
            .Worker = factory ? std::string(factory->Id()) : "",
            .Reason = "constructship",
            .Send = Order::Sender::Make<&ShipFactoryDialogController::Build>(this, design),
            .IsPossible = obstacle.empty(),
            .AskFirst = CallWith<Ref<Call>>::Make<&ShipFactoryDialogController::AskFirst>(this)});
    const bool isSaid = !obstacle.empty() && obstacle != WAITING && design;
    Write("obstacle", isSaid ? design->Node().Process(obstacle) : std::string());
}

// ---- Warnings before a refit ----

std::string ShipFactoryDialogController::GetEditSkin() const {
    const Ref<EditHullController> design = mEditHull.Hold();
    if (!design) return {};
    for (const EquipedComponent& entry : design->Equipment())
        if (const auto* part = dynamic_cast<const ObjectController*>(entry.Component.Get());
            part && part->CurrentContext() && part->Node().GetValueOrElse("type.category", "") == "skin")
            return part->Node().GetValueOrElse("type.type", "");
    return {};
}

static std::vector<std::string> PartIdsOf(const EditHullController* design, bool areCharged) {
    std::vector<std::string> ids;
    if (design)
        for (const EquipedComponent& entry : design->Equipment()) {
            const auto* part = dynamic_cast<const ObjectController*>(entry.Component.Get());
            if (!part || !part->CurrentContext()) continue;
            if (!areCharged
                || (part->Node().GetValueOrElse("maxCharges", 0) >= 1
                    && part->Node().GetValueOrElse("numCharges", 0) >= 1))
                ids.push_back(part->Id());
        }
    return ids;
}

std::vector<std::string> ShipFactoryDialogController::FindConsumableComponentIds() const {
    return PartIdsOf(mEditHull.Get(), true);
}

bool ShipFactoryDialogController::HasReplacedConsumableComponent() const {
    const std::vector<std::string> now = PartIdsOf(mEditHull.Get(), false);
    return EditHull() && std::ranges::any_of(mConsumableIds, [&](const std::string& id) {
        return std::ranges::find(now, id) == now.end();
    });
}

void ShipFactoryDialogController::OnWarningResult(std::string_view button, Ref<Call> goOn) {
    if (button == "ok") goOn->Process();
    if (button == "arm") m_Area->Suggest(m_Area->MissingWeapon());
}

void ShipFactoryDialogController::AskFirst(Ref<Call> goOn) {
    struct Question {
        const char *Tag, *Title, *Message;
        std::vector<ButtonSetup> Buttons;
    };

    static const Question SKIN{"SKIN_REPLACEMENT_CONFIRMATION", "[/s.skin_replacement_confirmation_title]",
        "[/s.skin_replacement_confirmation_message]",
        {{"[/s.ship_factory_replace]", "ok", ButtonType::Red}, popups::CANCEL}},
        CHARGES{"CONSUMABLE_CHARGE_LOST_WARNING", "[/s.consumable_charge_lost_title]",
            "[/s.consumable_charge_lost_message]", SKIN.Buttons},
        UNARMED{"UNARMED_SHIP", "[/s.ship_factory_unarmed_title]", "[/s.ship_factory_unarmed_message]",
            {{"[/s.ship_factory_unarmed_arm]", "arm"}, {"[/s.ship_factory_unarmed_build]", "ok"}}},
        UNARMED_REFIT{UNARMED.Tag, UNARMED.Title, UNARMED.Message,
            {UNARMED.Buttons[0], {"[/s.ship_factory_unarmed_refit]", "ok"}}};
    std::vector<const Question*> due;  // all warnings are shown in one popup
    if (mIsRefit && !mStartSkin.empty() && mStartSkin != GetEditSkin()) due.push_back(&SKIN);
    if (mIsRefit && HasReplacedConsumableComponent()) due.push_back(&CHARGES);
    if (!m_Area->MissingWeapon().empty()) due.push_back(mIsRefit ? &UNARMED_REFIT : &UNARMED);
    const std::string lost = mIsRefit ? m_Area->WhatIsLost() : "";
    const Question parts{"PARTS_LOST", "[/s.outfit_parts_lost_title]", lost.c_str(),
        {{"[/s.ship_factory_unarmed_refit]", "ok", ButtonType::Red}, popups::CANCEL}};
    if (!lost.empty()) due.push_back(&parts);
    if (due.empty()) return goOn->Process();
    std::string message;
    for (const Question* question : due) (message += message.empty() ? "" : "\n") += question->Message;
    doors::Popups::Add({.Tag = due.front()->Tag,
        .Title = due.front()->Title,
        .Message = message,
        .Buttons = due.front()->Buttons,
        .Callback = PopupCall::Make<&ShipFactoryDialogController::OnWarningResult>(this, goOn),
        .Dismissable = true,
        .ForceInteractableInTutorial = true});
}

// ---- Ordering the ship ----

// Orders the ship. If the design was closed or replaced since the player pressed the button, tells them that nothing
// was bought.
void ShipFactoryDialogController::Build(Order::Way way, Ref<EditHullController> design) {
    if (design->IsDisposed() || design.Get() != mEditHull.Get())
        return PriceQuote::ShowNothingBought("[/s.build_ship]");
    if (way == Order::Way::BUYS_MISSING) return design->BuyResourcesAndBuild();
    mHasOrdered = true;
    OutfitArea::NoteChangesOrdered(design->Id());
    design->BuildShip(way == Order::Way::AT_ONCE);
    Refresh();
}

// Called when the player has bought missing resources. If they were for this design, the design is ordered.
void ShipFactoryDialogController::OnBulkPurchaseAccepted(bool isAccepted) {
    const Ref<EditHullController> design = mEditHull.Hold();
    const std::string bought = Context::Root().GetValueOrElse(ORDERED_COST_PATH, "");
    if (!design || design->IsDisposed() || !bought.starts_with(design->FullContextStr() + ".")) return;
    mHasOrdered = isAccepted;
    const auto* offer = doors::RootView::Base()->FindFirstObj<BuyBulkResourcesController>();
    if (!isAccepted || !offer) return;
    OutfitArea::NoteChangesOrdered(offer->Id());
    design->AwaitBought(offer->Id());
    Refresh();
}

void ShipFactoryDialogController::OnAccelerateFactoryPressed() {
    if (const Ref<ShipFactoryController> factory = Factory())
        FinishNow(*factory, &Object(), "constructship_accelerateblocker");
}

void ShipFactoryDialogController::OnHullSelectorPressed() { OpenDialog<HullFactionSelectorInitData>(); }

void ShipFactoryDialogController::BackButtonClose() {
    m_Area->LeaveFor("[/s.outfit_leave]", Call::Make<&ShipFactoryDialogController::Close>(this));
}

void ShipFactoryDialogController::OnUpgradeShipPressed() {
    m_Area->LeaveFor("[/s.ship_upgrade_title]", Call::Make<&ShipFactoryDialogController::LeaveForUpgrade>(this));
}

void ShipFactoryDialogController::LeaveForUpgrade() {
    const Ref<BaseShipController> ship = doors::RootView::Base()->FindObj<BaseShipController>(mShipId);
    if (!ship) return;
    Close();
    OpenDialog<ShipUpgradeInitData>(ship->Id());
}

// ---- How the dialogs open ----

static constexpr std::string_view FACTORY = "GameAssets/UI/Desktop/ShipFactoryDialog/ShipFactoryDialog.template";
static const RegisteredDialog FACTORY_DIALOGS[] = {
    {"Ship Factory", 50, 6, FACTORY, &RegisteredDialogs::Add<ShipFactoryDialogController, EditNewShipInitData>},
    {"Ship Factory", 50, 6, FACTORY, &RegisteredDialogs::Add<ShipFactoryDialogController, RefitShipInitData>},
    {"HullFactionSelector", 45, 5, "GameAssets/UI/Desktop/ShipFactoryDialog/HullFactionSelector.template",
        &RegisteredDialogs::Add<ShipFactoryHullFactionSelectorDialogController, HullFactionSelectorInitData>},
    {"HullSelector", 44, 5, "GameAssets/UI/Desktop/ShipFactoryDialog/HullSelector.template",
        &RegisteredDialogs::Add<ShipFactoryHullSelectorDialogController, ShipFactoryHullSelectorInitData>},
};
static const RegisteredDialogs FACTORIES(FACTORY_DIALOGS);

static const MenuAction<ModuleController> FACTORY_MENU[] = {
    {ContextButton::Build, [](ModuleController&) { OpenDialog<EditNewShipInitData>(); },
        [](const ModuleController&) { return WhyNot(BaseWork::SHIPS); }},
};
static const MenuActions<ModuleController> FACTORY_ACTIONS(FACTORY_MENU);

}  // namespace qd
