// Names for events that can happen to a player. The world's file, letters and conversations use them.
// `SocialRecord::StoryDates` has the date of each event, usually that of the first time.
#pragma once
#include <algorithm>
#include <string>

namespace qd::server::story {

inline const std::string FIRST_VICTORY = "first victory", FIRST_RAID_WON = "first raid won",
                         FIRST_RAID_LOST = "first raid lost", FIRST_LONG_WORK = "first long work",
                         AWAY = "away for 3 days", JOINED = "joined", FOUNDED = "founded an alliance",
                         OFFICER = "officer", VOTED = "voted", MISSED_THE_VOTE = "missed the vote",
                         VOTE_OVER = "vote over", TOP_10 = "top 10", FIRST_PLACE = "first place", WAR_WON = "war won",
                         WAR_LOST = "war lost", CAMPAIGN_DONE = "campaign done", LAMP_LIT = "lamp lit";

// A name or number completes each of these texts. For example, "left LAMP" means that the player has left the alliance
// with the tag LAMP.
inline const std::string BRIDGE = "bridge ", VISIT = "visit ", LEFT = "left ", ACCEPTED_BY = "accepted by ",
                         DECLINED_BY = "declined by ", FRIEND = "friend ", STORMED = "stormed ",
                         STORMED_ONE_OF = "stormed a captain of ", REPELLED = "repelled ", PASSED = "passed ",
                         PASSED_BY = "passed by ", SAW = "saw ";

// Whether an event with this name can happen. The ID of a mission, such as "MIS_NAV_RAI_01", is also an event: the
// player has claimed its reward. Tests check all names in the content with this function.
inline bool IsKnownEvent(const std::string& what) {
    const std::string* const facts[] = {&FIRST_VICTORY, &FIRST_RAID_WON, &FIRST_RAID_LOST, &FIRST_LONG_WORK, &AWAY,
        &JOINED, &FOUNDED, &OFFICER, &VOTED, &MISSED_THE_VOTE, &VOTE_OVER, &TOP_10, &FIRST_PLACE, &WAR_WON, &WAR_LOST,
        &CAMPAIGN_DONE, &LAMP_LIT};
    const std::string* const named[] = {
        &BRIDGE, &VISIT, &LEFT, &ACCEPTED_BY, &DECLINED_BY, &FRIEND, &STORMED, &REPELLED, &PASSED, &PASSED_BY, &SAW};
    return what.starts_with("MIS_") || std::ranges::any_of(facts, [&](const auto* fact) { return what == *fact; })
        || std::ranges::any_of(named, [&](const auto* fact) { return what.starts_with(*fact); });
}

}  // namespace qd::server::story
