#include "Game/Doors/Hud.h"
#include "Game/Doors/Session.h"
#include "Platform/Device/Phone.h"
#include "Platform/Device/Scenario.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <filesystem>

namespace qd {
namespace {

void AwaitLive(GameRun& game) {
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
}

void TellPlayer(GameRun& game, std::string_view line) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        game.Server->TellPlayer(*world.Players().front(), fmt::format("{}\n", line));
    });
}

void Tell(GameRun& game, std::string_view line) {
    game.Server->ForPlayers(
        [line = fmt::format("{}\n", line)](server::GatewaySession& session) { session.SendLines(line); });
}

void FallSilent(GameRun& game) {
    game.Server->Change([](server::Rules& rules, server::World&) { rules.IsSilent = true; });
}

void MoveAway(GameRun& game, double seconds) {
    game.Server->Change([=](server::Rules& rules, server::World&) { rules.Distance = seconds; });
}

void IgnoreCommand(GameRun& game, std::string_view command) {
    game.Server->Change([&](server::Rules& rules, server::World&) { rules.Unanswered = command; });
}

void RepeatAnswers(GameRun& game, std::string_view state) {
    game.Server->Change([&](server::Rules& rules, server::World&) { rules.RepeatsAnswers = state == "on"; });
}

void Cut(GameRun& game) {
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
}

// `why`: a code of the gateway's, such as SUSPENDED, or "update" or "maintenance", which shut out everybody.
void ShutOut(GameRun& game, std::string_view why) {
    if (why == "update")
        return game.Server->ForPlayers([](server::GatewaySession& session) { session.SendBroadcast(2, "v9.v0"); });
    game.Server->Change([&](server::Rules& rules, server::World&) {
        if (why == "maintenance") rules.MaintenanceAt = Clock::UnixMilliseconds() - 60'000;
        else rules.LoginAnswer = why;
    });
    doors::Session::ReloadGame("Shut out");
    game.RunFrames(2);
    EXPECT_NE(game.Run(), "live");
}

// Puts a folder in the place of the server's file, which then can't be written.
void FillDisk(GameRun& game, std::string_view state) {
    ASSERT_FALSE(game.Server->WebFolder().empty()) << "this server keeps nothing";
    const std::filesystem::path file = std::filesystem::path(game.Server->WebFolder()).parent_path() / "players.json";
    game.Server->Change([](server::Rules&, server::World& world) { world.FinishSaving(); });
    std::filesystem::remove(file);
    if (state == "full") std::filesystem::create_directory(file);
}

void AnswerRequest(GameRun& game, std::string_view name, std::string_view answer) {
    game.Server->Change([&](server::Rules& rules, server::World&) {
        if (answer == "usual") return (void)rules.Requests.erase(std::string(name));
        rules.Requests[std::string(name)] = answer == "refused" ? std::nullopt : std::optional<std::string>(answer);
    });
}

// What the game asks only at its start changes with its next start.
void SetDevice(GameRun&, std::string_view name, std::string_view outcome) {
    EXPECT_TRUE(Scenario::Set(name, outcome)) << "`./run --help` lists these switches";
}

const PlayedStep SERVER_ROWS[] = {
    {"broadcast TEXT…", "a word of its makers to everybody",
        [](GameRun& game, std::string_view text) {
            game.Server->ForPlayers(
                [text = std::string(text)](server::GatewaySession& session) { session.SendBroadcast(1, text); });
        }},
    {"join", "the base anew, as after a reload", [](GameRun& game) { game.JoinAnew(); }},
    {"away", "comes back after a raid and other news", [](GameRun& game) { game.ComeBack(); }},
    {"live", "waits until a new session is there", AwaitLive},
    {"tell LINE…", "as the base's server would: v,100,nrs,1000", Tell},
    {"base LINE…", "the same as a change of the base, which who is away reads later", TellPlayer},
    {"silence", "it answers no more", FallSilent},
    {"unanswered COMMAND…", "of the base, such as \"vb\"; none: it answers all", IgnoreCommand},
    {"service NAME ANSWER…", "of the account services from now on, such as get_googleskus; refused; usual",
        AnswerRequest},
    {"device SWITCH OUTCOME…", "of the player's, as by ./run: \"device signin.google ok\"", SetDevice},
    {"distance SECONDS", "until an answer is there, from now on: 0.3 is everyday, 14 a train's tunnel", MoveAway},
    {"disk STATE", "full: nothing can be saved, so it waits; free", FillDisk},
    {"echo STATE", "on: each of its answers comes twice; off", RepeatAnswers},
    {"cut", "its connections break", Cut},
    {"restart", "it ends and begins anew, with what it has kept", [](GameRun& game) { game.RestartServer(); }},
    {"link PLACE…", "the player follows one into the game: launch=itemmarket&category=skins",
        [](GameRun&, std::string_view place) { Phone::Post("HandleDeepLink", std::string(place)); }},
    {"shut WHY…", "the player out: SUSPENDED, maintenance, update", ShutOut},
};

}  // namespace

const StepTable SERVER_STEPS = {"The server", SERVER_ROWS};

}  // namespace qd
