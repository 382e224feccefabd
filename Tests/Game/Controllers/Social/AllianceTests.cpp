#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/PendingOrder.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Clock.h"
#include "Tests/Game/Controllers/BaseTest.h"

namespace qd {

// The player has the id 200 and is an officer of the alliance 7. Its other members are Karn (100) and Mira (300). The
// test takes the place of the servers.
struct AllianceTest : BaseTest {
    AllianceTest() {
        Config::Inst().SetPlayerId("200");
        Define("AllianceMember", {{"tag", "AllianceMember"}, {"leaderInactiveHours", "72"}});
        for (const char* kind : {"AllianceInfo", "AllianceRank", "AllianceRelations", "AllianceInvite",
                 "AlliancePlayerActivity", "BaseAlliance"})
            Define(kind, {{"tag", kind}});
        Alliance->Init();
        Make("16", "BaseAlliance");
    }
    ~AllianceTest() override { Alliance->Dispose(); }
    void Say(std::string_view line) const { Provider->OnPelorixMessage.Raise("alli client " + std::string(line)); }
    void Join(const std::string& id) const { Set("16", "allianceId", id); }
    void Tell7(const std::string& lines) {
        Say("msg 7 " + lines);
        Alliance->Update();
    }
    void Fill() {
        std::string lines = "t,1,AllianceInfo\ns,1,name,Wardens\ni,1,public,0\ni,1,members,3\n";
        for (const char* rank : {"2,0,63", "3,1,14", "4,2,0"}) {
            const auto words = Split(rank, ',');
            const std::string id(words[0]);
            lines += "t," + id + ",AllianceRank\ni," + id + ",level," + std::string(words[1]) + "\ni," + id
                + ",permissions.private," + std::string(words[2]) + "\n";
        }
        for (const char* member : {"100,2,Karn,10", "200,3,Me,30", "300,4,Mira,30"}) {
            const auto words = Split(member, ',');
            const std::string id(words[0]);
            lines += "t," + id + ",AllianceMember\ns," + id + ",name," + std::string(words[2]) + "\ni," + id
                + ",medals," + std::string(words[3]) + "\nbroken\ni," + id + ",level,x\ns," + id + ",rank,"
                + std::string(words[1]) + "\ns," + id + ",playerId," + id + "\n";
        }
        Tell7(lines + "vx\nhs\n");
    }
    static std::string Actions(const std::string& member) {
        return Shown("[instances.alliance." + member + ".UI.Promote][instances.alliance." + member
            + ".UI.Demote][instances.alliance." + member + ".UI.Kick][instances.alliance." + member + ".UI.Leave]");
    }

    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
    const Ref<PelorixGatewayConnection> Comms = New<PelorixGatewayConnection>(*Provider);
    const Ref<AllianceController> Alliance = New<AllianceController>();
};

TEST_F(AllianceTest, KnowsItsMembersAndThePlayersRights) {
    Fill();  // before the base's server says to which alliance the player belongs
    EXPECT_EQ(Shown("[instances.alliance.info.name]"), "");
    Join("7");
    Alliance->Update();
    EXPECT_EQ(
        Shown("[instances.alliance.info.name] [instances.alliance.player.name] [instances.alliance.info.officers]"),
        "Wardens Me 1");
    EXPECT_EQ(Shown("[instances.alliance.info.topPlayer.name]"), "Mira");
    EXPECT_EQ(Actions("100") + " " + Actions("200") + " " + Actions("300"), "0000 0001 2010");
    Tell7("i,1,public,1\n");  // in an open alliance, members who have played recently can't be removed
    EXPECT_EQ(Actions("300"), "2000");
    Tell7("s,200,rank,2\ns,100,rank,3\n");
    EXPECT_EQ(Actions("100") + " " + Actions("300"), "0120 1020");
    Tell7("d,300\n");
    EXPECT_EQ(Alliance->Roster().FindMember("300"), nullptr);
    Join("0");
    EXPECT_EQ(Shown("[instances.alliance.allianceId]:[instances.alliance.info.name]:[hud.processesToHelp]"), "0::0");
    EXPECT_TRUE(Alliance->AllObjects().empty());
}

TEST_F(AllianceTest, CountsTheWorkThatThePlayerCanHelpWith) {
    Join("7");
    Fill();
    const auto ask = [&](const char* id, const char* owner) {
        const std::string start = ",", work(id);
        Tell7("t," + work + ",AlliancePlayerActivity\ns," + work + ",owner," + owner + "\ns," + work
            + ",activityName,build\ns," + work + ",activityClass,Lab\ns," + work + ",activityClass,Lab\n");
    };
    ask("50", "100"), ask("51", "200"), ask("52", "300");
    EXPECT_EQ(Shown("[hud.processesToHelp] [instances.alliance.50.playerName]"), "2 Karn");
    ask("53", "400");
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "2") << "work of a player outside the alliance must not count";
    Tell7("t,400,AllianceMember\ns,400,playerId,400\n");
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "3");
    Tell7("d,400\n");
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "2") << "work of a player who has left the alliance must not count";
    TakeOrders();
    Alliance->HelpActivity("50");
    Alliance->HelpActivity("51");
    Tell7("d,50\n");
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "1");
    ask("53", "100");
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "2");
    Tell7("d,100\n");  // a member who has left needs no help
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "1");
    Alliance->HelpAllActivities();
    Alliance->Update();
    EXPECT_EQ(Shown("[hud.processesToHelp]"), "0");
}

TEST_F(AllianceTest, KnowsRelationsToOtherAlliancesUntilTheyEnd) {
    Join("7");
    Fill();
    Tell7("t,60,AllianceRelations\ni,60,stance,1\ns,60,target,9\n");
    EXPECT_EQ(Relations->RelationTo("9"), AllianceStance::AT_WAR);
    EXPECT_TRUE(Relations->IsAllied("7"));
    Say("basic 9 Foxes|FOX|1|4|900|3");
    EXPECT_EQ(Shown("[instances.alliance.60.name] [instances.alliance.60.members]"), "Foxes 4");
    Tell7("d,60\n");
    EXPECT_EQ(Relations->RelationTo("9"), std::nullopt);
    Tell7("t,61,AllianceRelations\ni,61,stance,1\ns,61,target,9\n");
    Tell7("t,62,AllianceRelations\ni,62,stance,3\ns,62,target,9\nd,61\n");
    EXPECT_EQ(Relations->RelationTo("9"), AllianceStance::FRIENDLY)
        << "the end of the old relation must not remove the new one";
    Tell7("d,62\n");
    EXPECT_EQ(Relations->RelationTo("9"), std::nullopt);
}

TEST_F(AllianceTest, MembersCanVoteOnAnInactiveLeader) {
    Context::Root().SetItem("global.vars.allianceVoteTime", 100);
    Context::Root().SetItem("global.vars.allianceVoteKickTime", 50);
    Join("7");
    Fill();
    const auto votes = [&] {
        return Shown(
            "[instances.alliance.100.UI.VoteYes][instances.alliance.100.UI.VoteNo][instances.alliance.100.UI."
            "ConfirmDemote]");
    };
    EXPECT_EQ(votes(), "000");
    Tell7("i,100,active,0\ni,1,lastVote," + ToText(Clock::UnixMilliseconds() / 1000) + "\n");
    EXPECT_EQ(votes(), "110");
    Tell7("i,200,vote,1\n");
    EXPECT_EQ(votes(), "200");
    Wait(101);
    Wait(0.1);
    Alliance->Update();
    EXPECT_EQ(votes(), "001");
    Wait(51);
    Wait(0.1);
    Alliance->Update();
    EXPECT_EQ(Alliance->FindAllianceInfo()->LeaderVoteActive(), KICKING_LEADER_STATUS::NONE);
}

TEST_F(AllianceTest, EachSearchEndsOnce) {
    struct Asker : ZelObject {
        void Hear(const AllianceSearchResponse* response) { Heard += response ? ToText(response->TotalNumRows) : "-"; }
        std::string Heard;
    };
    using Ask = AllianceSearchRequestManager::Query::Callback;
    const auto one = New<Asker>(), two = New<Asker>(), three = New<Asker>();
    const AllianceSearch fox{.By = AllianceSearch::Filter::NAME, .Text = "fo:x"},
        owl{.By = AllianceSearch::Filter::TAG, .Text = "owl"};
    TakeOrders();
    Alliance->Search().Request(fox, 0, 100, Ask::Make<&Asker::Hear>(one.Get()));
    Alliance->Search().Request(fox, 0, 100, Ask::Make<&Asker::Hear>(two.Get()));
    Alliance->Search().Request(owl, 0, 100, Ask::Make<&Asker::Hear>(three.Get()));
    Say("results_name N0-100-cat:0:5:[]");  // the client hasn't asked for this
    Say("results_name N0-100-fox:0:1:[9|Foxes|FOX|1|4|900|3|en_US]");
    Say("results_name N0-100-fox:0:1:[9|Foxes|FOX|1|4|900|3|en_US]");
    for (int i = 0; i <= AllianceSearchRequestManager::Query::SECONDS; ++i) Wait(1);
    EXPECT_EQ(one->Heard + " " + two->Heard + " " + three->Heard, "1 1 -");
}

TEST_F(AllianceTest, ListsItsNewsAndRequestsThemUntilComplete) {
    Join("7");
    Fill();
    Tell7(
        "vp,5000,1,Old_Bear,,|,900,alf\nvp,6000,0,Silent,,|,901,aj\nvp,x,1,Nobody\nvp,7000,1,1,|,1,ap\nvp,8000,1,FOX,The_Foxes,|,9,as,1\n");
    std::string feed;
    for (const FeedEntry* entry : Alliance->News().Feed().Filtered()) feed += ToText(entry->TimeStamp) + " ";
    EXPECT_EQ(feed, "8000 7000 5000 ");
    const auto isAsked = [&] {
        Log.Clear();
        Alliance->News().RequestFullFeed();
        return Log.Lines().find("Alliance: out") != std::string::npos;
    };
    EXPECT_TRUE(isAsked());
    EXPECT_FALSE(isAsked()) << "news must not be requested again before the answer";
    Wait(PendingOrder::TIMEOUT);
    EXPECT_TRUE(isAsked()) << "news must be requested again if no answer has come";
    Tell7("vp,4000,1,Old_Bear,,|,900,aj\n");
    EXPECT_FALSE(isAsked()) << "complete news must not be requested again";
}

TEST_F(AllianceTest, ShowsTheLatestNewsOfEachAllianceOldestFirst) {
    struct Bar : ZelObject, INoticeBar {
        void ShowNotices(const std::vector<Ref<HUDNotificationItem>>& shown) override {
            Types.clear();
            for (const auto& notice : shown) Types += notice->Notice().NoteType + " ";
        }

        std::string Types;
    };

    const auto notices = New<HUDNotificationManager>();
    const auto bar = New<Bar>();
    notices->SetController(bar.Get());
    Join("7");
    Fill();
    HUDNotificationManager::Notify({.NoteType = "Sale", .Message = "now", .Priority = 2});
    const auto hear = [&](int minutesAgo, const char* who, int stance) {
        const int64_t time = Clock::UnixMilliseconds() - minutesAgo * 60'000;
        Tell7(fmt::format("vp,{},1,{},_,|,9,as,{}\n", time, who, stance));
    };
    Tell7("s,200,lastEvent,1\n");  // the player has read everything before this
    hear(1, "FOX", 0);
    hear(60, "OWL", 1);
    hear(90, "FOX", 3);  // older than the first notice about this alliance
    EXPECT_EQ(bar->Types, "AllWar AllNeutral Sale ");
    notices->Dispose();
}

// The service repeats an old message about a member who had left. That member has come back since, and must stay in the
// list.
TEST_F(AllianceTest, KeepsAMemberWhoHasReturnedDespiteOldMessages) {
    const std::string past = "vp,4000,1,Me,,|,200,alf\n";
    Join("7");
    Tell7(past + "vx\n");
    Fill();
    Tell7(past);
    EXPECT_TRUE(Alliance->Roster().FindUserMember());
}

}  // namespace qd
