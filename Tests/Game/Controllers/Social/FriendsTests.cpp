#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/PlayerRelations.h"
#include "Game/Controllers/Queries/GameInfoRequestManager.h"
#include "Game/Controllers/Social/Friends/SocialFriendsController.h"
#include "Game/Controllers/Social/Friends/SocialFriendship.h"
#include "Game/Controllers/Social/Messages/PrivateConversation.h"
#include "Game/Controllers/Social/Messages/PrivateMessagingController.h"
#include "Lib/Core/Config.h"
#include "Platform/Base/Base64.h"
#include "Tests/Game/Controllers/ScopeTest.h"

namespace qd {

// For tests of friends and private messages. The player has the id 200. The test takes the place of the server.
struct PeopleTest : ScopeTest {
    PeopleTest() { Config::Inst().SetPlayerId("200"); }
    ~PeopleTest() override {
        Friends->Dispose();
        Messages->Dispose();
        Info->Dispose();
    }
    void Say(std::string_view line) const { Provider->OnPelorixMessage.Raise(line); }
    void Befriend(int asker, int asked, std::string_view name = "Ann") const {
        Say("friend client 100/200 info 0;100:" + ToText(asker) + ":59:" + std::string(name)
            + ":7|ABC|Lamps:5:0:0:0;200:" + ToText(asked) + ":59:Me:0|0|:3:0:0:0;0;0;0");
    }
    void Write(int id, const std::string& text, int index = 1, int total = 1, std::string_view from = "100") const {
        Say("conv client 100/200 message " + ToText(id) + ";" + std::string(from) + ";5000;0;" + ToBase64("en:" + text)
            + ";" + ToBase64(":") + ";en " + ToText(index) + " " + ToText(total));
    }

    const Ref<PlayerRelations> Relations = New<PlayerRelations>();
    const Ref<BaseGatewayConnection> BaseComms = New<BaseGatewayConnection>(*Provider);
    const Ref<PelorixGatewayConnection> Comms = New<PelorixGatewayConnection>(*Provider);
    const Ref<GameInfoRequestManager> Info = New<GameInfoRequestManager>();
    const Ref<PrivateMessagingController> Messages = New<PrivateMessagingController>();
    const Ref<SocialFriendsController> Friends = New<SocialFriendsController>();
};

TEST_F(PeopleTest, KnowsTheStateOfAFriendship) {
    const struct {
        int Asker, Asked;
        std::string_view Shown;  // the relation, the number of friends and the number of requests
    } ROWS[] = {{1, 0, "asks 0 1"}, {1, 1, "friend 1 0"}, {1, -1, "  0 0"}, {1, 0, "asks 0 1"}, {-5, 0, "  0 0"}};

    for (const auto& [asker, asked, shown] : ROWS) {
        Befriend(asker, asked);
        EXPECT_EQ(Shown("[instances.social.friends.100/200.standing] [instances.social.friends.friends] "
                        "[instances.social.friends.requests]"),
            shown);
        EXPECT_EQ(Relations->IsFriend("100"), asker == 1 && asked == 1);
    }
}

TEST_F(PeopleTest, UpdatesTheLevelsOfFriends) {
    Befriend(1, 1);
    Friends->AskLevels();
    for (const char* id : {"1", "2"})  // the other request asks which friends are online
        Say(std::string("gi resp ") + id + R"( true  {"100": {"playerLevel": 9}})");
    EXPECT_EQ(Shown("[instances.social.friends.100/200.playerLevel]"), "9");
}

TEST_F(PeopleTest, KeepsSpecialCharactersInNames) {
    Befriend(1, 0, ">/s.x [b]");
    EXPECT_EQ(Shown("[instances.social.friends.100/200.name]"), "[ABC] >/s.x [b]");
    Wait(30);
    EXPECT_EQ(Shown("[instances.social.friends.100/200.rem]"), "30");
    Say("friend client 100/200 info 0;100:x");  // a broken message has no effect
    Say("friend client 100/300 info 0;100:1");
    Say("friend client 0/0 limits many");
    EXPECT_EQ(Shown("[instances.social.friends.count]"), "1");
    Say("gi notif s {\"100\": {\"status\": \"true\"}}");
    EXPECT_EQ(Shown("[instances.social.friends.100/200.online]"), "1");
}

TEST_F(PeopleTest, KeepsTheMessagesOfAConversation) {
    const std::string PLACE = "instances.messaging.100/200.";
    const auto take = [&](int other, int own) {
        Say("conv client 100/200 info 0;100:Ann_Lee:7:en:" + ToText(other) + ":1:;200:Me:0:en:" + ToText(own)
            + ":1:;5000");
    };
    take(1, 0);
    EXPECT_EQ(Shown("[" + PLACE + "name] [" + PLACE + "standing]"), "Ann Lee asks");
    Say("conv client 100/200 mcount 2 2 5000");
    EXPECT_EQ(Shown("[dialog.messaging.unreadMessages]"), "2");
    Write(1, "a:b [c] <b>", 1, 2);
    Write(2, "Hello", 2, 2);
    Write(2, "Hello", 2, 2);  // the player opens the conversation again
    const Ref<PrivateConversation> conversation = Messages->FindByPlayer("100");
    ASSERT_EQ(conversation->Messages().size(), 2u);
    EXPECT_EQ(Context::Root().GetValueOrElse(PLACE + "lastText", ""), "Hello");
    Say("conv client 100/200 message 3;100;5000;0;#;#;en 1 1");
    for (const char* id : {"1", "1", "9"}) Say(fmt::format("conv client 100/200 read {} 1", id));
    EXPECT_EQ(Shown("[dialog.messaging.unreadMessages]"), "1");
    take(-2, 1);  // Ann ends the conversation
    EXPECT_EQ(Shown("[" + PLACE + "standing]"), "over");
    EXPECT_EQ(conversation->Messages().back().Sender, PrivateMessage::From::GAME);
    take(1, 1);
    EXPECT_EQ(conversation->Messages().size(), 2u);
    Context::Root().SetItem("objects.PrivateConversation.messagesLimit", 2);
    Write(3, "And", 1, 1);
    EXPECT_EQ(conversation->Messages().size(), 2u);
    EXPECT_EQ(conversation->Messages().front().Body, "Hello") << "the oldest message must be removed";
    take(1, -1);
    EXPECT_EQ(Messages->FindByPlayer("100"), nullptr);
    EXPECT_EQ(Shown("[dialog.messaging.unreadMessages]"), "0");
}

TEST_F(PeopleTest, FollowsTheLastFiveConversationsThatWereOpened) {
    for (int other = 101; other <= 106; ++other) {
        Say(fmt::format("conv client {0}/200 info 0;{0}:Ann:7:en:1:1:;200:Me:0:en:1:1:;5000", other));
        TakeOrders("");
        Messages->ConversationShow(*Messages->FindByPlayer(ToText(other)));
        const bool isOneLeft = other == 106;
        EXPECT_EQ(std::ranges::count(TakeOrders("Conversation: out"), '\n'), isOneLeft ? 2 : 1) << other;
    }
}

// The list of conversations calls `RequestLastMessages` twice when it opens. Each conversation may be requested only
// once.
TEST_F(PeopleTest, RequestsTheLastMessageOfEachConversationOnce) {
    Say("conv client 101/200 info 0;101:Ann:7:en:1:1:;200:Me:0:en:1:1:;5000");
    Say("conv client 101/200 mcount 1 0 5000");
    TakeOrders("");
    Messages->RequestLastMessages();
    Messages->RequestLastMessages();
    EXPECT_EQ(std::ranges::count(TakeOrders("Conversation: out"), '\n'), 1);
}

// If the service doesn't accept a letter, its text must come back, however late. An old letter that only arrives now
// mustn't count as the answer. Another player on the same device mustn't see the text.
TEST_F(PeopleTest, ReturnsUnacceptedMessagesToTheDraft) {
    const std::string id = "100/200";
    const auto arrive = [&](int letter, int time, std::string_view text) {
        Say(fmt::format("conv client {} message {};200;{};1;{};{};en 1 1", id, letter, time,
            ToBase64("en:" + std::string(text)), ToBase64(":")));
    };
    Say("conv client 100/200 info 0;100:Ann:7:en:1:1:;200:Me:0:en:1:1:;5000");
    Say("conv client 100/200 mcount 1 0 5000");
    for (const char* text : {"One", "Two", "Three"}) Messages->SendMessage(*Messages->FindByPlayer("100"), text);
    arrive(1, 5000, "From last week");
    arrive(2, 6000, "One");
    Drafts::Of(id) = "And";
    Messages->GetDrafts().Refuse(id);
    EXPECT_EQ(Drafts::Of(id), "Two Three And");
    arrive(3, 6000, "Two");
    EXPECT_EQ(Drafts::Of(id), "Three And");
    Config::Inst().SetPlayerId("300");
    EXPECT_EQ(Drafts::Of(id), "");
    Config::Inst().SetPlayerId("200");
    EXPECT_EQ(std::exchange(Drafts::Of(id), {}), "Three And");
}

// The list must show the last letter of each conversation. The service only sends it to clients that open the
// conversation.
TEST_F(PeopleTest, OpensConversationsInTurnToFindTheirLastMessages) {
    const auto take = [&](int other, int last) {
        const std::string start = fmt::format("conv client {}/200 ", other);
        Say(start + fmt::format("info 0;{}:Ann:7:en:1:1:;200:Me:0:en:1:1:;5000", other));
        Say(start + fmt::format("mcount 2 0 {}000", last));
    };
    const auto tell = [&](int other, int id, int time, int index) {
        Say(fmt::format("conv client {}/200 message {};{};{}000;1;{};{};en {} 2", other, id, other, time,
            ToBase64(fmt::format("en:{} at {}", other, time)), ToBase64(":"), index));
    };
    const auto last = [](int other) { return Shown(fmt::format("[instances.messaging.{}/200.lastText]", other)); };
    const auto countOrders = [&] { return std::ranges::count(TakeOrders("Conversation: out"), '\n'); };
    for (int other = 101; other <= 107; ++other) take(other, other - 96);
    Messages->RequestLastMessages();
    EXPECT_EQ(countOrders(), 5) << "only a few conversations must be opened at a time";
    EXPECT_EQ(Messages->FindByPlayer("102")->KnowsLast(), false);
    tell(107, 1, 10, 1), tell(107, 2, 11, 2);
    EXPECT_EQ(last(107), "107 at 11");
    EXPECT_EQ(countOrders(), 2) << "the answered conversation must be left, and the next one be opened";
    Messages->ConversationShow(*Messages->FindByPlayer("106"));  // the player opens this conversation meanwhile
    EXPECT_EQ(countOrders(), 0) << "messages that are on their way must not be requested again";
    tell(106, 2, 10, 2), tell(106, 1, 9, 1);  // the server sends the newest letter by itself
    EXPECT_EQ(last(106), "106 at 10");
    EXPECT_EQ(Messages->FindByPlayer("106")->Messages().front().Id, "1");
    EXPECT_EQ(countOrders(), 0) << "the conversation that the player has opened must not be left";
    for (const int other : {105, 104, 103, 102}) tell(other, 1, other - 96, 2);
    EXPECT_EQ(countOrders(), 5) << "four conversations must be left, and the last one be opened";
}

}  // namespace qd
