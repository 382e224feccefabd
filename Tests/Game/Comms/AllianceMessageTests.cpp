/*
 * Compares the text that each builder of AllianceMessage returns with a literal copy of what is
 * expected. An order begins with its command word, followed by the arguments with single spaces
 * between them. Free text such as a description comes last, since it can contain spaces itself.
 * The details of an alliance are joined with "|" instead and then passed to the create order as
 * one argument.
 */
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include <gtest/gtest.h>

namespace qd {

// Servers read the parts of these messages by their position.
TEST(AllianceMessage, WritesOrdersInTheServersFormat) {
    using M = AllianceMessage;
    // The rows also fix how values are written: booleans become 1 or 0, a negative number keeps
    // its sign, and a time such as 1700000000000, which needs more than 32 bits, appears in full.
    // Name and tag in the "name" order are joined by a colon. The left side is a std::string
    // because it has to own the text that was built.
    const std::pair<std::string, std::string_view> ROWS[] = {
        {M::AllianceDetails("Foo", "FO", true, "en", "hi"), "Foo|FO|1|en|hi"},
        {M::AllianceClient2ManagerCheckName("7", "Foo"), "check_name 7 Foo"},
        {M::AllianceClient2ManagerCheckTag("7", "FO"), "check_tag 7 FO"},
        {M::AllianceClient2ManagerGetBasic("7", "a1"), "get_basic 7 a1"},
        {M::AllianceClient2ManagerGetFull("7", "a1"), "get_full 7 a1"},
        {M::AllianceClient2ManagerGetExtra("7", "a1"), "get_extra 7 a1"},
        {M::AllianceClient2BaseCreate("Foo|FO|1|en|hi"), "create Foo|FO|1|en|hi"},
        {M::AllianceClient2BaseJoin("a1"), "join a1"},
        {M::AllianceClient2BaseRequestInvite("a1"), "ask a1"},
        {M::AllianceClient2BaseInvite("7", "Ann"), "invite 7 Ann"},
        {M::AllianceClient2BaseIgnoreRequest("7"), "ignore 7"},
        {M::AllianceClient2BaseKick("7"), "kick 7"},
        {M::AllianceClient2BaseLeave(), "leave"},
        {M::AllianceClient2BaseChangeLeader("7"), "leader 7"},
        {M::AllianceClient2BaseVoteInactiveLeader(false), "vote 0"},
        {M::AllianceClient2BaseRemoveInactiveLeader(), "remove"},
        {M::AllianceClient2BaseName("Foo", "FO"), "name Foo:FO"},
        {M::AllianceClient2BaseDescription("we, the few"), "desc we, the few"},
        {M::AllianceClient2BaseLanguage("en"), "lang en"},
        {M::AllianceClient2BasePublic(true), "public 1"},
        {M::AllianceClient2BaseStance("a2", -1, "BA", "Bar"), "stance a2 -1 BA Bar"},
        {M::AllianceClient2BaseChatAnnounce("come all"), "announce come all"},
        {M::AllianceClient2BaseNotice(1'700'000'000'000, "hi"), "notice 1700000000000 hi"},
        {M::AllianceClient2BaseHelp("7", "h3"), "help 7 h3"},
        {M::AllianceClient2BaseChangeRank("7", 2), "rank 7 2"},
        {M::AllianceClient2BaseChangeCaptaincy("7", 1), "captaincy 7 1"},
        {M::AllianceClient2BaseFindByName(0, 20, 1, 50, "en", "Fo"), "find_name_8 0 20 1 50 en Fo"},
        {M::AllianceClient2BaseFindByTag(0, 20, 1, 50, "en", "FO"), "find_tag_8 0 20 1 50 en FO"},
        {M::AllianceClient2BaseFindByPlanet(0, 20, 1, 50, "en"), "find_planet_8 0 20 1 50 en"},
        {M::AllianceClient2BaseFindBySector(0, 20, 1, 50, "en"), "find_sector_8 0 20 1 50 en"},
        {M::AllianceClient2BaseFindLeaderBoard(10), "find_lead 10"},
        {M::AllianceClient2BaseLeaderBoard(0, 10), "lead 0 10"},
        {M::AllianceClient2BaseRequestFeed(1'700'000'000'000), "feed 1700000000000"},
        {M::AllianceClient2BaseDebug("x y"), "dbg x y"},
    };
    // EXPECT_EQ goes on after a mismatch, so one run shows all wrong orders.
    for (const auto& [text, expected] : ROWS) EXPECT_EQ(text, expected);
}

}  // namespace qd
