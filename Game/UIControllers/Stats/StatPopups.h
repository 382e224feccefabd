// The popups that explain a stat of an item. `StatInfoInitData` finds the right popup for a stat. The other `…InitData`
// structs open one certain popup.
#pragma once
#include "Game/Utils/Stats/StatTopics.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Base class of the data with which these popups are opened. Items are given as paths in the data tree. If one of these
// popups is open already, the new one appears in front of it.
struct StatTopicInitData : DialogInitProperties {
    virtual StatTopic Collect() const = 0;
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
};

// Opens the popup for a group of stats, such as "statsPopupChain". If `item` is empty, the popup only explains the
// stats. If `other` is set, the rows compare the two items.
struct StatsOverflowPopupInitData : StatTopicInitData {
    StatsOverflowPopupInitData(std::string_view item, std::string_view contextKey, std::string_view other = {})
        : ObjectContextPath(item), ContextKey(contextKey), BaseComparisonPath(other) {}
    StatTopic Collect() const override;
    // `ContextKey` is the name of the group, or of a ship's role, such as "stats_ship_role_fighter"
    std::string ObjectContextPath, ContextKey, BaseComparisonPath;
    // whether the item belongs to the player; the popup then hides stats whose value is 0
    bool IsInstanceStats = false;
};

struct SpawnShipStatsPopupInitData : StatTopicInitData {
    explicit SpawnShipStatsPopupInitData(std::string_view ship) : ObjectContextPath(ship) {}
    StatTopic Collect() const override { return StatTopics::OfSpawnedShip(ObjectContextPath); }
    // the path of a small ship that another ship sends out, such as "/spawnShips.DRONE"
    std::string ObjectContextPath;
};

// Opens the popup for an item or a list of items, and compares them with `other`.
struct ConditionalStatsInitData : StatTopicInitData {
    ConditionalStatsInitData(std::string_view item, std::string_view other)
        : ObjectContextPath(item), BaseComparisonPath(other) {}
    std::string ObjectContextPath, BaseComparisonPath;
};
struct ConditionalTriggersStatsPopupInitData : ConditionalStatsInitData {
    using ConditionalStatsInitData::ConditionalStatsInitData;
    StatTopic Collect() const override { return StatTopics::OfTrigger(ObjectContextPath, BaseComparisonPath); }
};
struct ConditionalWeaponStatsPopupInitData : ConditionalStatsInitData {
    using ConditionalStatsInitData::ConditionalStatsInitData;
    StatTopic Collect() const override {
        return StatTopics::OfConditionalWeapon(ObjectContextPath, BaseComparisonPath);
    }
};
struct ConditionalWeapon_MultipleWeaponPopupInitData : ConditionalStatsInitData {
    using ConditionalStatsInitData::ConditionalStatsInitData;
    StatTopic Collect() const override {
        return StatTopics::OfConditionalWeapons(ObjectContextPath, BaseComparisonPath);
    }
};

// Finds the popup that explains a stat of an item. If `item` is empty, the popup is only about the stat. Returns null
// if there is nothing to explain.
Ref<StatTopicInitData> FindStatInfo(std::string item, std::string_view stat, std::string other);

}  // namespace qd
