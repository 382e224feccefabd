#include "Game/Controllers/FeedManager.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/ListRefresh.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static std::string TimeSince(int64_t milliseconds) {
    static constexpr struct {
        int64_t Below, Unit;
        std::string_view One, Several;
    } STEPS[] = {{120, 1, "[/s.feed_timeStamp_now]", "[/s.feed_timeStamp_now]"},
        {3600, 60, "[/s.feed_timeStamp_minutes]", "[/s.feed_timeStamp_minutes]"},
        {86400, 3600, "[/s.feed_timeStamp_hour_single]", "[/s.feed_timeStamp_hours]"},
        {604800, 86400, "[/s.feed_timeStamp_day_single]", "[/s.feed_timeStamp_days]"},
        {std::numeric_limits<int64_t>::max(), 604800, "[/s.feed_timeStamp_week_single]", "[/s.feed_timeStamp_weeks]"}};

    const int64_t seconds = (Clock::UnixMilliseconds() - milliseconds) / 1000;
    const auto& step = *std::ranges::find_if(STEPS, [&](const auto& row) { return seconds < row.Below; });
    const int count = static_cast<int>(seconds / step.Unit);
    return Context::Filled(count == 1 ? step.One : step.Several, {count});
}

// The list of news, beginning with the newest entry. A tap on an entry opens what it is about. `m_Types` can limit the
// list to some kinds of entries, such as "Social".
class FeedList : public ZelBehaviour {
    DESCRIBED(FeedList, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    // where the values for the rows are in the data tree; no two lists may use the same place
    FIELD(std::string, m_Place) = "dialog.feedItem";
    FIELD(std::vector<std::string>, m_Types);
    DESCRIBED_END
public:
    void ForceUpdate() { mRefresh.Request(); }

    const FeedEntry* EntryAt(std::string_view path) const {
        int id = 0;
        const FeedManager* feed = FeedManager::Current();
        return feed && FromText(path.substr(path.rfind('.') + 1), id) ? feed->Find(id) : nullptr;
    }
protected:
    void OnCreated() override {
        if (FeedManager* feed = FeedManager::Current()) feed->OnUpdateRequired.Add<&FeedList::ForceUpdate>(this);
        m_List->OnItemSelected.Add<&FeedList::ResponseOnChosen>(this);
    }

    void OnFrame() override {
        if (mRefresh.IsDue()) ListEntries();
    }

    void OnZelDestroy() override {
        Context::Root().ClearData(m_Place);
        ZelBehaviour::OnZelDestroy();
    }
private:
    // Whether the list shows this entry. If `m_Types` is empty, the filters of the `FeedManager` decide.
    bool IsListed(const FeedManager& feed, const FeedEntry& entry) const {
        const std::string_view type = std::string_view(entry.FeedType).substr(0, entry.FeedType.find(','));
        return m_Types.empty() ? feed.Passes(entry) : std::ranges::find(m_Types, type) != m_Types.end();
    }

    void ListEntries() const {
        const FeedManager* feed = FeedManager::Current();
        if (!feed) return;
        std::vector<std::string> paths;
        for (const FeedEntry& entry : feed->All()) {
            if (!IsListed(*feed, entry)) continue;
            const std::string path = m_Place + "." + ToText(entry.Id);
            const Ref<Context> row = Context::Root().Get(path);
            row->SetPlainText("state", entry.FeedType.substr(0, entry.FeedType.find(',')));
            row->SetPlainText("message", entry.Message);
            row->SetPlainText("picture", entry.Picture);
            row->SetPlainText("playerId", entry.Person);
            row->SetItem("leads", entry.OnClick ? 1 : 0);
            const bool hasPortrait = entry.Picture.empty() && entry.ContextString.starts_with("objects.");
            row->SetItem("hasPortrait", hasPortrait ? 1 : 0);
            if (hasPortrait) row->SetItem("item", ">!/" + entry.ContextString);
            row->SetPlainText("time", TimeSince(entry.TimeStamp));
            paths.push_back("/" + path);
        }
        m_List->ShowItems(paths);
    }

    void ResponseOnChosen(const Value&, std::string_view path) {
        const FeedEntry* entry = EntryAt(path);
        const Ref<Call> click = entry ? entry->OnClick : nullptr;
        if (!click) return;
        // These entries open a dialog in front of the list. For all others the list closes.
        constexpr std::string_view IN_FRONT[] = {"BattleReport", "Blueprint", "Crafting", "FleetCommander",
            "FriendReceive", "FriendSend", "Recipe", "Ship", "Social"};
        const bool stays = std::ranges::find(IN_FRONT, entry->FeedType) != std::end(IN_FRONT);
        if (auto* dialog = Object().GetInAncestors<DialogController>(); dialog && !stays) dialog->Close();
        click->Process();
    }

    ListRefresh mRefresh;
};
DESCRIBE(FeedList)

// The page with all news. Each tab shows one kind of news.
class FeedPage : public TabContent {
    DESCRIBED(FeedPage, TabContent)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, m_Kinds);
    DESCRIBED_END
protected:
    void OnCreated() override {
        // removes filters that were set on an earlier page
        if (FeedManager* feed = FeedManager::Current()) feed->ClearFilters();
        m_Kinds->OnTabSelectedEvent.Add<&FeedPage::ShowKind>(this);
    }
private:
    void ShowKind(const Tab& tab) {
        static constexpr std::pair<std::string_view, std::string_view> TYPES[] = {{"battles", "BattleReport"},
            {"base", "BuildModule"}, {"base", "UpgradeModule"}, {"base", "Base"}, {"base", "Base,Official"},
            {"base", "Crafting"}, {"base", "ResearchShip"}, {"base", "ResearchTech"}, {"base", "ResearchWeapon"},
            {"base", "ResearchBaseOfficer"}, {"base", "Research"}, {"base", "Blueprint"}, {"base", "Recipe"},
            {"base", "Player"}, {"base", "BlackMarket"}, {"base", "ItemMarketPurchased"}, {"base", "PurchaseCoins"},
            {"base", "EventPrizeWon"}, {"base", "TLCRewardWon"}, {"ships", "Ship"}, {"ships", "TimedSale"},
            {"ships", "FleetCommander"}, {"people", "Social"}, {"people", "FriendSend"}, {"people", "FriendReceive"},
            {"people", "Alliance"}};
        FeedManager* feed = FeedManager::Current();
        // The first call comes when the dialog opens, and must not remove the filter that was set for the dialog.
        if (!feed || !std::exchange(mHasBegun, true)) return;
        feed->ClearFilters();
        for (const auto& [kind, type] : TYPES)
            if (kind == tab.mTabId) feed->AddFilter(type);
    }

    bool mHasBegun = false;
};
DESCRIBE(FeedPage)

class PlayerFeedController : public DialogController {
    DESCRIBED(PlayerFeedController, DialogController)
    DESCRIBED_END
public:
    void InitDialog(FeedInitData& record) {
        if (FeedManager* feed = FeedManager::Current()) feed->SetSourceFilter(record.Source);
        else Close();
    }
};
DESCRIBE(PlayerFeedController)

static const RegisteredDialog FEED_DIALOGS[] = {
    {"Feed", 50, 10, "UIAssets/News/FeedDialog.template", &RegisteredDialogs::Add<PlayerFeedController, FeedInitData>},
};
static const RegisteredDialogs FEED_LIST(FEED_DIALOGS);

}  // namespace qd
