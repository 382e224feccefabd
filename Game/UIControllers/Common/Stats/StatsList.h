#pragma once
#include "Game/Utils/Stats/StatRules.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Pictures.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Shows a row for each stat in a given list, perhaps compared with another item.
class StatRows : public ZelBehaviour {
    DESCRIBED(StatRows, ZelBehaviour)
public:
    FIELD(TemplateRef, m_Row);  // contains a `StatsListItem`
    DESCRIBED_END
    void Show(const std::vector<StatRow>& rows, const std::string& otherPath);
};

// Shows a row for each stat of the item at this component's path. Each item has several lists of stats, and `StatType`
// chooses one. If there is another item to compare with, the rows say what is better and what is worse.
class StatsList : public ContextBindComponent {
    DESCRIBED(StatsList, ContextBindComponent)
public:
    FIELD(StatRules::StatType, StatType) = StatRules::StatType::keyStats;
    // The path of the item to compare with, such as "/objects.GunA", or a key of the item itself, such as "upgradesTo".
    FIELD(std::string, m_Other);
    FIELD(bool, m_OnlyShowDifference) = false;
    // The path of the item's highest level. If set, each stat is shown as a range up to that level, such as "360 –
    // 490".
    FIELD(std::string, m_Highest);
    FIELD(TemplateRef, m_Row);  // contains a `StatsListItem`
    DESCRIBED_END
    StatsList() { UpdateBeforeLayout = true; }
    void SetOther(std::string_view path);
    void SetHighest(std::string_view path);
    void SetList(std::string_view name);  // shows this list of stats instead of the usual one for the item
    const std::vector<StatRow>& Rows() const { return mRows; }
protected:
    virtual std::vector<StatRow> Collect(const std::string& item) { return StatRules::RowsOf(item, StatType, mList); }
    std::string_view GetBindString() override {
        return mBindString = m_Other.empty() ? "[type]" : "[type][" + m_Other + ".type]";
    }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString, mList;
    std::vector<StatRow> mRows;
};

// A short list of stats, for panels with little room. It comes from the item itself, from the list for all items of its
// kind, or from both.
class ContextStatsList : public StatsList {
    DESCRIBED(ContextStatsList, StatsList)
public:
    // the name of the list for items of this kind, or a placeholder for that name, such as "[type.keyStats]"
    FIELD(std::string, m_BindString);
    FIELD(std::string, m_DirectStatListLocation);
    FIELD(bool, m_UseBothDirectAndBind) = false;
    FIELD(bool, m_ShowNoStatsMessage) = false;
    FIELD(int, m_TotalAllowedStats) = 6;
    DESCRIBED_END
protected:
    std::vector<StatRow> Collect(const std::string& item) override {
        return StatRules::RowsOf(item,
            {m_DirectStatListLocation, m_BindString, m_UseBothDirectAndBind, m_ShowNoStatsMessage,
                m_TotalAllowedStats});
    }
};

// Shows the stats of a ship or of a ship's design, and how much each has changed since `CacheStatsList` was called.
class StatsTable : public StatsList {
    DESCRIBED(StatsTable, StatsList)
public:
    FIELD(std::string, m_ShipStatContext) = "Ship";
    DESCRIBED_END
    void CacheStatsList();
protected:
    std::vector<StatRow> Collect(const std::string& item) override {
        return StatRules::RowsOfShip(item, m_ShipStatContext);
    }
    std::string_view GetBindString() override;
    void OnZelDestroy() override;
private:
    std::string mBindString, mCache;
};

// Put this on an object with several `StatsTable`s for one ship. `CacheStatsList` then notes the present stats in all
// of them.
class ModifiableStatsList : public ZelBehaviour {
    DESCRIBED(ModifiableStatsList, ZelBehaviour)
    DESCRIBED_END
public:
    void CacheStatsList();
};

// Bars that show how well the ship at this component's path resists each kind of damage.
class ShipResistanceBars : public ContextBindComponent {
    DESCRIBED(ShipResistanceBars, ContextBindComponent)
public:
    FIELD(TemplateRef, m_Row);  // contains a `ResistanceBar`
    DESCRIBED_END
    ShipResistanceBars() { UpdateBeforeLayout = true; }
protected:
    std::string_view GetBindString() override { return "[type.type][shield_category][phaseScreen_category]"; }
    void UpdateValue(Context& context) override;
};
class ResistanceBar : public ZelBehaviour {
    DESCRIBED(ResistanceBar, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Widget>, m_Fill);  // its height shows how much damage is resisted
    REQUIRED_FIELD(WeakRef<Widget>, m_Back);
    REQUIRED_FIELD(WeakRef<Label>, m_Value);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Icon);
    DESCRIBED_END
    void Show(const Context& damageType, float resistance);
};

// A row of a `StatsList`: the name of a stat, its value, and the difference from the other item if there is one.
class StatsListItem : public ZelBehaviour {
    DESCRIBED(StatsListItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Name);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Value);
    FIELD(WeakRef<ContextLabelComponent>, m_Change);
    // points up for more and down for less, for players who can't tell the colours apart
    FIELD(WeakRef<Sprite>, m_SpriteChangeIcon);
    FIELD(WeakRef<ContextSpriteComponent>, m_Icon);
    FIELD(WeakRef<SceneObject>, m_StatsInfoButton);  // shown if there is a popup about the stat
    METHOD(OnStatsListItemClick);
    DESCRIBED_END
    void Show(const StatRow& row, const std::string& otherPath, const std::string& highestPath);
    void OnStatsListItemClick();
private:
    StatRow mRow;
};

}  // namespace qd
