#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Doors/RootView.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Views/Base/BaseView.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Random.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Input/Input.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include "Tests/LocalServer/Beginner.h"
#include <iostream>

namespace qd {
namespace {

void Give(GameRun& game, std::string_view type, int count) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects)
                for (auto& [key, value] : object.Values)
                    if (object.Type == type && key == "cur") {
                        value = count;
                        game.Server->ForPlayers([line = fmt::format("i,{},cur,{}\n", object.Id, count)](
                                                    server::GatewaySession& session) { session.SendLines(line); });
                    }
    });
}

void Grant(GameRun& game, std::string_view type, int count) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        server::Player& player = *world.Players().front();
        server::BaseChange base(player.Base, game.Server->GetDefinitions());
        base.Grant(type, count);
        game.Server->TellPlayer(player, base.Lines);
    });
}

void LookAt(GameRun& game, std::string_view building, float zoom) {
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    const auto* module = doors::RootView::Base()->FindObj<ObjectController>(building);
    ASSERT_TRUE(view && module && view->GetEntityFromController(*module)) << building;
    view->ScrollToBaseObject(*view->GetEntityFromController(*module), 0);
    view->GetScrollCamera()->SetZoom(zoom);
    game.RunFrames(20);
}

void Carry(GameRun& game, std::string_view building, float x, float y) {
    auto* view = dynamic_cast<BaseView*>(ISceneView::Current());
    const auto* controller = doors::RootView::Base()->FindObj<ModuleController>(building);
    const auto* module = view && controller ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*controller))
                                            : nullptr;
    ASSERT_TRUE(module) << building;
    const auto pixel = [&](const Vector2& place) {
        return Vector2(view->GetScrollCamera()->GameCamera()->WorldToScreen({place, 0}));
    };
    const Vector2 from = pixel(module->Area().Center()),
                  to = from + pixel(view->Iso().cartGridToIsoCellCenter({x, y}))
        - pixel(view->Iso().cartGridToIsoCellCenter(controller->GridPos()));
    Input::Shared().PressFinger(1, from);
    ASSERT_TRUE(game.RunUntil([&] { return module->IsMoving(); }));
    for (int i = 1; i <= 20; ++i)
        Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / 20)), game.RunFrames(1);
    game.Picture("carried");
    Input::Shared().ReleaseFinger(1, to);
    game.RunFrames(1);
}

void BeginLessons(GameRun& game) {
    game.Server->Change([](server::ServerOptions& options, server::World&) { options.HasLessons = true; });
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Lessons().Begin(); });
}

void ShowPurse(GameRun& game) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (const server::BaseObject& object : player->Base.Objects)
                for (const auto& [key, value] : object.Values)
                    if (int count = 0; (key == "cur" || key == "count") && value.Read(count) && count > 0)
                        std::cout << object.Type << ' ' << count << "  ";
    });
    std::cout << std::endl;
}

void PlayUntilMission(GameRun& game, std::string_view missions) {
    const std::vector<std::string_view> wanted = Split(missions, ' ');
    const server::Definitions& definitions = game.Server->GetDefinitions();
    const server::BaseRules rules(definitions);
    const auto state = [](server::Base& base, const std::string& id) {
        return std::string(server::TextIn(base.Find("Missions")->Values, id + ".state"));
    };
    const auto isThere = [&](server::Base& base) {
        return std::ranges::none_of(wanted, [&](std::string_view id) { return state(base, std::string(id)).empty(); });
    };
    const auto play = [&](server::Base& base) {
        for (server::BaseObject& object : base.Objects) {
            object.Work.End = 0;
            if (const int room = server::NumberIn(object.Values, "max"); room > 0)
                for (auto& [key, value] : object.Values)
                    if (key == "cur") value = room;
        }
        int64_t next = 0;
        rules.Finish(base, next);
        for (const server::Mission& mission : definitions.Missions()) {
            if (isThere(base)) return;
            if (std::ranges::find(wanted, mission.Id) != wanted.end()) continue;
            if (const std::string now = state(base, mission.Id); now == "visible" || now == "read")
                AttemptToHave(
                    mission.Type, base, definitions, [&](std::string_view line) { return rules.Run(base, line); });
            if (state(base, mission.Id) == "complete") rules.Run(base, "c 17 cl," + mission.Id + ",1");
            // opens these boxes now, since their dialogs would disturb the next steps
            for (const char* type : {"BOX_MISS_01", "BOX_LEVEL_01"})
                if (const server::BaseObject* box = base.Find(type)) rules.Run(base, "cab " + ToText(box->Id));
        }
    };
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        // boxes contain random items, and these decide which other missions are already complete
        Random::Shared().SetSeed(1);
        for (const auto& player : world.Players())
            for (int i = 0; i < 1000 && !isThere(player->Base); ++i) play(player->Base);
    });
    game.JoinAnew();
}

void Have(GameRun& game, std::string_view prefix, int count) {
    std::vector<std::string> types;
    if (const Context* objects = Context::Root().Exists("objects"))
        for (const std::string_view key : objects->Keys())
            if (key.starts_with(prefix)) types.emplace_back(key);
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            for (const std::string& type : types) {
                std::erase_if(player->Base.Types, [&](const auto& entry) { return entry.first == type; });
                if (type.starts_with("BLU_"))  // the pieces of the blueprint
                    server::BaseChange(player->Base, game.Server->GetDefinitions()).Grant(type, count);
                else player->Base.Types.emplace_back(type, server::Properties{{"cur", count}});
            }
    });
    game.JoinAnew();
}

void GiveBridge(GameRun& game, int level) {
    ASSERT_TRUE(level >= 1 && level <= 6) << "there is no bridge of level " << level;
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players())
            if (server::BaseObject* bridge = player->Base.Find(Start::BRIDGE))
                bridge->Type = fmt::format("MOD_REB_POP_{:02}", level);
    });
    game.JoinAnew();
}

void GiveLevel(GameRun& game, int level) {
    game.Server->Change([&](server::ServerOptions&, server::World& world) {
        for (const auto& player : world.Players()) {
            server::BaseChange base(player->Base, game.Server->GetDefinitions());
            base.Set(*player->Base.Find("PlayerInfo"), "playerLevel", level);
            game.Server->TellPlayer(*player, base.Lines);
        }
    });
}

void Rename(GameRun& game, std::string_view name) {
    doors::RootView::BaseComms()->ChangePlayerName(name);
    game.Wait(0.5);
}

const PlayedStep BASE_ROWS[] = {
    {"building ID", "taps a building", [](GameRun& game, std::string_view id) { game.TapBuilding(id); }},
    {"button KIND", "presses a button of the open menu, such as Upgrade",
        [](GameRun& game, std::string_view kind) { game.PressMenu(kind); }},
    {"carry BUILDING X Y", "drags a building to that cell", Carry},
    {"show-building ID ZOOM", "moves the camera to a building; ZOOM goes from 0, the closest, to 1", LookAt},
    {"set RESOURCE COUNT", "sets the amount of a resource, such as Ore", Give},
    {"grant TYPE COUNT", "adds items, such as BOX_MISS_01", Grant},
    {"set-all TYPES COUNT", "sets the count of all types whose names begin so, such as RES_; reloads the base", Have},
    {"print-purse", "prints the player's resources", ShowPurse},
    {"level NUMBER", "sets the level of all players", GiveLevel},
    {"bridge LEVEL", "sets the level of the bridge, 1 to 6, which brings stronger enemies; reloads the base",
        GiveBridge},
    {"mission MIS_ID…",
        "completes all missions before this one, or before each of these, and fills the storages; reloads the base",
        PlayUntilMission},
    {"lessons", "starts the lessons for new players", BeginLessons},
    {"name NAME", "renames the player", Rename},
};

}  // namespace

const StepTable BASE_STEPS = {"The base and what its player has", BASE_ROWS};

}  // namespace qd
