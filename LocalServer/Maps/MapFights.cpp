#include "LocalServer/Base/RaidsAndLoot.h"
#include "LocalServer/Maps/MapOrders.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {

void Maps::BeginFight(Player& owner, Voyage& voyage, const Target& enemy) {
    const Map& map = *Find(voyage.Map);
    // Fleets that guard this one join the battle if they can arrive within this many seconds.
    constexpr double JOIN_SECONDS = 10;
    const std::string number = fmt::format(":{}", NumberOf(owner, voyage));
    const int64_t now = Clock::UnixMilliseconds();
    const MapObject anybody = enemy.Object ? *enemy.Object : MapObject();
    const std::string whom = enemy.Fleet ? enemy.Fleet->Enemy : FoeAt(map, anybody);
    const std::string order = voyage.IsDigging || voyage.Order == "rc" ? voyage.Order : "";
    EndOrder(owner, voyage);
    voyage.Order = order;  // stored, so that a fleet that was mining or flying home continues after a victory
    Halt(voyage);
    for (Voyage& other : owner.Base.Voyages) {
        const bool isGuard = other.Map == map.Id && !other.Battle && !other.WarpsTo && other.Order.ends_with(number)
            && SecondsFor(owner, other, map.Id,
                   length(map.Extent.Between(map.Extent.PlaceOn(other.Course, now), voyage.Course.To)))
                <= JOIN_SECONDS;
        if (&other != &voyage && !isGuard) continue;
        other.Battle = voyage.Fleet;
        other.Against = enemy.Number;
        Halt(other);
        TellWay(owner, other);
    }
    if (enemy.Fleet) {
        enemy.Fleet->IsFighting = true;
        const Vector2 at = map.Extent.PlaceOn(enemy.Fleet->Course, now);
        enemy.Fleet->Course = {at, at, now, now};
    }
    owner.Base.Fights.push_back({.Fleet = voyage.Fleet, .Enemy = whom, .Seed = static_cast<uint32_t>(now)});
    if (enemy.Fleet && enemy.Fleet->Owner)
        owner.Base.Fights.back().CaptainName = mPlan.NameOfCaptain(enemy.Fleet->Owner);
    if (!enemy.Fleet) {
        owner.Base.Fights.back().CaptainName = enemy.Object->Name;
        owner.Base.Fights.back().Captain = enemy.Object->Number;
    }
    mCore.SaveSoon(owner);
    mBattles.Begin(owner);
}

// All fleets of one player in a battle share a `Fight` and its results. A fleet that helps another player gets a
// `Fight` of its own.
void Maps::JoinFight(Player& owner, Voyage& voyage, const Player& leader, const Voyage& fighting) {
    Fight fight = *std::ranges::find(leader.Base.Fights, fighting.Battle, &Fight::Fleet);
    if (&leader != &owner) {
        fight.Fleet = voyage.Fleet;
        owner.Base.Fights.push_back(fight);
    }
    EndOrder(owner, voyage);
    Halt(voyage);
    voyage.Battle = fight.Fleet;
    voyage.Against = fighting.Against;
    TellWay(owner, voyage);
    TellBattle(owner, fight, voyage.Fleet);
    mBattles.Help(owner, fight, voyage.Fleet);
}

void Maps::TellBattle(const Player& player, const Fight& fight, int helper) {
    const Voyage* leader = player.Base.FindVoyage(fight.Fleet);
    const auto map = leader ? mMaps.find(leader->Map) : mMaps.end();
    if (map == mMaps.end()) return;
    for (MapViewer* viewer : map->second.Viewers) {  // each viewer gets their own permission to watch the battle
        std::string lines;
        AppendBattle(lines, player, fight, viewer->GetPlayer(), helper);
        viewer->Tell(map->first, lines);
    }
}

int Maps::CaptainAgainst(const Player& player, const Fight& fight) {
    const Voyage* out = player.Base.FindVoyage(fight.Fleet);
    const Map* map = fight.Captain || !out ? nullptr : Find(out->Map);
    if (!map) return fight.Captain;
    const auto npc = std::ranges::find(map->NpcFleets, out->Against, &NpcFleet::Number);
    return npc == map->NpcFleets.end() ? 0 : npc->Owner;
}

void Maps::EndAttacksOn(std::string_view enemy, const Player& victor) {
    const std::string attack = fmt::format("a,{},", enemy);
    for (const auto& owner : mCore.GetWorld().Players())
        for (Voyage& voyage : owner->Base.Voyages) {
            if (voyage.Battle || voyage.WarpsTo || !(voyage.Order + ",").starts_with(attack)) continue;
            MapOrders::GivenOrder order{*this, *owner, voyage, Words{enemy, "f"}};
            const char* reason = MapOrders::WhyNotAttack(order);
            if (!reason) continue;
            EndOrder(*owner, voyage);
            Halt(voyage);
            TellWay(*owner, voyage);
            if (owner.get() != &victor) MapOrders::GiveUp(order, reason);
        }
}

void Maps::EndFight(Player& player, const Fight& fight, int outcome) {
    // In milliseconds. `BURNS`: how long a beaten fleet burns before it is removed. `PEACE`: how long the player's
    // fleets aren't attacked after a battle.
    constexpr int64_t BURNS = 8000, MINUTE = 60'000, PEACE = 10 * MINUTE;
    constexpr double BASE_SAFE_MINUTES = 60;  // minutes until a computer player's base can be attacked again
    const Voyage* leader = player.Base.FindVoyage(fight.Fleet);
    Map* map = leader && leader->Battle ? Find(leader->Map) : nullptr;
    if (!map) return;
    Fill(*map);  // creates the map's fleets if the server was restarted during the battle
    const int64_t now = Clock::UnixMilliseconds();
    const int number = leader->Against;
    const std::string enemy = fmt::format("{}:{}", map->Id, number);
    const std::string over = fmt::format("br,{},{},{}\n", enemy, fight.BattleId, outcome == 1 ? 0 : 1);
    std::string lines;
    for (Voyage& voyage : player.Base.Voyages) {
        if (voyage.Battle != fight.Fleet) continue;
        voyage.Battle = voyage.Against = 0;
        Halt(voyage);  // what the fleet does next begins now
        voyage.SafeUntil = now + PEACE;
        lines += fmt::format("br,{}:{},{},{}\n", map->Id, NumberOf(player, voyage), fight.BattleId, outcome);
        AppendHealth(lines, player, voyage);
        AppendWay(lines, player, voyage);
        if (outcome == 0) voyage.NextOrder = "rc";  // a beaten fleet flies home
    }
    const auto npc = std::ranges::find(map->NpcFleets, number, &NpcFleet::Number);
    if (outcome == 1)
        mCore.GetWorld().Beaten[enemy] = now
            + std::llround((npc == map->NpcFleets.end() ? BASE_SAFE_MINUTES : npc->Of->Minutes) * MINUTE);
    // This function runs for each player who has helped, but the fleet is beaten only once.
    if (npc != map->NpcFleets.end() && !npc->Victor) {
        npc->IsFighting = false;
        npc->Victor = outcome == 1 ? player.Id : 0;
        npc->Course.End = now + (npc->Victor ? BURNS : 0);
        lines += over;
        if (npc->Victor) AppendCondition(lines, *map, *npc);
        map->Next = now;
        if (npc->Victor && npc->CanBeBlitzed) {
            BaseChange base(player.Base, mCore.GetDefinitions());
            BeginBlitz(base, fight);
            mCore.TellPlayer(player, base.Lines);
        }
    } else if (const auto place = std::ranges::find(map->Objects, number, &MapObject::Number);
        place != map->Objects.end()) {
        lines += over;
        AppendCaptain(lines, *map, *place);
    }
    Tell(*map, lines);
    if (outcome != 1) return;
    EndAttacksOn(enemy, player);
    CountUnrestVictory(player, *map, fight.Enemy);
}

}  // namespace qd::server
