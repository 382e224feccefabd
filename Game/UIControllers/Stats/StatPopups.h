// The popups that explain a stat. Rows of `Parts/ItemStats` open them by `StatInfoInitData`. Other callers use the
// record of the popup that they need.
#pragma once
#include "Game/Utils/Stats/StatTopics.h"
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The base of the popups' records. Items are paths of the data tree. A popup that is opened from another one lies in
// front of it.
struct StatTopicInitData : DialogInitProperties {
    virtual StatTopic Collect() const = 0;
    bool CanLoadDialog() override;
    void DialogWillBeQueued() override;
};

// A group of stats, by its key in the definitions, "statsPopupChain". Without an item it is told in words only. With
// another item, rows say what is better and worse.
struct StatsOverflowPopupInitData : StatTopicInitData {
    StatsOverflowPopupInitData(std::string_view item, std::string_view contextKey, std::string_view other = {})
        : ObjectContextPath(item), ContextKey(contextKey), BaseComparisonPath(other) {}
    StatTopic Collect() const override;
    // the key may be a ship's role, "stats_ship_role_fighter"
    std::string ObjectContextPath, ContextKey, BaseComparisonPath;
    bool IsInstanceStats = false;  // the item belongs to the player: stats of 0 aren't shown
};

struct SpawnShipStatsPopupInitData : StatTopicInitData {
    explicit SpawnShipStatsPopupInitData(std::string_view ship) : ObjectContextPath(ship) {}
    StatTopic Collect() const override { return StatTopics::OfSpawnedShip(ObjectContextPath); }
    std::string ObjectContextPath;  // "/spawnShips.DRONE"
};

// An item, or a list of them, with what it is compared with.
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

// The record for a stat of an item, or without one for the words about that stat; null when there is nothing to
// explain.
Ref<StatTopicInitData> FindStatInfo(std::string item, std::string_view stat, std::string other);

}  // namespace qd
