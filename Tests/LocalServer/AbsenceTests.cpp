// What players have begun must go on in the same way while they watch it, while they are away, and while the server is
// off.
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Social/Letters/Friends.h"
#include "Platform/Base/Base64.h"
#include "Platform/Base/Clock.h"
#include "Tests/LocalServer/GatewayClient.h"
#include "Tests/LocalServer/Veteran.h"
#include <filesystem>

namespace qd {
namespace {

using server::BaseChange, server::BaseObject, server::LocalServer, server::Player;

constexpr int LAMP_LIGHTERS = 11, JUN_OKAFOR = 2003, WORKSHOP = 86;
constexpr int64_t BEGIN = 1'798'267'500'000, HOUR = 3'600'000;

struct AbsenceTests : testing::Test {
    enum class While { WATCHED, AWAY, OFF };
    struct Row {
        const char* What;
        std::function<std::string(const Player& player, LocalServer& server)> Read;
    };

    ~AbsenceTests() override { End(); }

    void Open() {
        std::string problem;
        server::ServerOptions options;
        options.HasNeighbours = true;
        Server = LocalServer::Open({.Folder = Folder, .Options = options}, problem);
        ASSERT_TRUE(Server) << problem;
    }
    void End() {
        Client.reset();
        if (Server) Server->Close();
        std::filesystem::remove_all(Folder);
    }
    void Come() {
        Client.emplace(*Server);
        Client->SignIn("mockid", "1000");
        Client->SendLine("c 1001\nvb 1");
        EXPECT_NE(Client->WaitFor("hs\n"), "");
    }
    void Go() {
        Client.reset();
        for (bool isThere = true; isThere; std::this_thread::yield())
            Inspect([&](Player& player) { isThere = Server->GetCommunity().IsOnline(player); });
    }
    template <class Use> void Inspect(Use use) {
        Server->Change([&](server::ServerOptions&, server::World& world) { use(*world.Players().front()); });
    }
    void Say(std::string_view line) {
        Client->SendLine(line);
        Client->SendLine("ping");
        const std::string heard = Client->WaitFor("#\n");
        EXPECT_EQ(heard.find(",ad,"), heard.npos) << line << "\n" << heard;
    }
    void Pass(double seconds, double step) {
        for (; seconds > 0; seconds -= step) {
            Time.Advance(step);
            for (int i = 0; i < 5 && Network::RunDeadlines(); ++i) {}
        }
    }

    // A player with a bridge of level 3, a workshop, and enough of everything.
    void Begin(int day) {
        End();
        std::filesystem::create_directories(Folder);
        Time.SetDate(BEGIN);
        Open();
        Server->Change([&](server::ServerOptions&, server::World& world) {
            server::Base& base = world.Starter();
            BeginAsVeteran(base);
            base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_03";
            for (const char* type : {"Ore", "Rads", "Zyn"}) base.Find(type)->Values[0].second = 9000;
            for (auto& [key, value] : base.Find("PlayerInfo")->Values)
                if (key == "playerLevel") value = 10;
            base.Objects.push_back(
                {.Id = WORKSHOP, .Type = "MOD_REB_WOR_01", .At = {0, 16}, .Values = {{"powered", 1}}});
            base.Objects.push_back({.Id = 87, .Type = "Scrap", .Values = {{"count", 100}}});
        });
        Come();
        Network::Run([&] { Server->GetCommunity().SetDay(day, 12); });
    }

    // Lets the time pass in each way, and compares what the player then has.
    void Compare(const std::function<void()>& begin, std::span<const Row> rows) {
        constexpr struct {
            int Day, Hours;
        } TIMES[] = {{5, 9}, {5, 72}, {27, 72}};  // a month has 28 days
        for (const auto& time : TIMES) {
            std::vector<std::string> watched;
            for (const While how : {While::WATCHED, While::AWAY, While::OFF}) {
                Begin(time.Day);
                begin();
                Pass(3, 0.5);
                if (how == While::AWAY) Go();
                if (how == While::OFF) {
                    Server->Close();
                    Time.Advance(time.Hours * 3600);
                    std::string problem;  // a start that fails must not change what the next one finds
                    EXPECT_FALSE(LocalServer::Open({.Definitions = "nowhere", .Folder = Folder}, problem));
                    Open();
                } else Pass(time.Hours * 3600, 60);
                if (how != While::WATCHED) Come();
                Pass(2, 0.5);
                Inspect([&](Player& player) {
                    for (size_t i = 0; i < rows.size(); ++i) {
                        const std::string has = rows[i].Read(player, *Server);
                        if (how == While::WATCHED) watched.push_back(has);
                        EXPECT_EQ(has, watched[i]) << rows[i].What << " after " << time.Hours << " hours from day "
                                                   << time.Day << (how == While::OFF ? ", server off" : ", away");
                    }
                });
            }
        }
    }

    const std::string Folder = testing::TempDir() + "qd-absence-" + std::to_string(getpid());
    Clock::Manual Time{BEGIN};
    Ref<LocalServer> Server;
    std::optional<GatewayClient> Client;
};

auto NumberOfType(std::string_view type) {
    return [type](const Player& player, const LocalServer& server) {
        const BaseChange base(const_cast<Player&>(player).Base, server.GetDefinitions());
        return ToText(std::max(base.AmountOf(type), base.Available(type)));
    };
}

auto Fleet(int id) {
    return [id](const Player& player, LocalServer&) {
        const BaseObject& fleet = *player.Base.Find(id);
        return fmt::format("{} on {}", server::TextIn(fleet.Values, "state"), server::NumberIn(fleet.Values, "meta"));
    };
}

std::string MineOf(const Player& player, const LocalServer& server) {
    const BaseObject& mine = *player.Base.Find(Start::ORE_MINE);
    return fmt::format("{} with {}", mine.Type,
        BaseChange(const_cast<Player&>(player).Base, server.GetDefinitions()).MineContent(mine));
}

int64_t HoursAfterBegin(int64_t date) { return (date - BEGIN) / HOUR; }

}  // namespace

TEST_F(AbsenceTests, WorkFleetsAndNeighboursGoOn) {
    const Row ROWS[] = {
        {"an upgrade", MineOf},
        {"research", NumberOfType("RES_WEA_REB_HUL_GRA_01_02")},
        {"crafting", NumberOfType("PAR_FRAME")},
        {"a ship", NumberOfType("HullA")},
        {"a repair", Fleet(62)},
        {"digging", NumberOfType("Rads")},
        {"coming home", Fleet(Start::SECOND_FLEET)},
        {"an attack", NumberOfType("FLT_01")},
        {"staying there", Fleet(Start::FIRST_FLEET)},
        {"help of the alliance",
            [](const Player& player, LocalServer&) {
                return ToText(player.Base.Find(Start::BRIDGE)->Work.Help.Helpers.size());
            }},
        {"an asteroid",
            [](const Player& player, LocalServer&) {
                const server::Activity& work = player.Base.Find(Start::FIRST_ASTEROID + 2)->Work;
                return fmt::format("{} until {}", work.Tag, HoursAfterBegin(work.End));
            }},
        {"a new friend",
            [](const Player& player, LocalServer& server) {
                return ToText(server.GetCommunity().Get<server::Friends>().AreFriends(player.Id, JUN_OKAFOR));
            }},
        {"an answer",
            [](const Player&, LocalServer& server) {
                std::string dates;
                for (const server::Conversation& one : server.GetWorld().Community.Conversations)
                    for (const server::Letter& letter : one.Letters)
                        if (letter.From == JUN_OKAFOR) dates += fmt::format("{} ", HoursAfterBegin(letter.Date));
                return dates;
            }},
    };
    const auto begin = [&] {
        Client->SendSocialLine(fmt::format("alli base join {}", LAMP_LIGHTERS));
        Client->SendSocialLine(fmt::format("friend base 0/0 reqv {} Jun _ 0 1 102", JUN_OKAFOR));
        Client->SendSocialLine(
            fmt::format("conv base 1001/{0} send {0}:Jun:0:_:0 {1} en", JUN_OKAFOR, ToBase64("en:Hello")));
        for (const char* order : {"c 34 u", "c 33 b,RES_WEA_REB_HUL_GRA_01_02", "c 86 crf,RECIPE_TOK_FRAME,0",
                 "c 31 f,62,0", "c 32 e,HullA"})
            Say(order);
        std::string design;
        Inspect([&](Player& player) { design = ToText(player.Base.Find("EditHullEquipment")->Id); });
        Say("c " + design + " e,LB_01,WEA_REB_HUL_GRA_01_01");
        Say("c " + design + " y,0");
        Say("ry lf,61,mn,101:101");
        Say("ry lf,60,a,101:10000,f");
        Inspect([](Player& player) {
            player.Base.Find(Start::BRIDGE)->Work = {"upgrade", 360'000, Clock::UnixMilliseconds() + 100 * HOUR};
        });
        Say("c 30 h,upgrade");
    };
    Compare(begin, ROWS);
}

TEST_F(AbsenceTests, RaidersAndRecruitsComeInTheirTime) {
    const Row ROWS[] = {
        {"a mine", MineOf},
        // Raiders take a third. They came when the mine was nearly empty.
        {"what was robbed",
            [](const Player& player, LocalServer&) {
                const BaseObject* receipt = player.Base.Find("RECEIPT_HALE");
                return receipt && server::NumberIn(receipt->Values, "owed.Ore") < 50 ? "little" : "?";
            }},
        {"people who want to join",
            [](const Player& player, LocalServer& server) {
                std::string all;
                for (const server::AllianceRecord& alliance : server.GetWorld().Community.Alliances)
                    if (alliance.Id == player.Social.Alliance)
                        for (const server::JoinRequest& one : alliance.Requests)
                            all += fmt::format("{} after {}, ", one.Who, HoursAfterBegin(one.Date));
                return all;
            }},
        {"an invitation",
            [](const Player& player, LocalServer& server) {
                return ToText(server.GetCommunity().AllianceOf(2001) == player.Social.Alliance);
            }},
    };
    const auto begin = [&] {
        Client->SendSocialLine("alli base create Own_Ones|OWN|0|en|hello");
        Client->SendSocialLine("alli base invite 2001");
        Inspect([](Player& player) {
            for (const int building : {Start::BRIDGE, Start::ORE_MINE}) {
                const int gun = 900 + building;
                player.Base.Objects.push_back({.Id = gun, .Type = "WEA_REB_MOD_GRP_01_01"});
                player.Base.Find(building)->Fitted = {gun}, player.Base.Find(building)->Slots = {"HI_01"};
            }
            player.Base.RaidWave = 2;
        });
    };
    Compare(begin, ROWS);
    Inspect([](Player& player) {
        EXPECT_GT(player.Base.NextRaid - Clock::UnixMilliseconds(), HOUR) << "who comes back has time for repairs";
    });
}

// The second fleet is still on its way when the first one has emptied the field.
TEST_F(AbsenceTests, FleetsFindNoOreInAFieldThatWasJustEmptied) {
    const Row ROWS[] = {{"ore", NumberOfType("Rads")}, {"the fleet", Fleet(Start::FIRST_FLEET)}};
    const auto begin = [&] {
        Say("ry lf,61,mn,101:101");
        Pass(540, 1);
        Say("ry lf,60,mn,101:101");
        for (bool isEmpty = false; !isEmpty; Pass(1, 1))
            Inspect([&](Player&) { isEmpty = Server->GetWorld().IsBeaten("101:101"); });
    };
    Compare(begin, ROWS);
}

// While the computer sleeps, the date goes on, but no timer does. The mine's upgrade ended long ago.
TEST_F(AbsenceTests, MinesGiveTheirOreOnceAfterTheComputerHasSlept) {
    Begin(5);
    Say("c 34 u");
    Inspect([](Player& player) { player.Base.Find("Ore")->Values[0].second = 0; });
    Time.SetDate(BEGIN + 9 * HOUR);
    Say("c 34 b");
    Inspect([&](Player& player) { EXPECT_EQ(MineOf(player, *Server), "OreMineB with 0"); });
}

TEST_F(AbsenceTests, FleetsSentTogetherFightTogether) {
    const Row ROWS[] = {
        {"battles", [](const Player& player, LocalServer&) { return ToText(player.Base.Reports.size()); }}};
    const auto begin = [&] {
        Inspect([](Player& player) { player.Base.Find(Start::BRIDGE)->Type = "MOD_REB_POP_05"; });
        Client->SendToMap(700, "n 700");
        const std::string gate = Client->WaitFor("eof\n");
        const std::string enemy = gate.substr(gate.rfind("ac,", gate.find(",FLT_10\n")) + 3, 9);
        Say("ry lf,61,a," + enemy + ",f");
        Pass(6, 1);
        Say("ry lf,60,a," + enemy + ",f");
    };
    Compare(begin, ROWS);
}

}  // namespace qd
