#include "LocalServer/Events/EventRanking.h"
#include "LocalServer/Events/LeaderboardPrizes.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

const EventRanking::Rules* EventRanking::Find(std::string_view event) {
    if (mRules.empty()) {
        const Json calendar = mCommunity.Read("Calendar");
        for (const auto& [name, row] : calendar.at("rankings").items())
            if (row.is_object())
                mRules.push_back({.Name = name,
                    .Event = row.at("event"),
                    .Points = row.value("points", "points"),
                    .Best = row.at("best")});
    }
    const auto found = std::ranges::find(mRules, event, &Rules::Event);
    return found == mRules.end() ? nullptr : &*found;
}

std::vector<EventRanking::Row> EventRanking::Rank(const Rules& rules, const Player& player, int64_t now) const {
    const EventTime time = mCommunity.TimeOf(rules.Name, player, now);
    const std::vector<ComputerPlayer>& people = mCommunity.GetComputerPlayers().All();
    const double busiest = std::ranges::max(people, {}, &ComputerPlayer::Fights).Fights;
    std::vector<Row> rows;
    for (const ComputerPlayer& person : people) {
        const double form = SeededRandom(fmt::format("{} {} {}", rules.Name, person.Id, time.Begin)).Range(0.3f, 1.0f);
        const double share = busiest > 0 ? person.Fights / busiest * form : 0;
        rows.push_back({person.Id, static_cast<int>(rules.Best * share * AllianceScores::ElapsedPart(time, now))});
    }
    for (const auto& other : mCommunity.GetCore().GetWorld().Players())
        if (const BaseObject* event = other->Base.Find(rules.Event))
            rows.push_back({other->Id, NumberIn(event->Values, rules.Points)});
    std::erase_if(rows, [](const Row& row) { return row.Points == 0; });
    std::ranges::stable_sort(rows, std::greater(), &Row::Points);
    return rows;
}

std::vector<EventRanking::Row> EventRanking::Ranked(std::string_view event, const Player& player) {
    const Rules* rules = Find(event);
    return rules ? Rank(*rules, player, Clock::UnixMilliseconds()) : std::vector<Row>();
}

const char* EventRanking::HandleOrder(Player& player, BaseChange& base, BaseObject& object, const Words& order) {
    // The first three places have a row each. One more row shows the player, or the fourth place if the player is among
    // the first three or isn't in the ranking.
    constexpr size_t TOP_ROWS = 3;
    const Rules* rules = order[0] == "lp" ? Find(object.Type) : nullptr;
    if (!rules) return NOT_HANDLED;
    const std::vector<Row> rows = Rank(*rules, player, Clock::UnixMilliseconds());
    const auto own = static_cast<size_t>(std::ranges::find(rows, player.Id, &Row::Who) - rows.begin());
    for (size_t i = 0; i <= TOP_ROWS && i < rows.size(); ++i) {
        const size_t place = i == TOP_ROWS && own < rows.size() ? std::max(own, TOP_ROWS) : i;
        const std::string key = fmt::format("ranking.{}.", i);
        const Value who(ToText(rows[place].Who));
        if (TextIn(object.Values, key + "playerId") != ToText(rows[place].Who)) {
            base.Set(object, key + "playerId", who);
            base.Set(object, key + "name", Value(PlainName(mCommunity.ProfileOf(rows[place].Who, player).Name)));
        }
        SetIfNew(base, object, key + "rank", static_cast<int>(place) + 1);
        SetIfNew(base, object, key + "points", rows[place].Points);
    }
    // Players leave the ranking when they have spent all of their points. This clears their rows.
    for (size_t i = rows.size(); i <= TOP_ROWS; ++i)
        if (const std::string rank = fmt::format("ranking.{}.rank", i); NumberIn(object.Values, rank) > 0)
            base.Set(object, rank, 0);
    // `board` is the name with which the client can request the whole ranking, or empty if these rows already show all
    // players.
    const std::string board = rows.size() > TOP_ROWS + 1 ? std::string(BOARD) + object.Type : "";
    if (TextIn(object.Values, "rankingBoard") != board) base.Set(object, "rankingBoard", Value(board));
    if (!base.Lines.empty()) mCommunity.TellBase(player, std::exchange(base.Lines, {}));
    return NOT_HANDLED;  // the class of the event also handles this order
}

}  // namespace qd::server
