#include "Tests/EndToEnd/LongestFrames.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/ModuleDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ShipDialogs.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Tests/EndToEnd/GameRun.h"
#include <gtest/gtest.h>
#include <iostream>

namespace qd {
namespace {

constexpr int HOME_BASE = -1, HOME_PLANET = 101, HOME_SECTOR = 100;

void GoOn(GameRun& game, double seconds) { game.Wait(seconds); }

void GoTo(GameRun& game, int map) {
    map == HOME_BASE ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(map, nullptr);
    const auto isThere = [&] {
        return doors::Views::CurrentMapId() == map && !doors::Views::ChangeViewPending()
            && !doors::Hud::IsLoadingScreenActive();
    };
    EXPECT_TRUE(game.RunUntil(isThere)) << game.Log.Lines();
    GoOn(game, 1);
}

// Sends the first fleet that is at home into a battle.
void Fight(GameRun& game) {
    for (const char* fleet : {"60", "61", "62"}) {
        doors::RootView::BaseComms()->Command(fleet, "fight,FLT_05");
        if (game.RunUntil([] { return CombatView::Current() != nullptr; }, 5)) break;
    }
    game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); });
    GoOn(game, 5);
    doors::Views::LeaveBattle();
    GoOn(game, 3);
    GoTo(game, HOME_BASE);
}

template <class T> void Open(GameRun& game) {
    OpenDialog<T>();
    GoOn(game, 1.5);
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    GoOn(game, 0.5);
}

struct Deed {
    std::string_view Name;
    void (*Do)(GameRun& game);
};

constexpr Deed DEEDS[] = {
    {"to the planet", [](GameRun& game) { GoTo(game, HOME_PLANET); }},
    {"to the sector", [](GameRun& game) { GoTo(game, HOME_SECTOR); }},
    {"to the base", [](GameRun& game) { GoTo(game, HOME_BASE); }},
    {"a battle, and back", &Fight},
    {"buildings", &Open<ConstructInitData>},
    {"ship factory", &Open<EditNewShipInitData>},
    {"fleets", &Open<FleetManagerInitData>},
    {"blueprints", &Open<BlueprintsInitData>},
    {"missions", &Open<MissionHubInitData>},
    {"star chart", &Open<StarChartInitData>},
    {"store", &Open<CoinStoreInitData>},
    {"rankings", &Open<LeaderboardInitData>},
    {"people", &Open<PeopleInitData>},
    {"player", &Open<PlayerSettingsInitData>},
};

// Plays at random: changes the view, opens dialogs, drags, zooms and taps.
void PlayHastily(GameRun& game, double minutes) {
    Random random(7);
    const auto pixel = [&] { return Vector2(random.Range(0, Screen::Width()), random.Range(0, Screen::Height())); };
    for (const double end = Clock::Seconds() + minutes * 60; Clock::Seconds() < end;) {
        const int what = random.Range(0, 40);
        if (what < static_cast<int>(std::size(DEEDS))) DEEDS[what].Do(game);
        else if (what < 25) game.Drag(pixel(), pixel());
        else if (what < 30) Input::Shared().TurnWheel(random.Range(-3.0f, 3.0f));
        else game.Tap(pixel());
        GoOn(game, 0.5);
        if (CombatView::Current()) doors::Views::LeaveBattle();
        if (random.Range(0, 4) == 0) UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    }
}

}  // namespace

void TellLongestFrames(GameRun& game, float minutes) {
    std::cout << fmt::format("{:24}{:>10}{:>10}   ms of the main thread\n", "longest frame", "first", "second");
    for (const Deed& deed : DEEDS) {
        std::cout << fmt::format("{:24}", deed.Name);
        for (int time = 0; time < 2; ++time) {
            // Goes back first, or this change of view would already be done.
            if (time == 1 && &deed < &DEEDS[3]) GoTo(game, deed.Name == "to the base" ? HOME_PLANET : HOME_BASE);
            game.TakePace();
            deed.Do(game);
            std::cout << fmt::format("{:>10.1f}", game.TakePace().Longest) << std::flush;
        }
        std::cout << std::endl;
    }
    if (minutes <= 0) return;
    PlayHastily(game, minutes);
    const GameRun::Pace pace = game.TakePace();
    std::cout << fmt::format("{:24}{:>10.1f}{:>10}   in {} frames\n", fmt::format("{} minutes of play", minutes),
        pace.Longest, "", pace.Frames);
}

}  // namespace qd
