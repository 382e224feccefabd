// Orders that start a battle, and orders for battle reports.
#include "LocalServer/Base/BaseRules.h"
#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Base/Ships.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Random.h"

namespace qd::server {
namespace {

constexpr std::string_view FIGHTS = "customcombat";  // the state of a fleet that is in a battle

uint32_t NewSeed() { return static_cast<uint32_t>(Clock::UnixMilliseconds()); }

const char* Attack(BaseChange& base, BaseObject& fleet, const Words& values) {
    const ItemType* enemy = base.Known.Find(values[0]);
    if (!base.Known.FindBase(values[0]) && (!enemy || !enemy->HasShips)) return "type";
    if (const char* reason = WhyNotLaunch(base, fleet)) return reason;
    base.Set(fleet, "state", std::string(FIGHTS));
    base.Set(fleet, "launch", 0);
    base.Base.Fights.push_back({fleet.Id, std::string(values[0]), NewSeed()});
    return nullptr;
}

// Sends the report of a battle. The answer repeats a number from the order, so the client knows to which request it
// belongs.
const char* GiveReport(BaseChange& base, BaseObject& result, const Words& values) {
    const auto report = std::ranges::find(base.Base.Reports, result.Id, &std::pair<int, std::string>::first);
    if (report == base.Base.Reports.end()) return "gone";
    base.Tell('v', result.Id, "blr", values[0], 0, JsonForLine(report->second));
    return nullptr;
}

constexpr OrderHandler FIGHT_ORDERS[] = {{"Fleet", "fight", 1, &Attack}, {"BattleResult", "g", 1, &GiveReport}};

}  // namespace

const HandlerTables FIGHT_HANDLERS{FIGHT_ORDERS, {}};

Amounts RollLoot(const BaseChange& base, std::string_view enemy, uint32_t seed, const Won& won) {
    Random random(seed);
    return Roll(base, base.Known.LootOf(enemy), random, won);
}

std::string ToLine(const Won& won) {
    std::string line;
    for (const auto& [type, count] : won) ((((line += line.empty() ? "" : ";") += type) += ':') += ToText(count));
    return line;
}

void ReadLine(std::string_view line, Won& won) {
    for (std::string_view one : Split(line, ';')) {
        int count = 0;
        const size_t colon = one.find(':');
        if (colon != one.npos && FromText(one.substr(colon + 1), count))
            won[std::string(one.substr(0, colon))] += count;
    }
}

void KeepLoot(Base& base, int fleet, const Amounts& loot) {
    Won won;
    for (const auto& [type, count] : loot) won[type] += count;
    if (BaseObject* victor = base.Find(fleet)) victor->Work.About = ToLine(won);
}

Won LastLoot(const Base& base, int fleet) {
    Won loot;
    if (const BaseObject* victor = base.Find(fleet)) ReadLine(victor->Work.About, loot);
    return loot;
}

std::vector<int> CallDefenders(BaseChange& base) {
    StopFleetRepairs(base);  // a fleet in repair fights with the health that it has reached
    std::vector<int> called;
    for (BaseObject& object : base.Base.Objects) {
        if (object.Type != "Fleet" || !IsAtHome(object) || TextIn(object.Values, "state") == "empty") continue;
        base.Set(object, "state", std::string(FIGHTS));
        base.Set(object, "launch", 0);
        called.push_back(object.Id);
    }
    return called;
}

bool IsDefender(const Base& base, const BaseObject& fleet) {
    return fleet.Type == "Fleet" && TextIn(fleet.Values, "state") == FIGHTS
        && std::ranges::find(base.Fights, fleet.Id, &Fight::Fleet) == base.Fights.end();
}

void AnnounceRaid(BaseChange& base, const std::string& enemy) { base.Base.Fights.push_back({0, enemy, NewSeed()}); }

void TellReports(BaseChange& base) {
    const auto secondsSince = [](int64_t date) { return static_cast<int>((Clock::UnixMilliseconds() - date) / 1000); };
    for (BaseObject& object : base.Base.Objects)
        if (object.Type == "BattleResult")
            base.Set(object, "timeSince", secondsSince(ValueIn(object.Values, "date", int64_t())));
}

}  // namespace qd::server
