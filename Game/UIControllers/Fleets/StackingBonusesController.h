#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseFleetController;
class Context;

// Finds what a fleet gains from ships and parts that belong together. A bonus grows with their number, and a full stack
// has an additional effect. The result is the list "/dialog.StackingBonuses".
class StackingBonusesController {
public:
    static constexpr std::string_view PLACE = "dialog.StackingBonuses";
    void SetFleet(const BaseFleetController& fleet);
private:
    struct Item {
        std::string Type;
        bool IsDestroyed;
        int Number, Count;  // the number of the ship or part in the fleet, and how much it counts
        bool operator==(const Item&) const = default;
    };
    struct Bonus {
        std::string Tag, Type = {};  // the type is empty until a part with the bonus's own tag is found
        std::vector<Item> Items = {};
        int Active = 0, Destroyed = 0;
        bool operator==(const Bonus&) const = default;
    };
    void Scan(const Context* definition, bool isDestroyed, int number);
    void Count(std::string_view tag, std::string_view type, const Item& item);
    std::vector<Bonus> mBonuses;  // in the order in which they are found
    std::optional<std::vector<Bonus>> mShown;
};

}  // namespace qd
