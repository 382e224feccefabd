#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseFleetController;
class Context;

// Finds the bonuses that the ships and parts of a fleet give each other. A bonus grows with the number of ships and
// parts that count for it, up to a limit. At the limit, the fleet gets an extra bonus. The result is a list in the data
// tree.
class StackingBonusesController {
public:
    static constexpr std::string_view NODE_PATH = "dialog.StackingBonuses";
    void SetFleet(const BaseFleetController& fleet);
private:
    struct Item {
        std::string Type;
        bool IsDestroyed;
        int Number, Count;  // `Number` is different for each ship and part. `Count` says how often it counts.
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
