#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Maps.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Tests/Game/Comms/ScriptedGateway.h"
#include <random>

namespace qd {

// For tests of the chat. The test takes the place of the server.
struct ChatTest : testing::Test {
    ChatTest() {
        EXPECT_TRUE(Session->Enter());
        Config::Inst().USER_ID = "7";
        for (const auto* key : {"chat_sys_msg_grp_info", "chat_sys_msg_muted", "chat_sys_msg_not_in_chat",
                 "chat_sys_msg_unknown_user_id", "chat_sys_msg_full_ignore_list", "chat_sys_msg_already_in_group",
                 "chat_sys_msg_grp_no_spaces", "chat_sys_msg_grp_join_help", "chat_sys_msg_grp_alphanumeric",
                 "chat_sys_msg_grp_character_limit", "chat_sys_msg_grp_not_in_grp", "chat_sys_msg_list_help",
                 "chat_sys_msg_player_list_title", "chat_sys_msg_end_of_list", "chat_sys_msg_type_next_for_more",
                 "chat_sys_msg_no_ignored_users", "chat_sys_msg_chn_disconnected", "chat_sys_msg_help",
                 "chat_sys_msg_help_no_ignore", "chat_sys_msg_help_group"})
            Texts->SetItem(key, std::string(key).substr(std::string_view("chat_sys_msg_").size()));
        for (const auto* key : {"chn_join_group", "chn_join_sector", "chn_join_planet", "chn_join_alliance",
                 "player_joined", "player_left", "ignored_user", "unignored_user", "unknown_cmd"})
            Texts->SetItem("chat_sys_msg_" + std::string(key), std::string(key) + " [s0]");
        Texts->SetItem("battle_vs", "against");
        Chat = New<ChatChannels>();
    }

    ~ChatTest() override { Chat->Dispose(); }

    void Say(std::string_view line) const { Social->On("chat client ")(line); }

    // Sends a message that `player`, such as "12:Ann", has written in a channel.
    void Write(const std::string& channel, const std::string& player, const std::string& text) const {
        Say(channel + " say " + std::to_string(++Messages) + "@" + player + "@0:1@en@@" + text);
    }

    std::string LinesOf(ChatChannelType channel) const {
        std::string lines;
        for (const Ref<ChatLine>& line : Chat->Tab(channel).Lines()) {
            const ChatMessageInfo& shown = line->Shown();
            if (!line->IsContinuation && shown.ShouldGroup()) lines += shown.Player.Name + ": ";
            (lines += shown.Body) += "|";
        }
        return lines;
    }

    std::string TakeOrders() const { return Session->TakeSaidText(); }

    static std::string Shown(std::string_view text) { return Context::Root().Process(text); }

    ScriptedGateway Gateway;
    const Ref<SignedIn> Session = New<SignedIn>(Gateway);
    const Ref<Context> Texts = (Context::Init(), Context::Root().Get("s"));
    const Ref<BaseGatewayConnection> Comms = New<BaseGatewayConnection>(*Session->Provider);
    const Ref<PelorixGatewayConnection> Social = New<PelorixGatewayConnection>(*Session->Provider);
    Ref<ChatChannels> Chat;
    mutable int Messages = 0;
};

// If a player loses the connection, the server removes the player from the chat's group. So the client must join the
// group again. Another player on the same device has another group.
TEST_F(ChatTest, RejoinsTheGroupAfterALostConnection) {
    const std::string own = Config::Inst().USER_ID;
    Say("grp_Tea join ok");
    for (const auto& [player, order] :
        {std::pair<std::string, std::string>("1002", ""), {own, "chat base grp_Tea /join\n"}}) {
        Chat->Dispose();
        Chat = New<ChatChannels>();
        Config::Inst().USER_ID = player;  // known after signing in
        (void)TakeOrders();
        Say("map_100 join ok");
        EXPECT_EQ(TakeOrders(), order) << player;
    }
    Say("grp_Tea leave x");
}

TEST_F(ChatTest, KeepsTheMessagesOfEachChannel) {
    EXPECT_EQ(LinesOf(ChatChannelType::Group), "grp_info|");
    Say("map_1200 join ok");
    Say("aln_5 join ok");
    Say("aln_5 mjoin 12:Ann:ABC");
    Write("aln_5", "12:Ann", "hello");
    Write("aln_5", "12:Ann", "is anybody here?");
    Write("aln_5", "7:Me", "yes");
    Say("aln_5 mleave 12:Ann gone");
    Say("aln_5 muted 30");
    Say("map_1203 mjoin 12:Ann:ABC");
    EXPECT_EQ(LinesOf(ChatChannelType::Alliance),
        "chn_join_alliance 5|player_joined Ann|Ann: hello|is anybody here?|Me: yes|player_left Ann|muted|");
    EXPECT_EQ(
        Shown("[dialog.chat.Alliance.connected] [dialog.chat.Alliance.unseen] [dialog.chat.Sector.id]"), "1 2 1200");
    Chat->SelectTab(ChatChannelType::Alliance);
    EXPECT_EQ(Shown("[dialog.chat.Alliance.unseen]"), "2") << "messages must stay unseen while the chat is closed";
    Chat->SetOpen(true);
    EXPECT_EQ(Shown("[dialog.chat.Alliance.unseen]"), "0");
    Say("aln_5 leave x");
    EXPECT_EQ(Chat->CurrentTab().Channel(), ChatChannelType::Sector)
        << "another tab must be selected when the alliance's tab is gone";
    Say("map_1200 leave x");
    EXPECT_EQ(LinesOf(ChatChannelType::Sector), "chn_join_sector 1200|chn_disconnected|")
        << "a tab must stay readable after its channel has closed";
}

// When the chat opens, it must show the newest message. It mustn't open an empty tab if there are messages in another
// one.
TEST_F(ChatTest, OpensTheTabWithTheNewestMessage) {
    const auto open = [&] {
        Chat->SelectUnreadTab();
        Chat->SetOpen(true);
        const ChatChannelType shown = Chat->CurrentTab().Channel();
        Chat->SetOpen(false);
        return shown;
    };
    for (const char* line : {"map_1200 join ok", "map_1203 join ok", "aln_5 join ok"}) Say(line);
    EXPECT_EQ(open(), ChatChannelType::Sector) << "the sector's tab must open while there are no messages";
    Write("map_1203", "12:Ann", "hello");
    EXPECT_EQ(open(), ChatChannelType::Planet);
    Chat->SelectTab(ChatChannelType::Sector);
    EXPECT_EQ(open(), ChatChannelType::Planet) << "the tab that has messages must open, even if all are seen";
    Write("map_1200", "12:Ann", "hello there");
    Write("aln_5", "12:Ann", "hello, friends");
    EXPECT_EQ(open(), ChatChannelType::Alliance);
    Chat->SelectTab(ChatChannelType::Sector);
    EXPECT_EQ(open(), ChatChannelType::Sector) << "the tab that the player chose must open while nothing is new";
    Write("aln_5", "12:Ann", "are you there?");
    Say("aln_5 leave x");
    EXPECT_EQ(open(), ChatChannelType::Sector) << "another tab must open when the alliance's tab is gone";
}

TEST_F(ChatTest, ShowsATranslationInPlaceOfTheOriginal) {
    for (const bool isFirst : {true, false}) {
        const std::string id = isFirst ? "5" : "6", written = "aln_" + id + " say 1@12:Ann@0:1@fr@@bonjour",
                          translated = "aln_" + id + " say 1@12:Ann@0:1@fr@en@hello";
        Say("aln_" + id + " join ok");
        Say(isFirst ? translated : written);
        Say(isFirst ? written : translated);
        EXPECT_EQ(LinesOf(ChatChannelType::Alliance), "chn_join_alliance " + id + "|Ann: hello|");
        const Ref<ChatLine> line = Chat->Tab(ChatChannelType::Alliance).Lines().back();
        line->SwitchLanguage();
        EXPECT_EQ(line->Shown().Body, "bonjour");
    }
}

static std::string SayHome() { return "1203,4,5"; }

TEST_F(ChatTest, RunsTypedCommands) {
    doors::Maps::HomeClientCoords.SetFunction<&SayHome>();
    Say("map_1200 join ok");
    Write("map_1200", "7:Ann:ABC", "hi");  // this is the player, whose name is Ann, too
    Write("map_1200", "12:Ann:ABC", "hi");
    Write("map_1200", "13:Ilse_Varga:ABC", "hi");
    const struct {
        std::string_view Typed, Sent, Said;
    } CASES[] = {
        {"  hello {you}  ", "chat base map_1200 hello (you)\n", ""},
        {"two\nlines", "chat base map_1200 two lines\n", ""},
        {"/LIST", "chat base map_1200 /list\n", ""},
        {"/base", "chat base map_1200 1203,4,5\n", ""},
        {"/pm Ann", "", ""},
        {"/pm 12 how are you", "gettut\nchat base map_1200 /pm 12 how are you\n", ""},
        {"\\say hi", "chat base map_1200 \\say hi\n", ""},
        {"/group", "", "grp_not_in_grp|"},
        {"/join", "", "grp_join_help|"},
        {"/join Alpha 7", "", "grp_no_spaces|"},
        {"/join Alpha-7", "", "grp_alphanumeric|"},
        {"/join Alpha7890123456789012", "", "grp_character_limit|"},
        {"/join Alpha7", "chat base grp_Alpha7 /join\n", ""},
        {"/ignore 99", "", "unknown_user_id|"},
        {"/ignore 7", "", "unknown_user_id|"},
        {"/ignore 12", "chat base none /ignore 12:Ann:ABC\n", "ignored_user Ann|"},
        {"/ignore 12", "", "ignored_user Ann|"},
        {"/unignore 12", "chat base none /allow 12\n", "unignored_user Ann|"},
        {"/ignore Ann", "chat base none /ignore 12:Ann:ABC\n", "ignored_user Ann|"},
        {"/unignore Ann", "chat base none /allow 12\n", "unignored_user Ann|"},
        {"/pm ilse varga  two blanks", "gettut\nchat base map_1200 /pm ilse_varga  two blanks\n", ""},
        {"/pm Ilse Varga", "", ""},
        {"/ignore Ilse Varga", "chat base none /ignore 13:Ilse_Varga:ABC\n", "ignored_user Ilse Varga|"},
        {"/unignore Ilse Varga", "chat base none /allow 13\n", "unignored_user Ilse Varga|"},
        {"/ignore Ilse", "", "unknown_user_id|"},
        {"/next", "", "list_help|"},
        {"/help", "", "help|help_group|"},
        {"/dance a waltz", "", "unknown_cmd /dance a waltz|"},
        {"/", "", "unknown_cmd /|"},
        {"   ", "", ""},
    };
    std::string before = LinesOf(ChatChannelType::Sector);
    for (const auto& row : CASES) {
        Chat->Submit(row.Typed);
        EXPECT_EQ(TakeOrders(), row.Sent) << row.Typed;
        const std::string now = LinesOf(ChatChannelType::Sector);
        EXPECT_EQ(now.substr(before.size()), row.Said) << row.Typed;
        before = now;
    }
    Chat->AllowIgnoreCommand = false;
    Chat->Submit("/list");
    EXPECT_EQ(TakeOrders(), "");
    Say("map_1200 leave x");
    Chat->Submit("anybody?");
    EXPECT_EQ(TakeOrders(), "");
    EXPECT_TRUE(LinesOf(ChatChannelType::Sector).ends_with("not_in_chat|"))
        << "the reason must be shown in the tab where the player has written";
}

TEST_F(ChatTest, KeepsAnUnknownCommandAsADraft) {
    Say("map_1200 join ok");
    const std::string draftId = Chat->CurrentTab().DraftId();
    Drafts::Of(draftId).clear();
    Chat->Submit("\\o/ we have won");
    EXPECT_EQ(std::exchange(Drafts::Of(draftId), ""), "\\o/ we have won");
}

TEST_F(ChatTest, ShowsARepeatedMessageOnce) {
    Say("map_1200 join ok");
    for (const char* text : {"Hello", R"({"r":"b","p":["Bo"]})"})
        for (int i = 0; i < 2; ++i) Say(std::string("map_1200 say ") + text[0] + "7@12:Ann@0:1@en@@" + text);
    EXPECT_EQ(Chat->Tab(ChatChannelType::Sector).Lines().size(), 3U)
        << "both messages must be listed once, after the server's line about joining";
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.chat.Sector.unseen", 0), 2);
}

TEST_F(ChatTest, ListsPlayersAPageAtATime) {
    Say("map_1200 join ok");
    std::string players;
    for (int i = 100; i < 112; ++i) players += std::to_string(i) + ":P:0,";
    Say("map_1200 list " + players);
    EXPECT_TRUE(doors::Chat::IsIgnored("105"));
    Write("map_1200", "105:P", "not heard");
    Chat->Submit("/next");
    Chat->Submit("/next");
    EXPECT_EQ(LinesOf(ChatChannelType::Sector),
        "chn_join_sector 1200|player_list_title|P-100|P-101|P-102|P-103|P-104|P-105|P-106|P-107|P-108|P-109|type_next_for_more|"
        "player_list_title|P-110|P-111|end_of_list|list_help|");
    Say("full list 1:a:0");
    EXPECT_TRUE(doors::Chat::IsIgnored("1") && !doors::Chat::IsIgnored("105"));
    doors::Chat::SetIgnored("55", true);
    EXPECT_EQ(TakeOrders(), "chat base none /ignore 55::0\n") << "a player whose name is unknown must be ignored by id";
}

TEST_F(ChatTest, ReadsPrewrittenMessagesAndSharedBattles) {
    Say("map_1200 join ok");
    const auto read = [&](const std::string& text) {
        const size_t before = Chat->Tab(ChatChannelType::Sector).Lines().size();
        Write("map_1200", "12:Ann", text);
        const auto& lines = Chat->Tab(ChatChannelType::Sector).Lines();
        return lines.size() == before ? "nothing" : lines.back()->Shown().Body + " " + lines.back()->Shown().BattleId;
    };
    EXPECT_EQ(read(JsonMessages::WriteReplay("[Bo]", "a/b-1.rep")), "Ann against &#91;Bo&#93; a/b-1.rep");
    EXPECT_EQ(read(JsonMessages::WriteReplay("Bo", "../secret")), "Ann against Bo ");
    EXPECT_EQ(read(JsonMessages::WriteReplay("Bo", "a-1", "Cy")), "Cy against Bo a-1")
        << "the battle's player must be named, since Ann only shares it";
    EXPECT_EQ(read(R"({"r":"","p":["Bo"]})"), "nothing");
    EXPECT_EQ(read(R"({"i":"zzz","m":"1204,1,2"})"), "nothing");
    EXPECT_EQ(read("{hello"), "nothing");
    EXPECT_EQ(read("{\"r\":1,\"p\":5}"), "nothing");

    Context::Root().SetItem("s.ship", "Frigate");
    const std::vector<std::string> values = {"[/s.ship]", "[s0][s0][s1]", ">/objects", "{0}<b>x</b>"};
    EXPECT_EQ(JsonMessages::Print("[s0], [s1], [s2], [s3] at {0}[s4]", "1204,1,2", values),
        "Frigate, [s0][s0][s1], >/objects, 1204,1,2x at 1204,1,2");
    EXPECT_EQ(JsonMessages::Write({"a1", "1204,1,2", std::vector<std::string>{"Bo"}}),
        R"({"i":"a1","m":"1204,1,2","p":["Bo"]})");
}

// Sends random messages. Each must be shown below the name of its sender, in the right order.
TEST_F(ChatTest, ShowsEachMessageBelowItsSendersName) {
    std::mt19937 random(4);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    Say("aln_5 join ok");
    std::vector<std::pair<std::string, std::string>> said;  // sender and text
    for (int i = 0; i < 2000; ++i) {
        const std::string player = std::to_string(10 + any(3)),
                          text = std::to_string(i) + std::string(static_cast<size_t>(any(90)), 'x');
        said.emplace_back("P" + player, text);
        Write("aln_5", player + ":P" + player, text);
        const auto& lines = Chat->Tab(ChatChannelType::Alliance).Lines();
        ASSERT_LE(lines.size(), 100u);
        if (i % 97 != 0 || i < 100) continue;
        std::string name;
        int inBlock = 0;
        for (size_t at = 0; at < lines.size(); ++at) {
            const ChatMessageInfo& line = lines[at]->Shown();
            const bool hasName = at == 0 || !lines[at]->IsContinuation;
            if (hasName) name = line.Player.Name;
            inBlock = hasName ? 1 : inBlock + 1;
            const auto& expected = said[said.size() - lines.size() + at];
            ASSERT_EQ(name + line.Body, expected.first + expected.second);
            ASSERT_LE(inBlock, 5);
        }
    }
}

TEST_F(ChatTest, IgnoresBrokenMessages) {
    Say("aln_5 join ok");
    for (const std::string_view line : {"", " ", "aln_5", "aln_5 say", "aln_5 say ", "aln_5 say @@@@@",
             "aln_5 say 1@2@3", "aln_5 dance now", "xyz_1 say x", "aln_5 mleave 12:Ann", "aln_5 mjoin nobody",
             "aln_5 group ,,:,1:", "aln_5 say 1@9:[b]Bo[/b]@0:1@en@@{\"i\":{\"i\":[]},\"m\":[]}",
             "aln_5 say 2@9:Bo@0:1@en@@{\"r\":\"x\",\"p\":{}}"})
        Say(line);
    EXPECT_THROW(Say("aln_5 say 1@9:Bo@Loud:1@en@@x"), BadLine);
    Write("aln_5", "9:[s0]<b>", "[s0][/s.battle_vs]>/x");
    EXPECT_TRUE(LinesOf(ChatChannelType::Alliance)
            .ends_with("&#91;s0&#93;&#60;b&#62;: &#91;s0&#93;&#91;/s.battle_vs&#93;&#62;/x|"))
        << LinesOf(ChatChannelType::Alliance);
}

}  // namespace qd
