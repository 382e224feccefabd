// Plays the game by steps that a developer gives, to see any place of it without writing a test:
//
//     PLAY="give Ore 50000; tap Build; picture build; building 34; button Upgrade; picture upgrade" LOOK=1 ./test Steps.ArePlayed
//
// tap or twice WHAT (a part such as "Missions/Reward", or a text that can be read), building ID, button KIND (of the context menu), drag PART PART, press X Y, hold X Y (a long press) or
// drag X Y X Y (pixels of a picture), pull X Y X Y (the same, but the finger stays until drop), key CODE, wheel PART NOTCHES, wheel X Y NOTCHES, write TEXT, wait SECONDS, close, picture NAME (build/pictures), give RESOURCE COUNT, finish
// (all that goes on in the base), tell LINE (as the server says it), silence (it answers no more), cut (its connections break), unanswered COMMAND (of the base, such as "vb"; none: it answers all), lengthen (all texts, as in a language of long words), have RES_ COUNT (all types that begin so; joins the base anew),
// says LINE (as the server of the shown map would: "swarm 1" makes the fleet MAP:50000),
// texts, raid, crowd COUNT (that many more ships in the first fleet), swarm COUNT (that many more fleets on the map), pace (prints how long 200 frames work, with the driver's part unless LOOK=seldom; all steps do so with LOOK=window, which draws and reads as a player's window does), siege (a raid that goes on, with guns on three buildings), fight ENEMY (FLT_02 or BASE_2, with the first fleet), battle (waits until it is seen), gallery (the battle that shows all that a server can tell), armada (that fleet has large ships with lances, shields and squadrons), at BUILDING SHARE (the camera; 0 is the closest), carry BUILDING X Y, film NAME (8 pictures, a tenth of a second apart), size WIDTH
// HEIGHT (of the window), away (comes back after a raid and other news), win (the battle that is fought; its enemies are gone), endure (its ships last twenty times longer), blitz ENEMY (begins as if the first fleet had beaten it), bridge LEVEL (joins the base anew; with it come stronger enemies), near (fleets are where they shall be at once), leave (the battle), map ID, go ID (the same, or -1 for the base, until it is there), sounds (that have begun since the last time), pass SECONDS (of the base's work and
// mines), day (the next one begins), hunt POINTS, hunt POINTS over (of a player with a third bridge; joins the base anew), object NAME (of the map that is shown), over NAME SHARE (the camera of a map), purse (what the player has), mission MIS_ID (all before it are done; joins the base anew, with full storages). SIZE=1280x800 sets the window, NEW=1 begins as somebody who plays for the first time. With PLAY=- the steps come line by line from the standard
// input, while the game goes on. And: lessons (those of new players begin), ids (by which scripts know parts of the interface).
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/BaseModule.h"
#include "Game/Views/BaseView.h"
#include "Game/Views/CombatView.h"
#include "Game/Views/SectorView.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Fights.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Net/Network.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/GameRun.h"
#include "Tests/LocalServer/Beginner.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>
#include <iostream>
#include <map>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace qd {
namespace {

void Drag(GameRun& game, std::string_view from, std::string_view to) {
    game.RunFrames(40);
    const SceneObject *first = InterfaceStage::Find(from), *last = InterfaceStage::Find(to);
    ASSERT_TRUE(first && last) << from << " or " << to << " isn't there";
    game.Drag(GameRun::PixelOf(*first), GameRun::PixelOf(*last));
}
void Give(GameRun& game, std::string_view type, int count) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects)
                for (auto& [key, value] : object.Values)
                    if (object.Type == type && key == "cur") {
                        value = count;
                        game.Server->ForPlayers([line = fmt::format("i,{},cur,{}\n", object.Id, count)](server::GatewaySession& session) { session.SendLines(line); });
                    }
    });
}

// As long as those of another language: "Build" becomes "Buuiild".
void LengthenTexts() {
    Context& texts = *Context::Root().Exists("s");
    std::vector<std::string> keys;
    for (const std::string_view key : texts.Keys()) keys.emplace_back(key);
    for (const std::string& key : keys) {
        std::string text;
        int depth = 0;                                  // places to fill stay as they are
        for (const char letter : texts.GetValueOrElse(key, std::string_view())) {
            depth += letter == '[' || letter == '<' ? 1 : letter == ']' || letter == '>' ? -1 : 0;
            text.append(depth == 0 && std::string_view("aeiou").find(letter) != std::string_view::npos ? 2 : 1, letter);
        }
        texts.SetItem(key, text);
    }
}

void LookAt(GameRun& game, std::string_view building, float zoom) {
    auto* view = dynamic_cast<BaseView*>(ICommonView::Current());
    const auto* module = doors::RootView::Base()->FindObj<ObjectController>(building);
    ASSERT_TRUE(view && module && view->GetEntityFromController(*module)) << building;
    view->ScrollToBaseObject(*view->GetEntityFromController(*module), 0);
    view->GetScrollCamera()->SetZoom(zoom);
    game.RunFrames(20);
}
// By what is read in its menu, or its id.
const ControlledEntity* FindOnMap(std::string_view name) {
    auto* view = dynamic_cast<MetaView*>(ICommonView::Current());
    const auto* object = view ? view->ShownController().FindObj<MetaObjectController>([&](const MetaObjectController& each) {
        return each.Id() == name || each.Node().Process("[name]|[typeName]|[type.name]").find(name) != std::string::npos;
    }) : nullptr;
    return object ? view->GetEntityFromController(*object) : nullptr;
}
void TapOnMap(GameRun& game, std::string_view name) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    game.Tap(ICommonView::Current()->OnScreen(*entity)->Center());
    game.RunFrames(30);
}
void LookOver(GameRun& game, std::string_view name, float zoom) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    ScrollCamera& scroll = *ICommonView::Current()->GetScrollCamera();
    scroll.SetZoom(zoom);
    scroll.JumpTo(entity->Pos());
    game.RunFrames(20);
}
void Carry(GameRun& game, const std::vector<std::string_view>& words) {
    auto* view = dynamic_cast<BaseView*>(ICommonView::Current());
    const auto* controller = doors::RootView::Base()->FindObj<ModuleController>(words[1]);
    const auto* module = view && controller ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*controller)) : nullptr;
    Vector2 cell;
    ASSERT_TRUE(module && FromText(words[2], cell.x) && FromText(words[3], cell.y)) << words[1];
    const auto pixel = [&](const Vector2& place) { return Vector2(view->GetScrollCamera()->GameCamera()->WorldToScreen({place, 0})); };
    const Vector2 from = pixel(module->Area().Center()), to = from + pixel(view->Iso().cartGridToIsoCellCenter(cell)) - pixel(view->Iso().cartGridToIsoCellCenter(controller->GridPos()));
    Input::Shared().PressFinger(1, from);
    ASSERT_TRUE(game.RunUntil([&] { return module->IsMoving(); }));
    for (int i = 1; i <= 20; ++i) Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / 20)), game.RunFrames(1);
    game.Picture("carried");
    Input::Shared().ReleaseFinger(1, to);
    game.RunFrames(1);
}
void BeginLessons(GameRun& game) {
    game.Server->Change([](server::Rules& rules, server::World&) { rules.HasLessons = true; });
    game.Server->ForPlayers([](server::GatewaySession& session) { session.Lessons().Begin(); });
}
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
    game.RunUntil([] { return false; }, 0.2);
    Network::Run([&] { game.Server->FollowWork(); });
    game.RunUntil([] { return false; }, 0.8);
}
void BeginDay(GameRun& game) {                           // as if today had been yesterday
    game.Server->Change([](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) {
            --player->Base.Today.Day;
            for (auto& [key, value] : player->Base.Find("Missions")->Values) if (int day = 0; key.ends_with(".day") && value.Read(day)) value = day - 1;
        }
    });
    Network::Run([&] { game.Server->FollowWork(); });
    game.RunUntil([] { return false; }, 0.8);
}
void Pass(GameRun& game, int seconds) {
    const server::Definitions& definitions = game.Server->GetDefinitions();
    std::string lines;
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (server::BaseObject& object : player->Base.Objects) {
                if (object.Work.End) object.Work.End -= seconds * 1000;
                if (!object.Work.Tag.empty()) lines += object.Work.End > Clock::UnixMilliseconds() ? server::ActivityLines(object) : fmt::format("aa,{},{},0\n", object.Id, object.Work.Tag);
                if (!object.Since) continue;
                object.Since -= seconds * 1000;
                server::BaseChange change(player->Base, definitions);
                change.TellMine(object);
                lines += change.Lines;
            }
    });
    game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendLines(lines); });
    game.RunUntil([] { return false; }, 0.2);
    Network::Run([&] { game.Server->FollowWork(); });
    game.RunUntil([] { return false; }, 0.5);
}
void ShowPurse(GameRun& game) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (const server::BaseObject& object : player->Base.Objects)
                for (const auto& [key, value] : object.Values)
                    if (int count = 0; (key == "cur" || key == "count") && value.Read(count) && count > 0) std::cout << object.Type << ' ' << count << "  ";
    });
    std::cout << std::endl;
}
void GiveCrowd(GameRun& game, int count) {
    static constexpr std::string_view HULLS[] = {"HUL_REB_COR_MET_01", "HullA", "HUL_REB_CRU_MET_01", "HUL_IVR_FRI_MET_01"};
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (int i = 0; i < count; ++i) {
            const int ship = 97000 + 2 * i, gun = ship + 1;
            base.Objects.push_back({.Id = gun, .Type = i % 3 ? "WEA_REB_HUL_GRA_01_01" : "WEA_REB_HUL_SPE_01_01"});
            base.Objects.push_back({.Id = ship, .Type = std::string(HULLS[static_cast<size_t>(i) % std::size(HULLS)]), .Fitted = {gun}, .Slots = {"LB_01"}});
            base.Find(60)->Fitted.push_back(ship), base.Find(60)->Slots.push_back(ToText(10 + i));
        }
    });
}
// Fleets all over what is seen of a map, as its server would tell of them.
void GiveSwarm(int count) {
    auto* view = dynamic_cast<MetaView*>(ICommonView::Current());
    ASSERT_TRUE(view) << "No map is shown";
    MetaController& map = view->ShownController();
    for (int i = 0; i < count; ++i) {
        const std::string id = fmt::format("{}:{}", map.MapId(), 50000 + i);
        const Vector2 pixel(static_cast<float>(Screen::Width() * (i % 25)) / 25, static_cast<float>(Screen::Height() * (i / 25 % 20)) / 20);
        const Vector2 place = view->ScreenToGamePos(pixel, view->GameCamera());
        for (const std::string& line : {fmt::format("t,{},FleetIVRA03", id), fmt::format("ac,{},1,{},0,{},FLT_01", id, 50000 + i, map.MapId()), fmt::format("an,{},none,1,Scout,1,0:0,0,", id),
            fmt::format("av,{},1,0,0,0,1", id), fmt::format("m,{},{:.0f},{:.0f},{:.0f},{:.0f},0,100000,0", id, place.x, place.y, place.x + 300, place.y), fmt::format("end,{}", id)}) map.Dispatch(Split(line, ','));
    }
}
void TellPace(const GameRun::Pace& pace) {
    std::cout << fmt::format("{:.2f} ms worked in {} frames, {:.2f} each, {:.1f} at most (at {:.4f})", pace.Worked, pace.Frames, pace.Worked / pace.Frames, pace.Longest, pace.LongestAt / 1e3) << std::endl;
}
void KeepPace(GameRun& game) {
    constexpr auto FRAME = std::chrono::milliseconds(16);           // else nothing moves
    for (int i = 0; i < 200; ++i) game.RunFrames(1), std::this_thread::sleep_for(FRAME);
}
void AwaitBattle(GameRun& game) {
    EXPECT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); })) << game.Log.Lines();
}
// To the base (-1) or a map, until it can be touched.
void Go(GameRun& game, int map) {
    map < 0 ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(map, nullptr);
    EXPECT_TRUE(game.RunUntil([&] { return doors::Views::CurrentMapId() == map && !doors::Views::ChangeViewPending() && !doors::Hud::IsLoadingScreenActive(); })) << game.Log.Lines();
}
void BeginSiege(GameRun& game) {
    game.Server->Change([](server::Rules&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        int id = 96000;
        for (const int building : {30, 33, 34}) {
            if (!base.Find(building)) continue;
            base.Objects.push_back({.Id = ++id, .Type = "WEA_REB_MOD_GRP_01_01"});
            base.Find(building)->Fitted = {id}, base.Find(building)->Slots = {"HI_01"};
        }
        base.Fights.push_back({.Fleet = 0, .Enemy = "FLT_22", .Seed = 1});
    });
    Network::Run([&] { game.Server->FollowWork(); });
}
void BeginBlitz(GameRun& game, std::string_view enemy) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::BeginBlitz(base, {.Fleet = 60, .Enemy = std::string(enemy), .Seed = 3});
        game.Server->TellPlayer(*world.Players().front(), base.Lines);
    });
}
void Win(GameRun& game) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(battle) << "There is no battle";
    ASSERT_TRUE(game.RunUntil([&] { return battle->CurrentState() == CombatState::Begun; }));
    Network::Run([&] {
        battle::Battle& fight = game.Server->GetBattles().Find(battle->BattleId())->Fight;
        const auto isOwn = [&](const auto& ship) { return fight.Fleets[ship->Fleet].Player == Config::Inst().USER_ID_INT; };
        const auto own = std::ranges::find_if(fight.Ships, isOwn);
        for (const auto& ship : fight.Ships) if (ship->Side != (*own)->Side) ship->Burn = 1e9f, ship->BurnUntil = 1e9, ship->BurntBy = own->get();
    });
}
void Endure(GameRun& game) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(battle) << "There is no battle";
    Network::Run([&] {
        for (const auto& ship : game.Server->GetBattles().Find(battle->BattleId())->Fight.Ships) ship->Health *= 20, ship->Full *= 20;
    });
}
void GiveArmada(GameRun& game) {
    static const struct { int Ship; std::string_view Hull; std::vector<std::pair<std::string, std::string>> Parts; } SHIPS[] = {
        {50, "HUL_REB_BAT_MET_01", {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"HB_02", "WEA_REB_HUL_SPE_03_01"}, {"LB_01", "WEA_REB_HUL_GRA_02_01"}, {"LB_02", "WEA_REB_HUL_PYR_01_01"}, {"HI_01", "SHI_REB_HUL_SPE_02_01"}}},
        {52, "HUL_REB_CRU_MET_01", {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"LB_01", "WEA_REB_HUL_GRA_02_01"}, {"HI_01", "SHI_REB_HUL_SPE_01_01"}}},
        {53, "HUL_REB_CAR_MET_01", {{"HA_01", "WEA_REB_HUL_ALI_02_01"}, {"HA_02", "WEA_REB_HUL_ALI_02_01"}, {"LB_01", "WEA_REB_HUL_GRA_02_01"}}}};
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        int id = 95000;
        for (const auto& one : SHIPS) {
            base.Find(one.Ship)->Type = one.Hull;
            base.Find(one.Ship)->Fitted.clear(), base.Find(one.Ship)->Slots.clear();
            for (const auto& [slot, part] : one.Parts) {
                base.Objects.push_back({.Id = ++id, .Type = part});
                base.Find(one.Ship)->Fitted.push_back(id), base.Find(one.Ship)->Slots.push_back(slot);
            }
        }
    });
}
void JoinAnew(GameRun& game) {
    game.Server->ForPlayers([](server::GatewaySession& session) { session.SendLines("v,0,rv\n"); });
    game.RunUntil([] { return false; }, 2);
    EXPECT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
}
void SetHunt(GameRun& game, int points, bool isOver) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) {
            server::BaseObject* hunt = player->Base.Find(game.Server->GetDefinitions().GetHunt().Event);
            if (!hunt) continue;
            hunt->Values[0].second = points;
            if (isOver) player->Base.Hunted.End = Clock::UnixMilliseconds();
        }
    });
    JoinAnew(game);
}
void PlayUntilMission(GameRun& game, const std::string& wanted) {
    const server::Definitions& definitions = game.Server->GetDefinitions();
    const server::BaseRules rules(definitions);
    const auto state = [](server::Base& base, const std::string& id) { return std::string(server::TextIn(base.Find("Missions")->Values, id + ".state")); };
    const auto play = [&](server::Base& base) {
        for (server::BaseObject& object : base.Objects) {
            object.Work.End = 0;
            if (const int room = server::NumberIn(object.Values, "max"); room > 0)
                for (auto& [key, value] : object.Values) if (key == "cur") value = room;
        }
        int64_t next = 0;
        rules.Finish(base, next);
        for (const server::Mission& mission : definitions.Missions()) {
            if (!state(base, wanted).empty()) return;
            if (const std::string now = state(base, mission.Id); now == "visible" || now == "read") AttemptToHave(mission.Type, base, definitions, [&](std::string_view line) { return rules.Run(base, line); });
            if (state(base, mission.Id) == "complete") rules.Run(base, "c 17 cl," + mission.Id + ",1");
        }
    };
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (int i = 0; i < 1000 && state(player->Base, wanted).empty(); ++i) play(player->Base);
    });
    JoinAnew(game);
}
void Have(GameRun& game, std::string_view prefix, int count) {
    std::vector<std::string> types;
    if (const Context* objects = Context::Root().Exists("objects")) for (const std::string_view key : objects->Keys()) if (key.starts_with(prefix)) types.emplace_back(key);
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (const std::string& type : types) {
                std::erase_if(player->Base.Types, [&](const auto& entry) { return entry.first == type; });
                player->Base.Types.emplace_back(type, server::Properties{{type.starts_with("BLU_") ? "curPieces" : "cur", count}});
            }
    });
    JoinAnew(game);
}
void GiveBridge(GameRun& game, int level) {
    game.Server->Change([&](server::Rules&, server::World& world) { world.Players().front()->Base.Find(30)->Type = fmt::format("MOD_REB_POP_{:02}", level); });
    JoinAnew(game);
}
Vector2 PixelAt(std::string_view x, std::string_view y) {
    Vector2 pixel;
    EXPECT_TRUE(FromText(x, pixel.x) && FromText(y, pixel.y)) << x << " " << y;
    return {pixel.x, InterfaceRoot::All().front()->ScreenSize().y - pixel.y};
}
void Hold(GameRun& game, const Vector2& pixel) {
    Input::Shared().PressFinger(1, pixel);
    game.RunUntil([] { return false; }, 1.5);
    Input::Shared().ReleaseFinger(1, pixel);
    game.RunFrames(30);
}
void Pull(const Vector2& from, const Vector2& to, GameRun& game) {
    constexpr int STEPS = 20;
    Input::Shared().PressFinger(1, from);
    game.RunFrames(2);
    for (int i = 1; i <= STEPS; ++i) Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / STEPS)), game.RunFrames(1);
}
void TurnWheel(GameRun& game, std::string_view part, float notches) {
    const SceneObject* object = InterfaceStage::Find(part);
    ASSERT_TRUE(object) << part << " isn't there";
    Input::Shared().MoveMouse(GameRun::PixelOf(*object));
    game.RunFrames(2);
    Input::Shared().TurnWheel(notches);
    game.RunFrames(30);
}

// Writes down each sound that begins.
struct Ear : ZelObject {
    void Listen() {
        std::map<const SoundObject*, int> now;
        if (AudioEngine::Inst().IsInited())
            for (const SoundObject* sound : AudioEngine::Inst().UsedChannels()) {
                if (!sound->Request()) continue;
                now[sound] = sound->PlayNumber();
                if (const auto old = mPlaying.find(sound); old == mPlaying.end() || old->second != sound->PlayNumber())
                    Heard += fmt::format("{:.2f} {}\n", Clock::Seconds(), sound->Request()->BankName);
            }
        mPlaying = std::move(now);
    }
    std::string Heard;
private:
    std::map<const SoundObject*, int> mPlaying;
};

void Play(GameRun& game, Ear& ear, std::string_view step) {
    step.remove_prefix(std::min(step.find_first_not_of(" \n"), step.size()));
    if (step.empty()) return;
    const auto words = Split(step, ' ');
    const std::string_view what = words[0], about = words.size() > 1 ? step.substr(what.size() + 1) : "";
    std::cout << "> " << step << std::endl;
    game.TakePace();
    float seconds = 0;
    int count = 0;
    if (what == "tap" || what == "twice") {
        InterfaceStage::Find(about) ? game.TapPart(about) : game.TapText(about);
        if (what == "twice") game.Tap(Pointer::Shared().Position());
    }
    else if (what == "key" && FromText(about, count)) Input::Shared().AddKeyEvent({.IsDown = true, .Key = count}), game.RunFrames(2), Input::Shared().AddKeyEvent({.IsDown = false, .Key = count}), game.RunFrames(20);
    else if (what == "wheel" && words.size() == 3 && FromText(words[2], seconds)) TurnWheel(game, words[1], seconds);
    else if (what == "wheel" && words.size() == 4 && FromText(words[3], seconds)) Input::Shared().MoveMouse(PixelAt(words[1], words[2])), game.RunFrames(2), Input::Shared().TurnWheel(seconds), game.RunFrames(30);
    else if (what == "pass" && FromText(about, count)) Pass(game, count);
    else if (what == "mission") PlayUntilMission(game, std::string(about));
    else if (what == "purse") ShowPurse(game);
    else if (what == "away") game.ComeBack();
    else if (what == "have" && words.size() == 3 && FromText(words[2], count)) Have(game, words[1], count);
    else if (what == "object") TapOnMap(game, about);
    else if (what == "over" && words.size() == 3 && FromText(words[2], seconds)) LookOver(game, words[1], seconds);
    else if (what == "building") game.TapBuilding(about);
    else if (what == "button") game.PressMenu(about);
    else if (what == "close") UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO), game.RunFrames(20);
    else if (what == "picture") game.RunFrames(60), game.Picture(std::string(about));
    else if (what == "ids") ScriptIDRegistry::Inst().LogRegisteredObjects(), std::cout << game.Log.Lines();
    else if (what == "texts") std::cout << GameRun::Texts() << game.Log.Lines();
    else if (what == "raid") game.Raid();
    else if (what == "crowd" && FromText(about, count)) GiveCrowd(game, count);
    else if (what == "swarm" && FromText(about, count)) GiveSwarm(count);
    else if (what == "pace") KeepPace(game);
    else if (what == "siege") BeginSiege(game);
    else if (what == "battle") AwaitBattle(game);
    else if (what == "gallery") doors::Views::RequestCombatReplayView("gallery");
    else if (what == "armada") GiveArmada(game);
    else if (what == "win") Win(game);
    else if (what == "endure") Endure(game);
    else if (what == "near") game.Server->Change([](server::Rules& rules, server::World&) { rules.AreWaysShort = true; });
    else if (what == "leave") doors::Views::LeaveBattle(), game.RunUntil([] { return false; }, 3);
    else if (what == "bridge" && FromText(about, count)) GiveBridge(game, count);
    else if (what == "blitz") BeginBlitz(game, about);
    else if (what == "map" && FromText(about, count)) doors::Views::RequestMetaView(count, nullptr);
    else if (what == "go" && FromText(about, count)) Go(game, count);
    else if (what == "fight") doors::RootView::BaseComms()->Command("60", "fight," + std::string(about));
    else if (what == "at" && words.size() == 3 && FromText(words[2], seconds)) LookAt(game, words[1], seconds);
    else if (what == "hold" && words.size() == 3) Hold(game, PixelAt(words[1], words[2]));
    else if (what == "press" && words.size() == 3) game.Tap(PixelAt(words[1], words[2])), game.RunFrames(20);
    else if (what == "size" && words.size() == 3 && FromText(words[1], count) && FromText(words[2], seconds)) Screen::SetSize(count, static_cast<int>(seconds)), game.RunFrames(20);
    else if (what == "sounds") std::cout << std::exchange(ear.Heard, {});
    else if (what == "carry" && words.size() == 4) Carry(game, words);
    else if (what == "film") game.Film(std::string(about), 8);
    else if (what == "drag" && words.size() == 3) Drag(game, words[1], words[2]);
    else if (what == "drag" && words.size() == 5) game.Drag(PixelAt(words[1], words[2]), PixelAt(words[3], words[4]));
    else if (what == "pull" && words.size() == 5) Pull(PixelAt(words[1], words[2]), PixelAt(words[3], words[4]), game);
    else if (what == "drop") Input::Shared().ReleaseFinger(1, InputManager::Inst().AbsoluteCurrentPosition()), game.RunFrames(20);
    else if (what == "wait" && FromText(about, seconds)) game.RunUntil([] { return false; }, seconds);
    else if (what == "day") BeginDay(game);
    else if (what == "hunt" && FromText(words.back() == "over" ? words[words.size() - 2] : words.back(), count)) SetHunt(game, count, words.back() == "over");
    else if (what == "finish") FinishWork(game);
    else if (what == "lessons") BeginLessons(game);
    else if (what == "write") InterfaceRoot::All().front()->Object().GetBelow<InputField>()->Insert(about), game.RunUntil([] { return false; }, 1);
    else if (what == "lengthen") LengthenTexts();
    else if (what == "unanswered") game.Server->Change([&](server::Rules& rules, server::World&) { rules.Unanswered = about; });
    else if (what == "silence") game.Server->Change([](server::Rules& rules, server::World&) { rules.IsSilent = true; });
    else if (what == "says") dynamic_cast<MetaView&>(*ICommonView::Current()).ShownController().Dispatch(Split(about, ','));
    else if (what == "cut") game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); });
    else if (what == "tell") game.Server->ForPlayers([line = std::string(about) + "\n"](server::GatewaySession& session) { session.SendLines(line); });
    else if (what == "give" && words.size() == 3 && FromText(words[2], count)) Give(game, words[1], count);
    else FAIL() << "There is no step " << step;
    const char* look = std::getenv("LOOK");
    if ((look && *look == 'w') || what == "pace" || what == "go" || what == "battle")
        if (const GameRun::Pace pace = game.TakePace(); pace.Frames) TellPace(pace);
}

}  // namespace

TEST(Steps, ArePlayed) {
    const char* steps = std::getenv("PLAY");
    if (!steps) GTEST_SKIP() << "PLAY has the steps";
    const std::string folder = std::string_view(steps).find("gallery") == std::string_view::npos ? "" : testing::TempDir() + "played-" + ToText(getpid());      // for its recording
    GameRun game({}, {.Gallery = "LocalServer/Gallery.json", .Folder = folder}, std::getenv("NEW") ? GameRun::Who::BEGINNER : GameRun::Who::VETERAN);
    const auto ear = New<Ear>();
    game.Scene->During(FramePhase::FRAME_END).Add<&Ear::Listen>(ear.Get());
    ASSERT_EQ(game.Run(), "live") << game.Log.Lines();
    ASSERT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
    if (std::string_view(steps) != "-") {
        for (const std::string_view step : Split(steps, ';')) {
            Play(game, *ear, step);
            if (HasFatalFailure()) return;
        }
        return;
    }
    std::setvbuf(stdin, nullptr, _IONBF, 0);            // else poll doesn't see lines that were read ahead
    pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    for (std::string line; game.RunUntil([&] { return poll(&input, 1, 40) > 0; }, 3600) && std::getline(std::cin, line);)
        for (const std::string_view step : Split(line, ';')) Play(game, *ear, step);
}

}  // namespace qd
