#pragma once
#include "Tests/EndToEnd/OtherClient.h"

namespace qd {

struct Ear;

// Plays a game by the steps of `PLAY=help`, also for tests that tell a longer story:
//
//     PlayedSteps steps(game);
//     steps.Play("name Ada; other name Ben; say Sector Hello; other reads Hello");
class PlayedSteps {
public:
    explicit PlayedSteps(GameRun& game);  // once it is live and can be touched
    ~PlayedSteps();
    void Play(std::string_view steps);  // up to the first that fails
private:
    void PlayOne(std::string_view step);
    GameRun& mGame;
    std::unique_ptr<OtherClient> mFriend;  // the second player, from the first "other" on
    const Ref<Ear> mEar;
};

}  // namespace qd
