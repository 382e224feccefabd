#include "Game/Doors/DialogScheduler.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewClosing.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void OpenWhenPossible(std::string id, Ref<Call> open) {
    if (!doors::RootView::IsBattleShown() && !doors::Hud::IsLoadingScreenActive()) return open->Process();
    doors::DialogScheduler::Schedule(
        {.Id = std::move(id), .What = ScheduledDialog::Kind::RESULT, .Open = std::move(open), .IsAnswer = true});
}

bool IsViewClosing() {
    return doors::Views::ChangeViewPending() || doors::Hud::IsLoadingScreenActive() || CommsEvents::IsDisconnecting();
}

namespace doors::Popups {

namespace {

struct UnreadOutcome : ZelObject {
    PopupMessage Message;
    // The message's text. Its values are filled in at once, since the objects that it names may be gone when the player
    // reads it.
    std::string Text;
    std::string Shown;  // the tag of its popup
    std::string PlayerId;
    int Number = 0;
    bool IsOpen = false, IsOver = false;
};

std::vector<Ref<UnreadOutcome>> sUnread;

}  // namespace

static std::string TextOf(const PopupMessage& message) {
    const Context& root = Context::Root();
    const Context* node = message.ContextString.empty() ? nullptr : root.Exists(message.ContextString);
    const Context* place = message.ContextPath.empty() ? nullptr : root.Exists(message.ContextPath);
    const std::string text = node && message.Message.empty() ? node->GetValueOrElse("message", "") : message.Message;
    return (place ? *place : root).Process(text);
}

static std::string TagOf(const UnreadOutcome& outcome) {
    return outcome.Message.IsError ? GetErrorPopupTag(outcome.Shown) : GetGenericPopupTag(outcome.Shown);
}

static void OnRead(std::string_view button, Ref<UnreadOutcome> outcome);

static void OpenPopup(Ref<UnreadOutcome> outcome) {
    if (outcome->IsOver || std::exchange(outcome->IsOpen, true)) return;
    if (std::ranges::find(sUnread, outcome) == sUnread.end()) sUnread.push_back(outcome);
    outcome->Shown = outcome->Message.Tag;
    for (int other = 2; UIManager::Inst().DialogPackageWithTagExists(TagOf(*outcome)); ++other)
        outcome->Shown = fmt::format("{}.{}", outcome->Message.Tag, other);
    const std::string place = "dialogs.outcomes." + outcome->Shown;
    Context::Root().SetPlainText(place + ".text", outcome->Text);
    PopupMessage message = outcome->Message;
    message.Tag = outcome->Shown;
    message.Message = "[text]";
    message.ContextPath = "/" + place;
    message.Callback = PopupCall::Make<&OnRead>(nullptr, outcome);
    Show(std::move(message));
}

static void Wait(const Ref<UnreadOutcome>& outcome) {
    doors::DialogScheduler::Schedule({.Id = fmt::format("outcome.{}", outcome->Number),
        .What = ScheduledDialog::Kind::RESULT,
        .Open = Call::Make<&OpenPopup>(nullptr, outcome),
        .IsAnswer = true});
}

// If the popup was closed without a button because the view changed or the session ended, it opens again later.
static void OnRead(std::string_view button, Ref<UnreadOutcome> outcome) {
    outcome->IsOpen = false;
    if (button.empty() && !outcome->IsOver && IsViewClosing()) return Wait(outcome);
    outcome->IsOver |= !button.empty();
    std::erase(sUnread, outcome);
    if (const Ref<PopupCall> callback = outcome->Message.Callback) callback->Process(button);
}

static void ShowOrWait(const Ref<UnreadOutcome>& outcome) {
    const bool isFighting = doors::RootView::IsBattleShown() && !UIManager::Inst().IsFullScreenDialogOpen();
    if (isFighting || doors::Hud::IsLoadingScreenActive()) Wait(outcome);
    else OpenPopup(outcome);
}

void ShowOutcome(PopupMessage message) {
    static int sCount = 0;
    message.FindWords();
    const std::string text = TextOf(message);
    const auto same = std::ranges::find_if(sUnread, [&](const Ref<UnreadOutcome>& other) {
        return other->Message.Tag == message.Tag && other->Message.Title == message.Title && other->Text == text;
    });
    if (same != sUnread.end()) return ShowOrWait(Ref(*same));
    const Ref<UnreadOutcome> outcome = New<UnreadOutcome>();
    outcome->Message = std::move(message);
    outcome->Text = text;
    outcome->PlayerId = Config::Inst().USER_ID;
    outcome->Number = ++sCount;
    sUnread.push_back(outcome);
    ShowOrWait(outcome);
}

void ShowTargetGone() { ShowOutcome({.Tag = "gone"}); }

void HideOutcome(std::string_view tag) {
    for (const Ref<UnreadOutcome>& outcome : std::vector(sUnread)) {
        if (outcome->Message.Tag != tag) continue;
        outcome->IsOver = true;
        std::erase(sUnread, outcome);
        UIManager::Inst().CloseDialogWithTag(TagOf(*outcome));
    }
}

void ShowUnreadOutcomes() {
    std::erase_if(
        sUnread, [](const Ref<UnreadOutcome>& outcome) { return outcome->PlayerId != Config::Inst().USER_ID; });
    for (const Ref<UnreadOutcome>& outcome : std::vector(sUnread)) Wait(outcome);
}

void ForgetOutcomes() {
    for (const Ref<UnreadOutcome>& outcome : std::exchange(sUnread, {})) outcome->IsOver = true;
}

}  // namespace doors::Popups
}  // namespace qd
