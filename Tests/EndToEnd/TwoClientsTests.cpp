#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Lib/Core/Config.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "Platform/Base/Base64.h"
#include "Tests/Game/Controllers/BaseTest.h"
#include "Tests/LocalServer/Social/SocialTest.h"

namespace qd {
namespace {

// What the server or a client knows about other people, seen by one player. Both texts must be the same.
struct KnownPeople {
    std::string Alliance = "none\n";
    std::set<std::string> Facts;  // each is a line of text

    std::string Text() const { return fmt::format("{}{}", Alliance, fmt::join(Facts, "\n")); }
};

// ---- What the server knows ----

std::string ServersWord(server::Community& people, const server::Player& player) {
    KnownPeople known;
    auto& alliances = people.Get<server::Alliances>();
    if (const server::AllianceRecord* own = alliances.Find(player.Social.Alliance)) {
        known.Alliance = fmt::format(
            "{} {} {} open {}: {}\n", own->Id, own->Name, own->Tag, own->IsPublic, own->Description);
        for (const int member : alliances.MembersOf(own->Id)) {
            const auto vote = own->Votes.find(member);
            known.Facts.insert(fmt::format("member {} rank {} vote {} captain {}", member,
                static_cast<int>(alliances.RankOf(*own, member)), vote == own->Votes.end() ? -1 : vote->second,
                std::ranges::count(own->Captains, member)));
        }
        for (const server::JoinRequest& request : own->Requests)
            known.Facts.insert(fmt::format("asks to join: {}", request.Who));
        for (const auto& [other, stance] : own->Stances)
            known.Facts.insert(fmt::format("stance to {}: {}", other, stance));
        for (const auto& owner : people.GetCore().GetWorld().Players())
            for (const server::BaseObject& object : owner->Base.Objects) {
                const server::HelpRequest& help = object.Work.Help;
                const bool isOpen = help.Id && !std::ranges::count(help.Helpers, player.Id);
                if (isOpen && owner->Social.Alliance == own->Id)
                    known.Facts.insert(fmt::format("{} wants help with {}", owner->Id, help.Id));
            }
    }
    for (const server::Friendship& one : people.Record().Friendships)
        if (one.Asker == player.Id || one.Asked == player.Id)
            known.Facts.insert(fmt::format("friendship {}/{} {}", std::min(one.Asker, one.Asked),
                std::max(one.Asker, one.Asked), one.AskedState == 1 ? "agreed" : "asked"));
    for (const server::Conversation& one : people.Record().Conversations) {
        const bool isFirst = one.First == player.Id, isTheirs = isFirst || one.Second == player.Id;
        if (!isTheirs || (isFirst ? one.FirstState : one.SecondState) < 0) continue;
        const auto isNew = [&](const server::Letter& letter) { return letter.From != player.Id && !letter.IsRead; };
        known.Facts.insert(fmt::format(
            "letters {}/{} unread {}", one.First, one.Second, std::ranges::count_if(one.LettersFor(player.Id), isNew)));
    }
    return known.Text();
}

// ---- What a client knows ----

struct SocialClient : BaseTest {
    explicit SocialClient(const std::string& playerId) {
        Config::Inst().SetPlayerId(playerId);
        for (const char* kind : {"AllianceInfo", "AllianceRank", "AllianceRelations", "AllianceInvite",
                 "AllianceMember", "AlliancePlayerActivity", "BaseAlliance"})
            Define(kind, {{"tag", kind}});
        Alliance->Init();
        Messages->Init();
        Make("16", "BaseAlliance");
    }
    ~SocialClient() override {
        Alliance->Dispose();
        Friends->Dispose();
        Messages->Dispose();
        Info->Dispose();
    }
    void TestBody() override {}
    using BaseTest::Set;

    // Adds broken messages before and after a good one. They must have no effect.
    void Hear(std::string_view message) const {
        const std::vector<std::string_view> words = Split(message, ' ');
        if (words.size() > 3 && (words[0] == "friend" || words[0] == "conv"))
            for (const char* broken : {"", " x", " 0;x;y", " 0;1001:many;1002:many;z"})
                Provider->OnPelorixMessage.Raise(
                    fmt::format("{} client {} {}{}", words[0], words[2], words[3], broken));
        std::string heard(message);
        if (const size_t end = heard.find('\n'); message.starts_with("alli client msg ") && end != heard.npos)
            heard.insert(end + 1, "broken\ni,1,members,many\nvp,x,1\nt\n");
        Provider->OnPelorixMessage.Raise(heard);
    }

    std::string Word() const {
        KnownPeople known;
        if (Alliance->IsInAlliance())
            known.Alliance = fmt::format("{} {} {} open {}: {}\n", Alliance->AllianceId(), InfoOf("name"),
                InfoOf("tag"), InfoOf("public"), InfoOf("description"));
        for (const auto& member : Alliance->FindAllObjectsOf<AllianceMemberController>())
            known.Facts.insert(fmt::format("member {} rank {} vote {} captain {}", member->PlayerId(), member->Rank(),
                member->Vote(), member->IsCaptain() ? 1 : 0));
        for (const auto& request : Alliance->FindAllObjectsOf<AllianceRequestController>())
            known.Facts.insert("asks to join: " + request->Node().GetValueOrElse("target", ""));
        for (const auto& relation : Alliance->FindAllObjectsOf<AllianceRelationsController>())
            known.Facts.insert(fmt::format("stance to {}: {}", relation->Target(), relation->Stance()));
        for (const auto& work : Alliance->FindAllObjectsOf<AlliancePlayerActivityController>())
            known.Facts.insert(fmt::format("{} wants help with {}", work->Owner(), work->Id()));
        for (const auto& friendship : Friends->FindAllObjectsOf<SocialFriendship>())
            known.Facts.insert(
                fmt::format("friendship {} {}", friendship->Id(), friendship->IsAccepted() ? "agreed" : "asked"));
        for (const auto& conversation : Messages->FindAllObjectsOf<PrivateConversation>())
            known.Facts.insert(fmt::format(
                "letters {} unread {}", conversation->Id(), conversation->Node().GetValueOrElse("unread", 0)));
        return known.Text();
    }
    static std::string InfoOf(std::string_view name) {
        return Context::Root().GetValueOrElse("instances.alliance.info." + std::string(name), "");
    }

    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
    const Ref<PelorixGatewayConnection> Social = New<PelorixGatewayConnection>(*Provider);
    const Ref<GameInfoRequestManager> Info = New<GameInfoRequestManager>();
    const Ref<PrivateMessagingController> Messages = New<PrivateMessagingController>();
    const Ref<SocialFriendsController> Friends = New<SocialFriendsController>();
    const Ref<AllianceController> Alliance = New<AllianceController>();
};

struct SocialOrder {
    int Who;  // 0 is Ada, 1 is Ben
    std::string_view Says;
    double SecondsLater = 0;  // the time that passes before the order
};

// "ID" is replaced by the id of Ada's alliance, "WORK" by the work for which she wants help.
constexpr SocialOrder SOCIAL_ORDERS[] = {
    {0, "alli base create Tin Whistles|TIN|0|en_US|We whistle, [/s.ok]"},
    {1, "alli base ask ID"},
    {0, "alli base invite 1002 Ben"},
    {0, "alli base rank 1002 3"},
    {0, "alli base captaincy 1002 1"},
    {1, "alli base stance 12 1 TOLL Toll Office"},
    {1, "alli base stance 15 3 FERN Quiet Garden"},
    {0, "alli base stance 12 0 TOLL Toll Office"},
    {0, "c 33 h,upgrade"},
    {1, "alli base help 1001 WORK"},
    {0, "alli base desc All are welcome"},
    {0, "alli base public 1"},
    {0, "friend base 0/0 reqv 1002 Ben _ 0 1 102"},
    {1, "friend srv 1001/1002 1002 plstate 1"},
    {0, "conv base 1001/1002 send 1002:Ben:0:_:0 ZW46SGVsbG8= en"},
    {1, "conv base 1001/1002 send 1001:Ada:0:_:0 ZW46SGVsbG8= en"},
    {1, "friend srv 1001/1002 1002 plstate -2"},
    {1, "alli base leave", 4000},
    {1, "alli base join 11"},
    {0, "alli base kick 1002"},
    {0, "alli base leave"},
    {0, "alli base join 11"},
    {1, "conv srv 1001/1002 1002 plstate -1"},
};

}  // namespace

// Each client only receives its own messages from the server. After each order, it must know the same as the server.
TEST_F(SocialTest, ClientsKnowTheSameAsTheServer) {
    struct Moment {
        std::vector<std::string> Heard;
        std::string Word;
        int Alliance = 0;
    };
    std::vector<Moment> moments[2];
    std::string work;
    Start();
    server::Player* players[] = {&Come("Ada"), &Come("Ben")};
    for (server::Player* player : players)
        for (auto& [key, value] : player->Base.Find("PlayerInfo")->Values)
            if (key == "playerLevel") value = 5;
    players[0]->Base.Find(Start::LAB)->Work = {"upgrade", 10'000, Clock::UnixMilliseconds() + 10'000'000};
    for (const server::Player* player : players) Told(*player);
    GetCommunity().OnLineSent = [&](const server::Player& player, std::string_view line) {
        moments[player.Id - 1001].back().Heard.emplace_back(line);
    };
    for (const SocialOrder& order : SOCIAL_ORDERS) {
        for (auto& all : moments) all.emplace_back();
        Pass(order.SecondsLater);
        std::string line(order.Says);
        const auto fill = [&](std::string_view place, const std::string& value) {
            if (const size_t at = line.find(place); at != line.npos) line.replace(at, place.size(), value);
        };
        fill("ID", ToText(players[0]->Social.Alliance));
        fill("WORK", ToText(players[0]->Base.Find(Start::LAB)->Work.Help.Id));
        if (work.empty() && players[0]->Base.Find(Start::LAB)->Work.Help.Id)
            work = ToText(players[0]->Base.Find(Start::LAB)->Work.Help.Id);
        Network::Run([&] {
            const bool isOrder = line.starts_with("c ");
            EXPECT_TRUE(isOrder ? GetCommunity().HandleOrder(*players[order.Who], line)
                                : GetCommunity().HandleLine(*players[order.Who], line));
            for (int i = 0; i < 2; ++i) {
                moments[i].back().Word = ServersWord(GetCommunity(), *players[i]);
                moments[i].back().Alliance = players[i]->Social.Alliance;
            }
        });
    }
    GetCommunity().OnLineSent = nullptr;

    for (int i = 0; i < 2; ++i) {
        SocialClient client(ToText(1001 + i));
        for (size_t at = 0; at < std::size(SOCIAL_ORDERS); ++at) {
            SCOPED_TRACE(fmt::format("{} after \"{}\"", i ? "Ben" : "Ada", SOCIAL_ORDERS[at].Says));
            const Moment& moment = moments[i][at];
            // this message comes from another server, so it can arrive before or after the others
            const auto join = [&] { client.Set("16", "allianceId", ToText(moment.Alliance)); };
            if (at % 2 == 0) join();
            if (i == SOCIAL_ORDERS[at].Who && SOCIAL_ORDERS[at].Says.starts_with("alli base help"))
                client.Alliance->HelpActivity(work);
            for (const std::string& message : moment.Heard) client.Hear(message);
            join();
            client.Alliance->Update();
            EXPECT_EQ(client.Word(), moment.Word);
        }
    }
}

}  // namespace qd
