// Notices about other players: alliances, friends, battles, and bases that have moved.
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BattleToastNotices.h"
#include "Game/UIControllers/Events/NoticeClicks.h"
#include "Game/UIControllers/Events/StoredNotice.h"
#include "Game/Utils/PlayerNames.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

using Text = std::string_view;

// ---- Alliances: "vp,MILLISECONDS,1,TAG,NAME,|,..." ----

// Called when the player was removed from their alliance. Closes the alliance dialogs, which would cover the notice.
static void CloseAlliance(bool isNow) {
    if (!isNow) return;
    UIManager::Inst().CloseDialogWithInitData<GenericInputStringPopupInitData>();
    UIManager::Inst().CloseDialogWithInitData<AllianceInitData>();
}

static bool AboutAlliance(Telling& told) {
    told.Words.SetPlainText("tag", told.Said.Kept(3));
    told.Words.SetPlainText("name", PlayerNameForDisplay(told.Said.Kept(4)));
    if (told.Said.Code() == "j" || told.Said.Code() == "cr")
        told.Notice.OnClick = Call::Make<&clicks::ShowAlliance>(nullptr, "overview", "");
    if (told.Said.Code() == "ki") told.Then = CallWith<bool>::Make<&CloseAlliance>(nullptr);
    return true;
}

static bool AboutPermit(Telling& told) {
    if (told.Said.What() == "0") {
        told.Feed = "[/s.feed_captain_permit_revoked]";
        told.Notice.MessageTarget = "[/s.revoked]";
    }
    told.Notice.OnClick = Call::Make<&clicks::ShowAlliance>(nullptr, "roster", "");
    return true;
}

// ---- Friends: "v,-1,frd,WHO_DID_IT,WHAT,OTHER,NAME,?,?,STATE" ----

struct FriendshipChange {
    int What;   // what has changed; the sign only says which of the two players did it
    int State;  // how a friend request has ended, or ANY
    Text OwnFeed, Feed, Notice;
    Text OwnPage = "playerinfo", Page = "playerinfo";  // the page that a tap on the notice opens
    Text OwnType = "Social", Type = "Social";
};
static constexpr int ANY = 0, DECLINED = -2, LIST_FULL = -4, TIMED_OUT = -5;
static constexpr FriendshipChange FRIENDSHIP_CHANGES[] = {
    {-3, ANY, "[/s.feed_friendship_remove]", "[/s.feed_friendship_canceled_by_other]",
        "[/s.notification_friendship_cancelled_by_other]"},
    {3, ANY, "[/s.feed_friendship_remove]", "[/s.feed_friendship_canceled_by_other]",
        "[/s.notification_friendship_cancelled_by_other]"},
    {DECLINED, LIST_FULL, "", "[/s.feed_player_list_full]", "[/s.notification_friendship_list_full]"},
    {DECLINED, TIMED_OUT, "[/s.feed_friendship_request_timeout_me]", "[/s.feed_friendship_request_timeout_other]",
        "[/s.notification_friendship_timeout]"},
    {DECLINED, ANY, "[/s.feed_friendship_received_request_declined]", "[/s.feed_friendship_sent_declined]",
        "[/s.notification_friendship_sent_declined]"},
    {-1, ANY, "[/s.feed_friendship_received_request_accepted]", "[/s.feed_friendship_sent_request_accepted]",
        "[/s.notification_friendship_sent_request_accepted]", "friends", "friends"},
    {1, ANY, "[/s.feed_friendship_request_sent]", "[/s.feed_friendship_request_received]",
        "[/s.notification_friendship_request_received]", "friends", "requests", "FriendSend", "FriendReceive"},
    {2, ANY, "[/s.feed_friendship_cancelled]", "[/s.feed_friendship_received_request_canceled]",
        "[/s.notification_friendship_taken_back]"}};

static bool AboutFriend(Telling& told) {
    int what = 0;
    if (told.Said.Length() < 10 || !FromText(told.Said.Word(4), what)) return false;
    const int state = what == DECLINED ? told.Said.Number(9) : ANY;
    const auto* change = std::ranges::find_if(FRIENDSHIP_CHANGES,
        [&](const FriendshipChange& row) { return row.What == what && (row.State == ANY || row.State == state); });
    if (change == std::end(FRIENDSHIP_CHANGES)) return false;
    const bool isOwn = told.Said.What() == Config::Inst().USER_ID;
    // if the other player made the change, word 5 isn't the same on all servers
    const Text other = isOwn ? told.Said.Word(5) : told.Said.What();
    told.Words.SetPlainText("name", PlayerNameForDisplay(std::string(told.Said.Word(6))));
    told.Feed = isOwn ? change->OwnFeed : change->Feed;
    told.FeedType = isOwn ? change->OwnType : change->Type;
    told.Notice.MessageTarget = change->Notice;
    told.Notice.NoteType = isOwn ? "" : change->Type;
    told.Notice.Person = other;
    told.Notice.OnClick = Call::Make<&clicks::ShowFriends>(nullptr, isOwn ? change->OwnPage : change->Page, other);
    return true;
}

// ---- Battles ----

// The id of the other player, whose portrait the notice shows. Empty if the enemy was a fleet of the game.
static std::string OtherFighter(const Context& battle) {
    int number = 0;
    for (const char* key : {"winnerId", "loserId"})
        if (const std::string id = battle.GetValueOrElse(key, ""); id != Config::Inst().USER_ID)
            return FromText(id, number) && number >= PlayerResult::FIRST_PLAYER ? id : "";
    return {};
}

// Says how a battle ended, and against whom.
static bool AboutBattle(Telling& told) {
    static constexpr struct {
        Text Outcome, Upper, Lower, Other, OtherOfUnknown;
    } OUTCOMES[] = {{"0", "[/s.notification_BattleReport_lose_upper]", "[/s.notification_BattleReport_lose_lower]",
                        "winner", "loser"},
        {"1", "[/s.notification_BattleReport_win_upper]", "[/s.notification_BattleReport_win_lower]", "loser",
            "winner"},
        {"2", "[/s.notification_BattleReport_draw_upper]", "[/s.notification_BattleReport_draw_lower]", "loser",
            "winner"}};

    const std::string id(told.Said.What()), place = "instances.base." + id;
    const Context* battle = Context::Root().Exists(place);
    if (!battle) return false;  // the battle's report has been deleted
    const auto* row = std::ranges::find(
        OUTCOMES, battle->GetValueOrElse("outcome", ""), [](const auto& known) { return known.Outcome; });
    if (row == std::end(OUTCOMES)) throw BadLine("a battle has an unknown outcome: " + id);
    const std::string other = PlayerNameForDisplay(battle->GetValueOrElse(
        battle->GetNonEmptyStringOrElse("winnerId", "").empty() ? row->OtherOfUnknown : row->Other, ""));
    told.Words.SetPlainText("name", other);
    told.Notice.Message = row->Upper;
    told.Notice.MessageTarget = other.empty() ? "" : row->Lower;
    told.Feed = told.Notice.Message + " " + told.Notice.MessageTarget;
    told.ContextString = place;
    told.Notice.Person = OtherFighter(*battle);
    told.Notice.FrameworkResponseData = place;  // the notice is removed when the player has read the report
    told.IsBad = row->Outcome == "0";
    BattleToastNotices::AddResult(told.Notice, other);
    told.Notice.OnClick = Call::Make<&clicks::ShowReport>(nullptr, id, "");
    return true;
}

static bool AboutOutpost(Telling& told) {
    const int map = told.Said.Number(4), x = told.Said.Number(5), y = told.Said.Number(6);
    told.Notice.OnClick = Call::Make<&clicks::GoToPlace>(nullptr, map, x, y);
    told.Notice.FrameworkResponseData = clicks::NameOfPlace(map, x, y);
    return true;
}

static bool AboutTier(Telling& told) {
    told.Words.SetPlainText("s0", told.Said.What());
    told.Notice.ContextPath = "/instances.base.CurrentWar";
    return true;
}

// ---- The base has moved ----

static bool AboutMove(Telling& told) {
    told.Words.SetPlainText("name", told.Said.What());
    return true;
}

static void ExplainForcedMove(Text sector) {
    const auto words = New<ContextMap>();
    words->SetPlainText("name", sector);
    doors::Popups::Add({.Tag = "ForcedRelocate",
        .Title = "[/s.notification_forcedrelocate_upper:U]",
        .Message = words->Process("[/s.forcedrelocationpopup]")});
}

static bool AboutForcedMove(Telling& told) {
    told.Notice.OnClick = Call::Make<&ExplainForcedMove>(nullptr, told.Said.What());
    return AboutMove(told);
}

using enum NoticeRow::Ways;
static constexpr NoticeRow SOCIAL_NOTICES[] = {
    {"j", &AboutAlliance, {"Alliance", "[/s.feed_alliance_PlayerJoinedAlliance]"},
        {"Alliance", "allijoin", "[/s.notification_alliance_JoinedAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"cr", &AboutAlliance, {"Alliance", "[/s.feed_alliance_PlayerCreatedAlliance]"},
        {"Alliance", "allicreate", "[/s.notification_alliance_CreateAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"lf", &AboutAlliance, {"Alliance", "[/s.feed_alliance_PlayerLeftAlliance]"},
        {"Alliance", "allileft", "[/s.notification_alliance_LeftAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"ki", &AboutAlliance, {"Alliance", "[/s.feed_alliance_PlayerKickedAlliance]"},
        {"Alliance", "allikicked", "[/s.notification_alliance_KickedFromAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"acp", &AboutPermit, {"Alliance", "[/s.feed_captain_permit_received]"},
        {"Alliance", "allirankuser", "[/s.notification_captain_permit]", "[/s.received]"}, nullptr, 3, ALWAYS_SHOWS},
    {"frd", &AboutFriend, {"Social"}, {"Social", "friends", "[name:N]"}, nullptr, 3},

    {"bxr", &AboutBattle, {"BattleReport"}, {"BattleReport", "battleReport"}, nullptr, 20, STAYS | DUPLICATES},
    {"awoa", &AboutOutpost, {},
        {"OutpostUnderAttack", "outpostUnderAttack", "[/s.notification_aw_outpost_under_attack]",
            "[/s.notification_aw_zoom_in]"},
        nullptr, NoticeInit::ALARM, STAYS | ALWAYS_SHOWS | URGENT | DUPLICATES,
        "Base,Planet,Combat,Sector,CombatReplay"},
    {"awpt", &AboutTier, {},
        {"Event Tier Unlocked", "eventtierunlocked", "[/s.notification_aw_prize_tier_unlocked_upper:U]",
            "[/s.notification_aw_prize_tier_unlocked_lower]"},
        &Calls<&clicks::ShowWar>, 5, STAYS | ALWAYS_SHOWS | URGENT},

    {"rln", &AboutMove, {"Base", "[/s.feed_RelocateSuccessful]"},
        {"Base", "relocate", "[/s.notification_Relocate_upper]", "[/s.notification_Relocate_lower]"}, nullptr, 20,
        STAYS | ALWAYS_SHOWS},
    {"rlf", &AboutForcedMove, {"Base,Official", "[/s.feed_forcedrelocate]"},
        {"Sybil01", "relocate", "[/s.notification_forcedrelocate_upper]", "[/s.notification_forcedrelocate_lower]"},
        nullptr, 1, STAYS | ALWAYS_SHOWS},
};
static const NoticeList SOCIAL_LIST(SOCIAL_NOTICES);

}  // namespace qd
