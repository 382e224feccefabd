#pragma once
#include "Game/Comms/CommandText.h"

namespace qd {

// Builds commands about alliances. Commands to the alliance manager go out by
// `PelorixGatewayConnection::SendAllianceManagerCommand`, those to the base by
// `BaseGatewayConnection::SendAllianceCommand`.
class AllianceMessage {
    using Text = std::string_view;
public:
    static std::string AllianceDetails(Text name, Text tag, bool pub, Text language, Text description) {
        return Joined('|', name, tag, pub, language, description);
    }

    static std::string AllianceClient2ManagerCheckName(Text playerId, Text name) {
        return Words("check_name", playerId, name);
    }
    static std::string AllianceClient2ManagerCheckTag(Text playerId, Text tag) {
        return Words("check_tag", playerId, tag);
    }
    static std::string AllianceClient2ManagerGetBasic(Text playerId, Text allianceId) {
        return Words("get_basic", playerId, allianceId);
    }
    static std::string AllianceClient2ManagerGetFull(Text playerId, Text allianceId) {
        return Words("get_full", playerId, allianceId);
    }
    static std::string AllianceClient2ManagerGetExtra(Text playerId, Text allianceId) {
        return Words("get_extra", playerId, allianceId);
    }

    static std::string AllianceClient2BaseCreate(Text allianceDetails) { return Words("create", allianceDetails); }
    static std::string AllianceClient2BaseJoin(Text allianceId) { return Words("join", allianceId); }
    static std::string AllianceClient2BaseRequestInvite(Text allianceId) { return Words("ask", allianceId); }
    static std::string AllianceClient2BaseInvite(Text playerId, Text playerName) {
        return Words("invite", playerId, playerName);
    }
    static std::string AllianceClient2BaseIgnoreRequest(Text playerId) { return Words("ignore", playerId); }
    static std::string AllianceClient2BaseKick(Text playerId) { return Words("kick", playerId); }
    static std::string AllianceClient2BaseLeave() { return "leave"; }
    static std::string AllianceClient2BaseChangeLeader(Text newLeaderId) { return Words("leader", newLeaderId); }
    static std::string AllianceClient2BaseVoteInactiveLeader(bool kick) { return Words("vote", kick); }
    static std::string AllianceClient2BaseRemoveInactiveLeader() { return "remove"; }
    static std::string AllianceClient2BaseName(Text name, Text tag) { return Words("name", Joined(':', name, tag)); }
    static std::string AllianceClient2BaseDescription(Text description) { return Words("desc", description); }
    static std::string AllianceClient2BaseLanguage(Text language) { return Words("lang", language); }
    static std::string AllianceClient2BasePublic(bool pub) { return Words("public", pub); }
    static std::string AllianceClient2BaseStance(Text targetAlliance, int stance, Text targetTag, Text targetName) {
        return Words("stance", targetAlliance, stance, targetTag, targetName);
    }
    static std::string AllianceClient2BaseChatAnnounce(Text announcement) { return Words("announce", announcement); }
    static std::string AllianceClient2BaseNotice(int64_t prevTime, Text notice) {
        return Words("notice", prevTime, notice);
    }
    static std::string AllianceClient2BaseHelp(Text playerId, Text allianceActivityId) {
        return Words("help", playerId, allianceActivityId);
    }
    static std::string AllianceClient2BaseChangeRank(Text playerId, int rankId) {
        return Words("rank", playerId, rankId);
    }
    static std::string AllianceClient2BaseChangeCaptaincy(Text playerId, int captaincy) {
        return Words("captaincy", playerId, captaincy);
    }
    static std::string AllianceClient2BaseFindByName(
        int index, int count, int membersMin, int membersMax, Text language, Text searchStr) {
        return Words("find_name_8", index, count, membersMin, membersMax, language, searchStr);
    }
    static std::string AllianceClient2BaseFindByTag(
        int index, int count, int membersMin, int membersMax, Text language, Text searchStr) {
        return Words("find_tag_8", index, count, membersMin, membersMax, language, searchStr);
    }
    static std::string AllianceClient2BaseFindByPlanet(
        int index, int count, int membersMin, int membersMax, Text language) {
        return Words("find_planet_8", index, count, membersMin, membersMax, language);
    }
    static std::string AllianceClient2BaseFindBySector(
        int index, int count, int membersMin, int membersMax, Text language) {
        return Words("find_sector_8", index, count, membersMin, membersMax, language);
    }
    static std::string AllianceClient2BaseFindLeaderBoard(int count) { return Words("find_lead", count); }
    static std::string AllianceClient2BaseLeaderBoard(int index, int count) { return Words("lead", index, count); }
    static std::string AllianceClient2BaseRequestFeed(int64_t earliestReceived) {
        return Words("feed", earliestReceived);
    }
    static std::string AllianceClient2BaseDebug(Text args) { return Words("dbg", args); }
};

}  // namespace qd
