#include "LocalServer/Base/BaseChange.h"
#include "Platform/Device/Application.h"
#include "Platform/Net/Network.h"
#include "Tests/EndToEnd/Steps/HastyHand.h"
#include "Tests/EndToEnd/Steps/Newcomer.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include <iostream>

namespace qd {
namespace {

void FinishWork(GameRun& game) {
    std::string lines;
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects) {
                object.Work.End = 0;
                if (!object.Work.Tag.empty()) lines += fmt::format("aa,{},{},0\n", object.Id, object.Work.Tag);
            }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    game.Wait(0.2);
    Network::Run([&] { game.Server->FollowWork(); });
    game.Wait(0.8);
}

void BeginDay(GameRun& game) {  // as if today had been yesterday
    game.Server->Change([](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) {
            --player->Base.Today.Day;
            for (auto& [key, value] : player->Base.Find("Missions")->Values)
                if (int day = 0; key.ends_with(".day") && value.Read(day)) value = day - 1;
        }
    });
    Network::Run([&] { game.Server->FollowWork(); });
    game.Wait(0.8);
}

void Pass(GameRun& game, int seconds) {
    const server::Definitions& definitions = game.Server->GetDefinitions();
    std::string lines;
    game.Server->Change([&](server::Rules&, server::World& world) {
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
                change.TellMine(object);
                lines += change.Lines;
            }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    game.Wait(0.2);
    Network::Run([&] { game.Server->FollowWork(); });
    game.Wait(0.5);
}

void Sleep(GameRun& game, double seconds) {
    Application::OnPause.Raise(true);
    game.Time.Advance(seconds);
    Application::OnPause.Raise(false);
}

void ShortenWays(GameRun& game) {
    game.Server->Change([](server::Rules& rules, server::World&) { rules.AreWaysShort = true; });
}

void PlayEvening(GameRun& game, double minutes, int seed, bool Newcomer::* kind) {
    const auto hand = New<Newcomer>(game, seed);
    if (kind) *hand.*kind = true;
    hand->IsTelling = true;
    hand->Play(minutes);
    std::cout << hand->Presses() << " presses\n"
              << hand->Surprises() << hand->Intruders() << hand->Unreadable() << hand->TroublesMet() << std::flush;
}

const PlayedStep TIME_ROWS[] = {
    {"wait SECONDS", "", [](GameRun& game, float seconds) { HastyHand::Shared().Wait(game, seconds); }},
    {"hasty", "a hand presses the purse about once a second while steps wait from now on",
        [](GameRun& game) { HastyHand::Shared().Begin(game); }},
    {"met", "what that hand has met", [](GameRun&) { std::cout << HastyHand::Shared().Tell() << std::endl; }},
    {"pass SECONDS", "of the base's work and mines", Pass},
    {"evening MINUTES SEED", "of a newcomer who presses whatever is next once a second, and whom some of it surprised",
        [](GameRun& game, double minutes, int seed) { PlayEvening(game, minutes, seed, nullptr); }},
    {"led MINUTES SEED", "the same of one who does only what missions ask and what shines",
        [](GameRun& game, double minutes, int seed) { PlayEvening(game, minutes, seed, &Newcomer::IsLed); }},
    {"haste MINUTES SEED",
        "the same of one who is at home there: taps twice, goes back by key, presses what flies about",
        [](GameRun& game, double minutes, int seed) { PlayEvening(game, minutes, seed, &Newcomer::IsAtHome); }},
    {"sleep SECONDS", "the device, or the player looks at another app, while the world goes on", Sleep},
    {"finish", "all that goes on in the base", FinishWork},
    {"near", "fleets are where they shall be at once", ShortenWays},
    {"day", "the next one begins", BeginDay},
};

}  // namespace

const StepTable TIME_STEPS = {"Time", TIME_ROWS};

}  // namespace qd
