#pragma once
#include "Platform/Device/ChildProgram.h"
#include "Tests/EndToEnd/GameRun.h"

namespace qd {

// Another player's client, or the same player's on another device: a program of its own in the same world. It takes the
// steps that `./play --help` lists.
//
//     OtherClient friend_(game);
//     friend_.Play("name Ada; people friends; picture friends-of-ada");
class OtherClient {
public:
    enum class Whose { ANOTHERS, THE_SAME };
    explicit OtherClient(GameRun& game, Whose whose = Whose::ANOTHERS);  // waits until it plays
    ~OtherClient() { mGame.BeforeFrame = nullptr; }
    // Plays steps while the game here goes on. Returns what the other client has said, such as after "texts".
    std::string Play(std::string_view steps);

    // In the other program: its game has a frame whenever the first one has, and plays what it is told between them.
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
