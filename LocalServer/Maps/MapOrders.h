#pragma once
#include "LocalServer/Base/Orders.h"
#include "LocalServer/Maps/Maps.h"

namespace qd::server {

// The orders to fleets that are away from their base, such as to fly somewhere or to attack.
struct MapOrders {
    struct Trip {
        Maps& World;
        Player& Owner;
        Voyage& Out;
        Words Values;
    };
    enum class Step { GOES_ON, DONE, HOME };  // HOME: the fleet has reached its base, and `Trip::Out` has been deleted
    struct Row {
        std::string_view Word;
        size_t Values;                      // the smallest number of values
        const char* (*WhyNot)(Trip& trip);  // returns null, or the reason why the fleet can't do this; changes nothing
        // Called at the start of the order, and each time the fleet has completed a part of its way.
        Step (*Next)(Trip& trip);
    };
    static const Row* Find(std::string_view word, size_t values);
    struct Goal {
        int Map = 0;                     // 0: the order names no place
        std::optional<Vector2> To = {};  // empty: any place on the map
    };
    static Goal GoalOf(const Player& owner, const Voyage& voyage);
    static const char* WhyNotAttack(Trip& trip);
    // Ends the order of a fleet on its way, and tells the fleet's owner the reason.
    static Step GiveUp(Trip& trip, const char* reason);
private:
    static const Row ROWS[];
    static const char* WhyNotTo(Trip& trip, int map);
    static const char* WhyNotMove(Trip& trip);
    static const char* WhyNotChange(Trip& trip);
    static const char* WhyNotLeave(Trip& trip);
    static const char* WhyNotMine(Trip& trip);
    static const char* WhyNotGuard(Trip& trip);
    static const char* WhyNotHelp(Trip& trip);
    static const char* WhyNotUndock(Trip& trip);
    static const char* Nothing(Trip&) { return nullptr; }
    static Step Travel(Trip& trip);
    static Step Attack(Trip& trip);
    static Step Mine(Trip& trip);
    static Step Guard(Trip& trip);
    static Step Help(Trip& trip);
    static Step GoHome(Trip& trip);
    static Step Stop(Trip&) { return Step::DONE; }
};

}  // namespace qd::server
