// What the menus of maps send, by where the selected fleet is.
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/Popups.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Tests/Game/Controllers/PlayerFleetsTest.h"

namespace qd {
namespace {

struct MenuMap : ZelObject, IShownMap {
    MetaController& ShownController() const override { return *Map; }

    void Follow(MetaObjectController*) override {}

    void OnNoFleetSelected() override {}

    bool FindTarget(const FleetTarget&) override { return false; }

    void ShowOrder(const ProxyFleet&, Vector2) override {}

    Vector2 HomePos() const override { return {}; }

    IShownMap* Get() { return this; }

    Ref<MetaController> Map;
};

int HomeOfMenuTest() { return 101; }

}  // namespace

struct MapMenuTest : PlayerFleetsTest {
    MapMenuTest() {
        for (const auto& [type, tag] :
            {std::pair{"Gate", "WarpGate"}, {"Market", "BlackMarket"}, {"Foe", "Fleet"}, {"Castle", "Base"}})
            Define(type, {{"tag", tag}});
        doors::Maps::Shown.Set<&MenuMap::Get>(Screen.Get());
        doors::Maps::HomePlanet.SetFunction<&HomeOfMenuTest>();
        for (const int map : {100, 200}) {
            mHandles.push_back(Maps->ConnectMeta(map, MetaConnectionType::Spectator));
            TellMap(map, "s,1000");
        }
        Screen->Map = Maps->Find(100);
        for (const char* line : {"t,7,Foe", "ac,7,1,3,x,0,p", "p,7,300,400,0", "t,8,Gate", "t,5,Market", "t,9,Castle"})
            TellMap(100, line);
        Fleets->SelectFleet("60");
        TakeSent();
    }

    ~MapMenuTest() override {
        doors::Maps::HomePlanet.Clear();
        SafeDispose(mHandles);
    }

    std::string Press(std::string_view target, ContextButton button) {
        const Ref<ObjectController> object = Maps->Find(100)->FindObj(target);
        const PlaceAction* place = target.empty() ? PlaceActions::Find(button) : nullptr;
        if (place && (!place->WhyNot || place->WhyNot({500, 600}).empty())) place->Run({500, 600});
        if (object && MenuActionList::WhyNot(*object, button).empty()) MenuActionList::Run(*object, button);
        return TakeSent();
    }

    const Ref<MenuMap> Screen = New<MenuMap>();
private:
    std::vector<Ref<MetaConnectionHandle>> mHandles;
};

TEST_F(MapMenuTest, EachButtonGivesItsOrder) {
    using enum ContextButton;
    constexpr int DOCKED = 0, HERE = 100, ELSEWHERE = 200;

    const struct {
        int FleetIs;
        std::string_view Target;
        ContextButton Button;
        std::string_view Sent;
    } ROWS[] = {
        // clang-format off
        {DOCKED, "", Move, "ry lf,60,m,500,600,100|"}, {DOCKED, "", Warp, ""}, {DOCKED, "", Jump, ""}, {DOCKED, "7", Attack, "ry lf,60,a,7,f|"},
        {DOCKED, "8", Enter, "ry lf,60,a,8,p|"}, {DOCKED, "5", Dock, "ry lf,60,a,5,m|"},
        {HERE, "", Move, "[100] c 1 m,500,600,100|"}, {HERE, "", Warp, ""}, {HERE, "7", Attack, "[100] c 1 a,7,f|"}, {HERE, "7", Collect, "[100] c 1 a,7,s|"},
        {HERE, "8", Enter, "[100] c 1 a,8,p|"}, {HERE, "9", Guard, "[100] c 1 g,9|"}, {HERE, "5", Undock, ""}, {HERE, "7", Share_Cargo, "[100] c 7 shl,1|"},
        {ELSEWHERE, "", Move, ""}, {ELSEWHERE, "", Warp, "[200] c 1 w,500,600,100|"}, {ELSEWHERE, "7", Attack, "[200] c 1 a,7,f|"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        GoTo("60", row.FleetIs);
        if (row.FleetIs != DOCKED) Appear(row.FleetIs, "1", "60");
        TakeSent();
        EXPECT_EQ(Press(row.Target, row.Button), row.Sent)
            << row.FleetIs << " " << row.Target << " " << EnumName(row.Button);
        if (row.FleetIs != DOCKED) TellMap(row.FleetIs, "r,1");
        else GoTo("60", HERE);  // it has left
    }
}

TEST_F(MapMenuTest, NobodyIsSentThroughAClosedGate) {
    const auto sectors = New<NonResidentialSectorController>(*Base);
    const auto handle = Maps->ConnectMeta(700, MetaConnectionType::Spectator);
    TellMap(700, "s,1000");
    Screen->Map = Maps->Find(700);
    GoTo("60", 100);
    Appear(100, "1", "60");
    for (const auto& [lock, sent] : {std::pair{1, ""}, {0, "[100] c 1 w,500,600,700|"}}) {
        sectors->Dispatch(Split("esd,base,700,100,false,,false,enabled,Orrin,,false,,,,Orrin", ','));
        sectors->Dispatch(Split("esd,dym,700,0,0,0," + ToText(lock) + ",60,0.5", ','));
        TakeSent();
        EXPECT_EQ(Press("", ContextButton::Warp), sent) << lock;
    }
    handle->Dispose();
    sectors->Dispose();
}

TEST_F(MapMenuTest, TheNextFleetIsEscorted) {
    for (const char* id : {"60", "61"}) GoTo(id, 100);
    Appear(100, "1", "60");
    Appear(100, "2", "61");
    TakeSent();
    EXPECT_EQ(Press("1", ContextButton::Escort), "") << "whom?";
    EXPECT_EQ(Shown("[hud.hasPendingEscort]"), "1");
    EXPECT_EQ(Press("2", ContextButton::Escort), "[100] c 1 e,2|");
    EXPECT_EQ(Shown("[hud.hasPendingEscort]"), "0");
}

// Each costs the player a way, their cargo or their protection where it doesn't hold.
TEST_F(MapMenuTest, WhatBringsNothingIsNotOrdered) {
    GoTo("60", 100);
    Appear(100, "1", "60");
    for (const char* line : {"t,4,Foe", "ac,4,7000,3,x,0,p", "end,4", "t,6,Foe", "ac,6,7001,3,x,0,p", "end,6"})
        TellMap(100, line);
    const struct {
        const char *What, *Line, *Target;
        ContextButton Button;
        const char* Sent;
    } ROWS[] = {
        {"room for cargo", "av,1,1,5,10,0,0", "7", ContextButton::Collect, "[100] c 1 a,7,s|"},
        {"its ships are full", "av,1,1,10,10,0,0", "7", ContextButton::Collect, ""},
        {"they have just fought", "pvp,4,60,60000", "4", ContextButton::Attack, ""},
        {"they may be attacked again", "pvp,4,60,0", "4", ContextButton::Attack, "[100] c 1 a,4,f|"},
        {"the fleet is on its way there", "pvp,4,60,0", "4", ContextButton::Attack, ""},
        {"another one", "pvp,6,60,0", "6", ContextButton::Attack, "[100] c 1 a,6,f|"},
        {"the player has just fought", "pvp,1,60,60000", "4", ContextButton::Attack, ""},
    };
    for (const auto& row : ROWS) {
        TellMap(100, row.Line);
        TakeSent();
        EXPECT_EQ(Press(row.Target, row.Button), row.Sent) << row.What;
    }
}

// An attack on another base ends the protection of the player's own.
TEST_F(MapMenuTest, ProtectionIsNotLostUnasked) {
    const auto handle = Maps->ConnectMeta(101, MetaConnectionType::Spectator);
    GoTo("60", 101);
    for (const char* line : {"s,1000,500", "t,5,Castle", "ac,5,400,100,5000", "t,6,Castle", "ac,6,600,100,7000"})
        TellMap(101, line);
    Appear(101, "1", "60");
    Tell("t,3,PlayerInfo");
    for (const auto& [protection, sent] : {std::pair{600, ""}, {0, "[101] c 1 a,6,f|"}}) {
        Set("3", "protection", protection);
        TakeSent();
        MenuActionList::Run(*Ref(Maps->Find(101)->FindObj("6")), ContextButton::Attack);
        EXPECT_EQ(TakeSent(), sent) << protection;
    }
    handle->Dispose();
}

TEST_F(MapMenuTest, APlaceIsKeptOnce) {
    Define("Bookmark", {{"tag", "Bookmark"}});
    EXPECT_NE(Press("", ContextButton::Add_Bookmark), "");
    Tell("t,40,Bookmark");
    const Vector2 coord = Screen->Map->Space().ToUserCoord({500, 600});
    Set("40", "clientPos", fmt::format("100_{}_{}", static_cast<int>(coord.x), static_cast<int>(coord.y)));
    TakeSent();
    EXPECT_EQ(Press("", ContextButton::Add_Bookmark), "");
}

}  // namespace qd
