#pragma once
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace qd {

class BaseFleetController;
class Context;

// What a fleet gains from ships and parts that belong together: the more of one kind, the more, up to a full stack that
// brings something else besides. The result stands in the list "/dialog.StackingBonuses".
class StackingBonusesController {
public:
    static constexpr std::string_view PLACE = "dialog.StackingBonuses";
    void SetFleet(const BaseFleetController& fleet);
private:
    struct Item {
        std::string Type;
        bool IsDestroyed;
        int Number, Count;  // which part of the fleet it is, and how much it counts
        bool operator==(const Item&) const = default;
    };
    struct Bonus {
        std::string Tag, Type = {};  // the type is empty while only parts that fit it were met
        std::vector<Item> Items = {};
        int Active = 0, Destroyed = 0;
        bool operator==(const Bonus&) const = default;
    };
    void Scan(const Context* definition, bool isDestroyed, int number);
    void Count(std::string_view tag, std::string_view type, const Item& item);
    std::vector<Bonus> mBonuses;  // in the order in which they were met
    std::optional<std::vector<Bonus>> mShown;
};

}  // namespace qd
