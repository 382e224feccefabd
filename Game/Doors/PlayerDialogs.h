// Dialogs about the player: their account, settings, friends and missions.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Shows how the player signs in, and offers other ways.
struct AccountsInitData : DialogInitProperties {};

// The player's profile and settings. `startTab` is the page that is shown first: "settings", "notices", "account", or
// empty for the profile.
struct PlayerSettingsInitData : DialogInitProperties {
    explicit PlayerSettingsInitData(std::string_view startTab = {}) : StartTab(startTab) {}
    const std::string StartTab;
};

// Lets the player choose the language in which they write in the chat, and the languages that are translated for them.
struct ChatLanguagesInitData : DialogInitProperties {};

struct RenameInitData : DialogInitProperties {};

// The player's alliance, or the search for one. `startTab` is the page that is shown first: "roster", "help", or empty
// for the overview. `wanted` is the path of the member or request that is selected on that page.
struct AllianceInitData : DialogInitProperties {
    explicit AllianceInitData(std::string_view startTab = {}, std::string_view wanted = {})
        : StartTab(startTab), Wanted(wanted) {}
    const std::string StartTab, Wanted;
};

// Shows any alliance, by its id. It has a button to join the alliance, or shows its relation to the player's own.
struct AllianceInfoInitData : DialogInitProperties {
    explicit AllianceInfoInitData(std::string_view allianceId) : AllianceId(allianceId) {}
    const std::string AllianceId;
};

// Lets the leader change the name and the other data of the player's alliance.
struct AllianceEditInitData : DialogInitProperties {};

// The people whom the player knows. `startTab` is "messages", "recent", "friends", "foes", "requests" or "add". With a
// `playerId`, it shows the messages with that player, or selects the player in the list.
struct PeopleInitData : DialogInitProperties {
    static constexpr std::string_view TAG = "Messaging";
    explicit PeopleInitData(std::string_view startTab = {}, std::string_view playerId = {})
        : StartTab(startTab), PlayerId(playerId) {}
    // Opens the dialog in front of a large dialog. Use this function if the player has pressed a button, so that they
    // see the dialog at once.
    static void Open(std::string_view startTab, std::string_view playerId);
    const std::string StartTab, PlayerId;
};

// Shows another player, with buttons for what the player can do, such as writing a message.
struct PlayerInfoInitData : DialogInitProperties {
    explicit PlayerInfoInitData(std::string_view playerId) : PlayerId(playerId) {}
    const std::string PlayerId;
};

// Shows rankings. `startTab` is "Planet", "Sector", "Targets" or "Alliance". The second constructor is for the whole
// ranking of an event. `board` is the ranking's id on the server, and `ownRow` the id of the player's row.
struct LeaderboardInitData : DialogInitProperties {
    explicit LeaderboardInitData(std::string_view startTab = "Planet") : StartTab(startTab) {}
    LeaderboardInitData(std::string_view title, std::string_view board, std::string_view ownRow,
        std::string_view ownSide = {}, int mostRows = -1)
        : Title(title), Board(board), OwnRow(ownRow), OwnSide(ownSide), MostRows(mostRows) {}
    const std::string StartTab, Title, Board, OwnRow;
    const std::string OwnSide;  // the player's alliance, if two alliances fight each other
    const int MostRows = -1;    // the number of rows that the ranking of a war shows; -1: all
};

// Lists all missions. `missionId` is the mission that is open at first; it may be empty.
struct MissionHubInitData : DialogInitProperties {
    explicit MissionHubInitData(std::string_view missionId = {}) : MissionId(missionId) {}
    const std::string MissionId;
};

// Shows an event's prizes, and the points that the player has earned in it. `eventId` is the id of a
// `DestroyCargoEventController`.
struct EventInitData : DialogInitProperties {
    explicit EventInitData(std::string_view eventId) : EventId(eventId) {}
    const std::string EventId;
};

// The report of a battle. `entryId` is the id of its entry in the player's battle log.
struct BattleReportInitData : DialogInitProperties {
    explicit BattleReportInitData(std::string_view entryId) : EntryId(entryId) {}
    const std::string EntryId;
};

// After a victory, the player can buy further victories over the same enemy for a short time. `blitzId` is the id of a
// `BlitzController`. `isSubsequent` is false if the dialog opens right after the battle.
struct InstantVictoryInitData : DialogInitProperties {
    explicit InstantVictoryInitData(std::string_view blitzId, bool isSubsequent = false)
        : BlitzId(blitzId), IsSubsequent(isSubsequent) {
        ClosesOthers = true;
    }
    const std::string BlitzId;
    const bool IsSubsequent;
};

// Lists what has happened to the player. If `source` is set, it lists only what has come from there, such as the
// content of a purchase.
struct FeedInitData : DialogInitProperties {
    explicit FeedInitData(std::string_view source = {}) : Source(source) {}
    const std::string Source;
};

// Shows the code with which the player can invite friends, and the rewards for friends who have come.
struct InviteFriendsInitData : DialogInitProperties {};
// Shows the gift that the player gets for a friend's code. `item` is the path of the gift's definition.
struct SocialCodeAcceptedInitData : DialogInitProperties {
    SocialCodeAcceptedInitData(std::string_view item, int quantity) : Item(item), Quantity(quantity) {}
    const std::string Item;
    const int Quantity;
};
// Asks for the code of the friend who has invited the player.
struct SocialCodeInitData : DialogInitProperties {};

}  // namespace qd
