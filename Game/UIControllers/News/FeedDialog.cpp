#include "Game/Controllers/FeedManager.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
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
    Context::Scratch().SetItem("i0", count);
    return Context::Scratch().Process(count == 1 ? step.One : step.Several);
}

// All that has happened, the newest first. A tap leads to what an entry is about; a second button leaves only those of
// its kind.
class PlayerFeedController : public DialogController {
    DESCRIBED(PlayerFeedController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    METHOD(OnShowAllClick);
    DESCRIBED_END
public:
    void InitDialog(FeedInitData& record) {
        FeedManager* feed = FeedManager::Current();
        if (!feed) return Close();
        feed->SetSourceFilter(record.Source);
        feed->OnUpdateRequired.Add<&PlayerFeedController::ForceUpdate>(this);
        m_ItemTable->OnItemSelected.Add<&PlayerFeedController::ResponseOnChosen>(this);
        ListEntries();
    }

    void OnShowAllClick() {
        if (FeedManager* feed = FeedManager::Current()) feed->ClearFilters();
    }

    void OnFilterClick(const std::string& path) {
        const FeedEntry* entry = EntryAt(path);
        FeedManager* feed = FeedManager::Current();
        if (!entry) return;
        if (feed->FilterIsSet()) feed->ClearFilters();
        else feed->AddFilter(std::string(entry->FeedType));
    }
protected:
    void OnFrame() override {
        if (!mLoaded) ListEntries();
    }

    void OnZelDestroy() override {
        OnShowAllClick();  // another time it shows everything again
        Context::Root().ClearData(PLACE);
        DialogController::OnZelDestroy();
    }
private:
    static constexpr std::string_view PLACE = "dialog.feedItem";

    static const FeedEntry* EntryAt(std::string_view path) {
        int id = 0;
        const FeedManager* feed = FeedManager::Current();
        return feed && FromText(path.substr(path.rfind('.') + 1), id) ? feed->Find(id) : nullptr;
    }

    void ForceUpdate() { mLoaded = false; }  // several may come in a frame

    void ListEntries() {
        mLoaded = true;
        const FeedManager* feed = FeedManager::Current();
        if (!feed) return;
        std::vector<std::string> paths;
        for (const FeedEntry* entry : feed->Filtered()) {
            const std::string path = std::string(PLACE) + "." + ToText(entry->Id);
            const Ref<Context> row = Context::Root().Get(path);
            row->SetPlainText("state", entry->FeedType.substr(0, entry->FeedType.find(',')));
            row->SetPlainText("message", entry->Message);
            row->SetPlainText("picture", entry->Picture);
            row->SetPlainText("time", TimeSince(entry->TimeStamp));
            paths.push_back("/" + path);
        }
        Context::Root().SetItem("dialog.feed.isFiltered", feed->FilterIsSet() ? 1 : 0);
        m_ItemTable->ShowItems(paths);
    }

    void ResponseOnChosen(const Value&, std::string_view path) {
        const FeedEntry* entry = EntryAt(path);
        const Ref<Call> click = entry ? entry->OnClick : nullptr;
        if (!click) return;
        Close();
        click->Process();
    }

    bool mLoaded = false;
};
DESCRIBE(PlayerFeedController)

class FeedItem : public ZelBehaviour {
    DESCRIBED(FeedItem, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mContextPath);
    METHOD(OnFilterClick);
    DESCRIBED_END
public:
    void OnFilterClick() {
        if (auto* feed = Object().GetAbove<PlayerFeedController>()) feed->OnFilterClick(mContextPath->Path());
    }
};
DESCRIBE(FeedItem)

static const DialogRow FEED_DIALOGS[] = {
    {"Feed", 50, 10, "UIAssets/News/FeedDialog.template", &DialogList::Add<PlayerFeedController, FeedInitData>},
};
static const DialogList FEED_LIST(FEED_DIALOGS);

}  // namespace qd
