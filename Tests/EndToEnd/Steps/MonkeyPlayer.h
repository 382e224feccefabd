#pragma once
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/Steps/PlayFaults.h"

namespace qd {

class MissionsController;

// Plays at random to find faults. About once a second, it chooses something likely: an answer, a highlighted button, a
// widget to which a lesson points, or a mission's button "Go". It presses that a third of a second later, as people do.
// The game runs as fast as possible.
class MonkeyPlayer : public ZelObject {
public:
    MonkeyPlayer(GameRun& game, int seed);
    ~MonkeyPlayer() override;
    void Play(double minutes);
    int Presses() const { return mPresses; }
    // Presses that have hit something else than what was there when the monkey decided to press. One on each line.
    const std::string& MisdirectedPresses() const { return mMisdirectedPresses; }
    // Dialogs that have opened without a visible reason, or over a menu in use. One on each line.
    const std::string& BadPopups() const { return mBadPopups; }
    bool IsLed = false;  // only follows missions and highlighted buttons, and lets ships fight by themselves
    // Plays like an experienced player: sometimes taps twice, uses the Back key, and taps buildings and fleets.
    bool IsFast = false;
    double PauseFactor = 1;  // 2 makes the pauses between presses twice as long
    // From now on, errors in the log don't count as faults. For this many seconds, neither does a screen on which
    // nothing can be pressed.
    void AllowDelay(double seconds) {
        mDelayAllowedUntil = std::max(mDelayAllowedUntil, Clock::Seconds() + seconds);
        mFaults->IsDisturbed = true;
    }
    // missions whose rewards were collected
    const std::vector<std::string>& MissionsDone() const { return mMissionsDone; }
    size_t EnoughMissions = std::numeric_limits<size_t>::max();  // `Play` ends when so many missions are done
    std::string FaultsFound() const { return mFaults->Text(); }
    // Texts that were cut off, too small or covered. One on each line.
    const std::string& Unreadable() const { return mUnreadable; }
    bool IsTelling = false;  // whether to print all presses
private:
    struct Sight {  // what would receive a press at a certain pixel
        WeakRef<SceneObject> Part;
        std::string Name, Item;  // `Item` is what a row or a card shows
        bool operator==(const Sight& other) const {
            return Part.Get() == other.Part.Get() && Name == other.Name && Item == other.Item;
        }
    };
    static Sight SeeAt(const Vector2& pixel);
    void SeeBeside();
    void LookAround();
    void LookAtPopups();
    void LookAtButtons(const SceneObject& place);
    void Consider(const std::string& what, const Vector2& pixel, double weight);
    void LookAtTexts();
    void Tell(std::string& list, const std::string& what);
    void ResponseOnPress(bool isDown);
    void ResponseOnClick(SceneObject* clicked);
    void LookAtThings();
    void FollowMissions();
    void ResponseOnReward(std::string_view mission);
    void Click();
    void Tap();
    void GoBack();
    void Wait(double seconds);
    std::string Time() const;

    GameRun& mGame;
    Random mRandom;
    std::string mWish;          // what to press next; empty for nothing
    std::string mOpen;          // the front dialog or menu when the monkey last looked
    bool mIsToastOver = false;  // whether a notice covers an open menu
    Vector2 mPixel{};
    Sight mSeen;
    std::vector<Sight> mBeside;  // the same for a few pixels beside `mPixel`
    bool mIsSteady = false;      // whether `mSeen` has been at `mPixel` all the time since
    double mBest = 0, mBeganAt = 0, mPressedAt = 0, mDelayAllowedUntil = 0;
    std::map<std::string, double> mTimes;  // how often each thing was pressed recently
    int mPresses = 0;
    std::string mMisdirectedPresses, mBadPopups, mUnreadable;
    std::map<std::string, double> mSeenTexts;  // the time when each text was first seen
    Ref<PlayFaults> mFaults;
    WeakRef<MissionsController> mMissions;
    std::vector<std::string> mMissionsDone;
    bool mIsSecondTap = false;
    double mAskedForBoxAt = -1e9;
    int mTimesBack = 0;  // how many times in a row the Back key had no effect
};

}  // namespace qd
