// What is about the player: their account, settings, friends and missions.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// How the player signs in, and could.
struct AccountsInitData : DialogInitProperties {};

// The player's profile, with the settings. A page's name opens that one: "settings", "notices", "account"; empty for
// the profile.
struct PlayerSettingsInitData : DialogInitProperties {
    explicit PlayerSettingsInitData(std::string_view startTab = {}) : StartTab(startTab) {}
    const std::string StartTab;
};

// In which language the player writes in the chat, and which others are translated for them.
struct ChatLanguagesInitData : DialogInitProperties {};

// Asks for another name.
struct RenameInitData : DialogInitProperties {};

// The player's alliance. A page's name opens that one: "roster", "help"; empty for the overview, or the search for one.
// `wanted` is the path of whoever is selected there.
struct AllianceInitData : DialogInitProperties {
    explicit AllianceInitData(std::string_view startTab = {}, std::string_view wanted = {})
        : StartTab(startTab), Wanted(wanted) {}
    const std::string StartTab, Wanted;
};

// Any alliance, by its id: the way into it, or how the player's own stands to it.
struct AllianceInfoInitData : DialogInitProperties {
    explicit AllianceInfoInitData(std::string_view allianceId) : AllianceId(allianceId) {}
    const std::string AllianceId;
};

// The leader changes the player's alliance.
struct AllianceEditInitData : DialogInitProperties {};

// The people whom the player knows: "messages", "recent", "friends", "foes", "requests" or "add". With a player's id,
// the messages are those with them, and among friends and requests they are chosen.
struct PeopleInitData : DialogInitProperties {
    static constexpr std::string_view TAG = "Messaging";
    explicit PeopleInitData(std::string_view startTab = {}, std::string_view playerId = {})
        : StartTab(startTab), PlayerId(playerId) {}
    static void Open(std::string_view startTab, std::string_view playerId);  // for what the player presses
    const std::string StartTab, PlayerId;
};

// Another player: who they are, and what one can do about them.
struct PlayerInfoInitData : DialogInitProperties {
    explicit PlayerInfoInitData(std::string_view playerId) : PlayerId(playerId) {}
    const std::string PlayerId;
};

// Rankings: "Planet", "Sector", "Targets" or "Alliance". Or one of an event alone, whole: its name, the board as the
// server knows it, "PA_17", and whose row is the player's own.
struct LeaderboardInitData : DialogInitProperties {
    explicit LeaderboardInitData(std::string_view startTab = "Planet") : StartTab(startTab) {}
    LeaderboardInitData(std::string_view title, std::string_view board, std::string_view ownRow,
        std::string_view ownSide = {}, int mostRows = -1)
        : Title(title), Board(board), OwnRow(ownRow), OwnSide(ownSide), MostRows(mostRows) {}
    const std::string StartTab, Title, Board, OwnRow;
    const std::string OwnSide;  // the alliance, where two of them fight
    const int MostRows = -1;    // that a war tells of; -1: all
};

// All missions. The one with this id is open at first; it may be empty.
struct MissionHubInitData : DialogInitProperties {
    explicit MissionHubInitData(std::string_view missionId = {}) : MissionId(missionId) {}
    const std::string MissionId;
};

// An event in which the player earns points, by its object in the base: how many there are, and its prizes.
struct EventInitData : DialogInitProperties {
    explicit EventInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

// The report of a battle, by its entry in the player's battle log.
struct BattleReportInitData : DialogInitProperties {
    explicit BattleReportInitData(std::string_view entryId) : EntryId(entryId) {}
    const std::string EntryId;
};

// A short time for further attacks on an enemy that was beaten, by its object in the base. One that follows another
// lets the player buy at once.
struct BlitzInitData : DialogInitProperties {
    explicit BlitzInitData(std::string_view blitzId, bool isSubsequent = false)
        : BlitzId(blitzId), IsSubsequent(isSubsequent) {
        ClosesOthers = true;
    }
    const std::string BlitzId;
    const bool IsSubsequent;
};

// All that has happened to the player, to be read again. Of a purchase only what came with it.
struct FeedInitData : DialogInitProperties {
    explicit FeedInitData(std::string_view source = {}) : Source(source) {}
    const std::string Source;
};

// The player's own code for friends, and what they get for those who have come.
struct InviteFriendsInitData : DialogInitProperties {};
// What a friend's code has brought: "/objects.Coins".
struct SocialCodeAcceptedInitData : DialogInitProperties {
    SocialCodeAcceptedInitData(std::string_view item, int quantity) : Item(item), Quantity(quantity) {}
    const std::string Item;
    const int Quantity;
};
// Asks for the code of the friend who has invited the player.
struct SocialCodeInitData : DialogInitProperties {};

}  // namespace qd
