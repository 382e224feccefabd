#include "Game/Controllers/Base/Events/Wars/WarController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/LeaderboardRequestManager.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Wars.h"
#include "Lib/Core/Config.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include <gtest/gtest.h>

namespace qd {

struct WarTest : BaseTest {
    WarTest() {
        Define("Plate", {{"tag", "Part"}});
        Define("War", {{"tag", "AllianceWarEvent"}});
        Define("Feud", {{"tag", "CivilWarEvent"}});
    }

    // Begins a war with one step that needs 300 points. The step has two prizes, which can be taken three times and
    // twice.
    AllianceWarController& BeginWar() const {
        auto& war = Make<AllianceWarController>("7", "War");
        Set("7", "schId", 17), Set("7", "p.active", 1), Set("7", "a.active", 1);
        Set("7", "tiers.1.cost", 300), Set("7", "tiers.1.level", 4), Set("7", "tiers.1.locked", 1);
        const struct {
            const char *Key, *Id;
            int Order, Cost, Most;
        } PRIZES[] = {{"x", "PX", 2, 5, 2}, {"y", "PY", 1, 10, 3}};
        for (const auto& prize : PRIZES) {
            const std::string key = fmt::format("tiers.1.prizes.{}.", prize.Key);
            Set("7", key + "id", prize.Id), Set("7", key + "type", "Plate"), Set("7", key + "order", prize.Order);
            Set("7", key + "cost", prize.Cost), Set("7", key + "maxClaim", prize.Most), Set("7", key + "claimable", 1);
        }
        EXPECT_EQ(Tell("v,7,et,0,0,10,30,0,0"), "taken");
        EXPECT_EQ(Tell("v,7,tds"), "taken");
        TakeOrders();
        return war;
    }
};

TEST_F(WarTest, SellsThePrizesOfUnlockedTiers) {
    const Ref<AllianceWarController> war = &BeginWar();
    const struct {
        const char* Name;
        std::function<void()> Happens;
        const char* MostToClaim;  // how often each of both prizes can be taken
    } ROWS[] = {
        {"the tier is locked", [&] { Set("7", "points", 25); }, "0 0"},
        {"the tier is unlocked", [&] { Set("7", "tiers.1.locked", 0); }, "2 2"},
        {"one prize was taken", [&] { Set("7", "tiers.1.prizes.x.claimed", 1); }, "1 2"},
        {"few points are left", [&] { Set("7", "points", 9); }, "1 0"},
        {"the server repeats the prizes", [&] { Tell("v,7,tds"); }, "1 0"},
    };
    for (const auto& row : ROWS) {
        row.Happens();
        const char* shown =
            "[instances.base.7.tiers.1.cards.1.mostToClaim] [instances.base.7.tiers.1.cards.0.mostToClaim]";
        EXPECT_EQ(Shown(shown), row.MostToClaim) << row.Name;
    }
    const std::string cheap = Shown("[instances.base.7.tiers.1.cards.1.path]");
    EXPECT_FALSE(war->ClaimWarPrize(Shown("[instances.base.7.tiers.1.cards.0.path]"), 1));
    EXPECT_FALSE(war->ClaimWarPrize(cheap, 2));
    EXPECT_TRUE(war->ClaimWarPrize(cheap, 1));
    EXPECT_FALSE(war->ClaimWarPrize(cheap, 1)) << "a second tap must not claim the prize again";
    EXPECT_EQ(TakeOrders(), "c 7 czwm,4,PX,1\n");
    Context::Root().SetItem("objects.Plate.max", 9);
    Context::Root().SetItem("objects.Plate.cur", 9);
    Set("7", "points", 25);
    EXPECT_EQ(Shown("[instances.base.7.tiers.1.cards.1.state]"), "full")
        << "a prize must be marked as full if the player can't own more";
}

TEST_F(WarTest, ShowsCompleteBlueprintsAsShipsAmongItsPrizes) {
    Define("Ship", {{"tag", "Hull"}, {"iconSprite", "ship"}, {"blueprinticonSprite", "plan"}});
    Define("Plan", {{"tag", "Blueprint"}, {"pieces", 4}, {"completedItem", ">!/objects.Ship"}});
    BeginWar();
    for (const auto& [prize, pieces] : {std::pair("x", 3), {"y", 4}}) {
        const std::string key = fmt::format("tiers.1.prizes.{}.", prize);
        Set("7", key + "type", "Plan"), Set("7", key + "numPerClaim", pieces);
    }
    Tell("v,7,tds");
    const char* cards =
        "[instances.base.7.tiers.1.cards.1.type.numPerClaim] [instances.base.7.tiers.1.cards.1.sprite], "
        "[instances.base.7.tiers.1.cards.0.type.numPerClaim] [instances.base.7.tiers.1.cards.0.sprite]";
    EXPECT_EQ(Shown(cards), "3 plan, 1 ship") << "only a complete blueprint must be shown as a ship";
}

TEST_F(WarTest, SplitsThePrizesOfAPlaceIntoLines) {
    const Ref<AllianceWarController> war = &BeginWar();
    for (const int i : {0, 1, 2}) {
        const std::string prize = fmt::format("p.best.prize.{}.", i);
        Set("7", prize + "type", std::string(">!/objects.Plate")), Set("7", prize + "quantity", 10 + i);
    }
    Tell("v,7,lp,p,best");
    const char* lines =
        "[instances.base.7.p.places.rows.0.prizes.1.count] [instances.base.7.p.places.rows.2.prizes.0.count]"
        " [instances.base.7.p.places.rows.2.isFirstLine]";
    EXPECT_EQ(Shown(lines), "11 12 0");

    // The server sends all prizes again when the player opens the list.
    const Context* row = Context::Root().Exists("instances.base.7.p.places.rows.0");
    for (const int i : {0, 1, 2}) Set("7", fmt::format("p.best.prize.{}.quantity", i), 20 + i);
    EXPECT_EQ(Context::Root().Exists("instances.base.7.p.places.rows.0"), row)
        << "rows must not be made anew for each changed value";
    MainThread::RunPosted();
    EXPECT_EQ(Shown(lines), "21 22 0");
}

TEST_F(WarTest, GivesRankingPrizesOnlyOnceTheRanksAreFinal) {
    const Ref<AllianceWarController> war = &BeginWar();
    Set("7", "finalQueryDelay", 15.f);
    Tell("v,7,et,0,0,10,30,0,0");
    Set("7", "p.state", 1);
    const struct {
        const char* Step;
        int Order;
    } STEPS[] = {{"best", 1}, {"last", 3}, {"mine", 2}};
    for (const auto& step : STEPS) {
        const std::string key = fmt::format("p.{}.", step.Step);
        Set("7", key + "order", step.Order), Set("7", key + "claimable", 0);
        Set("7", key + "prize.0.type", std::string(">!/objects.Plate"));
        Set("7", key + "prize.0.quantity", step.Order * 10);
    }
    Tell("v,7,lp,p,best;last;mine");
    Set("7", "p.mine.claimable", 1);
    MainThread::RunPosted();
    const char* rows =
        "[instances.base.7.p.places.rows.0.count] [instances.base.7.p.places.rows.1.count]"
        " [instances.base.7.p.places.rows.1.isOwn] [instances.base.7.p.places.rows.2.count]"
        " [instances.base.7.p.brings.0.count]";
    EXPECT_EQ(Shown(rows), "10 20 1 30 20");
    EXPECT_FALSE(war->ClaimWarPrize("p")) << "ranking prizes must not be claimed while the war is running";
    Wait(11);
    war->CheckForRankUpdate();
    EXPECT_EQ(TakeOrders(), "") << "ranks must not be requested before the servers have counted them";
    Wait(5);
    war->CheckForRankUpdate();
    EXPECT_EQ(TakeOrders(), "c 7 ur\nc 7 lp\nc 7 lgp,p\nc 7 lgp,a\n")
        << "ranks and the prizes that can be taken must be requested once";
    EXPECT_TRUE(war->ClaimWarPrize("p"));
    EXPECT_FALSE(war->ClaimWarPrize("p")) << "a prize must not be claimed again before the answer";
    EXPECT_EQ(TakeOrders(), "c 7 czwm,p,mine,1\n");
    Set("7", "p.state", 2);
    EXPECT_FALSE(war->ClaimWarPrize("a"));
    EXPECT_EQ(Shown("[instances.base.CurrentWar.Id]"), "7");
    Wait(20);
    EXPECT_TRUE(war->IsDisposed());
    EXPECT_EQ(Base->FindObj<AllianceWarController>("7"), nullptr);
}

TEST_F(WarTest, TheRankingMarksTheSideOfEachPlayer) {
    const Ref<AllianceWarController> war = &BeginWar();
    const auto boards = New<LeaderboardRequestManager>();
    Set("7", "alliId", std::string("11")), Set("7", "lbEarlyView", 1);
    for (const char* enemy : {"", "Thorns"}) {
        Set("7", "enemyName", std::string(enemy));
        TakeOrders();
        war->RequestBoard("p");
        const std::string sent = TakeOrders();
        const std::vector<std::string_view> question = Split(std::string_view(sent).substr(0, sent.find('\n')), ' ');
        ASSERT_EQ(question.size(), 3u) << sent;
        const std::string answer = fmt::format(
            "lbrd,{},{},2,21;Ann;5;101;900;11:LAMP;0;1;0;0;,22;Bo;5;101;800;12:THRN;0;2;0;1;", question[1],
            question[2]);
        boards->ResponseOnLeaderboardData(Split(answer, ','), 0);
        const auto sideOf = [&](int row) {
            return war->Node().GetValueOrElse(fmt::format("p.lbfinal.{}.side", row), 0);
        };
        EXPECT_EQ(std::pair(sideOf(0), sideOf(1)), *enemy ? std::pair(1, 2) : std::pair(0, 0)) << answer;
        boards->ResponseOnInvalidLeaderboardQuery(
            war->BoardId("p"), fmt::format("id:{0}:{0}:1", Config::Inst().USER_ID));
    }
    boards->Dispose();
}

// The ranking shows its first rows and, below them, the player's own row. It must stay so if the client asks for the
// ranking again before the server has answered.
TEST_F(WarTest, TheRankingEndsWithThePlayersOwnRow) {
    const Ref<AllianceWarController> war = &BeginWar();
    const auto boards = New<LeaderboardRequestManager>();
    Set("7", "lbEarlyView", 1);
    const std::string own = Config::Inst().USER_ID;
    const auto answer = [&](const std::string& question, const std::string& rows) {
        const std::string line = fmt::format("lbrd,{},{},42{}", war->BoardId("p"), question, rows);
        boards->ResponseOnLeaderboardData(Split(line, ','), 0);
    };
    std::string first;
    for (int i = 1; i <= 5; ++i) first += fmt::format(",{0};Ann;5;101;900;11:LAMP;0;{1};0;{1};", 20 + i, i);
    const std::string range = fmt::format("range:{}:1:5", own);
    war->RequestBoard("p");
    answer(range, first);
    war->RequestBoard("p");
    answer(fmt::format("id:{0}:{0}:1", own), fmt::format(",{};Me;5;101;12;11:LAMP;0;41;0;40;", own));
    answer(range, first);
    EXPECT_EQ(Shown("[instances.base.7.p.lbfinal.3.rank] [instances.base.7.p.lbfinal.4.rank]"), "4 41");
    boards->Dispose();
}

TEST_F(WarTest, ExplainsWhyABattleBroughtNoPoints) {
    struct Ear : ZelObject {
        void Hear(std::string_view, std::string_view text, int, std::string_view icon) { Heard = text, Icon = icon; }
        std::string Heard, Icon;
    };
    const auto ear = New<Ear>();
    doors::Wars::OnBattleCounted.Add<&Ear::Hear>(ear.Get());
    Make<CivilWarController>("8", "Feud");
    const Ref<Context> texts = Context::Root().Get("s");
    texts->SetItem("civil_war_pvp_battle_cap", "[infoStrings.0] of [infoStrings.2] fights");
    texts->SetItem("civil_war_invalid_sector", "elsewhere");
    for (const auto& [line, text] : {std::pair("v,8,iwp,b,8,10;;12", "10 of 12 fights"), {"v,8,iwp,b,3", "elsewhere"},
             {"v,8,iwp,b,77", "elsewhere"}}) {
        EXPECT_EQ(Tell(line), "taken");
        EXPECT_EQ(ear->Heard, text) << line;
    }
    EXPECT_EQ(ear->Icon, "icon.star");
    Context::Root().SetItem("themes.evt.currencies.CURRENCY_CW_DEFAULT.pointsIcon", "lamp");
    Tell("v,8,cwp,b,5");
    EXPECT_EQ(ear->Icon, "lamp") << "the icon must be that of the war's currency";
    Context::Root().SetItem("themes.evt.currencies.CURRENCY_CW_DEFAULT.pointsIconRootPath", "item");
    Tell("v,8,cwp,b,5");
    EXPECT_EQ(ear->Icon, "item/lamp");
}

TEST_F(WarTest, KnowsWhichSectorsAreEnemies) {
    auto& war = Make<CivilWarController>("8", "Feud");
    const struct {
        const char* Mode;
        bool IsSame, IsOther;
    } ROWS[] = {{"", false, false}, {"disabled", false, false}, {"all", true, true}, {"same_sector", true, false},
        {"other_sector", false, true}};
    for (const auto& row : ROWS) {
        Set("8", "pvpMode", row.Mode);
        EXPECT_EQ(war.IsCivilWarEnemy(3, 3), row.IsSame) << row.Mode;
        EXPECT_EQ(war.IsCivilWarEnemy(3, 4), row.IsOther) << row.Mode;
    }
}

TEST_F(WarTest, KeepsItsEnemiesWhileAnotherWarIsAnnounced) {
    using enum PlayerRelations::CivilWar;
    const auto relations = New<PlayerRelations>();
    const int home = doors::Maps::HomeSector();
    const struct {
        const char *War, *Mode, *Times;
        PlayerRelations::CivilWar Neighbours, Others;
    } ROWS[] = {{"8", "same_sector", "0,0,10,30,0,0", STARTED, NONE}, {"9", "all", "5,0,10,30,0,0", STARTED, ANNOUNCED},
        {"8", "same_sector", "0,0,0,30,0,0", ANNOUNCED, ANNOUNCED}};
    for (const auto& row : ROWS) {
        if (!Base->FindObj(row.War)) Make<CivilWarController>(row.War, "Feud");
        Set(row.War, "pvpMode", row.Mode);
        Tell(fmt::format("v,{},et,{}", row.War, row.Times));
        EXPECT_EQ(relations->CivilWarWith(home), row.Neighbours) << row.War << " " << row.Times;
        EXPECT_EQ(relations->CivilWarWith(home + 1), row.Others) << row.War << " " << row.Times;
    }
}

TEST_F(WarTest, ReportsWhenItsEnemiesChange) {
    struct Ear : Disposable {
        void Hear() { ++Heard; }
        int Heard = 0;
    };
    const auto relations = New<PlayerRelations>();
    const auto ear = New<Ear>();
    Make<CivilWarController>("8", "Feud");
    Tell("v,8,et,0,0,10,30,0,0");
    relations->OnAllianceChanged.Add<&Ear::Hear>(ear.Get());
    Set("8", "pvpMode", "all");
    EXPECT_EQ(ear->Heard, 1) << "enemies that are known only after the start must be reported";
    Tell("v,8,d");
    EXPECT_EQ(ear->Heard, 2) << "the end of the war must be reported";
}

}  // namespace qd
