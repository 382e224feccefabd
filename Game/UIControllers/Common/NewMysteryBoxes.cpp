#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Controllers/Base/Store/ItemMarketController.h"
#include "Game/Controllers/Base/Store/MarketOffer.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/DialogScheduler.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

NewMysteryBoxes::NewMysteryBoxes(BaseController& base) : mBase(&base) {
    sCurrent = this;
    base.OnMysteryBoxReady.Add<&NewMysteryBoxes::OnNewMysteryBox>(this);
    base.OnAllMysteryBoxesOpened.Add<&NewMysteryBoxes::OnSeveralOpened>(this);
    doors::RootView::OnFullBaseDataLoaded.Add<&NewMysteryBoxes::OnNewSession>(this);
    doors::Views::OnViewSwitchComplete.Add<&NewMysteryBoxes::DisplayMysteryBoxPopups>(this);
    doors::RootView::OnBaseCombatStateChanged.Add<&NewMysteryBoxes::DisplayMysteryBoxPopups>(this);
}

static bool IsToBeShown(const MysteryBoxController& box) {
    return !box.IsDisposed() && box.Count() > 0 && !box.Displayed && !ItemActions::Workshop();
}

// ---- Why the player gets a box ----

void NewMysteryBoxes::Explain(Reason reason) {
    const Ref<NewMysteryBoxes> boxes = sCurrent.Hold();
    if (boxes && !ItemActions::Workshop()) boxes->mReasons.push_back(std::move(reason));
}

void NewMysteryBoxes::ExplainAmong(const Context* things, const Reason& reason) {
    if (!things) return;
    for (const std::string_view key : things->Keys())
        if (things->GetValueOrElse(std::string(key) + ".type.tag", "") == MysteryBoxController::TAG) Explain(reason);
}

void NewMysteryBoxes::OpenTakenBox(std::string_view boxType, Reason reason) {
    const Ref<NewMysteryBoxes> boxes = sCurrent.Hold();
    const Ref<BaseController> base = boxes ? boxes->mBase.Hold() : nullptr;
    MysteryBoxController* box = base ? base->FindObj<MysteryBoxController>([&](const MysteryBoxController& one) {
        return one.Node().GetValueOrElse("type.type", "") == boxType;
    })
                                     : nullptr;
    if (!box || !IsToBeShown(*box)) return;
    // Boxes of the same type share this node, and the dialog of an earlier one may still show its reason.
    box->Node().SetItem("isAnother", 1);
    boxes->mReasons.push_front(std::move(reason));
    boxes->Announce(*box, true);
}

// Opens the dialog of a box, which also says why the player has got it. The box keeps this reason in case its dialog
// opens again.
void NewMysteryBoxes::Show(MysteryBoxController& box) {
    if (!IsToBeShown(box)) return;
    const bool isAnother = box.Node().GetValueOrElse("isAnother", 0) != 0;
    box.Node().SetItem("isAnother", 0);
    if (isAnother || box.Node().GetValueOrElse("why", "").empty()) {
        // seconds; if more time passes between a reason and the arrival of a box, the reason belongs to another box
        constexpr double TOGETHER = 10;
        const double came = box.Node().GetValueOrElse("came", 0.f);
        while (!mReasons.empty() && came - mReasons.front().Time > TOGETHER) mReasons.pop_front();
        Reason reason{box.Node().GetNonEmptyStringOrElse("comesAs", Context::Root().Process("[/s.box_why_waits]"))};
        if (!mReasons.empty()) reason = std::move(mReasons.front()), mReasons.pop_front();
        box.Node().SetPlainText("why", reason.Text);
        box.Node().SetItem("giver", reason.Giver);
    }
    ItemActions::OpenBoxes(box, 1, "market");
}

// ---- The contents of several boxes ----

void NewMysteryBoxes::AwaitOpened(bool isAwaited) {
    if (const Ref<NewMysteryBoxes> boxes = sCurrent.Hold()) boxes->mAreAwaited = isAwaited;
}

namespace {

// These variables exist longer than a session. `sUnread` lists opened boxes whose contents the player hasn't
// seen yet.
std::map<int, NewMysteryBoxes::Opened> sUnread;
struct {
    // how many of each item the player had before opening several boxes; empty if none are being opened
    std::map<std::string, int> Had;
    double Time = 0;
} sOrdered;
std::string sWhoseBoxes;

// Opens the dialog for a result in `sUnread`. The result is removed from there only once the dialog is visible.
struct UnreadBoxesInitData : MysteryUnboxAllInitData {
    int Number = 0;
    void OnDialogLoaded(DialogController* dialog) override {
        if (dialog) sUnread.erase(Number);
    }
};

}  // namespace

static std::map<std::string, int> WhatIsHeld() {
    std::map<std::string, int> held;
    const Context* types = Context::Root().Exists("objects");
    if (!types) return held;
    for (const std::string_view name : types->Keys()) {
        const Context* type = types->Exists(name);
        const std::string tag = type ? type->GetValueOrElse("tag", "") : "";
        if (tag.empty() || (tag != "Coins" && tag != "Resource" && type->GetValueOrElse("invCategory", "").empty()))
            continue;
        if (const int count = CountOwned(*type); count > 0) held[std::string(name)] = count;
    }
    return held;
}

void NewMysteryBoxes::NoteOrdered() {
    sOrdered = {WhatIsHeld(), Clock::Seconds()};
    sWhoseBoxes = Config::Inst().USER_ID;
}

void NewMysteryBoxes::ForgetOrdered() { sOrdered = {}; }

void NewMysteryBoxes::ForgetOpened() {
    sUnread.clear();
    ForgetOrdered();
}

static void ShowOpened(int number) {
    const auto found = sUnread.find(number);
    if (found == sUnread.end()) return;
    const auto dialog = New<UnreadBoxesInitData>();
    dialog->Number = number;
    dialog->Opened = found->second.Boxes;
    dialog->Failed = found->second.Failed;
    dialog->Items = found->second.Items;
    UIManager::Inst().QueueDialog(dialog);
}

static void AnnounceOpened(int number) {
    DialogScheduler::Schedule({.Id = "boxes." + ToText(number),
        .What = DialogScheduler::Kind::REWARD,
        .Open = Call::Make<&ShowOpened>(nullptr, number)});
}

void NewMysteryBoxes::ShowLater(Opened opened) {
    static int sTimes = 0;
    sWhoseBoxes = Config::Inst().USER_ID;
    sUnread[++sTimes] = std::move(opened);
    AnnounceOpened(sTimes);
}

void NewMysteryBoxes::OnSeveralOpened(int opened, int failed, std::string_view items) {
    ForgetOrdered();
    if (std::exchange(mAreAwaited, false) && opened > 0) ShowLater({opened, failed, std::string(items)});
}

// Finds out what the boxes contained if the server's answer was lost.
static NewMysteryBoxes::Opened FindUnboxedItems(const std::map<std::string, int>& had) {
    NewMysteryBoxes::Opened opened;
    const std::map<std::string, int> has = WhatIsHeld();
    const auto isBox = [](const std::string& type) {
        return Context::Root().GetValueOrElse("objects." + type + ".tag", "") == MysteryBoxController::TAG;
    };
    const auto countIn = [](const std::map<std::string, int>& things, const std::string& type) {
        const auto found = things.find(type);
        return found == things.end() ? 0 : found->second;
    };
    for (const auto& [type, count] : had)
        if (isBox(type)) opened.Boxes += std::max(count - countIn(has, type), 0);
    for (const auto& [type, count] : has)
        if (const int more = count - countIn(had, type); more > 0 && !isBox(type))
            opened.Items += fmt::format("{}{}:{}", opened.Items.empty() ? "" : ";", type, more);
    return opened;
}

void NewMysteryBoxes::OnNewSession() {
    // seconds; after a longer time, the player may have got new items in other ways
    constexpr double LONGEST = 10 * 60;
    if (sWhoseBoxes != Config::Inst().USER_ID) return ForgetOpened();
    const auto ordered = std::exchange(sOrdered, {});
    if (!ordered.Had.empty() && Clock::Seconds() < ordered.Time + LONGEST)
        if (Opened opened = FindUnboxedItems(ordered.Had); opened.Boxes > 0 && !opened.Items.empty())
            ShowLater(std::move(opened));
    for (const auto& [number, opened] : sUnread) AnnounceOpened(number);
}

// ---- When boxes are shown ----

void NewMysteryBoxes::Announce(MysteryBoxController& box, bool isAnswer) {
    DialogScheduler::Schedule({.Id = "box." + std::string(box.Id()),
        .What = DialogScheduler::Kind::REWARD,
        .Open = Call::Make<&NewMysteryBoxes::Show>(this, &box),
        .IsAnswer = isAnswer});
}

void NewMysteryBoxes::OnNewMysteryBox(MysteryBoxController& box) {
    const Ref<BaseController> base = mBase.Hold();
    if (!base || !base->InitialDataLoaded() || !IsToBeShown(box)) return;
    if (box.Node().GetValueOrElse("came", -1.f) < 0) box.Node().SetItem("came", static_cast<float>(Clock::Seconds()));
    const auto* market = base->FindFirstObj<ItemMarketController>();
    const bool isBought = market && UIManager::Inst().CurrentOpenDialog() == "MarketItem"
        && market->IsBuying(box.Node().GetValueOrElse("type.type", ""));
    if (!isBought) return Announce(box, false);
    // A box that the player has just bought opens at once.
    box.Node().SetPlainText("why", Context::Root().Process("[/s.box_why_bought]"));
    box.Node().SetItem("giver", "");
    ItemActions::OpenBoxes(box, 1, "market");
}

void NewMysteryBoxes::DisplayMysteryBoxPopups() {
    const Ref<BaseController> base = mBase.Hold();
    if (!base) return;
    for (const Ref<MysteryBoxController>& box : base->FindAllObjectsOf<MysteryBoxController>())
        if (!UIManager::Inst().DialogPackageWithTagExists(MysteryUnboxInitData::TagOf(box->Id())))
            OnNewMysteryBox(*box);
}

}  // namespace qd
