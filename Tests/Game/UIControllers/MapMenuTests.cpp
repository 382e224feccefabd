// Tests which orders the menus of maps send, depending on where the chosen fleet is.
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/GameFeatureController.h"
#include "Game/Controllers/Meta/Fleets/FleetActions.h"
#include "Game/Controllers/Meta/IShownMap.h"
#include "Game/Doors/ContextButton.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Game/Views/ViewInitParams.h"
#include "Tests/Game/Controllers/PlayerFleetsTest.h"

namespace qd {
namespace {

struct MenuMap : ZelObject, IShownMap {
    MetaController& ShownController() const override { return *Map; }

    void Follow(MetaObjectController*) override {}

    void OnNoFleetSelected() override {}

    bool FindTarget(const FleetQuery&) override { return false; }

    void ShowOrder(const ProxyFleet&, Vector2) override {}

    Vector2 HomePos() const override { return {}; }

    IShownMap* Get() { return this; }

    Ref<MetaController> Map;
};

int HomeOfMenuTest() { return 101; }

CombatInitParams sJoined;

void JoinInMenuTest(const CombatInitParams& battle) { sJoined = battle; }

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
        const EmptySpaceAction* place = target.empty() ? EmptySpaceActions::Find(button) : nullptr;
        if (place && (!place->WhyNot || place->WhyNot({500, 600}).empty())) place->Run({500, 600});
        if (object && MenuActionList::WhyNot(*object, button).empty()) MenuActionList::Run(*object, button);
        return TakeSent();
    }

    const Ref<MenuMap> Screen = New<MenuMap>();
private:
    std::vector<Ref<MetaConnectionHandle>> mHandles;
};

TEST_F(MapMenuTest, EachButtonSendsItsOrder) {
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
        {HERE, "8", Enter, "[100] c 1 a,8,p|"}, {HERE, "9", Guard, "[100] c 1 g,9|"}, {HERE, "5", Undock, ""}, {HERE, "7", Share_Cargo, ""},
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
        else GoTo("60", HERE);  // the fleet has left its base
    }
}

// While the player joins an attack on another base, the own base can be raided. The game must still report that.
TEST_F(MapMenuTest, OnlyABattleAtTheOwnBaseCountsAsItsDefence) {
    doors::Views::RequestCombatView.SetFunction<&JoinInMenuTest>();
    const auto handle = Maps->ConnectMeta(101, MetaConnectionType::Spectator);
    Screen->Map = Maps->Find(101);
    for (const char* line : {"s,1000,500", "t,7,Foe", "t,9,Castle"}) TellMap(101, line);
    for (const auto& [owner, isOwn] : {std::pair{"5000", true}, {"6000", false}}) {
        TellMap(101, "ac,9,5,6," + std::string(owner));
        for (const char* line : {"bj,9,B1,there,0,1,0,0,0", "bj,7,B1,there,0,1,0,0,0"}) TellMap(101, line);
        sJoined = {};
        MenuActionList::Run(*Screen->Map->FindObj("7"), ContextButton::View);
        EXPECT_EQ(sJoined.BattleId, "there");
        EXPECT_EQ(sJoined.IsBaseCombat, isOwn) << owner;
        EXPECT_EQ(sJoined.IsClientBase, isOwn) << owner;
    }
    sJoined = {};
    doors::Views::RequestCombatView.Clear();
    handle->Dispose();
}

TEST_F(MapMenuTest, FleetsCannotWarpToAClosedSector) {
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

TEST_F(MapMenuTest, SomeSectorsAllowNoEscorts) {
    const auto sectors = New<NonResidentialSectorController>(*Base);
    const auto handle = Maps->ConnectMeta(700, MetaConnectionType::Spectator);
    TellMap(700, "s,1000");
    for (const char* id : {"60", "61"}) GoTo(id, 700);
    Appear(700, "1", "60");
    Appear(700, "2", "61");
    for (const auto& [mode, why] : {std::pair{"disabled", "fens"}, {"enabled", ""}}) {
        sectors->Dispatch(
            Split("esd,base,700,100,false,,false,enabled,Orrin,,false,,,,Orrin,," + std::string(mode), ','));
        const auto* other = dynamic_cast<const MetaObjectController*>(Maps->Find(700)->FindObj("2"));
        EXPECT_EQ(FleetActions::WhyNotEscort(*Fleets->CurrentSelectedFleet(), other), why) << mode;
    }
    handle->Dispose();
    sectors->Dispose();
}

TEST_F(MapMenuTest, TheFleetChosenNextIsEscorted) {
    for (const char* id : {"60", "61"}) GoTo(id, 100);
    Appear(100, "1", "60");
    Appear(100, "2", "61");
    TakeSent();
    EXPECT_EQ(Press("1", ContextButton::Escort), "")
        << "nothing must be sent before the player has chosen the fleet to escort";
    EXPECT_EQ(Shown("[hud.hasPendingEscort]"), "1");
    EXPECT_EQ(Press("2", ContextButton::Escort), "[100] c 1 e,2|");
    EXPECT_EQ(Shown("[hud.hasPendingEscort]"), "0");
}

TEST_F(MapMenuTest, ADamagedFleetCannotEscort) {
    const Ref<ObjectController> other = Maps->Find(100)->FindObj("7");
    EXPECT_EQ(MenuActionList::WhyNot(*other, ContextButton::Escort), "");
    Set("60", "state", "damaged");
    Set("60", "launch", 0);
    EXPECT_NE(MenuActionList::WhyNot(*other, ContextButton::Escort), "");
}

// Such an order has no use, but would cost the player a flight, the cargo or the protection.
TEST_F(MapMenuTest, UselessOrdersAreNotSent) {
    GoTo("60", 100);
    Appear(100, "1", "60");
    for (const char* line : {"t,4,Foe", "ac,4,7000,3,x,0,p", "end,4", "t,6,Foe", "ac,6,7001,3,x,0,p", "end,6"})
        TellMap(100, line);
    const struct {
        const char *What, *Line, *Target;
        ContextButton Button;
        const char* Sent;
    } ROWS[] = {
        {"the fleet has room for cargo", "av,1,1,5,10,0,0", "7", ContextButton::Collect, "[100] c 1 a,7,s|"},
        {"the fleet's cargo is full", "av,1,1,10,10,0,0", "7", ContextButton::Collect, ""},
        {"the target has just fought", "pvp,4,60,60000", "4", ContextButton::Attack, ""},
        {"the target may be attacked again", "pvp,4,60,0", "4", ContextButton::Attack, "[100] c 1 a,4,f|"},
        {"the fleet is on its way to the target", "pvp,4,60,0", "4", ContextButton::Attack, ""},
        {"the player chooses another target", "pvp,6,60,0", "6", ContextButton::Attack, "[100] c 1 a,6,f|"},
        {"the player has just fought", "pvp,1,60,60000", "4", ContextButton::Attack, ""},
    };
    for (const auto& row : ROWS) {
        TellMap(100, row.Line);
        TakeSent();
        EXPECT_EQ(Press(row.Target, row.Button), row.Sent) << row.What;
    }
}

static int sWarnsOfProtection = 1;
static int FeaturesOfMenuTest(int flag) {
    return flag == GameFeatureController::FLAG_ATTACK_PROTECTION_WARNING ? sWarnsOfProtection : 0;
}

// Attacking another player ends the protection of the own base, so the player must be asked first.
TEST_F(MapMenuTest, AsksBeforeAnAttackEndsTheProtection) {
    doors::RootView::FeatureState.SetFunction<&FeaturesOfMenuTest>();
    GoTo("60", 100);
    Appear(100, "1", "60");
    for (const char* line : {"t,4,Foe", "ac,4,7000,3,x,0,p", "end,4", "t,6,Foe", "ac,6,7001,3,x,0,p", "end,6"})
        TellMap(100, line);
    Tell("t,3,PlayerInfo");
    const struct {
        int Protection, Warns;
        const char *Target, *Sent;
    } ROWS[] = {{600, 1, "4", ""}, {600, 1, "7", "[100] c 1 a,7,f|"}, {600, 0, "4", "[100] c 1 a,4,f|"},
        {0, 1, "6", "[100] c 1 a,6,f|"}};
    for (const auto& row : ROWS) {
        Set("3", "protection", row.Protection);
        sWarnsOfProtection = row.Warns;
        TakeSent();
        MenuActionList::Run(*Ref(Maps->Find(100)->FindObj(row.Target)), ContextButton::Attack);
        EXPECT_EQ(TakeSent(), row.Sent) << row.Protection << " " << row.Warns << " " << row.Target;
    }
    doors::RootView::FeatureState.Clear();
}

TEST_F(MapMenuTest, APlaceCanBeBookmarkedOnlyOnce) {
    Define("Bookmark", {{"tag", "Bookmark"}});
    EXPECT_NE(Press("", ContextButton::Add_Bookmark), "");
    Tell("t,40,Bookmark");
    const Vector2 coord = Screen->Map->Geometry().ToUserCoord({500, 600});
    Set("40", "clientPos", fmt::format("100_{}_{}", static_cast<int>(coord.x), static_cast<int>(coord.y)));
    TakeSent();
    EXPECT_EQ(Press("", ContextButton::Add_Bookmark), "");
}

}  // namespace qd
