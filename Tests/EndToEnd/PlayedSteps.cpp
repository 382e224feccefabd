// Plays the game by steps that a developer gives, to see any place of it without writing a test:
//
//     PLAY="give Ore 50000; tap Build; picture build; building 34; button Upgrade; picture upgrade" LOOK=1 ./test Steps.ArePlayed
//
// All steps stand in a table below; PLAY=help prints it. SIZE=1280x800 sets the window, and NEW=1 begins as somebody
// who plays for the first time. With PLAY=- the steps come line by line from the standard input, while the game goes
// on. LOOK=seldom draws for pictures only; LOOK=window draws and reads as a player's window does, and tells of each
// step how long its frames have worked.
#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/BaseModule.h"
#include "Game/UIControllers/Chat/ChatColumn.h"
#include "Game/Views/Base/BaseView.h"
#include "Game/Views/Battle/CombatView.h"
#include "Game/Views/Maps/SectorView.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/SoundObject.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "LocalServer/Base/BaseChange.h"
#include "LocalServer/Base/Enemies.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Text.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Input/Input.h"
#include "Platform/Net/Network.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/Pointer.h"
#include "Tests/EndToEnd/LongestFrames.h"
#include "Tests/EndToEnd/PlayedSteps.h"
#include "Tests/LocalServer/Beginner.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/UnreadableTexts.h"
#include <gtest/gtest.h>
#include <iostream>
#include <map>
#include <poll.h>
#include <thread>
#include <unistd.h>

namespace qd {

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

namespace {

Vector2 MiddleOf(std::string_view part) {
    const SceneObject* object = InterfaceStage::Find(part);
    EXPECT_TRUE(object) << part << " isn't there";
    return object ? GameRun::PixelOf(*object) : Vector2();
}

void Give(GameRun& game, std::string_view type, int count) {
    game.Server->Change([&](server::Rules&, server::World& world) {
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

void TakePicture(GameRun& game, const std::string& name) {
    game.RunFrames(60);
    game.Picture(name);
    std::cout << UnreadableTexts(InterfaceRoot::All().front()->Object());
}

// As long as those of another language: "Build" becomes "Buuiild".
void LengthenTexts() {
    Context& texts = *Context::Root().Exists("s");
    std::vector<std::string> keys;
    for (const std::string_view key : texts.Keys()) keys.emplace_back(key);
    for (const std::string& key : keys) {
        std::string text;
        int depth = 0;  // places to fill stay as they are
        for (const char letter : texts.GetValueOrElse(key, std::string_view())) {
            if (letter == '[' || letter == '<') ++depth;
            if (letter == ']' || letter == '>') --depth;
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

void Carry(GameRun& game, std::string_view building, const Vector2& cell) {
    auto* view = dynamic_cast<BaseView*>(ICommonView::Current());
    const auto* controller = doors::RootView::Base()->FindObj<ModuleController>(building);
    const auto* module = view && controller ? dynamic_cast<BaseModule*>(view->GetEntityFromController(*controller))
                                            : nullptr;
    ASSERT_TRUE(module) << building;
    const auto pixel = [&](const Vector2& place) {
        return Vector2(view->GetScrollCamera()->GameCamera()->WorldToScreen({place, 0}));
    };
    const Vector2 from = pixel(module->Area().Center()),
                  to = from + pixel(view->Iso().cartGridToIsoCellCenter(cell))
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

void BeginDay(GameRun& game) {  // as if today had been yesterday
    game.Server->Change([](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) {
            --player->Base.Today.Day;
            for (auto& [key, value] : player->Base.Find("Missions")->Values)
                if (int day = 0; key.ends_with(".day") && value.Read(day)) value = day - 1;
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
    game.RunUntil([] { return false; }, 0.2);
    Network::Run([&] { game.Server->FollowWork(); });
    game.RunUntil([] { return false; }, 0.5);
}

void ShowPurse(GameRun& game) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (const server::BaseObject& object : player->Base.Objects)
                for (const auto& [key, value] : object.Values)
                    if (int count = 0; (key == "cur" || key == "count") && value.Read(count) && count > 0)
                        std::cout << object.Type << ' ' << count << "  ";
    });
    std::cout << std::endl;
}

void GiveCrowd(GameRun& game, int count) {
    static constexpr std::string_view HULLS[] = {
        "HUL_REB_COR_MET_01", "HullA", "HUL_REB_CRU_MET_01", "HUL_IVR_FRI_MET_01"};
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (int i = 0; i < count; ++i) {
            const int ship = 97000 + 2 * i, gun = ship + 1;
            base.Objects.push_back({.Id = gun, .Type = i % 3 ? "WEA_REB_HUL_GRA_01_01" : "WEA_REB_HUL_SPE_01_01"});
            base.Objects.push_back({.Id = ship,
                .Type = std::string(HULLS[static_cast<size_t>(i) % std::size(HULLS)]),
                .Fitted = {gun},
                .Slots = {"LB_01"}});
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

void TellPace(const GameRun::Pace& pace) {
    std::cout << fmt::format(
        "{:.2f} ms worked in {} frames, {:.2f} each, {:.1f} at most (at {:.4f}); {:.1f} each by all "
        "threads",
        pace.Worked, pace.Frames, pace.Worked / pace.Frames, pace.Longest, pace.LongestAt / 1e3,
        pace.ByAllThreads / pace.Frames)
              << std::endl;
}

void KeepPace(GameRun& game) {
    constexpr auto FRAME = std::chrono::milliseconds(16);  // else nothing moves
    for (int i = 0; i < 200; ++i) game.RunFrames(1), std::this_thread::sleep_for(FRAME);
}

std::string ReadTalk() {
    std::string talk;
    const auto trays = InterfaceRoot::All().front()->Object().GetAllBelow<ChatColumn>();
    EXPECT_EQ(trays.size(), 1u) << "The chat is shut";
    if (trays.empty()) return talk;
    for (const auto& row : trays.front()->Rows()) {
        const ChatMessageInfo& message = row->Line()->Shown();
        if (message.MessageType != ChatMessageType::Chat && message.MessageType != ChatMessageType::Macro
            && message.MessageType != ChatMessageType::BattleReplay)
            continue;  // each client's own
        // the local server's translations begin with their language: "(de) "
        const size_t from = message.IsTranslation() ? message.Body.find(' ') + 1 : 0;
        talk += fmt::format("{}: {}\n", message.Player.Name, message.Body.substr(from));
    }
    return talk;
}

// The newest place, battle or whatever of that name there is in the chat's lines.
void TapInTalk(GameRun& game, std::string_view part) {
    const SceneObject* newest = nullptr;
    for (ChatRow* row : InterfaceRoot::All().front()->Object().GetAllBelow<ChatRow>())
        row->Object().VisitBelow(Inactive::SKIP, [&](SceneObject& object) {
            if (object.Name() == part && (!newest || object.Position().y < newest->Position().y)) newest = &object;
            return false;
        });
    ASSERT_TRUE(newest) << "no line has a " << part;
    game.Tap(GameRun::PixelOf(*newest));
    game.RunFrames(20);
}

// With its pin, as a player who shows it to others.
void ShareInTalk(GameRun& game, std::string_view name) {
    const ControlledEntity* entity = FindOnMap(name);
    ASSERT_TRUE(entity) << "The map has no " << name;
    constexpr int FRAMES = 10;
    const Vector2 from = MiddleOf("Bottom/Pin");
    const auto place = [&] { return ICommonView::Current()->OnScreen(*entity)->Center(); };  // it may fly on
    Input::Shared().PressFinger(1, from);
    game.RunFrames(2);
    for (int i = 1; i <= FRAMES; ++i)
        Input::Shared().MoveFinger(1, mix(from, place(), static_cast<float>(i) / FRAMES)), game.RunFrames(1);
    Input::Shared().ReleaseFinger(1, place());
    game.RunFrames(20);
}

void Speak(GameRun& game, std::string_view channel, std::string_view text) {
    ChatChannelType tab;
    ASSERT_TRUE(FromText(channel, tab)) << channel << " is no channel";
    ChatChannels::Current()->SelectTab(tab);
    doors::Chat::Write(text);
    game.RunFrames(20);
    game.TapPart("Bottom/Send");
    game.RunFrames(20);
}

void Babble(GameRun& game, int count) {
    int said = 0;
    const double begin = Clock::Seconds();
    game.TakePace();
    game.RunUntil([&] {
        for (const double now = Clock::Seconds() - begin; said < now * count; ++said) {
            const std::string line = fmt::format(
                "chat client map_100 say b{}@{}:Stranger_{}@0:1@en@@Line {} of many, and {}", said, 5000 + said % 9,
                said % 9, said, std::string(static_cast<size_t>(said * 7 % 90), 'm'));
            game.Server->ForPlayers([&](server::GatewaySession& session) { session.SendSocialLine(line); });
        }
        return said >= count * 10;
    });
    TellPace(game.TakePace());
}

void AwaitBattle(GameRun& game) {
    EXPECT_TRUE(game.RunUntil([] { return CombatView::Current() && !doors::Hud::IsLoadingScreenActive(); }))
        << game.Log.Lines();
}

// To the base (-1) or a map, until it can be touched.
void Go(GameRun& game, int map) {
    map < 0 ? doors::Views::RequestBaseView(nullptr) : doors::Views::RequestMetaView(map, nullptr);
    EXPECT_TRUE(game.RunUntil([&] {
        return doors::Views::CurrentMapId() == map && !doors::Views::ChangeViewPending()
            && !doors::Hud::IsLoadingScreenActive();
    })) << game.Log.Lines();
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

void Meet(GameRun& game, std::string_view enemy) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::Base& base = world.Players().front()->Base;
        for (server::Voyage& voyage : base.Voyages)
            if (voyage.Fleet == 60) voyage.Battle = voyage.Fleet;
        base.Fights.push_back({.Fleet = 60, .Enemy = std::string(enemy), .Seed = 3});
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
        const auto isOwn = [&](const auto& ship) {
            return fight.Fleets[ship->Fleet].Player == Config::Inst().USER_ID_INT;
        };
        const auto own = std::ranges::find_if(fight.Ships, isOwn);
        for (const auto& ship : fight.Ships)
            if (ship->Side != (*own)->Side) ship->Burn = 1e9f, ship->BurnUntil = 1e9, ship->BurntBy = own->get();
    });
}

void Endure(GameRun& game) {
    const Ref<CombatController> battle = doors::RootView::Combat();
    ASSERT_TRUE(battle) << "There is no battle";
    Network::Run([&] {
        for (const auto& ship : game.Server->GetBattles().Find(battle->BattleId())->Fight.Ships)
            ship->Health *= 20, ship->Full *= 20;
    });
}

void GiveArmada(GameRun& game) {
    static const struct {
        int Ship;
        std::string_view Hull;
        std::vector<std::pair<std::string, std::string>> Parts;
    } SHIPS[] = {{50, "HUL_REB_BAT_MET_01",
                     {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"HB_02", "WEA_REB_HUL_SPE_03_01"},
                         {"LB_01", "WEA_REB_HUL_GRA_02_01"}, {"LB_02", "WEA_REB_HUL_PYR_01_01"},
                         {"HI_01", "SHI_REB_HUL_SPE_02_01"}, {"SP_01", "TAC_REB_HUL_REP_01"}}},
        {52, "HUL_REB_CRU_MET_01",
            {{"HB_01", "WEA_REB_HUL_SPE_03_01"}, {"LB_01", "WEA_REB_HUL_GRA_02_01"},
                {"HI_01", "SHI_REB_HUL_SPE_01_01"}}},
        {53, "HUL_REB_CAR_MET_01",
            {{"HA_01", "WEA_REB_HUL_ALI_02_01"}, {"HA_02", "WEA_REB_HUL_ALI_02_01"},
                {"LB_01", "WEA_REB_HUL_GRA_02_01"}}}};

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

void SayToRing(GameRun& game, const std::string& line) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) game.Server->GetCommunity().Hear(*player, line);
    });
}

void Gossip(GameRun& game) {
    game.Server->Change([](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            player->Social.Chat.Next = player->Social.Chat.Busy = player->Social.NextWork = 0;
    });
}

void SetHunt(GameRun& game, int points, bool isOver) {
    constexpr double A_DAY = 24 * 60;
    game.Server->Change([&](server::Rules&, server::World& world) {
        game.Server->BeginEvent("hunt", A_DAY);
        for (const auto& player : world.Players()) {
            server::BaseObject* hunt = player->Base.Find(game.Server->GetDefinitions().GetHunt().Event);
            if (!hunt) continue;
            hunt->Values[0].second = points;
            if (isOver) player->Base.Hunted.End = Clock::UnixMilliseconds();
        }
    });
    JoinAnew(game);
}

// A visit after days away, with a parcel.
void BeginMonthDay(GameRun& game, int day) {
    game.Server->Change([&](server::Rules& rules, server::World& world) {
        rules.HasNeighbours = true;
        game.Server->GetCommunity().SetDay(day, 12);
        for (const auto& player : world.Players()) player->Social.Gifts = {.Taken = 100};
    });
    JoinAnew(game);
}

void GiveGifts(GameRun& game, int taken) {
    game.Server->Change([&](server::Rules& rules, server::World& world) {
        rules.HasNeighbours = true;
        for (const auto& player : world.Players()) player->Social.Gifts = {.Taken = taken, .HasParcel = true};
    });
    JoinAnew(game);
}

// An hour of war, of which so many seconds are left; before it, more.
void SetWar(GameRun& game, int secondsLeft, int points) {
    constexpr int LAMP_LIGHTERS = 11;
    const int64_t begin = Clock::UnixMilliseconds() + (secondsLeft - 3600) * 1000;
    game.Server->Change([&](server::Rules& rules, server::World& world) {
        rules.HasNeighbours = true;
        game.Server->GetCommunity().Dates().Force("war", begin, 60);
        for (const auto& player : world.Players()) {
            player->Social.Alliance = LAMP_LIGHTERS;
            const std::string war = fmt::format("war {}", begin);
            if (points > 0) player->Social.Sides[war] = LAMP_LIGHTERS, player->Social.Brought[war] = points;
        }
    });
    JoinAnew(game);
}

void LightLamps(GameRun& game, int count) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        server::BaseChange base(world.Players().front()->Base, game.Server->GetDefinitions());
        server::BaseObject* campaign = base.Base.Find("TLCEvent");
        ASSERT_TRUE(campaign) << "No campaign is on";
        for (int i = 0; i < count; ++i) base.Set(*campaign, fmt::format("runthroughs.{}.isLit", i), 1);
        for (const char* key : {"runthroughIndex", "currentRunthrough"}) base.Set(*campaign, key, count);
        base.Set(*campaign, "nextRunAt", 0);
    });
    JoinAnew(game);
}

void PlayUntilMission(GameRun& game, const std::string& wanted) {
    const server::Definitions& definitions = game.Server->GetDefinitions();
    const server::BaseRules rules(definitions);
    const auto state = [](server::Base& base, const std::string& id) {
        return std::string(server::TextIn(base.Find("Missions")->Values, id + ".state"));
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
            if (!state(base, wanted).empty()) return;
            if (const std::string now = state(base, mission.Id); now == "visible" || now == "read")
                AttemptToHave(
                    mission.Type, base, definitions, [&](std::string_view line) { return rules.Run(base, line); });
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
    if (const Context* objects = Context::Root().Exists("objects"))
        for (const std::string_view key : objects->Keys())
            if (key.starts_with(prefix)) types.emplace_back(key);
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            for (const std::string& type : types) {
                std::erase_if(player->Base.Types, [&](const auto& entry) { return entry.first == type; });
                if (type.starts_with("BLU_"))  // its pieces
                    server::BaseChange(player->Base, game.Server->GetDefinitions()).Grant(type, count);
                else player->Base.Types.emplace_back(type, server::Properties{{"cur", count}});
            }
    });
    JoinAnew(game);
}

void GiveBridge(GameRun& game, int level) {
    ASSERT_TRUE(level >= 1 && level <= 6) << "There is no bridge " << level;
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players())
            if (server::BaseObject* bridge = player->Base.Find(30))
                bridge->Type = fmt::format("MOD_REB_POP_{:02}", level);
    });
    JoinAnew(game);
}

void GiveLevel(GameRun& game, int level) {
    game.Server->Change([&](server::Rules&, server::World& world) {
        for (const auto& player : world.Players()) {
            server::BaseChange base(player->Base, game.Server->GetDefinitions());
            base.Set(*player->Base.Find("PlayerInfo"), "playerLevel", level);
            game.Server->TellPlayer(*player, base.Lines);
        }
    });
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
    constexpr int PLAYED_STEPS = 20;
    Input::Shared().PressFinger(1, from);
    game.RunFrames(2);
    for (int i = 1; i <= PLAYED_STEPS; ++i)
        Input::Shared().MoveFinger(1, mix(from, to, static_cast<float>(i) / PLAYED_STEPS)), game.RunFrames(1);
}

void TurnWheel(GameRun& game, const Vector2& pixel, float notches) {
    Input::Shared().MoveMouse(pixel);
    game.RunFrames(2);
    Input::Shared().TurnWheel(notches);
    game.RunFrames(30);
}

void AwaitLive(GameRun& game) {
    EXPECT_EQ(game.Run(), "live") << game.Log.Lines();
    EXPECT_TRUE(game.RunUntil([] { return !doors::Hud::IsLoadingScreenActive(); }));
    game.RunFrames(60);
}

bool Reads(std::string_view text) {
    std::string texts = GameRun::Texts();
    for (size_t at = 0; (at = texts.find("&#", at)) != std::string::npos; ++at) {  // signs that labels don't interpret
        const size_t end = texts.find(';', at);
        int sign = 0;
        if (FromText(std::string_view(texts).substr(at + 2, end - at - 2), sign))
            texts.replace(at, end - at + 1, 1, static_cast<char>(sign));
    }
    return texts.find(text) != std::string::npos;
}

void PressKey(GameRun& game, int key) {
    Input::Shared().AddKeyEvent({.IsDown = true, .Key = key});
    game.RunFrames(2);
    Input::Shared().AddKeyEvent({.IsDown = false, .Key = key});
    game.RunFrames(20);
}

// Presses the purse about once a second while the steps wait, as a player whose next click is under way, and tells of
// each press that met what had come by itself less than half a second before.
struct HastyHand : ZelObject {
    static HastyHand& Shared() {
        static const Ref<HastyHand> shared = New<HastyHand>();
        return *shared;
    }

    void Begin(GameRun& game) {
        mIsOn = true;
        game.Scene->During(FramePhase::FRAME_END).Add<&HastyHand::Look>(this);
        Pointer::Shared().OnPressed.Add<&HastyHand::ResponseOnPress>(this);
    }

    void Wait(GameRun& game, double seconds) {
        const double end = Clock::Seconds() + seconds;
        while (mIsOn && Clock::Seconds() < end) {
            const double next = std::max(mPressedAt, mSkippedAt) + 0.7 + 0.1 * mRandom.Range(0, 9);
            game.RunUntil([&] { return Clock::Seconds() >= std::min(next, end); }, seconds);
            if (Clock::Seconds() >= end) return;
            // who has seen a dialog reads it
            const bool isRead = !UIManager::Inst().GetCurrentVisibleFullscreenDialogTag().empty() && Age() > NEW;
            if (isRead) mSkippedAt = Clock::Seconds();
            else game.Tap(PixelAt("560", "28"));
        }
        game.RunUntil([&] { return Clock::Seconds() >= end; }, seconds);
    }

    std::string Tell() const {
        return fmt::format("{} presses, {} met something new, {} were taken by it", mPresses, mMet, mTaken);
    }
private:
    static constexpr double NEW = 0.5;  // seconds

    static std::string Speech() {
        const Context* said = Context::Root().Exists("dialog.tut");
        const DialogPackage* shown = UIManager::Inst().GetDialogPackageWithTag("conversation");
        if (!said || !shown || !shown->IsVisible() || said->GetValueOrElse("enableBtn", 0) != 1) return "";
        return "speech " + said->GetValueOrElse("left.text", "") + said->GetValueOrElse("right.text", "");
    }
    static std::string Front() {
        if (const std::string tag = UIManager::Inst().GetCurrentVisibleFullscreenDialogTag(); !tag.empty()) return tag;
        if (const std::string speech = Speech(); !speech.empty()) return speech;
        return KindOf(doors::RootView::CurrentViewType()).Display == DisplayMode::BATTLE ? "battle" : "";
    }
    double Age() const { return Clock::Seconds() - mSince; }

    void Look() {
        const std::string front = Front();
        if (!mAsked.empty() && Clock::Seconds() > mPressedAt + 0.3) {
            const bool isTaken = mIsHit || (mAsked.starts_with("speech") && front != mAsked);
            mTaken += isTaken;
            std::cout << fmt::format("! {:.2f} s old: {}{}", mAskedAge, mAsked, isTaken ? ", taken" : "") << std::endl;
            mAsked.clear();
        }
        if (front == mFront) return;
        mFront = front;
        mSince = Clock::Seconds();
        mIsOwn = mSince < mPressedAt + NEW;
    }

    void ResponseOnPress(bool isDown) {
        if (!isDown) return;
        ++mPresses;
        if (!mFront.empty() && !mIsOwn && Age() < NEW && mAsked.empty()) {
            ++mMet;
            mAsked = mFront;
            mAskedAge = Age();
            const DialogPackage* dialog = UIManager::Inst().GetDialogPackageWithTag(mFront);
            const SceneObject* hit = Pointer::Shared().LastHit().Object.Get();
            mIsHit = dialog && dialog->Dialog() && hit && hit->IsBelow(dialog->Dialog()->Object());
        }
        mPressedAt = Clock::Seconds();
    }

    Random mRandom{7};
    bool mIsOn = false, mIsOwn = false, mIsHit = false;
    std::string mFront, mAsked;
    double mSince = 0, mPressedAt = 0, mSkippedAt = 0, mAskedAge = 0;
    int mPresses = 0, mMet = 0, mTaken = 0;
};

void Wait(GameRun& game, float seconds) { HastyHand::Shared().Wait(game, seconds); }

// ---- What can be said ----

struct Told {
    GameRun& Game;
    std::unique_ptr<OtherClient>& Friend;
    Ear& Heard;
    std::string_view About;               // all behind the step's name
    std::vector<std::string_view> Words;  // the same, one by one

    float Number(size_t word = 0) const {
        float number = 0;
        EXPECT_TRUE(FromText(Words[word], number)) << Words[word] << " is no number";
        return number;
    }

    int Count(size_t word = 0) const { return static_cast<int>(Number(word)); }

    Vector2 Pixel(size_t word = 0) const { return PixelAt(Words[word], Words[word + 1]); }
};

struct PlayedStep {
    // "…" takes all that is left; other forms need just as many words
    std::string_view Form, Does;
    void (*Run)(const Told&);
};

const PlayedStep PLAYED_STEPS[] = {
    // With a finger, as players do; places are pixels of a picture
    {"tap WHAT…", "a part such as Missions/Reward, or a text that can be read",
        [](const Told& told) {
            InterfaceStage::Find(told.About) ? told.Game.TapPart(told.About) : told.Game.TapText(told.About);
        }},
    {"try WHAT…", "the same, if it is there",
        [](const Told& told) {
            const auto isThere = [&] {
                return InterfaceStage::Find(told.About) || InterfaceStage::FindText(told.About);
            };
            if (!isThere()) return;
            constexpr double SEEN = 0.55;  // seconds, in which it may go
            told.Game.RunUntil([&] { return !isThere(); }, SEEN);
            const SceneObject* part = InterfaceStage::Find(told.About);
            const Label* label = InterfaceStage::FindText(told.About);
            if (part && part->Get<InterfaceArea>()) told.Game.Tap(GameRun::PixelOf(*part));
            else if (label) told.Game.Tap(GameRun::PixelOf(label->Object()));
        }},
    {"twice WHAT…", "the same, hastily",
        [](const Told& told) {
            InterfaceStage::Find(told.About) ? told.Game.TapPart(told.About) : told.Game.TapText(told.About);
            told.Game.Tap(Pointer::Shared().Position());
        }},
    // clang-format off
    {"press X Y", "a tap", [](const Told& told) { told.Game.Tap(told.Pixel()), told.Game.RunFrames(20); }},
    {"hold X Y", "a long press", [](const Told& told) { Hold(told.Game, told.Pixel()); }},
    {"drag PART PART", "from one to the other", [](const Told& told) { told.Game.RunFrames(40), told.Game.Drag(MiddleOf(told.Words[0]), MiddleOf(told.Words[1])); }},
    {"drag X Y X Y", "", [](const Told& told) { told.Game.Drag(told.Pixel(), told.Pixel(2)); }},
    {"pull X Y X Y", "a drag whose finger stays", [](const Told& told) { Pull(told.Pixel(), told.Pixel(2), told.Game); }},
    {"drop", "until now", [](const Told& told) { Input::Shared().ReleaseFinger(1, InputManager::Inst().AbsoluteCurrentPosition()), told.Game.RunFrames(20); }},
    {"point X Y", "the mouse, without a press", [](const Told& told) { Input::Shared().MoveMouse(told.Pixel()), told.Game.RunFrames(20); }},
    {"wheel PART NOTCHES", "the mouse's wheel over it", [](const Told& told) { TurnWheel(told.Game, MiddleOf(told.Words[0]), told.Number(1)); }},
    {"wheel X Y NOTCHES", "", [](const Told& told) { TurnWheel(told.Game, told.Pixel(), told.Number(2)); }},
    {"key CODE", "27: Back", [](const Told& told) { PressKey(told.Game, told.Count()); }},
    // clang-format on
    {"write TEXT…", "into the first field",
        [](const Told& told) {
            InterfaceRoot::All().front()->Object().GetBelow<InputField>()->Insert(told.About), Wait(told.Game, 1);
        }},
    {"enter PART TEXT…", "into that field",
        [](const Told& told) {
            const SceneObject* part = InterfaceStage::Find(told.Words[0]);
            auto* field = part ? part->GetBelow<InputField>() : nullptr;
            ASSERT_TRUE(field) << told.Words[0] << " is no field";
            field->Insert(told.About.substr(told.Words[0].size() + 1)), Wait(told.Game, 1);
        }},
    {"close", "all dialogs",
        [](const Told& told) { UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO), told.Game.RunFrames(20); }},

    // To see and hear
    // clang-format off
    {"picture NAME", "in build/pictures; says which texts are cut or too small", [](const Told& told) { TakePicture(told.Game, std::string(told.About)); }},
    {"film NAME", "8 pictures, a tenth of a second apart", [](const Told& told) { told.Game.Film(std::string(told.About), 8); }},
    {"size WIDTH HEIGHT", "of the window", [](const Told& told) { Screen::SetSize(told.Count(), told.Count(1)), told.Game.RunFrames(20); }},
    {"texts", "that can be read, the log, and errors that would be reported", [](const Told& told) { std::cout << GameRun::Texts() << told.Game.Log.Lines() << told.Game.Log.Reports(); }},
    {"lengthen", "all texts, as in a language of long words", [](const Told&) { LengthenTexts(); }},
    // clang-format on
    {"reads TEXT…", "the player does, soon",
        [](const Told& told) {
            EXPECT_TRUE(told.Game.RunUntil([&] { return Reads(told.About); }, 10))
                << "nobody reads " << told.About << " among\n"
                << GameRun::Texts();
        }},
    {"lacks TEXT…", "the player doesn't read it, or soon no more",
        [](const Told& told) {
            EXPECT_TRUE(told.Game.RunUntil([&] { return !Reads(told.About); }, 5)) << told.About << " can be read";
        }},
    {"ids", "by which scripts know parts of the interface",
        [](const Told& told) { ScriptIDRegistry::Inst().LogRegisteredObjects(), std::cout << told.Game.Log.Lines(); }},
    {"sounds", "that have begun since the last time",
        [](const Told& told) { std::cout << std::exchange(told.Heard.Heard, {}); }},
    {"pace", "how long 200 frames work, with the driver's part unless LOOK=seldom",
        [](const Told& told) { KeepPace(told.Game); }},
    {"pauses MINUTES", "a table of the longest frames: of changes of view, dialogs, so many minutes of play",
        [](const Told& told) { TellLongestFrames(told.Game, told.Number()); }},

    // Time
    {"wait SECONDS", "", [](const Told& told) { Wait(told.Game, told.Number()); }},
    {"hasty", "a hand presses the purse about once a second while steps wait from now on",
        [](const Told& told) { HastyHand::Shared().Begin(told.Game); }},
    {"met", "what that hand has met", [](const Told&) { std::cout << HastyHand::Shared().Tell() << std::endl; }},
    {"pass SECONDS", "of the base's work and mines", [](const Told& told) { Pass(told.Game, told.Count()); }},
    {"finish", "all that goes on in the base", [](const Told& told) { FinishWork(told.Game); }},
    {"near", "fleets are where they shall be at once",
        [](const Told& told) {
            told.Game.Server->Change([](server::Rules& rules, server::World&) { rules.AreWaysShort = true; });
        }},
    {"day", "the next one begins", [](const Told& told) { BeginDay(told.Game); }},
    {"join", "the base anew, as after a reload", [](const Told& told) { JoinAnew(told.Game); }},
    {"away", "comes back after a raid and other news", [](const Told& told) { told.Game.ComeBack(); }},

    // The base
    // clang-format off
    {"building ID", "a tap on it", [](const Told& told) { told.Game.TapBuilding(told.About); }},
    {"button KIND", "of the menu that is open", [](const Told& told) { told.Game.PressMenu(told.About); }},
    {"carry BUILDING X Y", "to that cell", [](const Told& told) { Carry(told.Game, told.Words[0], {told.Number(1), told.Number(2)}); }},
    {"at BUILDING SHARE", "the camera; 0 is the closest", [](const Told& told) { LookAt(told.Game, told.Words[0], told.Number(1)); }},
    {"give RESOURCE COUNT", "", [](const Told& told) { Give(told.Game, told.Words[0], told.Count(1)); }},
    {"have TYPES COUNT", "all whose names begin so, such as RES_; joins the base anew", [](const Told& told) { Have(told.Game, told.Words[0], told.Count(1)); }},
    {"people TAB", "of the player's: messages, friends, add", [](const Told& told) { PeopleInitData::Open(told.About, ""); }},
    {"neighbours", "captains speak, write and ask", [](const Told& told) { told.Game.Server->Change([](server::Rules& rules, server::World&) { rules.HasNeighbours = true; }); }},
    {"person ID", "what can be done about that player; 1002 is the second", [](const Told& told) { OpenDialog<PlayerInfoInitData>(std::string(told.About)); }},
    {"level NUMBER", "of all players", [](const Told& told) { GiveLevel(told.Game, told.Count()); }},
    {"purse", "what the player has", [](const Told& told) { ShowPurse(told.Game); }},
    {"bridge LEVEL", "1 to 6, and stronger enemies with it; joins the base anew", [](const Told& told) { GiveBridge(told.Game, told.Count()); }},
    // clang-format on
    {"gifts TAKEN", "a later visit, after so many gifts; joins the base anew",
        [](const Told& told) { GiveGifts(told.Game, told.Count()); }},
    {"month DAY", "that day of the month, on which no gift waits; joins the base anew",
        [](const Told& told) { BeginMonthDay(told.Game, told.Count()); }},
    {"mission MIS_ID", "all before it are done; joins the base anew, with full storages",
        [](const Told& told) { PlayUntilMission(told.Game, std::string(told.About)); }},
    {"lessons", "those of new players begin", [](const Told& told) { BeginLessons(told.Game); }},
    {"hunt POINTS", "of a player with a third bridge; joins the base anew",
        [](const Told& told) { SetHunt(told.Game, told.Count(), false); }},
    {"event NAME MINUTES", "hunt, table, war, feud, siege or campaign begins now",
        [](const Told& told) {
            told.Game.Server->Change(
                [&](server::Rules&, server::World&) { told.Game.Server->BeginEvent(told.Words[0], told.Number(1)); });
        }},
    {"open SECTOR MINUTES", "one that comes and goes, such as 1200; joins the base anew",
        [](const Told& told) {
            told.Game.Server->Change([&](server::Rules&, server::World&) {
                told.Game.Server->GetMaps().Open(told.Count(), told.Number(1));
            });
            JoinAnew(told.Game);
        }},
    {"base LINE…", "as its server would say it to the player: v,100,nrs,1000",
        [](const Told& told) {
            told.Game.Server->Change([&](server::Rules&, server::World& world) {
                told.Game.Server->TellPlayer(*world.Players().front(), std::string(told.About) + "\n");
            });
        }},
    {"lamps COUNT", "of the campaign that is on burn already; joins the base anew",
        [](const Told& told) { LightLamps(told.Game, told.Count()); }},
    {"hunt POINTS over", "the same, after its end", [](const Told& told) { SetHunt(told.Game, told.Count(), true); }},
    {"war SECONDS POINTS", "an hour of war ends then; 3610: it begins in ten. Joins the base anew",
        [](const Told& told) { SetWar(told.Game, told.Count(), told.Count(1)); }},

    // Maps
    // clang-format off
    {"go MAP", "such as 101, the planet, or 100, its sector; -1: the base. Waits for it", [](const Told& told) { Go(told.Game, told.Count()); }},
    {"map MAP", "the same without waiting", [](const Told& told) { doors::Views::RequestMetaView(told.Count(), nullptr); }},
    {"on MAP", "it comes to be shown, without going there", [](const Told& told) { EXPECT_TRUE(told.Game.RunUntil([&] { return doors::Views::CurrentMapId() == told.Count(); })); }},
    {"object NAME…", "a tap on it, on the map that is shown", [](const Told& told) { TapOnMap(told.Game, told.About); }},
    {"over NAME SHARE", "the camera; 0 is the closest", [](const Told& told) { LookOver(told.Game, told.Words[0], told.Number(1)); }},
    {"swarm COUNT", "so many more fleets on this map", [](const Told& told) { GiveSwarm(told.Count()); }},
    // clang-format on
    {"says LINE…", "as the server of this map would: \"swarm 1\" has made the fleet MAP:50000",
        [](const Told& told) {
            dynamic_cast<MetaView&>(*ICommonView::Current()).ShownController().Dispatch(Split(told.About, ','));
        }},

    // Battles
    {"fight ENEMY", "FLT_02 or BASE_2, with the first fleet",
        [](const Told& told) { doors::RootView::BaseComms()->Command("60", "fight," + std::string(told.About)); }},
    // clang-format off
    {"meet ENEMY", "the same where that fleet is in space", [](const Told& told) { Meet(told.Game, told.About); }},
    {"battle", "waits until it is seen", [](const Told& told) { AwaitBattle(told.Game); }},
    {"win", "its enemies are gone", [](const Told& told) { Win(told.Game); }},
    {"endure", "its ships last twenty times longer", [](const Told& told) { Endure(told.Game); }},
    {"leave", "", [](const Told& told) { doors::Views::LeaveBattle(), Wait(told.Game, 3); }},
    {"raid", "on the player's base", [](const Told& told) { told.Game.Raid(); }},
    {"siege", "one that goes on, with guns on three buildings", [](const Told& told) { BeginSiege(told.Game); }},
    {"blitz ENEMY", "begins as if the first fleet had beaten it", [](const Told& told) { BeginBlitz(told.Game, told.About); }},
    {"crowd COUNT", "so many more ships in the first fleet", [](const Told& told) { GiveCrowd(told.Game, told.Count()); }},
    {"armada", "that fleet has large ships with lances, shields and squadrons", [](const Told& told) { GiveArmada(told.Game); }},
    {"gallery", "the battle that shows all that a server can tell", [](const Told&) { doors::Views::RequestCombatReplayView("gallery"); }},
    // clang-format on

    // The people of the ring
    {"ring DAY HOUR", "it is that time there: \"8 20\", a war begins",
        [](const Told& told) {
            told.Game.Server->Change([&](server::Rules&, server::World&) {
                told.Game.Server->GetCommunity().SetDay(told.Count(), told.Number(1));
            });
        }},
    {"member ALLIANCE", "joins it: 11 to 15, the first are the Lamp Lighters",
        [](const Told& told) { SayToRing(told.Game, fmt::format("alli base join {}", told.Words[0])); }},
    {"gossip", "somebody speaks, and members of the alliance ask for help",
        [](const Told& told) { Gossip(told.Game); }},

    {"other STEP…", "the same by a second player, in a client and a window of their own",
        [](const Told& told) {
            if (!told.Friend) told.Friend = std::make_unique<OtherClient>(told.Game);
            std::cout << told.Friend->Play(told.About) << std::endl;
        }},
    {"beside PLAYER PLANET", "the base moves there: 1001 is the first player, at 101",
        [](const Told& told) {
            doors::RootView::BaseComms()->Relocate(told.Words[0], told.Words[1]);
            EXPECT_TRUE(told.Game.RunUntil([&] { return doors::Maps::HomePlanet() == told.Count(1); }));
        }},
    {"name NAME", "the player is called so from now on",
        [](const Told& told) { doors::RootView::BaseComms()->ChangePlayerName(told.About), Wait(told.Game, 0.5f); }},

    // The server
    {"tell LINE…", "as it would",
        [](const Told& told) {
            told.Game.Server->ForPlayers(
                [line = std::string(told.About) + "\n"](server::GatewaySession& session) { session.SendLines(line); });
        }},
    {"talk", "what the open tab of the chat shows, from above", [](const Told&) { std::cout << ReadTalk(); }},
    {"agree", "the other client's tab shows the same",
        [](const Told& told) {
            std::string there;
            const double end = Clock::Seconds() + 5;  // what was just said is on its way
            for (bool isFirst = true; isFirst || (there != ReadTalk() && Clock::Seconds() < end); isFirst = false) {
                Wait(told.Game, 0.1f);
                there = told.Friend->Play("talk");
                there.erase(0, there.find('\n') + 1);
            }
            EXPECT_EQ(ReadTalk(), there);
        }},
    {"share NAME…", "the chat's pin is drawn onto it, on the map that is shown",
        [](const Told& told) { ShareInTalk(told.Game, told.About); }},
    {"follow PART", "a tap on the newest Pin or Watch in the chat's lines",
        [](const Told& told) { TapInTalk(told.Game, told.About); }},
    {"say CHANNEL TEXT…", "in that tab of the chat: Sector, Planet, Alliance or Group",
        [](const Told& told) { Speak(told.Game, told.Words[0], told.About.substr(told.Words[0].size() + 1)); }},
    {"language CODE", "in which the player talks and reads: de",
        [](const Told& told) {
            Config::Inst().SetChatLanguage(told.About);
            doors::RootView::BaseComms()->SetChatLanguage(told.About);
        }},
    {"translations", "the chat's server translates",
        [](const Told& told) {
            told.Game.Server->Change([](server::Rules& rules, server::World&) {
                rules.ChatTranslations = server::Rules::Translations::AFTER;
            });
        }},
    {"babble COUNT", "strangers say so many lines a second in the sector, for ten seconds; then how long frames worked",
        [](const Told& told) { Babble(told.Game, told.Count()); }},
    {"chat LINE…", "as the chat's server would: \"map_100 join ok\"",
        [](const Told& told) {
            told.Game.Server->ForPlayers([line = "chat client " + std::string(told.About)](
                                             server::GatewaySession& session) { session.SendSocialLine(line); });
        }},
    {"silence", "it answers no more",
        [](const Told& told) {
            told.Game.Server->Change([](server::Rules& rules, server::World&) { rules.IsSilent = true; });
        }},
    {"unanswered COMMAND…", "of the base, such as \"vb\"; none: it answers all",
        [](const Told& told) {
            told.Game.Server->Change([&](server::Rules& rules, server::World&) { rules.Unanswered = told.About; });
        }},
    {"live", "waits until a new session is there", [](const Told& told) { AwaitLive(told.Game); }},
    {"cut", "its connections break",
        [](const Told& told) { told.Game.Server->ForPlayers([](server::GatewaySession& session) { session.Cut(); }); }},
};

std::string ListSteps(std::string_view name = {}) {
    std::string all;
    for (const PlayedStep& step : PLAYED_STEPS)
        if (name.empty() || Split(step.Form, ' ')[0] == name) all += fmt::format("  {:24}{}\n", step.Form, step.Does);
    return all;
}

}  // namespace

PlayedSteps::PlayedSteps(GameRun& game) : mGame(game), mEar(New<Ear>()) {
    game.Scene->During(FramePhase::FRAME_END).Add<&Ear::Listen>(mEar.Get());
    AwaitLive(game);
}

PlayedSteps::~PlayedSteps() = default;

void PlayedSteps::Play(std::string_view steps) {
    for (const std::string_view step : Split(steps, ';'))
        if (!testing::Test::HasFatalFailure()) PlayOne(step);
}

void PlayedSteps::PlayOne(std::string_view text) {
    text.remove_prefix(std::min(text.find_first_not_of(" \n"), text.size()));
    if (text.empty()) return;
    std::vector<std::string_view> words = Split(text, ' ');
    const std::string_view name = words[0];
    words.erase(words.begin());
    const auto step = std::ranges::find_if(PLAYED_STEPS, [&](const PlayedStep& one) {
        const auto form = Split(one.Form, ' ');
        return form[0] == name
            && (form.back().ends_with("…")
                || (form.size() == words.size() + 1 && (form.back() != "over" || words.back() == "over")));
    });
    if (step == std::end(PLAYED_STEPS))
        FAIL() << "\"" << text << "\" is no step. There are:\n"
               << (ListSteps(name).empty() ? ListSteps() : ListSteps(name));
    std::cout << "> " << text << std::endl;
    mGame.TakePace();
    step->Run({mGame, mFriend, *mEar, words.empty() ? "" : text.substr(name.size() + 1), words});
    const char* look = std::getenv("LOOK");
    if ((look && *look == 'w') || name == "pace" || name == "go" || name == "battle")
        if (const GameRun::Pace pace = mGame.TakePace(); pace.Frames) TellPace(pace);
}

TEST(Steps, ArePlayed) {
    const char* steps = std::getenv("PLAY");
    if (!steps) GTEST_SKIP() << "PLAY has the steps";
    // only failures are printed
    if (std::string_view(steps) == "help") FAIL() << "The steps are:\n" << ListSteps();
    // The gallery's recording needs a folder.
    const std::string folder = std::string_view(steps).find("gallery") == std::string_view::npos
        ? ""
        : testing::TempDir() + "played-" + ToText(getpid());
    GameRun game({}, {.Gallery = "LocalServer/Gallery.json", .Folder = folder},
        std::getenv("NEW") ? GameRun::Who::BEGINNER : GameRun::Who::VETERAN);
    PlayedSteps player(game);
    if (std::string_view(steps) != "-") return player.Play(steps);
    std::setvbuf(stdin, nullptr, _IONBF, 0);  // else poll doesn't see lines that were read ahead
    pollfd input{.fd = STDIN_FILENO, .events = POLLIN, .revents = 0};
    for (std::string line;
        game.RunUntil([&] { return poll(&input, 1, 40) > 0; }, 3600) && std::getline(std::cin, line);) {
        player.Play(line);
        std::cout << "\n< done" << std::endl;
    }
}

}  // namespace qd
