#pragma once
#include "Game/Utils/Stats/StatRules.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Pictures.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A row for each stat that `Show` gets. With another item to compare with, rows say what is better and worse.
class StatRows : public ZelBehaviour {
    DESCRIBED(StatRows, ZelBehaviour)
public:
    FIELD(TemplateRef, m_Row);  // with a `StatsListItem`
    DESCRIBED_END
    void Show(const std::vector<StatRow>& rows, const std::string& otherPath);
};

// A row for each stat of the item at its path. `StatType` says which of the item's lists names them. With another item
// to compare it with, rows say what is better and worse.
class StatsList : public ContextBindComponent {
    DESCRIBED(StatsList, ContextBindComponent)
public:
    FIELD(StatRules::StatType, StatType) = StatRules::StatType::keyStats;
    // The path of the item to compare with, such as "/objects.GunA", or a key of the item itself, such as "upgradesTo".
    FIELD(std::string, m_Other);
    FIELD(bool, m_OnlyShowDifference) = false;  // leaves out stats that are the same for both items
    // The path of the item's highest level. If set, each value is shown as a range that ends with the value of the
    // highest level, such as "360 – 490".
    FIELD(std::string, m_Highest);
    FIELD(TemplateRef, m_Row);  // with a `StatsListItem`
    DESCRIBED_END
    StatsList() { UpdateBeforeLayout = true; }
    void SetOther(std::string_view path);
    void SetHighest(std::string_view path);
    void SetList(std::string_view name);  // shows this list of stats instead of the one that the item names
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

// A short list of stats, for panels with little room. It contains the stats that the item lists itself, those of a list
// for items of its kind, or both.
class ContextStatsList : public StatsList {
    DESCRIBED(ContextStatsList, StatsList)
public:
    // the name of the list for the item's kind, or the key that holds this name, such as "[keyStats]"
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

// Shows the stats of a ship or its design. A fixed list in the definitions says which ones. `CacheStatsList` stores the
// present values, and each row then shows what the player has changed since.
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

// For dialogs with several `StatsTable`s of one ship: calls `CacheStatsList` on all tables below this component.
class ModifiableStatsList : public ZelBehaviour {
    DESCRIBED(ModifiableStatsList, ZelBehaviour)
    DESCRIBED_END
public:
    void CacheStatsList();
};

// Bars that show how much of each kind of damage the ship at its path resists.
class ShipResistanceBars : public ContextBindComponent {
    DESCRIBED(ShipResistanceBars, ContextBindComponent)
public:
    FIELD(TemplateRef, m_Row);  // with a `ResistanceBar`
    DESCRIBED_END
    ShipResistanceBars() { UpdateBeforeLayout = true; }
protected:
    std::string_view GetBindString() override { return "[type.type][shield_category][phaseScreen_category]"; }
    void UpdateValue(Context& context) override;
};
class ResistanceBar : public ZelBehaviour {
    DESCRIBED(ResistanceBar, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<Widget>, m_Fill);  // its height shows how much of the damage is resisted
    REQUIRED_FIELD(WeakRef<Widget>, m_Back);
    REQUIRED_FIELD(WeakRef<Label>, m_Value);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Icon);
    DESCRIBED_END
    void Show(const Context& damageType, float resistance);
};

// A row of a `StatsList`: "Damage +38 196".
class StatsListItem : public ZelBehaviour {
    DESCRIBED(StatsListItem, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, m_Path);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Name);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Value);
    FIELD(WeakRef<ContextLabelComponent>, m_Change);
    // up for more, down for less, for players who can't tell the colours apart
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
