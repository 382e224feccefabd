#include "LocalServer/Events/Leaderboards.h"
#include "LocalServer/Events/EventRanking.h"
#include "LocalServer/Events/Wars.h"
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Chat/Chat.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/MapPlan.h"
#include "LocalServer/World/Story.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int MOST_AT_ONCE = 100, FIRST_STRANGER = 9001;
constexpr int64_t CHANGE_SINCE = 7 * Calendar::DAY;

struct BoardQuery {
    std::vector<std::string_view> Parts;
    explicit BoardQuery(std::string_view text) : Parts(Split(text, ':')) {}
    int operator[](size_t index) const {
        int number = 0;
        return index < Parts.size() && FromText(Parts[index], number) ? number : 0;
    }
};

template <class Row> std::span<const Row> Window(const std::vector<Row>& rows, int firstPlace, int count) {
    const size_t from = std::min(static_cast<size_t>(std::max(firstPlace - 1, 0)), rows.size());
    const auto most = static_cast<size_t>(std::clamp(count, 0, MOST_AT_ONCE));
    return std::span(rows).subspan(from, std::min(most, rows.size() - from));
}

}  // namespace

// ---- Medals ----

void Leaderboards::OnPlayerAction(Player& player, const PlayerAction& action) {
    if (action.Medals != 0) AddMedals(player, action.Medals);
}

void Leaderboards::AddMedals(Player& player, int medals) {
    constexpr int TOLD[] = {1, 3, 5, 10, 15, 20, 30};
    const int64_t now = Clock::UnixMilliseconds();
    const int before = mCommunity.PlaceOf(player);
    player.Social.Medals = std::max(player.Social.Medals + medals, 0);
    player.Social.MedalsOn[mCommunity.GetCalendar().DayOf(now)] = player.Social.Medals;
    while (player.Social.MedalsOn.size() > 10) player.Social.MedalsOn.erase(player.Social.MedalsOn.begin());
    const int place = mCommunity.PlaceOf(player);
    if (place <= 10) player.Social.StoryDates.try_emplace(story::TOP_10, now);
    if (place == 1) player.Social.StoryDates.try_emplace(story::FIRST_PLACE, now);
    const auto reached = std::ranges::find_if(TOLD, [&](int step) { return place <= step && step < before; });
    if (reached != std::end(TOLD) && *reached < player.Social.BestPlaceTold) {
        player.Social.BestPlaceTold = *reached;
        if (player.Social.Alliance)
            mCommunity.Get<Chat>().Captains().React(player, "place", "alliance", {0.1f, 0.6f}, {{"n", ToText(place)}});
    }
    for (const ComputerPlayer& rival : mCommunity.GetComputerPlayers().All()) {
        if (!rival.IsRival) continue;
        const int theirs = mCommunity.GetComputerPlayers().MedalsOf(rival, mCommunity.GetCalendar(), now);
        const std::string passed = story::PASSED + rival.Name;
        if (player.Social.StoryDates.contains(story::JOINED) && player.Social.Medals > theirs)
            player.Social.StoryDates.try_emplace(passed, now);
        else if (player.Social.StoryDates.contains(passed) && player.Social.Medals < theirs)
            player.Social.StoryDates[story::PASSED_BY + rival.Name] = now;
    }
    if (const AllianceRecord* alliance = mCommunity.Get<Alliances>().Find(player.Social.Alliance))
        mCommunity.Get<Alliances>().TellMembers(
            *alliance, fmt::format("i,{},medals,{}\n", player.Id, player.Social.Medals));
    TellMedals(player);
    mCommunity.SaveSoon(player);
}

void Leaderboards::TellMedals(Player& player) const {
    std::string lines;
    if (const BaseObject* info = player.Base.Find("PlayerInfo"))
        AppendValueLine(lines, ToText(info->Id), "lbScore", player.Social.Medals);
    mCommunity.TellBase(player, lines);
}

// ---- Rows ----

void Leaderboards::SetPlaces(std::vector<Row>& rows) {
    std::ranges::stable_sort(rows, std::greater(), &Row::Score);
    for (size_t i = 0; i < rows.size(); ++i) rows[i].Place = static_cast<int>(i) + 1;
}

std::vector<Leaderboards::Row> Leaderboards::ByMedals(const Player& viewer, int map) const {
    const int64_t now = Clock::UnixMilliseconds(),
                  before = std::max(now - CHANGE_SINCE, mCommunity.GetCalendar().Begin());
    const ComputerPlayers& people = mCommunity.GetComputerPlayers();
    const int since = mCommunity.GetCalendar().DayOf(before);
    std::vector<Row> rows, earlier;
    for (const ComputerPlayer& person : people.All()) {
        rows.push_back({person.Id, people.MedalsOf(person, mCommunity.GetCalendar(), now)});
        earlier.push_back({person.Id, people.MedalsOf(person, mCommunity.GetCalendar(), before)});
    }
    for (const auto& player : mCommunity.GetCore().GetWorld().Players()) {
        const bool isThere = map % 100 ? player->HomePlanet == map : player->HomePlanet / 100 == map / 100;
        if (!isThere && player.get() != &viewer) continue;
        rows.push_back({player->Id, player->Social.Medals});
        const auto then = player->Social.MedalsOn.upper_bound(since);
        earlier.push_back({player->Id, then == player->Social.MedalsOn.begin() ? 0 : std::prev(then)->second});
    }
    const int wanted = mCommunity.GetCore().GetOptions().MinBoardRows;
    for (int id = FIRST_STRANGER; std::ssize(rows) < wanted; ++id) rows.push_back({id, (id * 37) % 900});
    SetPlaces(rows);
    SetPlaces(earlier);
    for (Row& row : rows)
        if (const auto then = std::ranges::find(earlier, row.Who, &Row::Who); then != earlier.end())
            row.Change = then->Place - row.Place;
    return rows;
}

std::vector<Leaderboards::Row> Leaderboards::ByWarPoints(int64_t now) const {
    std::vector<Row> rows;
    for (const AllianceRecord& alliance : mCommunity.Record().Alliances)
        if (mCommunity.GetAllianceScores().IsAtWar(alliance.Id, now))
            for (const AllianceScores::Share& share : mCommunity.GetAllianceScores().WarShares(alliance.Id, now))
                if (share.Points > 0) rows.push_back({share.Who, share.Points});
    SetPlaces(rows);
    return rows;
}

std::vector<Leaderboards::Row> Leaderboards::AlliancesAtWar(int64_t now) const {
    std::vector<Row> rows;
    for (const AllianceRecord& alliance : mCommunity.Record().Alliances)
        if (mCommunity.GetAllianceScores().IsAtWar(alliance.Id, now))
            rows.push_back({alliance.Id, mCommunity.GetAllianceScores().WarPoints(alliance.Id, now).first});
    SetPlaces(rows);
    return rows;
}

std::vector<Leaderboards::Row> Leaderboards::Ranked(const std::vector<PvpPointsEvent::Share>& shares) {
    std::vector<Row> rows;
    for (const PvpPointsEvent::Share& share : shares) rows.push_back({share.Who, share.Points});
    SetPlaces(rows);
    return rows;
}

std::vector<Leaderboards::Row> Leaderboards::PlayersOf(
    std::string_view board, const Player& viewer, int64_t now) const {
    if (!board.starts_with(EventRanking::BOARD)) return ByWarPoints(now);
    std::vector<Row> rows;
    for (const auto& row : mCommunity.Get<EventRanking>().Ranked(board.substr(EventRanking::BOARD.size()), viewer))
        rows.push_back({row.Who, row.Points});
    if (rows.empty()) return Ranked(mCommunity.Get<PvpPointsEvent>().Captains(now));
    SetPlaces(rows);
    return rows;
}

int Leaderboards::WarPlaceOf(const Player& player, std::string_view board, int64_t now) const {
    const bool isOfPlayers = board == "p";
    const std::vector<Row> rows = isOfPlayers ? ByWarPoints(now) : AlliancesAtWar(now);
    const int who = isOfPlayers ? player.Id : mCommunity.GetAllianceScores().AllianceFoughtFor(player, "war", now);
    const auto own = std::ranges::find(rows, who, &Row::Who);
    return own == rows.end() ? 0 : own->Place;
}

std::string Leaderboards::PlayerText(const Row& row, const Player& viewer) const {
    Profile profile = mCommunity.ProfileOf(row.Who, viewer);
    if (!profile.Id) profile = {.Id = row.Who, .Name = fmt::format("Captain {}", row.Who), .Home = viewer.HomePlanet};
    const Player* player = mCommunity.GetCore().GetWorld().Find(row.Who);
    return fmt::format("{};{};{};{};{};{}:{};{};{};{};{};{}", row.Who, PlainName(profile.Name), profile.Level,
        profile.Home, row.Score, profile.AllianceId, PlainName(profile.AllianceTag),
        player ? std::max(SecondsWithoutRaids(*player), 0) : 0, row.Place, row.Change, row.Place, profile.VipRank);
}

// ---- Questions ----

std::string Leaderboards::MapLine(const Player& player, int map, std::string_view text) {
    const BoardQuery query(text);
    std::vector<Row> rows = ByMedals(player, map);
    std::span<const Row> shown;
    if (query.Parts[0] == "all") shown = Window(rows, query[2], query[3] - query[2] + 1);
    else if (query.Parts[0] == "ta") {  // bases that the player may attack, those nearest to the wanted level first
        const int own = mCommunity.AllianceOf(player.Id);
        // Only computer players can be attacked here, and they have bases only on the planets of home sectors.
        const bool isHome = IsHomeSector(SectorOf(map));
        std::erase_if(rows, [&](const Row& row) {
            return !isHome || !mCommunity.GetComputerPlayers().Find(row.Who)
                || (own && mCommunity.AllianceOf(row.Who) == own);
        });
        const auto distance = [&](const Row& row) {
            return std::abs(mCommunity.ProfileOf(row.Who, player).Level - query[2]);
        };
        std::ranges::stable_sort(rows, {}, distance);
        shown = Window(rows, query[3], query[4] - query[3] + 1);
    } else if (query.Parts[0] == "pl") {  // some rows above and below one player
        const auto own = std::ranges::find(rows, query[1], &Row::Who);
        if (own != rows.end()) shown = Window(rows, std::max(own->Place - query[2] / 2, 1), query[2]);
    }
    std::string line = fmt::format("lbrd,{},{},{}", map, text, rows.size());
    for (const Row& row : shown) line += "," + PlayerText(row, player);
    return line + "\n";
}

// In "lbq PA_17 range:1001:1:10", the ranking is "PA_17", the player who asks is 1001, and the wanted places are 1 to
// 10. In "lbq PA_17 id:1001:2004:1", the wanted place is that of player 2004.
void Leaderboards::HandleLine(Player& player, const Words& words, std::string_view) {
    if (words.size() < 3) return;
    const std::string_view board = words[1];
    const BoardQuery query(words[2]);
    const int64_t now = Clock::UnixMilliseconds();
    const bool isRange = query.Parts[0] == "range", isKnown = isRange || query.Parts[0] == "id";
    std::vector<std::string> rows;
    size_t total = 0;
    const PvpPointsEvent& feud = mCommunity.Get<PvpPointsEvent>();
    if (isKnown && (board.starts_with("PA_") || board.starts_with("PC_"))) {
        const std::vector<Row> all = PlayersOf(board, player, now);
        total = all.size();
        for (const Row& row : isRange ? Window(all, query[2], query[3]) : std::span(all))
            if (isRange || row.Who == query[2]) rows.push_back(PlayerText(row, player));
    } else if (isKnown && (board.starts_with("AA_") || board.starts_with("IA_") || board.starts_with("AC_"))) {
        if (board.starts_with("AA_"))
            // Sent first, so the points that clients show beside the ranking are as new as the ranking.
            mCommunity.Get<Wars>().TellPoints(player);
        const std::vector<Row> all = board[1] == 'C' ? Ranked(feud.Alliances(now)) : AlliancesAtWar(now);
        total = all.size();
        for (const Row& row : isRange ? Window(all, query[2], query[3]) : std::span<const Row>(all)) {
            const AllianceRecord* alliance = mCommunity.Get<Alliances>().Find(row.Who);
            // The alliance may have been dissolved since it earned its points.
            if (alliance && (isRange || row.Who == query[2]))
                rows.push_back(fmt::format("{}:{}:{};{};{}", row.Who, PlainName(alliance->Tag),
                    PlainName(alliance->Name), row.Score, row.Place));
        }
    } else return mCommunity.TellBase(player, fmt::format("lbqi,{},{}\n", PlainName(board), words[2]));
    std::string line = fmt::format("lbrd,{},{},{}", board, words[2], total);
    for (const std::string& row : rows) line += "," + row;
    mCommunity.TellBase(player, line + "\n");
}

}  // namespace qd::server
