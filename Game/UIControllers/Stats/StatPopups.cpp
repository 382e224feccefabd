#include "Game/UIControllers/Stats/StatPopups.h"
#include "Game/Data/BaseNames.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/ItemDialogs.h"
#include "Game/UIControllers/Common/Stats/StatsList.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static constexpr int STATS_QUEUE = 20, MOST_ROWS = 11, ROW_HEIGHT = 42;

// ---- Choosing the popup for a stat ----

static bool IsLoadingOne(const DialogQueue* queue) {
    return queue && std::ranges::any_of(queue->Packages(), [](const auto& package) { return package->IsLoading(); });
}

// False while another popup is loading, so that two quick taps open only one.
bool StatTopicInitData::CanLoadDialog() { return !IsLoadingOne(UIManager::Inst().FindQueueWithPriority(STATS_QUEUE)); }

void StatTopicInitData::DialogWillBeQueued() {
    const DialogQueue* queue = UIManager::Inst().FindQueueWithPriority(STATS_QUEUE);
    if (queue && queue->DialogCount() > 0 && !DialogLayerOverride) PutIntoQueue(*this, STATS_QUEUE, 0, "StatInfo_");
}

StatTopic StatsOverflowPopupInitData::Collect() const {
    if (ContextKey.find("stats_ship_role") != ContextKey.npos) return StatTopics::OfRole(ContextKey);
    const bool hidesZeros = IsInstanceStats || !BaseComparisonPath.empty();
    return StatTopics::OfGroup(
        ObjectContextPath, ContextKey, hidesZeros ? StatTopics::Zeros::HIDDEN : StatTopics::Zeros::SHOWN);
}

Ref<StatTopicInitData> FindStatInfo(std::string item, std::string_view stat, std::string other) {
    const auto at = [](const std::string& path) { return path.empty() ? nullptr : Context::Root().Exists(path); };
    // For a blueprint, the popup shows the stats of its product. An item that only works under a condition may also
    // have a "finalItemType", but shows its own stats.
    const auto finalOf = [&](std::string path) {
        const Context* node = at(path);
        return node && node->Exists("finalItemType") && !node->Exists("conditionalTriggerRedirect")
            ? path + ".finalItemType"
            : path;
    };
    item = finalOf(std::move(item));
    other = finalOf(std::move(other));
    const Context* node = at(item);
    const GameState* state = GameState::Current();
    const StatsOverflowDataItem* group = state ? state->StatOverflowPopupData().GetOverflowDataFromStatKey(stat)
                                               : nullptr;
    if (group && item.empty()) return New<StatsOverflowPopupInitData>("", group->ContextKey);
    if (!node || !state) return nullptr;
    if (stat.find("stats_ship_role") != stat.npos) return New<StatsOverflowPopupInitData>("", stat);
    const bool isList = dynamic_cast<const IContextList*>(node);
    const Context* first = isList ? node->Exists("0") : node;
    if (StatTopics::IsConditionalTrigger(stat) || (!group && first && StatTopics::IsConditionalWeapon(*first))) {
        if (!first || !StatTopics::IsConditionalWeapon(*first))
            return New<ConditionalTriggersStatsPopupInitData>(item, other);
        if (isList) return New<ConditionalWeapon_MultipleWeaponPopupInitData>(item, other);
        return New<ConditionalWeaponStatsPopupInitData>(item, other);
    }
    if (group) {
        const auto record = New<StatsOverflowPopupInitData>(item, group->ContextKey, other);
        record->IsInstanceStats = node->Exists("type") != nullptr;
        return record;
    }
    if (item.starts_with("/spawnShips.") || stat == "stats_spawn_ship_details")
        return New<SpawnShipStatsPopupInitData>(item);
    return nullptr;
}

// ---- The dialog, which all these popups use ----

class StatInfoPopup : public DialogController {
    DESCRIBED(StatInfoPopup, DialogController)
public:
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_TitleLabel);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_DescriptionLabel);
    REQUIRED_FIELD(WeakRef<Sprite>, m_Icon);
    REQUIRED_FIELD(WeakRef<StatRows>, m_Rows);
    REQUIRED_FIELD(WeakRef<Widget>, m_View);  // as high as its rows; if there are too many, they can be scrolled
    DESCRIBED_END

    // Opens the popup that fits the stat. Returns false, so that no other popup opens.
    static bool CanOpen(StatInfoInitData& record) {
        const Ref<StatTopicInitData> topic = FindStatInfo(record.ItemPath, record.Stat, record.OtherPath);
        if (topic) UIManager::Inst().QueueDialog(topic);
        else
            Logger("StatPopups")
                .Remote("ERROR.StatsListItem.OnStatsListItemClick",
                    "Failed to find corresponding context value to display overflow stats, where the selected stats row was for ",
                    record.Stat);
        return false;
    }

    void InitDialog(StatTopicInitData& record) {
        const StatTopic topic = record.Collect();
        m_TitleLabel->SetText(topic.Title);
        m_DescriptionLabel->SetText(topic.Text);
        m_DescriptionLabel->Object().SetActive(!Trimmed(topic.Text).empty());
        m_Icon->SetName(topic.Icon);
        const auto* compared = dynamic_cast<const StatsOverflowPopupInitData*>(&record);
        m_Rows->Show(topic.Rows, compared ? compared->BaseComparisonPath : "");
        m_View->SetHeight(std::min(static_cast<int>(topic.Rows.size()), MOST_ROWS) * ROW_HEIGHT);
        m_View->Object().SetActive(!topic.Rows.empty());
    }
};
DESCRIBE(StatInfoPopup)

// ---- The table of the popups ----

static constexpr std::string_view POPUP = "GameAssets/UI/Shared/Stats/StatInfoPopup.template";
static const RegisteredDialog STAT_POPUPS[] = {
    // clang-format off
    {"StatInfo", STATS_QUEUE, 0, POPUP, &RegisteredDialogs::Add<StatInfoPopup, StatInfoInitData>},
    {"StatsOverflowPopup", STATS_QUEUE, 0, POPUP, &RegisteredDialogs::Add<StatInfoPopup, StatsOverflowPopupInitData>},
    {"SpawnShipStats", STATS_QUEUE, 0, POPUP, &RegisteredDialogs::Add<StatInfoPopup, SpawnShipStatsPopupInitData>},
    {"ConditionalTriggersStats", STATS_QUEUE, 0, POPUP, &RegisteredDialogs::Add<StatInfoPopup, ConditionalTriggersStatsPopupInitData>},
    {"ConditionalWeaponStats", STATS_QUEUE, 0, POPUP, &RegisteredDialogs::Add<StatInfoPopup, ConditionalWeaponStatsPopupInitData>},
    {"ConditionalWeapon_MultipleWeaponsPopup", STATS_QUEUE, 1, POPUP, &RegisteredDialogs::Add<StatInfoPopup, ConditionalWeapon_MultipleWeaponPopupInitData>},
    // clang-format on
};
static const RegisteredDialogs STATS(STAT_POPUPS);

}  // namespace qd
