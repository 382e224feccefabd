#include "Game/Doors/Maps.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Sector/SectorGatewayConnection.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Tests/EndToEnd/Steps/Step.h"

namespace qd {
namespace {

// Finds an object by its id, or by the name that its menu shows.
const ControlledEntity* FindOnMap(std::string_view name) {
    auto* view = dynamic_cast<MetaView*>(ISceneView::Current());
    const auto* object = view
        ? view->ShownController().FindObj<MetaObjectController>([&](const MetaObjectController& each) {
              return each.Id() == name
                  || each.Node().Process("[name]|[typeName]|[title]|[type.name]").find(name) != std::string::npos;
          })
        : nullptr;
    return object ? view->GetEntityFromController(*object) : nullptr;
}

void TapOnMap(GameRun& game, std::string_view name) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    game.Tap(ISceneView::Current()->OnScreen(*entity)->Center());
    game.RunFrames(30);
}

void LookOver(GameRun& game, std::string_view name, float zoom) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    ScrollCamera& scroll = *ISceneView::Current()->GetScrollCamera();
    scroll.SetZoom(zoom);
    scroll.JumpTo(entity->Pos());
    game.RunFrames(20);
}

// Adds fleets all over the visible part of a map, as if its server had sent them.
void GiveSwarm(GameRun& /*game*/, int count) {
    auto* view = dynamic_cast<MetaView*>(ISceneView::Current());
    ASSERT_TRUE(view) << "No map is shown";
    MetaController& map = view->ShownController();
    for (int i = 0; i < count; ++i) {
        const std::string id = fmt::format("{}:{}", map.MapId(), 50000 + i);
        const Vector2 pixel(static_cast<float>(Screen::Width() * (i % 25)) / 25,
            static_cast<float>(Screen::Height() * (i / 25 % 20)) / 20);
        const Vector2 place = view->ScreenToGamePos(pixel, view->GameCamera());
        for (const std::string& line :
            {fmt::format("t,{},FleetIVRA03", id), fmt::format("ac,{},1,{},0,{},FLT_01", id, 50000 + i, map.MapId()),
                fmt::format("an,{},none,1,Scout,1,0:0,0,", id), fmt::format("av,{},1,0,0,0,1", id),
                fmt::format(
                    "m,{},{:.0f},{:.0f},{:.0f},{:.0f},0,100000,0", id, place.x, place.y, place.x + 300, place.y),
                fmt::format("end,{}", id)})
            map.Dispatch(Split(line, ','));
    }
}

// Drags the pin of the chat onto an object, as a player does to show it to others.
void ShareInTalk(GameRun& game, std::string_view name) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    constexpr int FRAMES = 10;
    const Vector2 from = MiddleOf("Bottom/Pin");
    // asked again, since the object may be moving
    const auto place = [&] { return ISceneView::Current()->OnScreen(*entity)->Center(); };
    Input::Shared().PressFinger(1, from);
    game.RunFrames(2);
    for (int i = 1; i <= FRAMES; ++i)
        Input::Shared().MoveFinger(1, mix(from, place(), static_cast<float>(i) / FRAMES)), game.RunFrames(1);
    Input::Shared().ReleaseFinger(1, place());
    game.RunFrames(20);
}

// Opens a map, or the base for -1.
void Leave(int map) { map < 0 ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(map, nullptr); }

// Opens a map and waits until it can be tapped.
void Go(GameRun& game, int map) {
    Leave(map);
    EXPECT_TRUE(game.RunUntil([&] {
        return doors::Views::CurrentMapId() == map && !doors::Views::ChangeViewPending()
            && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
}

void MoveBase(GameRun& game, std::string_view player, int planet) {
    doors::RootView::BaseComms()->Relocate(player, ToText(planet));
    EXPECT_TRUE(game.RunUntil([&] { return doors::Maps::HomePlanet() == planet; }));
}

// Sends a line as if it came from the server. Its second word can also name an object on another map, such as "101:7".
void Dispatch(GameRun& /*game*/, std::string_view line) {
    const std::vector<std::string_view> words = Split(line, ',');
    const size_t end = words.size() > 1 ? words[1].find(':') : std::string_view::npos;
    int map = 0;
    const bool isTold = end != std::string_view::npos && FromText(words[1].substr(0, end), map);
    if (!isTold || !doors::Maps::Find(map)) map = doors::Views::CurrentMapId();
    doors::RootView::SectorComms()->OnLine(words, map);
}

const PlayedStep MAP_ROWS[] = {
    {"go MAP", "shows a map and waits for it: 101 is the home planet, 100 its sector, -1 the base", Go},
    {"map MAP", "the same without waiting", [](GameRun&, int map) { Leave(map); }},
    {"on MAP", "waits until that map is shown, without going there",
        [](GameRun& game, int map) {
            EXPECT_TRUE(game.RunUntil([&] { return doors::Views::CurrentMapId() == map; }));
        }},
    {"object NAME…", "taps an object on the map", TapOnMap},
    {"show-object NAME ZOOM", "moves the camera to an object; ZOOM goes from 0, the closest, to 1", LookOver},
    {"share NAME…", "drags the chat's pin onto an object", ShareInTalk},
    {"more-fleets COUNT", "adds so many fleets to this map", GiveSwarm},
    {"tell-map LINE…", "sends the client a line of the map's server; the first one of `more-fleets` is MAP:50000",
        Dispatch},
    {"launch FLEET", "launches a fleet to the planet's map; 60 is the first fleet",
        [](GameRun&, const std::string& fleet) { doors::RootView::BaseComms()->Launch(fleet); }},
    {"move-base PLAYER PLANET", "moves the base to that planet, next to that player; 1001 is the first player, at 101",
        MoveBase},
};

}  // namespace

const StepTable MAP_STEPS = {"Maps", MAP_ROWS};

}  // namespace qd
