#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/Comms/LineTable.h"
#include <gtest/gtest.h>

namespace qd {

TEST(ChatRecordTest, ReadsTheNamesOfChannels) {
    const struct {
        std::string_view Text, Read;
    } CASES[] = {
        {"grp_alpha", "Group alpha"},
        {"grp_", "Group "},
        {"map_1200", "Sector 1200"},
        {"map_1203", "Planet 1203"},
        {"aln_5", "Alliance 5"},
        {"map_99", "none"},
        {"map_x1", "none"},
        {"_grp", "none"},
        {"xyz_1", "none"},
        {"grp", "none"},
    };
    for (const auto& row : CASES) {
        const ChatChannelInfo channel(row.Text);
        EXPECT_EQ(channel.IsValid() ? ToText(channel.Channel) + " " + channel.Id : "none", row.Read) << row.Text;
    }
}

TEST(ChatRecordTest, ReadsPlayersAndEscapesTheirNames) {
    const struct {
        std::string_view Text, Read;
    } CASES[] = {
        {"4711:Star_Rider", "Star Rider-4711 "},
        {"4711:Star:ABC", "&#91;ABC&#93;Star-4711 "},
        {"4711:Star:3:ABC:more", "&#91;ABC&#93;Star-4711 3"},
        {"1:[b]<x>:0", "&#91;b&#93;&#60;x&#62;-1 "},
        {"4711", "none"},
        {":Star", "none"},
    };
    for (const auto& row : CASES) {
        const ChatPlayerInfo player(row.Text);
        EXPECT_EQ(player.IsValid() ? player.FullName() + " " + player.VIPRank : "none", row.Read) << row.Text;
    }
}

TEST(ChatRecordTest, ReadsMessages) {
    const ChatMessageInfo message("grp_alpha", "9001@4711:Star_Rider:3:ABC@2:1712@en@@Meet at home@base");
    ASSERT_TRUE(message.IsValid());
    EXPECT_EQ(message.MessageId + message.Player.Name + message.TimeStamp + message.SourceLanguage + message.Body,
        "9001Star Rider1712enMeet at home@base");
    EXPECT_TRUE(message.Has(ChatMessageAttribute::Announcement) && !message.Has(ChatMessageAttribute::Private));

    const auto attributesOf = [](std::string_view field) {
        return ChatMessageInfo("aln_1", "1@4:A@" + std::string(field) + "@en@@x").Attributes;
    };
    EXPECT_EQ(attributesOf("1712"), 1);
    EXPECT_EQ(attributesOf("3:"), 3);
    EXPECT_EQ(attributesOf("Private, Announcement:5"), 3);
    EXPECT_THROW(attributesOf("Loud:5"), BadLine);
    EXPECT_FALSE(ChatMessageInfo("aln_1", "1@4:A@0:1@en@").IsValid());
    EXPECT_FALSE(ChatMessageInfo("aln_1", "1@nobody@0:1@en@@x").IsValid());
}

TEST(ChatRecordTest, ShortensTextsOnlyBetweenCharacters) {
    const auto shown = [](const std::string& text) { return ChatMessageInfo("aln_1", "1@4:A@0:1@en@@" + text).Body; };
    EXPECT_EQ(shown(std::string(300, 'a')), std::string(255, 'a'));
    EXPECT_EQ(shown(std::string(253, 'a') + "[b]"), std::string(253, 'a'));
    EXPECT_EQ(shown(std::string(250, 'a') + "[b]"), std::string(250, 'a') + "&#91;");
    EXPECT_EQ(shown(std::string(254, 'a') + "\U0001F600"), std::string(254, 'a'));
}

TEST(ChatRecordTest, FindsCoordinatesInTexts) {
    const auto place = FindChatCoordinates("in 12,3,4 or 1204,412,87 now");
    ASSERT_TRUE(place);
    EXPECT_EQ(place->Text, "1204,412,87");
    EXPECT_EQ(place->MapId + place->X + place->Y, 1204 + 412 + 87);
    EXPECT_FALSE(FindChatCoordinates("12,100,200"));
    EXPECT_FALSE(FindChatCoordinates("100,000,000 ore"));
    EXPECT_FALSE(FindChatCoordinates("99999999999,1,2"));
}

}  // namespace qd
