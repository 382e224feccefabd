#pragma once
#include "Tests/EndToEnd/OtherClient.h"

namespace qd {

struct Ear;

// Plays the steps that `./play --help` lists. Tests use them, too:
//
//     PlayedSteps steps(game);
//     steps.Play("name Ada; other name Ben; say Sector Hello; other reads Hello");
//
// The tables of all steps are in the folder `Steps/`. A new step needs one row there.
class PlayedSteps {
public:
    explicit PlayedSteps(GameRun& game);  // waits until the game is running and can be tapped
    ~PlayedSteps();
    void Play(std::string_view steps);  // stops at the first step that fails

    GameRun& Game() { return mGame; }
    operator GameRun&() { return mGame; }
    // What the screen showed before the last step that did more than look or wait, without texts that have gone since.
    std::string TextsBefore;
    OtherClient& Friend();    // the client of a second player; it is started by the first call
    OtherClient& Twin();      // the same player's client on another device
    std::string TakeHeard();  // returns the sounds that have begun since the last call
private:
    void PlayOne(std::string_view step);
    GameRun& mGame;
    std::unique_ptr<OtherClient> mFriend, mTwin;
    const Ref<Ear> mEar;
};

}  // namespace qd
