// The popups that explain a stat. Rows of `Parts/ItemStats` open them by `StatInfoInitData`. Other callers use the
// record of the popup that they need.
#pragma once
#include "Game/Utils/Stats/StatTopics.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The base of the records for these popups. Items are given as paths in the data tree. If a popup is opened from
// another one, it appears in front of it.
struct StatTopicInitData : DialogInitProperties {
    virtual StatTopic Collect() const = 0;
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
};

// A group of stats. `ContextKey` is its name in the definitions, such as "statsPopupChain". Without an item the popup
// only explains the stats. With an item to compare with, the rows show what is better and worse.
struct StatsOverflowPopupInitData : StatTopicInitData {
    StatsOverflowPopupInitData(std::string_view item, std::string_view contextKey, std::string_view other = {})
        : ObjectContextPath(item), ContextKey(contextKey), BaseComparisonPath(other) {}
    StatTopic Collect() const override;
    // `ContextKey` may also be a ship's role, such as "stats_ship_role_fighter"
    std::string ObjectContextPath, ContextKey, BaseComparisonPath;
    bool IsInstanceStats = false;  // whether the item belongs to the player; stats of 0 are hidden then
};

struct SpawnShipStatsPopupInitData : StatTopicInitData {
    explicit SpawnShipStatsPopupInitData(std::string_view ship) : ObjectContextPath(ship) {}
    StatTopic Collect() const override { return StatTopics::OfSpawnedShip(ObjectContextPath); }
    std::string ObjectContextPath;  // such as "/spawnShips.DRONE"
};

// One item or a list of them, and the item to compare with.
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

// Finds the popup for a stat of an item. If `item` is empty, the popup only explains the stat. Null if there is nothing
// to explain.
Ref<StatTopicInitData> FindStatInfo(std::string item, std::string_view stat, std::string other);

}  // namespace qd
