#pragma once
#include "Platform/Base/Random.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/EndToEnd/Steps/Troubles.h"

namespace qd {

class MissionsController;

// Somebody who plays for the first time with a mouse and presses about once a second on whatever is next: an answer,
// the bright button, what a lesson's arrow shows, the mission's "Go", now and then something else. Their eye is a
// moment ahead of their finger, so each press that something else has taken than what they had seen there is a
// surprise. Time runs as fast as frames can be made.
class Newcomer : public ZelObject {
public:
    Newcomer(GameRun& game, int seed);
    ~Newcomer() override;
    void Play(double minutes);
    int Presses() const { return mPresses; }
    const std::string& Surprises() const { return mSurprises; }  // a line each
    // What has come by itself at a bad moment, or didn't say why: a line each.
    const std::string& Intruders() const { return mIntruders; }
    bool IsLed = false;  // follows missions and what is highlighted, and lets ships fight by themselves
    // Knows the game: taps twice now and then, goes back by key, and presses what stands and flies about.
    bool IsAtHome = false;
    double Leisure = 1;  // how long they wait between presses
    // Something goes wrong from now on, and for so many seconds there may be nothing to press.
    void BePatient(double seconds) {
        mPatientUntil = std::max(mPatientUntil, Clock::Seconds() + seconds);
        mTroubles->IsDisturbed = true;
    }
    const std::vector<std::string>& MissionsDone() const { return mMissionsDone; }  // with their rewards
    size_t EnoughMissions = std::numeric_limits<size_t>::max();                     // ends their play
    std::string TroublesMet() const { return mTroubles->Text(); }
    // Texts that were cut, too small or covered: a line each.
    const std::string& Unreadable() const { return mUnreadable; }
    bool IsTelling = false;  // prints all presses
private:
    struct Sight {  // what takes a press there
        WeakRef<SceneObject> Part;
        std::string Name, Item;  // `Item`: what a row or a card is about
        bool operator==(const Sight& other) const {
            return Part.Get() == other.Part.Get() && Name == other.Name && Item == other.Item;
        }
    };
    static Sight SeeAt(const Vector2& pixel);
    void SeeBeside();
    void LookAround();
    void LookAtIntruders();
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
    std::string mWish;          // what is next; empty: nothing
    std::string mOpen;          // in front, when they last looked
    bool mIsToastOver = false;  // an open menu
    Vector2 mPixel{};
    Sight mSeen;
    std::vector<Sight> mBeside;  // a little to each side of `mPixel`
    bool mIsSteady = false;      // it has been there all the time since
    double mBest = 0, mBeganAt = 0, mPressedAt = 0, mPatientUntil = 0;
    std::map<std::string, double> mTimes;  // how often something was pressed lately
    int mPresses = 0;
    std::string mSurprises, mIntruders, mUnreadable;
    std::map<std::string, double> mSeenTexts;  // since when
    Ref<Troubles> mTroubles;
    WeakRef<MissionsController> mMissions;
    std::vector<std::string> mMissionsDone;
    bool mIsSecondTap = false;
    double mAskedForBoxAt = -1e9;
    int mTimesBack = 0;  // how often in a row the Back key has done nothing
};

}  // namespace qd
