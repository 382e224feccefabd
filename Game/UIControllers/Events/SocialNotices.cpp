// Notices about alliances, friends and battles, and about a new place of the player's base.
#include "Game/Controllers/Base/BattleResults/BattleResultDescr.h"
#include "Game/Controllers/Combat/CombatController.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BattleToastDuplicates.h"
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
static void CloseAllianceDialogs(bool isNow) {
    if (!isNow) return;
    UIManager::Inst().CloseDialogWithInitData<GenericInputStringPopupInitData>();
    UIManager::Inst().CloseDialogWithInitData<AllianceInitData>();
}

static bool PrepareAlliance(NoticeContent& content) {
    content.Words.SetPlainText("tag", content.Stored.FeedWord(3));
    content.Words.SetPlainText("name", PlayerNameForDisplay(content.Stored.FeedWord(4)));
    if (content.Stored.Code() == "j" || content.Stored.Code() == "cr")
        content.Notice.OnClick = Call::Make<&clicks::ShowAlliance>(nullptr, "overview", "");
    if (content.Stored.Code() == "ki") content.OnFirstShown = CallWith<bool>::Make<&CloseAllianceDialogs>(nullptr);
    return true;
}

static bool PreparePermit(NoticeContent& content) {
    if (content.Stored.About() == "0") {
        content.Feed = "[/s.feed_captain_permit_revoked]";
        content.Notice.MessageTarget = "[/s.revoked]";
    }
    content.Notice.OnClick = Call::Make<&clicks::ShowAlliance>(nullptr, "roster", "");
    return true;
}

// ---- Friends: "v,-1,frd,WHO_DID_IT,WHAT,OTHER,NAME,?,?,STATE" ----

struct FriendshipChange {
    int What;   // the server's code for what has changed, such as `DECLINED`
    int State;  // the result of a friend request, or `ANY`
    Text OwnFeed, Feed, Notice;
    // The page that opens after a tap on the notice. `OwnPage` is for changes that the player has made, `Page` for
    // changes by the other player.
    Text OwnPage = "playerinfo", Page = "playerinfo";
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

static bool PrepareFriend(NoticeContent& content) {
    int what = 0;
    if (content.Stored.Length() < 10 || !FromText(content.Stored.Word(4), what)) return false;
    const int state = what == DECLINED ? content.Stored.Number(9) : ANY;
    const auto* change = std::ranges::find_if(FRIENDSHIP_CHANGES,
        [&](const FriendshipChange& row) { return row.What == what && (row.State == ANY || row.State == state); });
    if (change == std::end(FRIENDSHIP_CHANGES)) return false;
    const bool isOwn = content.Stored.About() == Config::Inst().USER_ID;
    // `About` is the player who has made the change. If this is the player of this client, the other player's id is
    // `Word(5)`.
    const Text other = isOwn ? content.Stored.Word(5) : content.Stored.About();
    content.Words.SetPlainText("name", PlayerNameForDisplay(std::string(content.Stored.Word(6))));
    content.Feed = isOwn ? change->OwnFeed : change->Feed;
    content.FeedType = isOwn ? change->OwnType : change->Type;
    content.Notice.MessageTarget = change->Notice;
    content.Notice.NoteType = isOwn ? "" : change->Type;
    content.Notice.Person = other;
    content.Notice.OnClick = Call::Make<&clicks::ShowFriends>(nullptr, isOwn ? change->OwnPage : change->Page, other);
    return true;
}

// ---- Battles ----

// The id of the other player, whose portrait the notice shows. Empty if the enemy was one of the game's own fleets.
static std::string OpponentIdOf(const Context& battle) {
    int number = 0;
    for (const char* key : {"winnerId", "loserId"})
        if (const std::string id = battle.GetValueOrElse(key, ""); id != Config::Inst().USER_ID)
            return FromText(id, number) && number >= PlayerResult::FIRST_PLAYER ? id : "";
    return {};
}

static bool PrepareBattle(NoticeContent& content) {
    static constexpr struct {
        Text Outcome, Upper, Lower, Other, OtherOfUnknown;
    } OUTCOMES[] = {{"0", "[/s.notification_BattleReport_lose_upper]", "[/s.notification_BattleReport_lose_lower]",
                        "winner", "loser"},
        {"1", "[/s.notification_BattleReport_win_upper]", "[/s.notification_BattleReport_win_lower]", "loser",
            "winner"},
        {"2", "[/s.notification_BattleReport_draw_upper]", "[/s.notification_BattleReport_draw_lower]", "loser",
            "winner"}};

    const std::string id(content.Stored.About()), place = "instances.base." + id;
    const Context* battle = Context::Root().Exists(place);
    if (!battle) return false;  // the player's battle log no longer has this battle
    const auto* row = std::ranges::find(
        OUTCOMES, battle->GetValueOrElse("outcome", ""), [](const auto& known) { return known.Outcome; });
    if (row == std::end(OUTCOMES)) throw BadLine("a battle has an unknown outcome: " + id);
    const std::string other = PlayerNameForDisplay(battle->GetValueOrElse(
        battle->GetNonEmptyStringOrElse("winnerId", "").empty() ? row->OtherOfUnknown : row->Other, ""));
    content.Words.SetPlainText("name", other);
    content.Notice.Message = row->Upper;
    content.Notice.MessageTarget = other.empty() ? "" : row->Lower;
    content.Feed = content.Notice.Message + " " + content.Notice.MessageTarget;
    content.ContextString = place;
    content.Notice.Person = OpponentIdOf(*battle);
    content.Notice.FrameworkResponseData = place;  // the notice is removed when the player has read the report
    content.IsBad = row->Outcome == "0";
    BattleToastDuplicates::AddResult(content.Notice, other);
    content.Notice.OnClick = Call::Make<&clicks::ShowReport>(nullptr, id, "");
    return true;
}

static bool PrepareOutpost(NoticeContent& content) {
    const int map = content.Stored.Number(4), x = content.Stored.Number(5), y = content.Stored.Number(6);
    content.Notice.OnClick = Call::Make<&clicks::GoToPlace>(nullptr, map, x, y);
    content.Notice.FrameworkResponseData = clicks::NameOfPlace(map, x, y);
    return true;
}

static bool PrepareWarTier(NoticeContent& content) {
    content.Words.SetPlainText("s0", content.Stored.About());
    content.Notice.ContextPath = "/instances.base.CurrentWar";
    return true;
}

// ---- Moving the base ----

static bool PrepareMove(NoticeContent& content) {
    content.Words.SetPlainText("name", content.Stored.About());
    return true;
}

static void ExplainForcedMove(Text sector) {
    const auto words = New<ContextMap>();
    words->SetPlainText("name", sector);
    doors::Popups::Add({.Tag = "ForcedRelocate",
        .Title = "[/s.notification_forcedrelocate_upper:U]",
        .Message = words->Process("[/s.forcedrelocationpopup]")});
}

static bool PrepareForcedMove(NoticeContent& content) {
    content.Notice.OnClick = Call::Make<&ExplainForcedMove>(nullptr, content.Stored.About());
    return PrepareMove(content);
}

using enum NoticeKind::Option;
static constexpr NoticeKind SOCIAL_NOTICES[] = {
    {"j", &PrepareAlliance, {"Alliance", "[/s.feed_alliance_PlayerJoinedAlliance]"},
        {"Alliance", "allijoin", "[/s.notification_alliance_JoinedAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"cr", &PrepareAlliance, {"Alliance", "[/s.feed_alliance_PlayerCreatedAlliance]"},
        {"Alliance", "allicreate", "[/s.notification_alliance_CreateAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"lf", &PrepareAlliance, {"Alliance", "[/s.feed_alliance_PlayerLeftAlliance]"},
        {"Alliance", "allileft", "[/s.notification_alliance_LeftAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"ki", &PrepareAlliance, {"Alliance", "[/s.feed_alliance_PlayerKickedAlliance]"},
        {"Alliance", "allikicked", "[/s.notification_alliance_KickedFromAlliance_upper]",
            "[/s.notification_alliance_Name_lower]"},
        nullptr, 2, ALWAYS_SHOWS},
    {"acp", &PreparePermit, {"Alliance", "[/s.feed_captain_permit_received]"},
        {"Alliance", "allirankuser", "[/s.notification_captain_permit]", "[/s.received]"}, nullptr, 3, ALWAYS_SHOWS},
    {"frd", &PrepareFriend, {"Social"}, {"Social", "friends", "[name:N]"}, nullptr, 3},

    {"bxr", &PrepareBattle, {"BattleReport"}, {"BattleReport", "battleReport"}, nullptr, 20, STAYS | DUPLICATES},
    {"awoa", &PrepareOutpost, {},
        {"OutpostUnderAttack", "outpostUnderAttack", "[/s.notification_aw_outpost_under_attack]",
            "[/s.notification_aw_zoom_in]"},
        nullptr, NoticeInit::ALARM, STAYS | ALWAYS_SHOWS | URGENT | DUPLICATES,
        "Base,Planet,Combat,Sector,CombatReplay"},
    {"awpt", &PrepareWarTier, {},
        {"Event Tier Unlocked", "eventtierunlocked", "[/s.notification_aw_prize_tier_unlocked_upper:U]",
            "[/s.notification_aw_prize_tier_unlocked_lower]"},
        &Calls<&clicks::ShowWar>, 5, STAYS | ALWAYS_SHOWS | URGENT},

    {"rln", &PrepareMove, {"Base", "[/s.feed_RelocateSuccessful]"},
        {"Base", "relocate", "[/s.notification_Relocate_upper]", "[/s.notification_Relocate_lower]"}, nullptr, 20,
        STAYS | ALWAYS_SHOWS},
    {"rlf", &PrepareForcedMove, {"Base,Official", "[/s.feed_forcedrelocate]"},
        {"Sybil01", "relocate", "[/s.notification_forcedrelocate_upper]", "[/s.notification_forcedrelocate_lower]"},
        nullptr, 1, STAYS | ALWAYS_SHOWS},
};
static const NoticeKinds SOCIAL_LIST(SOCIAL_NOTICES);

}  // namespace qd
