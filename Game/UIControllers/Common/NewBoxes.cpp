#include "Game/UIControllers/Common/NewBoxes.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/Visitors.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

NewBoxes::NewBoxes(BaseController& base) : mBase(&base) {
    sCurrent = this;
    base.OnMysteryBoxReady.Add<&NewBoxes::OnNewMysteryBox>(this);
    base.OnAllMysteryBoxesOpened.Add<&NewBoxes::OnSeveralOpened>(this);
    doors::Views::OnViewSwitchComplete.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&NewBoxes::DisplayMysteryBoxPopups>(this);
}

static bool IsToBeShown(const MysteryBoxController& box) {
    return !box.IsDisposed() && box.Count() > 0 && !box.Displayed && !ItemActions::Workshop();
}

// ---- Why ----

void NewBoxes::Explain(Reason reason) {
    const Ref<NewBoxes> boxes = sCurrent.Hold();
    if (boxes && !ItemActions::Workshop()) boxes->mReasons.push_back(std::move(reason));
}

void NewBoxes::ExplainAmong(const Context* things, const Reason& reason) {
    if (!things) return;
    for (const std::string_view key : things->Keys())
        if (things->GetValueOrElse(std::string(key) + ".type.tag", "") == MysteryBoxController::TAG) Explain(reason);
}

void NewBoxes::Answer(std::string_view boxType, Reason reason) {
    const Ref<NewBoxes> boxes = sCurrent.Hold();
    const Ref<BaseController> base = boxes ? boxes->mBase.Hold() : nullptr;
    MysteryBoxController* box = base ? base->FindObj<MysteryBoxController>([&](const MysteryBoxController& one) {
        return one.Node().GetValueOrElse("type.type", "") == boxType;
    })
                                     : nullptr;
    if (!box || !IsToBeShown(*box)) return;
    box->Node().SetPlainText("why", "");  // of one that waits as well
    boxes->mReasons.push_front(std::move(reason));
    boxes->Announce(*box, true);
}

// One that the player has turned away keeps its reason.
void NewBoxes::Show(MysteryBoxController& box) {
    if (!IsToBeShown(box)) return;
    if (box.Node().GetValueOrElse("why", "").empty()) {
        constexpr double TOGETHER = 10;  // seconds
        const double came = box.Node().GetValueOrElse("came", 0.f);
        while (!mReasons.empty() && came - mReasons.front().Time > TOGETHER) mReasons.pop_front();
        Reason reason{box.Node().GetNonEmptyStringOrElse("comesAs", Context::Root().Process("[/s.box_why_waits]"))};
        if (!mReasons.empty()) reason = std::move(mReasons.front()), mReasons.pop_front();
        box.Node().SetPlainText("why", reason.Text);
        box.Node().SetItem("giver", reason.Giver);
    }
    ItemActions::OpenBoxes(box, 1, "market");
}

// ---- What was in several ----

void NewBoxes::AwaitOpened(bool isAwaited) {
    if (const Ref<NewBoxes> boxes = sCurrent.Hold()) boxes->mAreAwaited = isAwaited;
}

static void ShowOpened(int opened, int failed, std::string_view items) {
    const auto dialog = New<MysteryUnboxAllInitData>();
    dialog->Opened = opened;
    dialog->Failed = failed;
    dialog->Items = items;
    UIManager::Inst().QueueDialog(dialog);
}

void NewBoxes::OnSeveralOpened(int opened, int failed, std::string_view items) {
    static int sTimes = 0;  // each time is read, however many have to wait
    if (!std::exchange(mAreAwaited, false) || opened < 1) return;
    Visitors::Announce({.Id = "boxes." + ToText(++sTimes),
        .What = Visitors::Kind::REWARD,
        .Open = Call::Make<&ShowOpened>(nullptr, opened, failed, std::string(items))});
}

// ---- When ----

void NewBoxes::Announce(MysteryBoxController& box, bool isAnswer) {
    Visitors::Announce({.Id = "box." + std::string(box.Id()),
        .What = Visitors::Kind::REWARD,
        .Open = Call::Make<&NewBoxes::Show>(this, &box),
        .IsAnswer = isAnswer});
}

void NewBoxes::OnNewMysteryBox(MysteryBoxController& box) {
    const Ref<BaseController> base = mBase.Hold();
    if (!base || !base->InitialDataLoaded() || !IsToBeShown(box)) return;
    if (box.Node().GetValueOrElse("came", -1.f) < 0) box.Node().SetItem("came", static_cast<float>(Clock::Seconds()));
    const auto* market = base->FindObj<ItemMarketController>([](const ItemMarketController&) { return true; });
    const bool isBought = market && UIManager::Inst().CurrentOpenDialog() == "MarketItem"
        && market->IsBuying(box.Node().GetValueOrElse("type.type", ""));
    if (!isBought) return Announce(box, false);
    // What the player has just bought is opened there, though they may look at something else by now.
    box.Node().SetPlainText("why", Context::Root().Process("[/s.box_why_bought]"));
    box.Node().SetItem("giver", "");
    ItemActions::OpenBoxes(box, 1, "market");
}

void NewBoxes::DisplayMysteryBoxPopups() {
    const Ref<BaseController> base = mBase.Hold();
    if (!base) return;
    for (const Ref<MysteryBoxController>& box : base->FindAllObjectsOf<MysteryBoxController>()) OnNewMysteryBox(*box);
}

}  // namespace qd
