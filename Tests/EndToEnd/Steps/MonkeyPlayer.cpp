#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/Combat/Ship.h"
#include "Game/UIControllers/Common/Toasts/ToastDialog.h"
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/UIControllers/Tutorial/TutorialArrows.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/Entity/EntityManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/KeyCode.h"
#include "Platform/Widgets/Button.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableNames.h"
#include <iostream>

namespace qd {

MonkeyPlayer::MonkeyPlayer(GameRun& game, int seed)
    : mGame(game), mRandom(static_cast<uint64_t>(seed)), mBeganAt(Clock::Seconds()), mFaults(New<PlayFaults>(game)) {
    Pointer::Shared().OnPressed.Add<&MonkeyPlayer::ResponseOnPress>(this);
    Button::OnAnyClicked.Add<&MonkeyPlayer::ResponseOnClick>(this);
    Log::AddTarget(mFaults);
    MisclickGuard::SetOn(true);  // as in a real window
}

MonkeyPlayer::~MonkeyPlayer() {
    Pointer::Shared().OnPressed.Remove<&MonkeyPlayer::ResponseOnPress>(this);
    Button::OnAnyClicked.Remove<&MonkeyPlayer::ResponseOnClick>(this);
    Log::RemoveTarget(mFaults);
    MisclickGuard::SetOn(false);
}

std::string MonkeyPlayer::Time() const {
    const int seconds = static_cast<int>(Clock::Seconds() - mBeganAt);
    return fmt::format("{:2}:{:02}", seconds / 60, seconds % 60);
}

// With LOOK=seldom, it also saves a picture for each fault.
void MonkeyPlayer::Tell(std::string& list, const std::string& what) {
    list += fmt::format("{} {}\n", Time(), what);
    if (IsTelling) std::cout << "! " << what << std::endl;
    mGame.Picture(fmt::format("met-{}", std::ranges::count(mBadPopups + mUnreadable, '\n')));
}

// ---- Choosing what to press ----

MonkeyPlayer::Sight MonkeyPlayer::SeeAt(const Vector2& pixel) {
    const Vector3 world = InterfaceRoot::All().front()->GetCamera()->ScreenToWorld({pixel, 0});
    if (const HitArea* area = HitArea::FindAt({Vector2(world), 0})) {
        SceneObject& part = area->Object();
        return {&part, fmt::format("{}/{}", part.Parent() ? part.Parent()->Name() : "", part.Name()),
            MisclickGuard::NameOf(&part)};
    }
    const auto* thing = dynamic_cast<const ControlledEntity*>(EntityManager::Inst().EntityRoot()->FindAt(pixel));
    const ObjectController* shown = thing ? thing->Controller() : nullptr;
    return {nullptr, shown ? "object " + shown->Id() : "", ""};
}

// Remembers what lies a few pixels beside the target. If a press hits that, it isn't a fault, since the target may have
// moved slightly.
void MonkeyPlayer::SeeBeside() {
    mBeside.clear();
    const float way = MisclickGuard::MIN_MOVE / InterfaceRoot::CurrentUnitsPerPixel();
    for (const Vector2& side : {Vector2(-1, 0), Vector2(1, 0), Vector2(0, -1), Vector2(0, 1)})
        mBeside.push_back(SeeAt(mPixel + side * way));
}

// Whether a button continues the game, for places where nothing is highlighted.
static bool IsWayOn(std::string_view what) {
    constexpr std::string_view WAYS[] = {
        "Tap to continue", "BackButton", "Close", "MysteryUnbox", "SkipTutorial", "Flag", "Show"};
    return std::ranges::any_of(WAYS, [&](std::string_view way) { return what.starts_with(way); });
}

// The most noticeable thing gets pressed next, unless it was pressed too often already.
void MonkeyPlayer::Consider(const std::string& what, const Vector2& pixel, double weight) {
    constexpr double SHINES = 12, HARDLY = 0.001;
    if (IsLed && weight < SHINES) weight = IsWayOn(what) ? HARDLY : 0;
    const auto before = mTimes.find(what);
    const double worth = weight * mRandom.Range(0.6f, 1.0f) / (1 + (before == mTimes.end() ? 0 : before->second));
    if (worth > mBest) mBest = worth, mWish = what, mPixel = pixel;
}

static double WeightOf(const SceneObject& part) {
    constexpr std::pair<std::string_view, double> LOOKS[] = {
        {"button.first", 12}, {"round.first", 12}, {"button.second", 3}, {"button.third", 2}, {"icon.close", 2}};
    if (part.Name() == "Mission") return 12;
    for (Label* label : part.GetAllInSubtree<Label>())
        for (const std::string_view free : {"Free", "Now"})  // such an offer is highlighted and costs no coins
            if (label->ProcessedText() == free) return 12;
    double weight = 1;
    for (const Sprite* sprite : part.GetAllInSubtree<Sprite>())
        for (const auto& [look, value] : LOOKS)
            if (sprite->Name().starts_with(look)) weight = std::max(weight, value);
    return weight;
}

static std::string NameOf(const SceneObject& part) {
    if (const auto* choice = part.GetInAncestors<ContextMenuButton>())
        return std::string(EnumName(choice->ButtonType()));
    for (Label* label : part.GetAllInSubtree<Label>())
        if (const std::string says = label->ProcessedText(); !says.empty())
            return fmt::format("{} \"{}\"", part.Name(), says);
    return std::string(part.Name());
}

void MonkeyPlayer::LookAtButtons(const SceneObject& place) {
    const Vector2 screen = InterfaceRoot::All().front()->ScreenSize();
    const auto* arrow = InterfaceRoot::All().front()->Object().GetInSubtree<ArrowDialogController>();
    const SceneObject* shown = arrow ? arrow->Target() : nullptr;  // the widget to which a lesson points
    for (const MultiStateButton* button : place.GetAllInSubtree<MultiStateButton>()) {
        const SceneObject& part = button->Object();
        const auto* area = part.Get<InterfaceElement>();
        if (!button->IsInteractable() || !area || area->FinalAlpha() < 0.5f) continue;
        const Vector2 pixel = GameRun::PixelOf(part);
        const SceneObject* seen = Rect{0, 0, screen.x, screen.y}.Contains(pixel) ? SeeAt(pixel).Part.Get() : nullptr;
        if (!seen || !(seen->IsInSubtreeOf(part) || part.IsInSubtreeOf(*seen))) continue;  // something else covers it
        double weight = shown && (shown->IsInSubtreeOf(part) || part.IsInSubtreeOf(*shown)) ? 30 : WeightOf(part);
        // In a battle, almost any other button is better than "Retreat".
        if (CombatView::Current()) weight = part.Name() == "Retreat" ? 0.001 : 0.1;
        Consider(NameOf(part), pixel, weight);
    }
}

// Returns the name of the front dialog or menu, which the Back key would close.
static std::string OpenNow() {
    if (const DialogController* front = UIManager::Inst().FrontDialog()) return std::string(front->Object().Name());
    return doors::Hud::IsContextMenuOpen() ? "a menu" : "";
}

static std::string WordsOf(const std::string& open) {
    const DialogController* front = UIManager::Inst().FrontDialog();
    return front ? NameOf(front->Object()) : open;
}

void MonkeyPlayer::LookAround() {
    mWish.clear(), mBest = 0;
    mOpen = OpenNow();
    if (doors::Hud::IsLoadingScreenActive()) return;
    const Vector2 screen = InterfaceRoot::All().front()->ScreenSize();
    if (const SceneObject* more = InterfaceStage::Find("Conversation(Clone)/Continue"))
        return Consider("Tap to continue", GameRun::PixelOf(*more), 1);
    if (const CombatView* battle = CombatView::Current())
        for (const WeakRef<Ship>& ship : battle->AllShips())
            if (ship && ship->PictureArea()) Consider("a ship", ship->PictureArea()->Center(), 1);
    const DialogController* front = UIManager::Inst().FrontDialog();
    const SceneObject* arrow = InterfaceStage::Find("TutorialArrow(Clone)/Arrow");
    if (!front && arrow && arrow->Get<Sprite>()->FinalAlpha() > 0.5f
        && !arrow->GetInAncestors<ArrowDialogController>()->Target())
        Consider("what the arrow shows", GameRun::PixelOf(*arrow) - Vector2(0, 90), 15);
    LookAtButtons(front ? front->Object() : InterfaceRoot::All().front()->Object());
    const SceneObject* middle = SeeAt(screen * 0.5f).Part.Get();
    if (front && mWish.empty() && middle && middle->IsInSubtreeOf(front->Object()))
        // taps the middle of the dialog, for example to open a box
        Consider(std::string(front->Object().Name()), screen * 0.5f, 1);
    if (!front && doors::Hud::IsContextMenuOpen()) Consider("beside the menu", screen * Vector2(0.17f, 0.37f), 1);
    if (!IsFast) return;
    if (!front) LookAtThings();
    if (!OpenNow().empty()) Consider("Back", screen * 0.5f, 2);
}

// Considers tapping an object in the scene, such as a building or a fleet.
void MonkeyPlayer::LookAtThings() {
    constexpr int GLANCES = 8;
    const Vector2 screen = InterfaceRoot::All().front()->ScreenSize();
    for (int i = 0; i < GLANCES; ++i) {
        const Vector2 pixel = screen * Vector2(mRandom.Range(0.0f, 1.0f), mRandom.Range(0.0f, 1.0f));
        if (const Sight seen = SeeAt(pixel); seen.Name.starts_with("object")) Consider(seen.Name, pixel, 2);
    }
}

// Notes boxes that open by themselves without saying why, and notices that cover an open menu.
void MonkeyPlayer::LookAtPopups() {
    const auto note = [&](const std::string& what) {
        if (mBadPopups.find(what) == mBadPopups.npos) Tell(mBadPopups, what);
    };
    const SceneObject* box = InterfaceStage::Find("MysteryUnbox(Clone)/Box");
    const SceneObject* why = box ? box->FindChild("Why") : nullptr;
    constexpr double LATEST = 60;  // seconds; the latest possible answer
    // a box that the player has asked for, no matter how long the device has slept since
    const bool isAnswer = mAskedForBoxAt >= mPressedAt || Clock::Seconds() <= mAskedForBoxAt + LATEST;
    if (box && !isAnswer && (!why || !why->IsActiveInHierarchy())) note("a box that doesn't say what it is for");
    const auto* toast = dynamic_cast<const Component*>(UIManager::Inst().CurrentToast());
    const HitArea* area = toast ? toast->Object().Get<HitArea>() : nullptr;
    const bool isOver = area && area->IsEnabled() && UIManager::Inst().CurrentToast()->WasSeen()
        && doors::Hud::IsContextMenuOpen();
    // noted only if it lasts for two frames, since a notice disappears one frame after the menu has opened
    if (std::exchange(mIsToastOver, isOver) && isOver)
        note(UIManager::Inst().CurrentToast()->DialogTag + " over an open menu");
}

// Notes unreadable texts, each only once. Texts that are visible only for a moment don't count.
void MonkeyPlayer::LookAtTexts() {
    constexpr double LASTING = 0.7, FLIES_BY = 2;
    std::map<std::string, double> seen;  // the time when each text was first seen
    SceneObject& display = InterfaceRoot::All().front()->Object();
    const std::string all = UnreadableTexts(display) + TextsOutOfScreen(display) + UnreadableNames(display);
    for (const std::string_view line : Split(all, '\n')) {
        if (line.empty()) continue;
        const std::string text(line);
        const auto before = mSeenTexts.find(text);
        const double since = seen[text] = before == mSeenTexts.end() ? Clock::Seconds() : before->second;
        const double most = text.ends_with("on the map") ? FLIES_BY : LASTING;
        if (Clock::Seconds() - since > most && mUnreadable.find(text) == mUnreadable.npos) Tell(mUnreadable, text);
    }
    mSeenTexts = std::move(seen);
}

// Each session creates a new `MissionsController`, so this looks for the present one.
void MonkeyPlayer::FollowMissions() {
    const Ref<BaseController> base = doors::RootView::Base();
    MissionsController* missions = base ? base->FindFirstObj<MissionsController>() : nullptr;
    if (!missions || missions == mMissions.Get()) return;
    mMissions = missions;
    missions->OnRewardReady.Add<&MonkeyPlayer::ResponseOnReward>(this);
}

void MonkeyPlayer::ResponseOnReward(std::string_view mission) {
    mMissionsDone.emplace_back(mission);
    if (IsTelling) std::cout << fmt::format("{} = {}", Time(), mission) << std::endl;
}

// ---- Pressing ----

// Whether a press has no effect here, as on the frame of a dialog or the background of a list.
static bool DoesNothing(const SceneObject* part) {
    return part && std::ranges::none_of(part->Components(), [](const Ref<Component>& component) {
        return component->GetTypeInfo().Find("OnClick") != nullptr;
    });
}

constexpr double SLEPT = 60;  // seconds; if the device has slept longer than this, what was seen before doesn't count

void MonkeyPlayer::ResponseOnPress(bool isDown) {
    if (mIsSecondTap || Clock::Seconds() > mPressedAt + SLEPT) return;
    const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
    const Sight now = SeeAt(mPixel);
    // Buttons with serious effects ignore some presses on purpose.
    const bool isForAll = now.Part && now.Part->Get<HitArea>()->GetTapFilter() != HitArea::TapFilter::DELIBERATE;
    if (isDown && now == mSeen && isForAll && mIsSteady && hit == &InterfaceRoot::All().front()->Object())
        mMisdirectedPresses += fmt::format(
            "{} \"{}\" is still at {}, and has heard nothing\n", Time(), mWish, mSeen.Name);
    const bool isHeard = hit != &InterfaceRoot::All().front()->Object() && !now.Name.empty()
        && !now.Name.ends_with("LoadingScreen(Clone)");
    if (!isDown || !isHeard || now == mSeen || mSeen.Name.empty() || DoesNothing(now.Part.Get())) return;
    // fleets go on moving in the meantime
    if (mSeen.Name.starts_with("object") && now.Name.starts_with("object")) return;
    if (std::ranges::count(mBeside, now)) return;
    // a press on a toast closes the toast, and reaches what lies behind it
    if (mSeen.Part && mSeen.Part->Get<ToastDialog>()) return;
    mMisdirectedPresses += fmt::format(
        "{} \"{}\" was at {}, and {} has taken the press\n", Time(), mWish, mSeen.Name, now.Name);
}

// The monkey only looks before the first of two quick taps, so this checks what the second one has hit.
void MonkeyPlayer::ResponseOnClick(SceneObject* clicked) {
    if (!mIsSecondTap || !clicked || Clock::Seconds() > mPressedAt + SLEPT) return;
    const auto isClicked = [&](const Sight& seen) {
        return seen.Part && (seen.Part->IsInSubtreeOf(*clicked) || clicked->IsInSubtreeOf(*seen.Part));
    };
    if (isClicked(mSeen) || std::ranges::any_of(mBeside, isClicked)) return;
    const std::string name = fmt::format("{}/{}", clicked->Parent() ? clicked->Parent()->Name() : "", clicked->Name());
    if (name == mSeen.Name) return;
    mMisdirectedPresses += fmt::format(
        "{} \"{}\" was at {}, and {} has taken its second tap\n", Time(), mWish, mSeen.Name, name);
}

void MonkeyPlayer::Tap() {
    constexpr double DOWN = 0.08;
    ++mPresses;
    Input::Shared().PressFinger(0, mPixel);
    Wait(DOWN);
    Input::Shared().ReleaseFinger(0, mPixel);
    mGame.RunFrames(2);
}

void MonkeyPlayer::Click() {
    mTimesBack = 0;
    mFaults->BeginPress();
    constexpr double HALF_WAY = 0.1, SLOW = 0.25;
    Wait(HALF_WAY);
    Input::Shared().MoveMouse(mPixel);
    Wait(HALF_WAY);
    Tap();
    if (!IsFast || mRandom.Range(0, 3) > 0) return;
    if (mRandom.Range(0, 1)) Wait(SLOW);
    mIsSecondTap = true;
    Tap();
    mIsSecondTap = false;
}

void MonkeyPlayer::GoBack() {
    mFaults->BeginPress();
    constexpr double CLOSES = 0.6;
    const std::string before = OpenNow();
    const DialogController* front = UIManager::Inst().FrontDialog();
    const bool isNew = front
        && MisclickGuard::IsInputBlocked(&front->Object());  // this dialog still ignores keys, and may close by itself
    Input::Shared().AddKeyEvent({.IsDown = true, .Key = KeyCode::ESCAPE});
    mGame.RunFrames(2);
    if (!before.empty() && before != mOpen && !isNew && OpenNow() != before)
        mMisdirectedPresses += fmt::format("{} Back was meant for {}, and has closed {}\n", Time(), mOpen, before);
    Input::Shared().AddKeyEvent({.IsDown = false, .Key = KeyCode::ESCAPE});
    Wait(CLOSES);
    mTimesBack = !before.empty() && OpenNow() == before ? mTimesBack + 1 : 0;
    constexpr int MOST = 9;  // a box needs one press for each thing inside
    if (mTimesBack > MOST) mFaults->Note("the Back key does nothing in " + before);
}

void MonkeyPlayer::Wait(double seconds) {
    for (const double end = Clock::Seconds() + seconds; Clock::Seconds() < end;) {
        mGame.RunFrames(1);
        mIsSteady = mIsSteady && SeeAt(mPixel) == mSeen;
    }
}

void MonkeyPlayer::Play(double minutes) {
    constexpr double A_FRAME = 0.01, TO_SEE = 0.31, FORGETS = 0.98, LONG = 15;
    mGame.Speed = 2;
    const bool awaitsBox = mAskedForBoxAt >= mPressedAt;
    mPressedAt = Clock::Seconds();
    if (awaitsBox) mAskedForBoxAt = mPressedAt;
    mFaults->IsTelling = IsTelling;
    const double end = Clock::Seconds() + minutes * 60;
    while (Clock::Seconds() < end && mMissionsDone.size() < EnoughMissions) {
        FollowMissions();
        LookAround();
        LookAtPopups();
        mSeen = SeeAt(mPixel);
        SeeBeside();
        mIsSteady = true;
        Wait(A_FRAME);
        mOpen = OpenNow();  // something may have closed in this frame
        Wait(TO_SEE - A_FRAME);
        LookAtTexts();
        mFaults->Look();
        if (Clock::Seconds() > std::max(mPressedAt, mDelayAllowedUntil) + LONG)
            mFaults->Note(fmt::format("{} nothing can be pressed in {}", Time(), WordsOf(OpenNow())));
        // something that only passes by can't be pressed on purpose
        if (mWish.empty() || (mWish != "Back" && !mIsSteady)) continue;
        mPressedAt = Clock::Seconds();
        if (mWish.starts_with("Open") || mWish.starts_with("NotificationItem")
            || mWish.find("Box received") != mWish.npos || OpenNow() == "MysteryUnbox(Clone)")
            mAskedForBoxAt = mPressedAt;
        for (auto& [what, times] : mTimes) times *= FORGETS;
        ++mTimes[mWish];
        if (IsTelling) std::cout << fmt::format("{} {} ({})", Time(), mWish, mSeen.Name) << std::endl;
        mWish == "Back" ? GoBack() : Click();
        Wait(PauseFactor * mRandom.Range(0.2f, 0.9f));
    }
    mGame.Speed = 1;
}

}  // namespace qd
