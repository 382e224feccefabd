#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Doors/EventDialogs.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/StoreDialogs.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Events/EventInfoPopup.h"
#include "Game/UIControllers/Events/EventKinds.h"
#include "Game/UIControllers/Events/TargetList.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<ZezuRoduController> Hub() { return MainInBase<ZezuRoduController>(BaseNames::TAG_PEAK_PLAY); }

// ---- Choosing the dialog ----

static void OpenEvent(const TimedEncounter& event) {
    if (const EventKind* kind = EventKind::Of(event)) kind->Open(event.Id());
    else OpenDialog<EventInfoInitData>(event.Id());
}

static std::string DetailsOf(const ZezuRoduActivityController& activity, const std::string& category) {
    if (activity.ActiveState() == STATE_INACTIVE) return "[/s.peak_spend_later_popup]";
    const std::string own = "peak_spend_" + category + "_details_popup";
    return Context::Root().Item("s." + own) ? "[/s." + own + "]" : "[/s.peak_spend_details_popup]";
}

static void ExplainCommanderXP() {
    doors::Popups::Add(
        {.Tag = "PEAK_SPEND", .Title = "[/s.peak_loot_desc_fcxp]", .Message = "[/s.peak_spend_fcxp_details_popup]"});
}

// Lists the discounts of the activity, one on each line. The last line says how long they will last.
static void ShowDiscounts(const ZezuRoduActivityController& activity) {
    if (activity.Node().GetValueOrElse("isFleetCommanderXPModifier", 0) == 1) return ExplainCommanderXP();
    std::string lines, last;
    const int count = activity.Node().GetValueOrElse("modCount", 0);
    for (const int i : ContextUtils::NumberedKeys(activity.Node().Exists("mods"), count)) {
        const std::string place = "mods." + ToText(i);
        if (activity.Node().GetValueOrElse(place + ".cat", "").empty()) continue;
        if (!last.empty()) lines += activity.Node().At(last).Process("[desc].\n");
        last = place;
    }
    if (last.empty()) return;
    doors::Popups::Add({.Tag = "PEAK_SPEND",
        .Title = "[/s.peak_spend_popup_title]",
        .Message = lines + DetailsOf(activity, activity.Node().GetValueOrElse(last + ".cat", "")),
        .ContextPath = activity.Path() + "." + last});
}

// ---- The list of activities ----

class ZezuRoduDialogController : public DialogController {
    DESCRIBED(ZezuRoduDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    DESCRIBED_END
public:
    void InitDialog(EventListInitData&) {
        const Ref<ZezuRoduController> hub = Hub();
        if (!hub) return Close();
        mHub = hub.Get();
        hub->BeginShowing();
        hub->OnDisposed.Add<&ZezuRoduDialogController::Close>(this);
        hub->Controller()->OnActivityChanged.Add<&ZezuRoduDialogController::ResponseOnChange>(this);
        hub->Controller()->OnActivityRemoved.Add<&ZezuRoduDialogController::ResponseOnRemoved>(this);
        // an event that is over can still change, for example when the player can claim prizes
        hub->Controller()->OnTimedEncounterNotifChanged.Add<&ZezuRoduDialogController::ResponseOnChange>(this);
        m_ItemTable->OnItemSelected.Add<&ZezuRoduDialogController::OnDetailsClick>(this);
        UpdateItems();
    }
protected:
    void OnFrame() override {
        if (std::exchange(mHasChanged, false)) UpdateItems();
    }
    void OnZelDestroy() override {
        if (const Ref<ZezuRoduController> hub = mHub.Hold()) hub->EndShowing();
        DialogController::OnZelDestroy();
    }
private:
    void ResponseOnChange() { mHasChanged = true; }
    // An activity is removed from the open dialog only when another one replaces it.
    void ResponseOnRemoved() { mHasChanged = mHasReplaced = true; }

    void UpdateItems() {
        const Ref<ZezuRoduController> hub = mHub.Hold();
        if (!hub) return;
        // All activities count as read now. But the rows still mark those that were new when the dialog opened.
        for (const auto& activity : hub->AllActivities())
            if (mIsOpening || !activity->IsRead()) activity->Node().SetItem("isNew", activity->IsRead() ? 0 : 1);
        mIsOpening = false;
        hub->OnSectorActivityRead();
        std::vector<std::string> paths;
        for (const auto& activity : hub->Activities()) paths.push_back(activity->Path());
        // empties the list first, since a row would otherwise keep showing the replaced activity
        if (std::exchange(mHasReplaced, false)) m_ItemTable->ShowItems({});
        m_ItemTable->ShowItems(paths);
    }

    void OnDetailsClick(const Value&, std::string_view path) {
        if (const Ref<Context> activity = Context::Root().Exists(path)) activity->SetItem("isNew", 0);
        OpenDialog<ActivityInitData>(path.substr(path.rfind('.') + 1));
    }

    WeakRef<ZezuRoduController> mHub;
    bool mIsOpening = true, mHasChanged = false, mHasReplaced = false;
};
DESCRIBE(ZezuRoduDialogController)

// ---- A single activity ----

class ZezuRoduActivityDialogController : public DialogController {
    DESCRIBED(ZezuRoduActivityDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    METHOD(OnPeakSpendClick);
    METHOD(OnSectorClick);
    DESCRIBED_END
public:
    static bool CanOpen(ActivityInitData& record) {
        const Ref<ZezuRoduController> hub = Hub();
        const Ref<ZezuRoduActivityController> activity = hub ? hub->Find(record.ActivityId) : nullptr;
        if (!activity || activity->ActiveState() == STATE_CONCLUDED) return false;
        hub->ReadActivity(record.ActivityId);
        const auto is = [&](const char* key) { return activity->Node().GetValueOrElse(key, 0) == 1; };
        if (const Ref<TimedEncounter> event = activity->Event()) {
            if (event->Kind() != "BaseEncounterEvent") return OpenEvent(*event), false;
            return ShowSectorOf(*event, *activity), true;
        }
        if (is("isSoloPeakSpend") || is("isFleetCommanderXPModifier")) return ShowDiscounts(*activity), false;
        // for a sale, the button opens its market
        const std::string market = activity->Node().GetValueOrElse("marketLink", "");
        if (!market.empty()) OpenDialog<ItemMarketInitData>(market);
        return market.empty();
    }

    void InitDialog(ActivityInitData& record) {
        const Ref<ZezuRoduController> hub = Hub();
        doors::RootView::OnBaseChanged.Add<&ZezuRoduActivityDialogController::ResponseOnBase>(this);
        const Ref<ZezuRoduActivityController> activity = hub ? hub->Find(record.ActivityId) : nullptr;
        if (!activity) return Close();
        mActivity = activity.Get();
        mHub = hub.Get();
        hub->BeginShowing();  // keeps the activity if it ends, so that the dialog can say so
        activity->OnDisposed.Add<&ZezuRoduActivityDialogController::Close>(this);
        Object().Get<ContextPathComponent>()->SetPath(activity->Path());
        hub->Controller()->OnActivityChanged.Add<&ZezuRoduActivityDialogController::ResponseOnChange>(this);
        ResponseOnChange(*activity, false);
    }

    void OnPeakSpendClick() {
        if (mActivity) ShowDiscounts(*mActivity);
    }

    void OnSectorClick() {
        int sector = 0;
        if (!mActivity || !FromText(mActivity->Node().GetValueOrElse("targetSector", ""), sector)) return;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        if (doors::Views::CurrentMapId() != sector) doors::Views::RequestMetaView(sector, nullptr);
    }
protected:
    void OnZelDestroy() override {
        if (const Ref<ZezuRoduController> hub = mHub.Hold()) hub->EndShowing();
        DialogController::OnZelDestroy();
    }
private:
    // Some events only open a sector, and have no dialog. The activity's dialog then leads to this sector.
    static void ShowSectorOf(const TimedEncounter& event, const ZezuRoduActivityController& activity) {
        const int sector = event.Node().GetValueOrElse("targetSector", 0);
        if (sector > 0) activity.Node().SetItem("targetSector", ToText(sector));
    }

    void ResponseOnBase() {  // the server may send the event's sector after the dialog has opened
        const Ref<TimedEncounter> event = mActivity ? mActivity->Event() : nullptr;
        if (!event || !event->CurrentContext()) return;
        ShowSectorOf(*event, *mActivity);
        TargetList::SetOwner(mActivity->Node());
    }

    void ResponseOnChange(ZezuRoduActivityController& activity, bool) {
        if (&activity == mActivity.Get()) TargetList::Show(*m_ItemTable, activity.Node());
    }

    WeakRef<ZezuRoduController> mHub;
    WeakRef<ZezuRoduActivityController> mActivity;
};
DESCRIBE(ZezuRoduActivityDialogController)

static const RegisteredDialog ACTIVITY_DIALOGS[] = {
    {"ZezuRodu", 50, 10, "UIAssets/News/ActivitiesDialog.template",
        &RegisteredDialogs::Add<ZezuRoduDialogController, EventListInitData>},
    {"ZezuRodu-Activity", 50, 8, "UIAssets/News/ActivityDialog.template",
        &RegisteredDialogs::Add<ZezuRoduActivityDialogController, ActivityInitData>},
};
static const RegisteredDialogs ACTIVITY_LIST(ACTIVITY_DIALOGS);

}  // namespace qd
