// An event in one sector with three phases. It begins with a player's first victory there. Further victories make the
// leader of the enemies appear, and then he must be beaten. If the player is too slow, the event starts again. Each
// player has their own progress.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/PointPrizes.h"
#include "LocalServer/Maps/Maps.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>
#include <numeric>

namespace qd::server {
namespace {

constexpr int NUMBER = 90;  // the number of the event's object on the map
constexpr std::string_view PHASES[] = {
    "meta_escalation_trigger_phase", "meta_escalation_rage_phase", "meta_escalation_boss_phase"};
constexpr int WAVES = 1, LEADER = 2;

int VictoriesFor(const UnrestRules& rules, int phase) {
    if (phase == WAVES) return std::accumulate(rules.Waves.begin(), rules.Waves.end(), 0);
    return phase == LEADER ? 1 : rules.First;
}

std::string IdOf(const UnrestRules& rules) { return fmt::format("{}:{}", rules.Sector, NUMBER); }

// Tells the client the event's phase, how long it lasts, and how many victories it needs and has. In the phase with
// waves of enemies, the line also has these numbers for the present wave.
void AppendPhase(std::string& lines, const UnrestRules& rules, const UnrestProgress& now) {
    const double whole = now.Phase ? rules.Minutes * 60'000 : 0;
    int wave = 0, begin = 0;
    while (now.Phase == WAVES && wave + 1 < std::ssize(rules.Waves)
        && begin + rules.Waves[static_cast<size_t>(wave)] <= now.Victories)
        begin += rules.Waves[static_cast<size_t>(wave++)];
    const int wanted = now.Phase == WAVES ? rules.Waves[static_cast<size_t>(wave)] : 0;
    AppendLine(lines, "ph", IdOf(rules), PHASES[now.Phase], now.Phase, whole,
        whole - (now.Phase ? static_cast<double>(now.End - Clock::UnixMilliseconds()) : 0),
        VictoriesFor(rules, now.Phase), now.Victories, now.Phase == WAVES ? wave : -1, wanted,
        now.Phase == WAVES ? now.Victories - begin : 0);
}

void AppendEnd(std::string& lines, const UnrestRules& rules, int phase, bool isWon) {
    AppendLine(lines, "phc", IdOf(rules), PHASES[phase], phase, isWon ? 0 : -1);
}

}  // namespace

std::string Maps::UnrestLines(const Player& player) const {
    const UnrestRules& rules = mCore.GetDefinitions().GetUnrest();
    const BaseObject* object = player.Base.Find(UnrestRules::OBJECT);
    if (!object) return {};
    std::string lines, waves;
    for (const int wave : rules.Waves) waves += (waves.empty() ? "" : ":") + ToText(wave);
    AppendLine(lines, 'v', object->Id, "phi", 0, PHASES[0], 0, "UNREST_FIRST", fmt::format("0;{}", rules.First));
    AppendLine(lines, 'v', object->Id, "phi", 1, PHASES[1], 1, "UNREST_WAVES",
        fmt::format("0;{};{};{}", rules.Waves.size(), VictoriesFor(rules, WAVES), waves));
    AppendLine(lines, 'v', object->Id, "phi", 2, PHASES[2], 2, "UNREST_LEADER", "");
    AppendLine(lines, 'v', object->Id, "end");
    return lines;
}

void Maps::AppendUnrest(std::string& lines, const Map& map, const Player& viewer) const {
    const UnrestRules& rules = mCore.GetDefinitions().GetUnrest();
    if (map.Id != rules.Sector) return;
    AppendLine(lines, 't', IdOf(rules), "Unrest");
    AppendLine(lines, "ac", IdOf(rules), "1", "nest");
    AppendPhase(lines, rules, viewer.Base.Unrest);
}

void Maps::TellUnrest(const Player& player, std::string lines) {
    const UnrestRules& rules = mCore.GetDefinitions().GetUnrest();
    AppendPhase(lines, rules, player.Base.Unrest);
    const auto map = mMaps.find(rules.Sector);
    if (map == mMaps.end()) return;
    for (MapViewer* viewer : map->second.Viewers)
        if (viewer->GetPlayer().Id == player.Id) viewer->Tell(rules.Sector, lines);
}

bool CountVictory(const UnrestRules& rules, UnrestProgress& now, std::string_view beaten, int64_t date) {
    if (now.Phase == LEADER && beaten != rules.Leader) return false;
    if (++now.Victories < VictoriesFor(rules, now.Phase)) return false;
    now = {(now.Phase + 1) % static_cast<int>(std::size(PHASES)), 0, date + std::llround(rules.Minutes * 60'000)};
    return true;
}

void Maps::CountUnrestVictory(Player& player, Map& map, std::string_view beaten) {
    const UnrestRules& rules = mCore.GetDefinitions().GetUnrest();
    if (map.Id != rules.Sector) return;
    const int phase = player.Base.Unrest.Phase;
    std::string lines;
    const int64_t now = Clock::UnixMilliseconds(), closes = mPlan.PhaseOf(map.Id, now).End;
    if (CountVictory(rules, player.Base.Unrest, beaten, now)) {
        // The phase ends at the latest when the sector closes, since all fleets must leave then.
        if (closes) player.Base.Unrest.End = std::min(player.Base.Unrest.End, closes);
        AppendEnd(lines, rules, phase, true);
        if (phase == WAVES) CallLeader(map);
        BaseChange base(player.Base, mCore.GetDefinitions());
        if (phase == LEADER)
            for (const auto& [prize, count] : rules.Prizes) GivePrize(base, prize, count);
        mCore.TellPlayer(player, base.Lines);
    }
    TellUnrest(player, std::move(lines));
}

// Makes the leader appear, even if he was beaten a short while ago.
void Maps::CallLeader(Map& map) {
    const std::vector<const FleetPack*> packs = mPlan.PacksOn(map.Id);
    const auto pack = std::ranges::find(
        packs, mCore.GetDefinitions().GetUnrest().Leader, [](const FleetPack* each) { return each->Enemy; });
    mCore.GetWorld().Beaten.erase(
        fmt::format("{}:{}", map.Id, FIRST_NPC_FLEET + NUMBERS * static_cast<int>(pack - packs.begin())));
    map.NextFill = 0;
    Fill(map);
}

// Ends the event if the player's time for it is over. Otherwise returns the date at which that will happen.
int64_t Maps::EndDueUnrest(Player& player) {
    UnrestProgress& now = player.Base.Unrest;
    if (now.Phase == 0) return BaseRules::NEVER;
    if (now.End > Clock::UnixMilliseconds()) return now.End;
    std::string lines;
    AppendEnd(lines, mCore.GetDefinitions().GetUnrest(), now.Phase, false);
    now = {};
    mCore.SaveSoon(player);
    TellUnrest(player, std::move(lines));
    return BaseRules::NEVER;
}

}  // namespace qd::server
