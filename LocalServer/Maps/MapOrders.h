#pragma once
#include "LocalServer/Base/Orders.h"
#include "LocalServer/Maps/Maps.h"

namespace qd::server {

// What a fleet that is out may be told: "m,1200,900,101" and so on.
struct MapOrders {
    struct Trip {
        Maps& World;
        Player& Owner;
        Voyage& Out;
        Words Values;
    };
    enum class Step { GOES_ON, DONE, HOME };  // home: the voyage is gone
    struct Row {
        std::string_view Word;
        size_t Values;                      // at least so many
        const char* (*WhyNot)(Trip& trip);  // null: it may; nothing has changed
        Step (*Next)(Trip& trip);           // at the beginning, and each time a part of the way is over
    };
    static const Row* Find(std::string_view word, size_t values);
    struct Goal {
        int Map = 0;                     // 0: it isn't a place that the order names
        std::optional<Vector2> To = {};  // empty: anywhere there
    };
    static Goal GoalOf(const Player& owner, const Voyage& voyage);
    static const char* WhyNotAttack(Trip& trip);
    // Ends an order on the way, since somebody was faster or has closed the gate. The fleet's owner reads why.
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
