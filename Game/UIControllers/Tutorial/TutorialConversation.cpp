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

// Also called when a question in front of this dialog closes, as that has hidden it.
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
    if (!asksForTap) mTalksSince = Clock::Seconds();  // words that the player has tapped away don't become a task
}

// Whether the player has pressed anything but the button that skips the lesson.
bool TutorialConversationDialogController::IsNewPress() {
    const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
    const bool isSkip = hit && hit->GetInAncestors<TutorialSkipButtonController>();
    return (Input::Shared().WasAnythingPressed() || !Input::Shared().Touches().empty()) && !isSkip;
}

// A task may name the views and dialogs in which it is shown: "Base,Store". Elsewhere, and while the chat is open, its
// line, its arrow and its button hide.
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

// Short advice in a battle hides after some seconds, as it covers ships.
static bool WereRead(double since) {
    constexpr double READING = 8;  // seconds
    return Context::Root().GetValueOrElse("dialog.tut.isBrief", 0) == 1 && Clock::Seconds() > since + READING;
}

void TutorialConversationDialogController::OnZelDestroy() {
    Context::Root().SetItem("dialog.tut.isHere", 1);
    Context::Root().SetItem("dialog.tut.isInTitle", 0);
    ScriptedDialogController::OnZelDestroy();
}

// Puts the task between a dialog's title and the purse. The purse is wider for a player who owns much.
void TutorialConversationDialogController::PlaceInTitle(Place& place) const {
    constexpr float GAP = 14, WIDEST = 460;
    constexpr int TOP = 4, HEIGHT = 84;  // the contents of dialogs begin below this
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
    // The task also hides while a toast with rewards has its place.
    const bool isHere = IsTaskHere() && !WereRead(mTalksSince),
               isSilent = !m_SilentIn.empty() && dialog.starts_with(m_SilentIn);
    Context::Root().SetItem("dialog.tut.isHere", isHere ? 1 : 0);
    const bool isTask = Context::Root().GetValueOrElse("dialog.tut.isTask", 0) == 1;
    Context::Root().SetItem("dialog.tut.isInTitle", isTask && isHere ? 1 : 0);  // dialogs hide their subtitle then
    if (!m_Task) return;
    m_Task->SetAlpha(!isHere || isSilent || (toast && toast->WasSeen()) ? 0 : 1);
    if (!isTask) return;
    constexpr int IN_BATTLE = 180;  // from both sides: there are neither notices nor missions
    Place place = mUsual;
    if (!dialog.empty()) PlaceInTitle(place);
    else if (TutorialSkipButtonController::IsNarrow(Object())) {
        if (doors::RootView::IsBattleShown()) place.Left = IN_BATTLE, place.Right = -IN_BATTLE;
        else place.Height += TutorialSkipButtonController::LINE;
    }
    if (std::exchange(mShown, place) == place) return;
    m_Task->Anchors().Left.Absolute = place.Left;
    m_Task->Anchors().Right.Absolute = place.Right;
    m_Task->Anchors().Top.Absolute = -place.Top;
    m_Task->Anchors().Bottom.Absolute = -place.Top - place.Height;
    m_Task->UpdateAnchors();
}

// Whether the player is doing something. The server waits for a quiet moment, but its words may arrive much later.
static bool IsHandBusy() {
    constexpr double REST = 1;  // seconds
    return !Input::Shared().Touches().empty() || InputManager::Inst().IdleTime() < REST
        || doors::Hud::IsLoadingScreenActive();
}

// Whether somebody talks without giving a task. Some servers send this a moment before they ask for a tap.
static bool IsOnlyTalk() {
    const Context& talk = *Context::Root().Get("dialog.tut");
    const bool isAnybodyTalking = talk.GetValueOrElse("left.isTalking", 0) == 1
        || talk.GetValueOrElse("right.isTalking", 0) == 1;
    return isAnybodyTalking && talk.GetValueOrElse("isSmall", 1) == 0;
}

// New words hide for a press that was meant for what lies behind. They do so only once, as a hasty player would never
// read them otherwise. A press that is under way ends where it began.
void TutorialConversationDialogController::FollowTalk() {
    constexpr double FIRST_SIGHT = 1;  // seconds
    const bool isTalking = m_Talk && m_Talk->Object().IsActiveInHierarchy();
    if (!std::exchange(mIsTalking, isTalking) && isTalking) {
        mTalksSince = Clock::Seconds();
        mIsNew = true;
        mIsAside = mWasAside = IsHandBusy();
    }
    const bool hasPressed = !Input::Shared().Touches().empty() && Pointer::Shared().LastHit().Object;
    if (mIsNew && hasPressed && !std::exchange(mWasAside, true)) mIsAside = true;
    if (mIsAside && (!isTalking || !IsHandBusy())) {
        mIsAside = false;
        mTalksSince = Clock::Seconds();
    }
    const bool isSeen = Clock::Seconds() >= mTalksSince + FIRST_SIGHT && !mIsAside;
    if (!isTalking || (isSeen && Input::Shared().Touches().empty())) mIsNew = false;
    if (!m_Talk) return;
    // Without a request for a tap, the words may ask for anything else.
    const bool awaitsTap = mStartClickToContinue >= 0 || (ClickToContinueText && ClickToContinueText->IsActive())
        || IsOnlyTalk();
    const auto pointedAt = ArrowDialogController::PointedAt();
    m_Talk->SetEnabled(!mIsNew && awaitsTap);
    m_Talk->SetGap(pointedAt);  // presses on what an arrow points at go through
    // Closes a menu that has opened meanwhile, as the words would half cover it. With an arrow the script may need it.
    const bool coversMenu = isTalking && !mIsNew && IsOnlyTalk() && !pointedAt;
    if (coversMenu && doors::Hud::IsContextMenuOpen()) doors::Hud::Choose(nullptr);
    if (auto* area = m_Talk->Object().Get<InterfaceArea>()) area->SetAlpha(mIsAside ? 0 : 1);
}

// Whether the player is asked if they want to leave the game or the lesson. That answer doesn't continue the words.
static bool IsAskedToLeave() {
    UIManager& dialogs = UIManager::Inst();
    return dialogs.DialogPackageWithTagExistsAndVisible(doors::Popups::GetGenericPopupTag("quitgame"))
        || dialogs.DialogPackageWithTagExists(
            doors::Popups::GetGenericPopupTag(ScriptTriggerController::SKIP_QUESTION));
}

// Whether the words are shown as a task, in one small line. Some servers say so by "isSmall". With others, words that
// ask for no tap must ask for something else, so they become small after a moment.
void TutorialConversationDialogController::ChooseSize() const {
    constexpr double READING = 3;  // seconds
    Context& talk = *Context::Root().Get("dialog.tut");
    const bool isRead = Clock::Seconds() > mTalksSince + READING && talk.GetValueOrElse("enableBtn", 0) != 1;
    talk.SetItem("isTask", talk.GetValueOrElse("isSmall", isRead ? 1 : 0));
}

void TutorialConversationDialogController::OnFrame() {
    ChooseSize();
    PlaceTask();
    FollowTalk();
    if (mStartClickToContinue >= 0 && Clock::Seconds() > mStartClickToContinue && !mIsNew) {
        mStartClickToContinue = -1;
        ClickToContinueText->SetActive(true);
    }
    constexpr double DOUBLE_TAP = 0.5;  // seconds
    if (IsAskedToLeave() || Clock::Seconds() < mBackSince + DOUBLE_TAP) {
        mTouchDown = true;  // what answers the question doesn't continue, either
        return;
    }
    if (!mTouchDown && IsNewPress()) {
        mTouchDown = true;
        if (ClickToContinueText && ClickToContinueText->IsActiveInHierarchy()) OnScriptContinueEvent.Raise(&Object());
    } else if (mTouchDown && Input::Shared().Touches().empty() && !Input::Shared().WasAnythingPressed())
        mTouchDown = false;
}

// ---- Who speaks, and their sound ----

struct Speaker {
    int Character;
    std::string_view Who, Sound;  // `Who` is empty for one without a picture
};

static const Speaker& SpeakerOf(const Context& side) {
    static constexpr Speaker NOBODY{-1, "", ""};
    static constexpr Speaker SPEAKERS[] = {{1, "sybil", "uitextsybil"}, {2, "sybil", "uitextsybil"},
        {6, "", "uitextivra"}, {7, "burr", "uitextburr"}, {9, "larus", "uitextlarus"}, {10, "algol", "uitextalgol"},
        {11, "rhea", "uitextrhea"}};
    const auto* found = std::ranges::find(SPEAKERS, side.GetValueOrElse("character", -1), &Speaker::Character);
    return found == std::end(SPEAKERS) ? NOBODY : *found;
}

// Some servers say "person" and "mood", too; all have a text and a character.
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
        constexpr float HIGHER = 176, SIDES = 1400;  // the width that both speakers need beside each other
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
    if (m_Task && (speaks || !isBoth))  // a speaker who says the same again isn't new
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
