#include "Game/Doors/Hud.h"
#include "Game/Doors/OnTheWay.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/Visitors.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

void OpenOnceThere(std::string id, Ref<Call> open) {
    if (!doors::RootView::IsBattleShown() && !doors::Hud::IsLoadingScreenActive()) return open->Process();
    doors::Visitors::Announce(
        {.Id = std::move(id), .What = Visit::Kind::RESULT, .Open = std::move(open), .IsAnswer = true});
}

bool IsPlayerOnTheWay() {
    return doors::Views::ChangeViewPending() || doors::Hud::IsLoadingScreenActive() || CommsEvents::IsDisconnecting();
}

namespace doors::Popups {

namespace {

// An answer that the player hasn't read yet.
struct Answered : ZelObject {
    PopupMessage Message;
    // the text at the time of the answer, as its subject may be gone when it is read
    std::string Text;
    std::string Shown;  // the tag of its popup
    std::string Whose;
    int Number = 0;
    bool IsOpen = false, IsOver = false;
};

std::vector<Ref<Answered>> sUnread;

}  // namespace

static std::string TextOf(const PopupMessage& message) {
    const Context& root = Context::Root();
    const Context* node = message.ContextString.empty() ? nullptr : root.Exists(message.ContextString);
    const Context* place = message.ContextPath.empty() ? nullptr : root.Exists(message.ContextPath);
    const std::string text = node && message.Message.empty() ? node->GetValueOrElse("message", "") : message.Message;
    return (place ? *place : root).Process(text);
}

static std::string PopupOf(const Answered& answer) {
    return answer.Message.IsError ? GetErrorPopupTag(answer.Shown) : GetGenericPopupTag(answer.Shown);
}

static void OnRead(std::string_view button, Ref<Answered> answer);

static void Open(Ref<Answered> answer) {
    if (answer->IsOver || std::exchange(answer->IsOpen, true)) return;
    if (std::ranges::find(sUnread, answer) == sUnread.end()) sUnread.push_back(answer);
    answer->Shown = answer->Message.Tag;
    for (int other = 2; UIManager::Inst().DialogPackageWithTagExists(PopupOf(*answer)); ++other)
        answer->Shown = fmt::format("{}.{}", answer->Message.Tag, other);
    const std::string place = "dialogs.answers." + answer->Shown;
    Context::Root().SetPlainText(place + ".text", answer->Text);
    PopupMessage message = answer->Message;
    message.Tag = answer->Shown;
    message.Message = "[text]";
    message.ContextPath = "/" + place;
    message.Callback = PopupCall::Make<&OnRead>(nullptr, answer);
    Show(std::move(message));
}

static void Wait(const Ref<Answered>& answer) {
    doors::Visitors::Announce({.Id = fmt::format("answer.{}", answer->Number),
        .What = Visit::Kind::RESULT,
        .Open = Call::Make<&Open>(nullptr, answer),
        .IsAnswer = true});
}

// If no button was pressed, a change of view or the end of the session has closed the popup: it waits to open again.
static void OnRead(std::string_view button, Ref<Answered> answer) {
    answer->IsOpen = false;
    if (button.empty() && !answer->IsOver && IsPlayerOnTheWay()) return Wait(answer);
    answer->IsOver |= !button.empty();
    std::erase(sUnread, answer);
    if (const Ref<PopupCall> callback = answer->Message.Callback) callback->Process(button);
}

static void Deliver(const Ref<Answered>& answer) {
    const bool isFighting = doors::RootView::IsBattleShown() && !UIManager::Inst().IsFullScreenDialogOpen();
    if (isFighting || doors::Hud::IsLoadingScreenActive()) Wait(answer);
    else Open(answer);
}

void Answer(PopupMessage message) {
    static int sCount = 0;
    message.FindWords();
    const std::string text = TextOf(message);
    const auto same = std::ranges::find_if(sUnread, [&](const Ref<Answered>& other) {
        return other->Message.Tag == message.Tag && other->Message.Title == message.Title && other->Text == text;
    });
    if (same != sUnread.end()) return Deliver(Ref(*same));
    const Ref<Answered> answer = New<Answered>();
    answer->Message = std::move(message);
    answer->Text = text;
    answer->Whose = Config::Inst().USER_ID;
    answer->Number = ++sCount;
    sUnread.push_back(answer);
    Deliver(answer);
}

void AnswerGone() { Answer({.Tag = "gone"}); }

void TakeBack(std::string_view tag) {
    for (const Ref<Answered>& answer : std::vector(sUnread)) {
        if (answer->Message.Tag != tag) continue;
        answer->IsOver = true;
        std::erase(sUnread, answer);
        UIManager::Inst().CloseDialogWithTag(PopupOf(*answer));
    }
}

void AnswerAgain() {
    std::erase_if(sUnread, [](const Ref<Answered>& answer) { return answer->Whose != Config::Inst().USER_ID; });
    for (const Ref<Answered>& answer : std::vector(sUnread)) Wait(answer);
}

void ForgetAnswers() {
    for (const Ref<Answered>& answer : std::exchange(sUnread, {})) answer->IsOver = true;
}

}  // namespace doors::Popups
}  // namespace qd
