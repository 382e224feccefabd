#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseFleetController;
class Context;

// Finds the bonuses that a fleet gets for ships and parts that belong together. A bonus grows with the number of these
// ships and parts. If the fleet has all that count, it gets an extra bonus. The result is a list in the data tree.
class StackingBonusesController {
public:
    static constexpr std::string_view NODE_PATH = "dialog.StackingBonuses";
    void SetFleet(const BaseFleetController& fleet);
private:
    struct Item {
        std::string Type;
        bool IsDestroyed;
        int Number, Count;  // `Number` tells two equal ships or parts apart. `Count`: one part may count as several.
        bool operator==(const Item&) const = default;
    };
    struct Bonus {
        std::string Tag, Type = {};  // `Type`: the type of the bonus; empty until an item is found that names it
        std::vector<Item> Items = {};
        int Active = 0, Destroyed = 0;
        bool operator==(const Bonus&) const = default;
    };
    void Scan(const Context* definition, bool isDestroyed, int number);
    void Count(std::string_view tag, std::string_view type, const Item& item);
    std::vector<Bonus> mBonuses;  // in the order in which they were found
    std::optional<std::vector<Bonus>> mShown;
};

}  // namespace qd
