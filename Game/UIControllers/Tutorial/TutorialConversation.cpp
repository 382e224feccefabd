#include "Game/UIControllers/Tutorial/TutorialConversation.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/UIControllers/Tutorial/TutorialSkipButton.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Input/Input.h"
#include "Platform/Widgets/Follower.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(TutorialConversationDialogController)

void TutorialConversationDialogController::OnCreated() {
    ScriptedDialogController::OnCreated();
    if (ClickToContinueText) ClickToContinueText->SetActive(false);
    if (ContextEventDispatcher)
        ContextEventDispatcher->OnBindUpdate.Add<&TutorialConversationDialogController::OnEnableChanged>(this);
    if (ContextConversationDispatcher)
        ContextConversationDispatcher->OnBindUpdateNoContext
            .Add<&TutorialConversationDialogController::OnConversationChanged>(this);
    doors::Views::OnFullscreenStateChanged.Add<&TutorialConversationDialogController::OnFullscreenStateChanged>(this);
    if (FullScreenToggleButton) FullScreenToggleButton->Object().SetActive(false);
    if (m_Task) mUsual = {m_Task->Anchors().Left.Absolute, m_Task->Anchors().Right.Absolute, m_TaskTop, m_TaskHeight};
}

// Also called when a popup in front of this dialog has closed, since this dialog was hidden behind it.
void TutorialConversationDialogController::OnEnabled() {
    ScriptedDialogController::OnEnabled();
    mBackSince = Clock::Seconds();
}

// ---- "Tap to continue" ----

void TutorialConversationDialogController::OnEnableChanged(Context& context) {
    if (!ClickToContinueText) return;
    ClickToContinueText->SetActive(false);
    const bool asksForTap = context.GetValueOrElse("enableBtn", 0) == 1;
    mStartClickToContinue = asksForTap ? Clock::Seconds() + DelayAfterEnableClickToContinue : -1;
    // A text that doesn't ask for a tap becomes smaller after some seconds, and is shown as a task.
    if (!asksForTap) mTalksSince = Clock::Seconds();
}

// Whether the player has just pressed anything but the button that skips the lesson.
bool TutorialConversationDialogController::IsNewPress() {
    const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
    const bool isSkip = hit && hit->GetInAncestors<TutorialSkipButtonController>();
    return (Input::Shared().WasAnythingPressed() || !Input::Shared().Touches().empty()) && !isSkip;
}

// Whether the task is shown in the present view or dialog. The task's value "where" can list the views and dialogs that
// show it.
static bool IsTaskHere() {
    const Context* task = Context::Root().Exists("dialog.tut");
    if (!task || task->GetValueOrElse("isTask", 0) != 1) return true;
    std::string here = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
    if (here.empty() && doors::Chat::IsOpen()) return false;
    const std::string places = task->GetValueOrElse("where", "");
    if (places.empty()) return true;
    if (here.empty()) here = EnumName(doors::RootView::CurrentViewType());
    const auto all = Split(places, ',');
    return std::ranges::find(all, std::string_view(here)) != all.end();
}

// Whether the player has had enough time to read a short advice. It is hidden then, since it would cover ships in a
// battle.
static bool WasTimeToRead(double since) {
    constexpr double READING = 8;  // seconds
    return Context::Root().GetValueOrElse("dialog.tut.isBrief", 0) == 1 && Clock::Seconds() > since + READING;
}

void TutorialConversationDialogController::OnZelDestroy() {
    Context::Root().SetItem("dialog.tut.isHere", 1);
    Context::Root().SetItem("dialog.tut.isInTitle", 0);
    ScriptedDialogController::OnZelDestroy();
}

// Places the task between the title of a dialog and the display of the player's coins and resources, whose width
// depends on the amounts.
void TutorialConversationDialogController::PlaceInTitle(Place& place) const {
    constexpr float GAP = 14, WIDEST = 460;
    constexpr int TOP = 4, HEIGHT = 84;  // dialogs have their title in this area, and their contents below it
    const Rect screen = Object().Get<Widget>()->LocalRect();
    std::optional<float> title, purse;
    if (const DialogController* dialog = UIManager::Inst().FrontDialog())
        dialog->Object().VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
            const bool isTitle = object.Name() == "TitleLabel", isPurse = object.Name() == "Purse";
            const std::optional<Rect> bounds = isTitle || isPurse ? BoundsOf(object, Object()) : std::nullopt;
            if (auto* label = object.Get<Label>(); isTitle && label && bounds && !title)
                title = bounds->x + std::min(label->WidthOf(label->ProcessedText()), bounds->width);
            if (isPurse && bounds) purse = bounds->x;
            return title && purse;
        });
    if (purse) place.Right = static_cast<int>(*purse - GAP - screen.Max().x);
    const float widest = screen.width + static_cast<float>(place.Right) - WIDEST;
    place.Left = static_cast<int>(std::max(title ? *title + GAP - screen.x : static_cast<float>(place.Left), widest));
    place.Top = TOP;
    place.Height = HEIGHT;
}

void TutorialConversationDialogController::PlaceTask() {
    const std::string dialog = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag();
    const IToastDialog* toast = UIManager::Inst().CurrentToast();
    // a toast with rewards is shown at the same place, and hides the task
    const bool isHere = IsTaskHere() && !WasTimeToRead(mTalksSince),
               isSilent = !m_SilentIn.empty() && dialog.starts_with(m_SilentIn);
    Context::Root().SetItem("dialog.tut.isHere", isHere ? 1 : 0);
    const bool isTask = Context::Root().GetValueOrElse("dialog.tut.isTask", 0) == 1;
    // dialogs hide their subtitle while this is set
    Context::Root().SetItem("dialog.tut.isInTitle", isTask && isHere ? 1 : 0);
    if (!m_Task) return;
    m_Task->SetAlpha(!isHere || isSilent || (toast && toast->WasSeen()) ? 0 : 1);
    if (!isTask) return;
    // the task's distance from both sides of the screen, for battles on a narrow screen
    constexpr int BATTLE_MARGIN = 180;
    Place place = mUsual;
    if (!dialog.empty()) PlaceInTitle(place);
    else if (TutorialSkipButtonController::IsNarrow(Object())) {
        if (doors::RootView::IsBattleShown()) place.Left = BATTLE_MARGIN, place.Right = -BATTLE_MARGIN;
        else place.Height += TutorialSkipButtonController::LINE;
    }
    if (std::exchange(mShown, place) == place) return;
    m_Task->Anchors().Left.Absolute = place.Left;
    m_Task->Anchors().Right.Absolute = place.Right;
    m_Task->Anchors().Top.Absolute = -place.Top;
    m_Task->Anchors().Bottom.Absolute = -place.Top - place.Height;
    m_Task->UpdateAnchors();
}

// Whether the player is doing something, so that a new text would disturb them.
static bool IsPlayerBusy() {
    constexpr double REST = 1;  // seconds without any input, after which the player isn't busy
    return !Input::Shared().Touches().empty() || InputManager::Inst().IdleTime() < REST
        || doors::Hud::IsLoadingScreenActive();
}

// Whether a character talks, but gives no task. Some servers ask for a tap only a moment after they have sent this
// text.
static bool HasNoTask() {
    const Context& talk = *Context::Root().Get("dialog.tut");
    const bool isAnybodyTalking = talk.GetValueOrElse("left.isTalking", 0) == 1
        || talk.GetValueOrElse("right.isTalking", 0) == 1;
    return isAnybodyTalking && talk.GetValueOrElse("isSmall", 1) == 0;
}

// Shows or hides the text. If the player presses just after a new text has appeared, the press was meant for what is
// behind the text. The text is then hidden for a while, but only once.
void TutorialConversationDialogController::UpdateTalk() {
    constexpr double FIRST_SIGHT = 1;  // seconds for which a text counts as new
    const bool isTalking = m_Talk && m_Talk->Object().IsActiveInHierarchy();
    if (!std::exchange(mIsTalking, isTalking) && isTalking) {
        mTalksSince = Clock::Seconds();
        mIsNew = true;
        mIsHidden = mWasHidden = IsPlayerBusy();
    }
    const bool hasPressed = !Input::Shared().Touches().empty() && Pointer::Shared().LastHit().Object;
    if (mIsNew && hasPressed && !std::exchange(mWasHidden, true)) mIsHidden = true;
    if (mIsHidden && (!isTalking || !IsPlayerBusy())) {
        mIsHidden = false;
        mTalksSince = Clock::Seconds();
    }
    const bool isSeen = Clock::Seconds() >= mTalksSince + FIRST_SIGHT && !mIsHidden;
    if (!isTalking || (isSeen && Input::Shared().Touches().empty())) mIsNew = false;
    if (!m_Talk) return;
    // The text takes the player's presses only while it waits for a tap. Otherwise the player may have to press
    // something in the game.
    const bool awaitsTap = mStartClickToContinue >= 0 || (ClickToContinueText && ClickToContinueText->IsActive())
        || HasNoTask();
    const auto pointedAt = ArrowDialogController::PointedAt();
    m_Talk->SetEnabled(!mIsNew && awaitsTap);
    m_Talk->SetGap(pointedAt);  // presses on the target of an arrow aren't blocked
    // A context menu is closed, since the text would cover half of it. But if there is an arrow, the menu may be part
    // of the lesson.
    const bool coversMenu = isTalking && !mIsNew && HasNoTask() && !pointedAt;
    if (coversMenu && doors::Hud::IsContextMenuOpen()) doors::Hud::SelectObject(nullptr);
    if (auto* area = m_Talk->Object().Get<InterfaceElement>()) area->SetAlpha(mIsHidden ? 0 : 1);
}

// Whether a popup is open that asks if the player wants to leave the game or the lesson.
static bool IsLeavePromptOpen() {
    UIManager& dialogs = UIManager::Inst();
    return dialogs.DialogPackageWithTagExistsAndVisible(doors::Popups::GetGenericPopupTag("quitgame"))
        || dialogs.DialogPackageWithTagExists(
            doors::Popups::GetGenericPopupTag(ScriptTriggerController::SKIP_QUESTION));
}

// Decides whether the text is shown as a task, in one small line. Some servers say this with "isSmall". Otherwise each
// text that doesn't ask for a tap becomes a task after some seconds.
void TutorialConversationDialogController::ChooseSize() const {
    constexpr double READING = 3;  // seconds
    Context& talk = *Context::Root().Get("dialog.tut");
    const bool isRead = Clock::Seconds() > mTalksSince + READING && talk.GetValueOrElse("enableBtn", 0) != 1;
    talk.SetItem("isTask", talk.GetValueOrElse("isSmall", isRead ? 1 : 0));
}

void TutorialConversationDialogController::OnFrame() {
    ChooseSize();
    PlaceTask();
    UpdateTalk();
    if (mStartClickToContinue >= 0 && Clock::Seconds() > mStartClickToContinue && !mIsNew) {
        mStartClickToContinue = -1;
        ClickToContinueText->SetActive(true);
    }
    constexpr double DOUBLE_TAP = 0.5;  // seconds
    if (IsLeavePromptOpen() || Clock::Seconds() < mBackSince + DOUBLE_TAP) {
        mTouchDown = true;  // the press that closes the popup doesn't continue the conversation
        return;
    }
    if (!mTouchDown && IsNewPress()) {
        mTouchDown = true;
        if (ClickToContinueText && ClickToContinueText->IsActiveInHierarchy()) OnScriptContinueEvent.Raise(&Object());
    } else if (mTouchDown && Input::Shared().Touches().empty() && !Input::Shared().WasAnythingPressed())
        mTouchDown = false;
}

// ---- The speaker and their sound ----

struct Speaker {
    int Character;
    std::string_view Who, Sound;  // `Who` is empty if the character has no picture
};

static const Speaker& SpeakerOf(const Context& side) {
    static constexpr Speaker NOBODY{-1, "", ""};
    static constexpr Speaker SPEAKERS[] = {{1, "sybil", "uitextsybil"}, {2, "sybil", "uitextsybil"},
        {6, "", "uitextivra"}, {7, "burr", "uitextburr"}, {9, "larus", "uitextlarus"}, {10, "algol", "uitextalgol"},
        {11, "rhea", "uitextrhea"}};
    const auto* found = std::ranges::find(SPEAKERS, side.GetValueOrElse("character", -1), &Speaker::Character);
    return found == std::end(SPEAKERS) ? NOBODY : *found;
}

// Writes the name and the picture of the speaker. All servers send a text and a character, some also "person" and
// "mood".
static void DescribeSpeaker(Context& side) {
    const std::string text = side.GetValueOrElse("text", " "), person = side.GetValueOrElse("person", ""),
                      mood = side.GetValueOrElse("mood", "");
    const bool isTalking = !text.empty() && text != " ";
    side.SetItem("isTalking", isTalking ? 1 : 0);
    side.SetItem("look", mood.empty() ? "portrait" : mood);
    side.SetItem("who", !person.empty() || !isTalking ? person : std::string(SpeakerOf(side).Who));
}

void TutorialConversationDialogController::OnConversationChanged() {
    const Context* node = Context::Root().Exists("dialog.tut");
    if (!node) return;
    const Ref<Context> left = node->Exists("left"), right = node->Exists("right");
    for (const Ref<Context>& side : {left, right})
        if (side) DescribeSpeaker(*side);
    const bool isBoth = node->GetValueOrElse("left.isTalking", 0) == 1
        && node->GetValueOrElse("right.isTalking", 0) == 1;
    if (m_LeftWords) {
        // In interface units. While both characters speak, the left text is higher by `HIGHER`. If the screen is
        // narrower than `SIDES`, the left text also moves to the left.
        constexpr float HIGHER = 176, SIDES = 1400;
        const Vector2 above(std::min(0.0f, Object().Get<Widget>()->LocalRect().width - SIDES), HIGHER);
        const Vector2 place = isBoth ? above : Vector2(0, 0), moved = place - std::exchange(mAbove, place);
        m_LeftWords->SetLocalPosition(m_LeftWords->LocalPosition() + Vector3(moved, 0));
    }
    const auto isNew = [](const Ref<Context>& side, std::string& known) {
        const std::string text = side ? side->GetValueOrElse("text", " ") : " ";
        return text != " " && std::exchange(known, text) != text;
    };
    Ref<Context> speaks;
    if (isNew(left, mLeftTutorialConversation)) speaks = left;
    else if (isNew(right, mRightTutorialConversation)) speaks = right;
    const bool isLeft = speaks ? speaks == left : node->GetValueOrElse("right.isTalking", 0) != 1;
    if (m_Task && (speaks || !isBoth))  // if both characters speak and neither text is new, the task doesn't change
        m_Task->Object().Get<ContextPathComponent>()->SetPath(isLeft ? "left" : "right");
    if (!speaks) return;
    mTalksSince = Clock::Seconds();
    ChooseSize();
    if (const std::string_view sound = SpeakerOf(*speaks).Sound; !sound.empty()) AudioEngine::PlayBank(sound);
}

// ---- Full screen ----

void TutorialConversationDialogController::OnFullscreenStateChanged(bool isFullscreen) {
    if (FullScreenToggleButton) FullScreenToggleButton->SetState(isFullscreen ? "active" : "normal");
}

void TutorialConversationDialogController::OnFullScreenToggleClick() {
    if (Window* window = Window::Current()) window->SetFullScreen(!window->IsFullScreen());
}

}  // namespace qd
