#pragma once
#include "LocalServer/Battle/Battle.h"
#include <cstdlib>
#include <fmt/format.h>
#include <set>

namespace qd::battle {

// Returns how many battles to fight for each result. `BATTLES=400 ./test NAME` fights 400, and prints all results.
inline int BattlesToFight(int unlessAsked) {
    const char* wanted = std::getenv("BATTLES");
    return wanted ? std::atoi(wanted) : unlessAsked;
}
template <class... Args> void TellOfBattles(fmt::format_string<Args...> text, Args&&... args) {
    if (std::getenv("BATTLES")) fmt::print("{}\n", fmt::format(text, std::forward<Args>(args)...));
}

// A player who looks at the battle every half second, and gives orders to all ships together.
struct Player {
    Battle& In;
    int Target = 0;
    bool HasTapped = false;
    std::set<int> Called = {};

    template <class Use> void ForOwn(Use use) {
        for (size_t i = 0; i < In.Ships.size(); ++i)
            if (In.Ships[i]->IsAlive && In.Ships[i]->Fleet == 0) use(*In.Ships[i]);
    }

    Vector2 Middle(size_t side) const {
        Vector2 sum{};
        float count = 0;
        for (const auto& ship : In.Ships)
            if (ship->IsAlive && ship->Side == side) sum += ship->Place, ++count;
        return count > 0 ? sum / count : sum;
    }

    void Attack(auto weigh) {
        const Ship* target = In.Find(Target);
        if (target && target->IsAlive) return;
        float least = std::numeric_limits<float>::max();
        for (const auto& ship : In.Ships)
            if (ship->IsAlive && ship->Side == 1 && weigh(*ship) < least) {
                least = weigh(*ship);
                Target = ship->Id;
            }
        ForOwn([&](Ship& ship) {
            if (!Called.contains(ship.Id)) (void)In.GiveOrder(0, ship.Id, {.Does = Order::What::ATTACK}, Target);
        });
    }

    void TapOnce(const Vector2& place) {
        if (HasTapped || In.Time() < 2) return;
        HasTapped = true;
        const Vector2 way = place - Middle(0);  // the ships keep their formation
        ForOwn(
            [&](Ship& ship) { (void)In.GiveOrder(0, ship.Id, {.Does = Order::What::MOVE, .To = ship.Place + way}); });
    }
};

inline void TapBeside(Player& player) { player.TapOnce(player.Middle(0) + Vector2(-60, 60)); }

inline void TapInTheMiddle(Player& player) { player.TapOnce((player.Middle(0) + player.Middle(1)) / 2.f); }

// Prefers ships that shoot. Others, such as mines, can wait.
inline void AttackTheNearest(Player& player) {
    constexpr float HARMLESS = 5000;
    const Vector2 own = player.Middle(0);
    player.Attack([&](const Ship& ship) { return glm::length(ship.Place - own) + (ship.Dps > 0 ? 0 : HARMLESS); });
}

inline void AttackTheWeakest(Player& player) {
    player.Attack([](const Ship& ship) { return (ship.Health + ship.Shield) / (ship.Dps + 5); });
}

inline void CallBackTheDamaged(Player& player) {
    const Vector2 own = player.Middle(0), enemy = player.Middle(1);
    const Vector2 away = (own - enemy) / std::max(glm::length(own - enemy), 1.f);
    player.ForOwn([&](Ship& ship) {
        const float left = ship.Health / ship.Full;
        if (left < 0.3f && !player.Called.contains(ship.Id)) {
            player.Called.insert(ship.Id);
            (void)player.In.GiveOrder(0, ship.Id, {.Does = Order::What::MOVE, .To = own + away * 700.f});
        } else if (left > 0.55f && player.Called.erase(ship.Id)) {
            (void)player.In.GiveOrder(0, ship.Id, {});
        }
    });
}

inline void LeadWell(Player& player) {
    CallBackTheDamaged(player);
    AttackTheNearest(player);
}

}  // namespace qd::battle
