#include "Game/UIControllers/Notices/NotificationItem.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/HudObstacle.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Pointer.h"

namespace qd {

DESCRIBE(StateIcons)
DESCRIBE(NotificationItem)

static constexpr int MINIMUM_BLOOD_AMBER_MISSION_VERSION = 15;

float NotificationItem::IndexToPos(int slot) {
    constexpr int OFFSET = 130, OFFSET_TABLET = 100, HEIGHT = 50, BETWEEN = 8;
    const bool isTablet = GfxQualitySettings::Inst().CurrentDevice == proto::DeviceTypes::Tablet;
    return static_cast<float>(-((isTablet ? OFFSET_TABLET : OFFSET) + BETWEEN + slot * (HEIGHT + BETWEEN)));
}

void NotificationItem::Init(HUDNotificationItem& item, int slot) {
    mItem = &item;
    // The second of two quick taps may hit the next notice, which has moved to this place. `MisclickGuard` prevents
    // this, but only if the two rows have different names.
    Object().SetName(std::string(Object().Name()) + ToText(item.ID()));
    Object().GetOrAdd<HudObstacle>();
    const NoticeInit& said = item.Notice();
    mTimeoutActive = said.AutoDismiss;
    if (mMessageType) mMessageType->SetText(said.Message);
    if (mMessageTarget) mMessageTarget->SetText(said.MessageTarget);
    mY.To = IndexToPos(slot);
    mX.To = mWillMinimise && item.IsMinimised ? MIN_SLIDE_X : 0;
    Object().SetLocalPosition({mX.To, mY.To, 0});
    if (auto* element = Object().Get<InterfaceElement>()) element->SetAlpha(0);
    FadeTo(1, TIME_TO_SLIDE);

    std::string_view state = said.NoteType;
    if (state == "DailyMission"
        && doors::RootView::FeatureState(GameFeatureController::FLAG_MISSIONS) < MINIMUM_BLOOD_AMBER_MISSION_VERSION)
        state = "Default";
    if (state == "pveBattleReport" && mShareIcon) mShareIcon->Destroy();
    LoadIcon(state);
    if (m_Picture && !said.Picture.empty()) {
        m_Picture->SetName(said.Picture);
        if (mIcon) mIcon->SetName("");
    }
    if (!said.ContextPath.empty()) {
        if (mContextPath) mContextPath->SetPath(said.ContextPath);
    } else if (m_AssignDefaultContext || !said.Person.empty()) SetContext(state);
    if (!said.ScriptId.empty()) SetScriptId(Object(), "notification." + said.ScriptId);
    AudioEngine::PlayBank("uinotificationappear");
}

void NotificationItem::LoadIcon(std::string_view state) {
    const auto named = [&](std::string_view name) {
        return std::ranges::find_if(
            mIcons, [&](const StateIcons& icon) { return EqualIgnoringCase(icon.State, name); });
    };
    auto found = named(state);
    if (found == mIcons.end()) found = named("Default");
    if (mIcon) mIcon->SetName(found != mIcons.end() ? found->SpriteName : "");
    if (mButton)
        mButton->SetState(found != mIcons.end() && !found->ButtonState.empty() ? found->ButtonState : "normal");
}

// Gives the row its own place in the data tree, even if an older row for the same notice is still fading out.
void NotificationItem::SetContext(std::string_view state) {
    static int sRows = 0;
    mOwnPlace = "dialog.notificationItem." + ToText(++sRows);
    Context::Root().SetItem(mOwnPlace + ".state", state);
    Context::Root().SetItem(mOwnPlace + ".playerId", mItem->Notice().Person);
    if (mIcon && !mItem->Notice().Person.empty()) mIcon->SetName("");
    if (mContextPath) mContextPath->SetPath("/" + mOwnPlace);
}

void NotificationItem::OnZelDestroy() {
    DisposeRootZelBehaviour::OnZelDestroy();
    if (!mOwnPlace.empty()) Context::Root().ClearData(mOwnPlace);
}

// ---- The movement of the row ----

void NotificationItem::SlideToIndex(int slot) {
    const float y = IndexToPos(slot);
    if (!mIsDismissed && mY.To != y) mY.Start(y);
}

void NotificationItem::FadeTo(float alpha, float seconds) { Object().GetOrAdd<AlphaTween>().PlayTo(alpha, seconds); }

void NotificationItem::OnFrame() {
    const float dt = TimeManager::GetDt();
    mAge += dt;
    if (mIsClosed) return;
    if (mX.IsRunning() || mY.IsRunning()) {
        mX.Time += dt;
        mY.Time += dt;
        Object().SetLocalPosition({mX.Now(), mY.Now(), 0});
    }
    // the chat and the loading screen cover the notices
    const bool isSeen = !doors::Chat::IsOpen() && !doors::Hud::IsLoadingScreenActive();
    if (isSeen && mItem) mItem->SeenFor += dt;
    if (mIsDismissed) {
        if (!mX.IsRunning()) AutoClose();
    } else if (mTimeoutActive && (mIsFading || isSeen)) {
        mActivationTime += dt;
        if (mIsFading) {
            if (mActivationTime > TIME_TO_FADE) AutoClose();
        } else if (mActivationTime > mItem->DisplayDuration() - TIME_TO_FADE) {
            mIsFading = true;
            mActivationTime = 0;
            FadeTo(0, TIME_TO_FADE);
        }
    }
}

// ---- Taps and swipes ----

void NotificationItem::OnBarClick() {
    if (mIsDismissed || mIsClosed || mAge < TIME_SPAWN_PROTECTION_COOLDOWN) return;
    if (std::exchange(mIsFading, false)) FadeTo(1, TIME_TO_SLIDE);
    mTimeoutActive = false;
    mItem->HasBeenRead = true;
    if (mItem->Notice().DismissAfterInteraction) {
        mClicked = true;
        Dismiss();
    } else mItem->OnClickClose();  // in spite of its name, this doesn't close the notice here
}

// Calls `CanDragAway` for its side effect: if the finger moves only a little, the press still counts as a tap.
void NotificationItem::OnStartDrag() { (void)Pointer::Shared().CanDragAway(); }

void NotificationItem::OnDrag() {
    if (mIsDismissed || mIsClosed || mX.IsRunning() || mAge < TIME_SPAWN_PROTECTION_COOLDOWN) return;
    const float push = Pointer::Shared().TotalDrag().x * InterfaceRoot::CurrentUnitsPerPixel();
    if (mWillMinimise) {
        if (mItem->IsMinimised ? push > LEAST_PUSH : push < -LEAST_PUSH) OnMinimise();
    } else if (push < -LEAST_PUSH && CanBeSentAway()) {
        mClicked =
            !mItem->Notice().SwipeToDismiss;  // if this notice can't be removed by a swipe, the swipe counts as a tap
        Dismiss();
    }
}

bool NotificationItem::CanBeSentAway() const {
    const NoticeInit& said = mItem->Notice();
    return (said.DismissAfterInteraction || said.SwipeToDismiss)
        && CheckEventDissmisableConditions() == EventNotificationDissmissBehaviour::Dissmiss;
}

void NotificationItem::DismissByPlayer() {
    if (mIsDismissed || mIsClosed || mAge < TIME_SPAWN_PROTECTION_COOLDOWN) return;
    if (mWillMinimise) OnMinimise();
    else if (CanBeSentAway()) Dismiss();
}

void NotificationItem::OnMinimise() {
    if (mIsFading) return;
    mItem->IsMinimised = !mItem->IsMinimised;
    mX.Start(mItem->IsMinimised ? MIN_SLIDE_X : 0);
}

void NotificationItem::Dismiss() {
    FadeTo(0, TIME_TO_SLIDE);
    mX.Start(mX.Now() + DISMISS_SLIDE_X);
    if (!std::exchange(mIsDismissed, true)) AudioEngine::PlayBank("uinotificationclose");
}

void NotificationItem::AutoClose() {
    mIsClosed = true;
    mItem->HasBeenRead = true;
    if (mClicked) mItem->OnClickClose();
    else mItem->End();
}

}  // namespace qd
