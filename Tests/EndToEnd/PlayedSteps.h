#pragma once
#include "Tests/EndToEnd/OtherClient.h"

namespace qd {

struct Ear;

// Plays a game by the steps that `./play --help` lists, also for tests that tell a longer story:
//
//     PlayedSteps steps(game);
//     steps.Play("name Ada; other name Ben; say Sector Hello; other reads Hello");
//
// Their tables lie in `Steps/`; a new step is one row there.
class PlayedSteps {
public:
    explicit PlayedSteps(GameRun& game);  // once it is live and can be touched
    ~PlayedSteps();
    void Play(std::string_view steps);  // up to the first that fails

    GameRun& Game() { return mGame; }
    operator GameRun&() { return mGame; }
    OtherClient& Friend();    // the second player, from the first call on
    OtherClient& Twin();      // the player's other device
    std::string TakeHeard();  // the sounds that have begun since the last time
private:
    void PlayOne(std::string_view step);
    GameRun& mGame;
    std::unique_ptr<OtherClient> mFriend, mTwin;
    const Ref<Ear> mEar;
};

}  // namespace qd
