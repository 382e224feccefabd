#pragma once
#include "Platform/Device/ChildProgram.h"
#include "Tests/EndToEnd/GameRun.h"

namespace qd {

// The client of a second player, or the same player's client on another device. It runs in a process of its own,
// connected to the same server. It plays the steps that `./play --help` lists.
//
//     OtherClient friend_(game);
//     friend_.Play("name Ada; people friends; picture friends-of-ada");
class OtherClient {
public:
    enum class Whose { ANOTHERS, THE_SAME };
    explicit OtherClient(GameRun& game, Whose whose = Whose::ANOTHERS);  // waits until the other client is running
    ~OtherClient() { mGame.BeforeFrame = nullptr; }
    // Plays steps in the other client, while this game goes on. Returns what the steps have printed, for example after
    // "texts".
    std::string Play(std::string_view steps);

    // These run in the other client's process. `Follow` lets its game run a frame whenever the first game does. `Obey`
    // plays the steps that it receives between two frames.
    static void Follow(GameRun& game);
    static void Obey(GameRun& game, const std::function<void(std::string_view steps)>& play);
private:
    void Tell(std::string_view line);
    void Hear();
    GameRun& mGame;
    std::unique_ptr<ChildProgram> mProgram;
    std::string mSaid;
};

}  // namespace qd
