#pragma once
#include <string_view>
#include <vector>

namespace qd {

class Context;

// A group of stats that belong together. Lists show one row for the whole group, which opens a popup with all its
// stats.
class StatsOverflowDataItem {
public:
    struct Row {
        std::string_view Type = {}, StatKey = {}, ContextKey = {};
        bool IsShipFactoryDefenseData = false;
        std::string_view StringStatsKeys = {}, Keys = {};  // lists with blanks between the keys
    };
    explicit StatsOverflowDataItem(const Row& row);

    std::string_view Type;
    std::string_view StatKey;       // the stat whose row opens the popup
    std::string_view ContextKey;    // the key under which an object has the list of the popup's entries
    bool IsShipFactoryDefenseData;  // whether the group is about one of a ship's defences, such as its shield
    std::vector<std::string_view> StringStatsKeys;  // stats whose value is a text
    // Sorted by "popupSortOrder" once the stat categories are loaded.
    const std::vector<std::string_view>& SupportedStatsKeys() const;
private:
    mutable std::vector<std::string_view> mKeys;
    mutable bool mIsSorted = false;
};

// All groups of stats. The functions return null if they find no group.
class StatsOverflowData {
public:
    StatsOverflowData();
    // The groups of which the object has at least one stat.
    std::vector<const StatsOverflowDataItem*> GetOverflowDataFromContextKeys(const Context& object) const;
    const StatsOverflowDataItem* GetOverflowDataFromSingleStat(
        std::string_view statKey, bool ignoreShipFactoryDefense) const;
    const StatsOverflowDataItem* GetOverflowDataFromStatKey(std::string_view statKey) const;
    const StatsOverflowDataItem* GetOverflowDataFromContextKey(std::string_view contextKey) const;
    std::string_view GetOverflowContextKeyFromStatKey(std::string_view statKey) const;
private:
    std::vector<StatsOverflowDataItem> mItems;
};

}  // namespace qd
