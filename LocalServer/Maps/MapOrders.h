#pragma once
#include "LocalServer/Base/Orders.h"
#include "LocalServer/Maps/Maps.h"

namespace qd::server {

// The orders to fleets that are away from their base, such as to fly somewhere or to attack.
struct MapOrders {
    struct GivenOrder {
        Maps& World;
        Player& Owner;
        Voyage& Out;
        Words Values;
    };
    // `HOME`: the fleet has reached its base, and `GivenOrder::Out` has been deleted.
    enum class Step { GOES_ON, DONE, HOME };
    struct Row {
        std::string_view Word;
        size_t Values;  // the smallest number of values
        // Returns null, or the reason why the fleet can't do this. Changes nothing.
        const char* (*WhyNot)(GivenOrder& order);
        // Called at the start of the order, and each time the fleet has completed a part of its way.
        Step (*Next)(GivenOrder& order);
    };
    static const Row* Find(std::string_view word, size_t values);
    struct Goal {
        int Map = 0;                     // 0: the order names no place
        std::optional<Vector2> To = {};  // empty: any place on the map
    };
    static Goal GoalOf(const Player& owner, const Voyage& voyage);
    static const char* WhyNotAttack(GivenOrder& order);
    // Ends the order of a fleet on its way, and tells the fleet's owner the reason.
    static Step GiveUp(GivenOrder& order, const char* reason);
private:
    static const Row ROWS[];
    static const char* WhyNotTo(GivenOrder& order, int map);
    static const char* WhyNotMove(GivenOrder& order);
    static const char* WhyNotChange(GivenOrder& order);
    static const char* WhyNotLeave(GivenOrder& order);
    static const char* WhyNotMine(GivenOrder& order);
    static const char* WhyNotGuard(GivenOrder& order);
    static const char* WhyNotHelp(GivenOrder& order);
    static const char* WhyNotUndock(GivenOrder& order);
    static const char* Nothing(GivenOrder&) { return nullptr; }
    static Step Travel(GivenOrder& order);
    static Step Attack(GivenOrder& order);
    static Step Mine(GivenOrder& order);
    static Step Guard(GivenOrder& order);
    static Step Help(GivenOrder& order);
    static Step GoHome(GivenOrder& order);
    static Step Stop(GivenOrder&) { return Step::DONE; }
};

}  // namespace qd::server
