#include "LocalServer/Base/BaseChange.h"
#include "Platform/Device/Application.h"
#include "Platform/Net/Network.h"
#include "Tests/EndToEnd/Steps/HastyPlayer.h"
#include "Tests/EndToEnd/Steps/MonkeyPlayer.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <iostream>

namespace qd {
namespace {

void FinishWork(GameRun& game) {
    std::string lines;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects) {
                object.Work.End = 0;
                if (!object.Work.Tag.empty()) lines += fmt::format("aa,{},{},0\n", object.Id, object.Work.Tag);
            }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    game.Wait(0.2);
    Network::Run([&] { game.Server->RunDueWork(); });
    game.Wait(0.8);
}

void BeginDay(GameRun& game) {  // moves all dates back by a day
    game.Server->Change([](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) {
            --player->Base.Today.Day;
            for (auto& [key, value] : player->Base.Find("Missions")->Values)
                if (int day = 0; key.ends_with(".day") && value.Read(day)) value = day - 1;
        }
    });
    Network::Run([&] { game.Server->RunDueWork(); });
    game.Wait(0.8);
}

void Pass(GameRun& game, int seconds) {
    const server::Definitions& definitions = game.Server->GetDefinitions();
    std::string lines;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects) {
                if (object.Work.End) object.Work.End -= seconds * 1000;
                if (!object.Work.Tag.empty())
                    lines += object.Work.End > Clock::UnixMilliseconds()
                        ? server::ActivityLines(object)
                        : fmt::format("aa,{},{},0\n", object.Id, object.Work.Tag);
                if (!object.Since) continue;
                object.Since -= seconds * 1000;
                server::BaseChange change(player->Base, definitions);
                change.SendMineState(object);
                lines += change.Lines;
            }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    game.Wait(0.2);
    Network::Run([&] { game.Server->RunDueWork(); });
    game.Wait(0.5);
}

void Sleep(GameRun& game, double seconds) {
    Application::OnPause.Raise(true);
    game.Time.Advance(seconds);
    Application::OnPause.Raise(false);
}

void ShortenWays(GameRun& game) {
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.AreFlightsInstant = true; });
}

void PlayMonkey(GameRun& game, double minutes, int seed, bool MonkeyPlayer::* kind) {
    const auto monkey = New<MonkeyPlayer>(game, seed);
    if (kind) *monkey.*kind = true;
    monkey->IsTelling = true;
    monkey->Play(minutes);
    std::cout << monkey->Presses() << " presses\n"
              << monkey->MisdirectedPresses() << monkey->BadPopups() << monkey->Unreadable() << monkey->FaultsFound()
              << std::flush;
}

const PlayedStep TIME_ROWS[] = {
    {"wait SECONDS", "lets the game run for so long",
        [](GameRun& game, float seconds) { HastyPlayer::Shared().Wait(game, seconds); }},
    {"keep-tapping", "from now on taps the purse about once a second during each `wait`",
        [](GameRun& game) { HastyPlayer::Shared().Begin(game); }},
    {"print-taps", "prints which of those taps hit something that had only just opened by itself",
        [](GameRun&) { std::cout << HastyPlayer::Shared().Tell() << std::endl; }},
    {"pass SECONDS", "continues the base's work and mines as if so much time had passed", Pass},
    {"monkey MINUTES SEED",
        "plays by chance as a new player: presses something likely once a second; prints the presses and the faults",
        [](GameRun& game, double minutes, int seed) { PlayMonkey(game, minutes, seed, nullptr); }},
    {"monkey-led MINUTES SEED", "the same, but does only what missions ask and what is highlighted",
        [](GameRun& game, double minutes, int seed) { PlayMonkey(game, minutes, seed, &MonkeyPlayer::IsLed); }},
    {"monkey-fast MINUTES SEED",
        "the same as an experienced player, with double taps, the Back key, and taps on buildings and fleets",
        [](GameRun& game, double minutes, int seed) { PlayMonkey(game, minutes, seed, &MonkeyPlayer::IsFast); }},
    {"sleep SECONDS", "pauses the app, as a sleeping device does, while the server goes on", Sleep},
    {"finish", "finishes all work in the base", FinishWork},
    {"fast-fleets", "from now on fleets arrive at once", ShortenWays},
    {"next-day", "begins the next day", BeginDay},
};

}  // namespace

const StepTable TIME_STEPS = {"Time", TIME_ROWS};

}  // namespace qd
