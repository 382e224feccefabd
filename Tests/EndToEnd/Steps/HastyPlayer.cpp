#include "Tests/EndToEnd/Steps/HastyPlayer.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <iostream>

namespace qd {

static constexpr double NEW = 0.5;  // seconds; a dialog that is older has been noticed

static std::string Speech() {
    const Context* said = Context::Root().Exists("dialog.tut");
    const DialogPackage* shown = UIManager::Inst().GetDialogPackageWithTag("conversation");
    if (!said || !shown || !shown->IsVisible() || said->GetValueOrElse("enableBtn", 0) != 1) return "";
    return "speech " + said->GetValueOrElse("left.text", "") + said->GetValueOrElse("right.text", "");
}

static std::string Front() {
    if (const std::string tag = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag(); !tag.empty()) return tag;
    if (const std::string speech = Speech(); !speech.empty()) return speech;
    return KindOf(doors::RootView::CurrentViewType()).Display == DisplayMode::BATTLE ? "battle" : "";
}

HastyPlayer& HastyPlayer::Shared() {
    static const Ref<HastyPlayer> shared = New<HastyPlayer>();
    return *shared;
}

void HastyPlayer::Begin(GameRun& game) {
    mIsOn = true;
    mPresses = mMet = mTaken = 0;
    mPressedAt = mSkippedAt = mSince = Clock::Seconds();
    game.Scene->During(FramePhase::FRAME_END).Add<&HastyPlayer::Look>(this);
    Pointer::Shared().OnPressed.Add<&HastyPlayer::ResponseOnPress>(this);
}

void HastyPlayer::End() {
    mIsOn = false;
    Pointer::Shared().OnPressed.Remove<&HastyPlayer::ResponseOnPress>(this);
}

void HastyPlayer::Wait(GameRun& game, double seconds) {
    const double end = Clock::Seconds() + seconds;
    while (mIsOn && Clock::Seconds() < end) {
        const double next = std::max(mPressedAt, mSkippedAt) + 0.7 + 0.1 * mRandom.Range(0, 9);
        game.RunUntil([&] { return Clock::Seconds() >= std::min(next, end); }, seconds);
        if (Clock::Seconds() >= end) return;
        // the player stops tapping to read a dialog
        const bool isRead = !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty() && Age() > NEW;
        if (isRead) mSkippedAt = Clock::Seconds();
        else game.Tap(PixelAt(560, 28));
    }
    game.RunUntil([&] { return Clock::Seconds() >= end; }, seconds);
}

std::string HastyPlayer::Tell() const {
    return fmt::format("{} presses, {} met something new, {} were taken by it", mPresses, mMet, mTaken);
}

double HastyPlayer::Age() const { return Clock::Seconds() - mSince; }

void HastyPlayer::Look() {
    const std::string front = Front();
    if (!mAsked.empty() && Clock::Seconds() > mPressedAt + 0.3) {
        const bool isTaken = mIsHit || (mAsked.starts_with("speech") && front != mAsked);
        mTaken += isTaken;
        std::cout << fmt::format("! {:.2f} s old: {}{}", mAskedAge, mAsked, isTaken ? ", taken" : "") << std::endl;
        mAsked.clear();
    }
    if (front == mFront) return;
    mFront = front;
    mSince = Clock::Seconds();
    mIsOwn = mSince < mPressedAt + NEW;
}

void HastyPlayer::ResponseOnPress(bool isDown) {
    if (!isDown) return;
    ++mPresses;
    if (!mFront.empty() && !mIsOwn && Age() < NEW && mAsked.empty()) {
        ++mMet;
        mAsked = mFront;
        mAskedAge = Age();
        const DialogPackage* dialog = UIManager::Inst().GetDialogPackageWithTag(mFront);
        const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
        mIsHit = dialog && dialog->Dialog() && hit && hit->IsInSubtreeOf(dialog->Dialog()->Object());
    }
    mPressedAt = Clock::Seconds();
}

}  // namespace qd
