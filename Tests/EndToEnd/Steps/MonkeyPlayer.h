#pragma once
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/Steps/Troubles.h"

namespace qd {

class MissionsController;

// Plays by chance, to find faults: about once a second it looks for the next likely thing, such as an answer, a bright
// button, what a lesson's arrow shows, or the mission's "Go", and presses it a third of a second later, as people do.
// Time runs as fast as frames can be made.
class MonkeyPlayer : public ZelObject {
public:
    MonkeyPlayer(GameRun& game, int seed);
    ~MonkeyPlayer() override;
    void Play(double minutes);
    int Presses() const { return mPresses; }
    // Presses that something took which hadn't been there when the monkey looked: a line each.
    const std::string& MisdirectedPresses() const { return mMisdirectedPresses; }
    // What opened by itself without saying why, or over a menu that was in use: a line each.
    const std::string& BadPopups() const { return mBadPopups; }
    bool IsLed = false;  // does only what missions ask and what is highlighted, and lets ships fight by themselves
    // Plays as an experienced player: taps twice now and then, uses the Back key, and presses buildings and fleets.
    bool IsFast = false;
    double PauseFactor = 1;  // 2: the pauses between presses are twice as long
    // Errors in the log are expected from now on. For so many seconds it is no fault if there is nothing to press.
    void AllowDelay(double seconds) {
        mDelayAllowedUntil = std::max(mDelayAllowedUntil, Clock::Seconds() + seconds);
        mTroubles->IsDisturbed = true;
    }
    const std::vector<std::string>& MissionsDone() const { return mMissionsDone; }  // with their rewards
    size_t EnoughMissions = std::numeric_limits<size_t>::max();                     // `Play` ends after so many
    std::string TroublesMet() const { return mTroubles->Text(); }
    // Texts that were cut, too small or covered: a line each.
    const std::string& Unreadable() const { return mUnreadable; }
    bool IsTelling = false;  // prints all presses
private:
    struct Sight {  // what would take a press at some pixel
        WeakRef<SceneObject> Part;
        std::string Name, Item;  // `Item`: what a row or a card is about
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
    std::string mWish;          // what to press next; empty: nothing
    std::string mOpen;          // what was in front at the last look
    bool mIsToastOver = false;  // an open menu
    Vector2 mPixel{};
    Sight mSeen;
    std::vector<Sight> mBeside;  // a little to each side of `mPixel`
    bool mIsSteady = false;      // `mSeen` has been at `mPixel` ever since
    double mBest = 0, mBeganAt = 0, mPressedAt = 0, mDelayAllowedUntil = 0;
    std::map<std::string, double> mTimes;  // how often something was pressed lately
    int mPresses = 0;
    std::string mMisdirectedPresses, mBadPopups, mUnreadable;
    std::map<std::string, double> mSeenTexts;  // since when
    Ref<Troubles> mTroubles;
    WeakRef<MissionsController> mMissions;
    std::vector<std::string> mMissionsDone;
    bool mIsSecondTap = false;
    double mAskedForBoxAt = -1e9;
    int mTimesBack = 0;  // how often in a row the Back key has done nothing
};

}  // namespace qd
