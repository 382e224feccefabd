#include "Game/UIControllers/Events/ActivityNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/DestroyCargoEventController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// Then that event has a notice of its own.
static bool HasEvent(int mapId) {
    const Ref<BaseController> base = doors::RootView::Base();
    return base && base->FindObj<DestroyCargoEventController>([&](const DestroyCargoEventController& event) {
        return event.Node().GetValueOrElse("targetSector", 0) == mapId && !event.EventCompleted();
    });
}

static bool IsOpen(const EventSector& sector) {  // and won't be for ever
    return sector.Node().GetValueOrElse("isStatic", 0) == 0 && sector.Node().GetValueOrElse("lockState", -1) == 0;
}

// ---- What is on ----

struct SectorActivityInitData : DialogInitProperties {};

// The sectors of events: those that are open come first. A tap leads there.
class ZezuRoduDialogController : public DialogController {
    DESCRIBED(ZezuRoduDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_ItemTable);
    DESCRIBED_END
public:
    void InitDialog(SectorActivityInitData&) {
        m_ItemTable->OnItemSelected.Add<&ZezuRoduDialogController::GoThere>(this);
    }
protected:
    void OnFrame() override {
        if (!std::exchange(mIsListed, true) || TimeManager::TimeFifthSecondPassed) UpdateItems();
    }
private:
    void UpdateItems() {
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        if (!sectors) return Close();
        std::vector<Ref<EventSector>> shown = sectors->FindAllObjectsOf<EventSector>();
        std::erase_if(shown, [&](const auto& sector) { return !sectors->HasSector(sector->MapId()); });
        std::ranges::stable_sort(shown, {}, [](const auto& sector) { return !IsOpen(*sector); });
        std::vector<std::string> paths;
        for (const auto& sector : shown) paths.push_back("/" + sector->FullContextStr());
        m_ItemTable->ShowItems(paths);
    }

    void GoThere(const Value&, std::string_view path) {
        int mapId = 0;
        const Ref<NonResidentialSectorController> sectors = doors::Maps::EventSectors();
        if (!FromText(Context::Root().GetValueOrElse(std::string(path) + ".mapId", ""), mapId) || !sectors
            || sectors->IsSectorIDLocked(mapId))
            return;
        Close();
        doors::Views::RequestMetaView(mapId, nullptr);
    }

    bool mIsListed = false;
};
DESCRIBE(ZezuRoduDialogController)

static const DialogRow ACTIVITY_DIALOGS[] = {
    {"ZezuRodu", 50, 10, "UIAssets/News/ActivitiesDialog.template",
        &DialogList::Add<ZezuRoduDialogController, SectorActivityInitData>},
};
static const DialogList ACTIVITY_LIST(ACTIVITY_DIALOGS);

// ---- That it is on ----

ActivityNotices::ActivityNotices(NonResidentialSectorController& sectors) : mSectors(&sectors) {
    sectors.OnAddEventSector.Add<&ActivityNotices::ResponseOnChange>(this);
    sectors.OnRefreshEventSector.Add<&ActivityNotices::ResponseOnChange>(this);
    sectors.OnSectorEnd.Add<&ActivityNotices::ResponseOnSectorEnd>(this);
    doors::Views::OnViewSwitchComplete.Add<&ActivityNotices::ResponseOnChange>(this);
}

// A beginner has enough to do at home.
void ActivityNotices::Update(float) {
    constexpr int LEAST_LEVEL = 5;
    if (!mHasChanged || !TimeManager::TimeFifthSecondPassed
        || doors::RootView::TutorialState() != TutorialStateType::Inactive)
        return;
    if (Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 1) < LEAST_LEVEL) return;
    mHasChanged = false;
    CreateNotifications();
}

void ActivityNotices::CreateNotifications() {
    const Ref<NonResidentialSectorController> sectors = mSectors.Hold();
    if (!sectors) return;
    for (const auto& sector : sectors->FindAllObjectsOf<EventSector>()) {
        Activity& activity = mSectorActivityItems[sector->MapId()];
        const bool isOpen = sectors->HasSector(sector->MapId()) && IsOpen(*sector) && !HasEvent(sector->MapId());
        if (!isOpen) activity.Notice.Close();
        if (std::exchange(activity.IsTold, isOpen) || !isOpen) continue;
        activity.Notice.Show({.NoteType = "ZezuRodu-" + sector->ActivityId(),
            .ScriptId = "zezurodu",
            .Priority = 25,
            .OnClick = Call::Make<&OpenDialog<SectorActivityInitData>>(nullptr),
            .DismissAfterInteraction = false,
            .AutoDismiss = false,
            .AlwaysShows = true,
            .Template = "UIAssets/UI/HUD/NotificationActivity.template",
            .ContextPath = "/" + sector->FullContextStr()});
    }
}

// Whoever is there is taken home.
void ActivityNotices::ResponseOnSectorEnd(int mapId) {
    const Ref<NonResidentialSectorController> sectors = mSectors.Hold();
    const EventSector* sector = sectors ? sectors->Find(mapId) : nullptr;
    mHasChanged = true;
    if (!sector || doors::Views::CurrentMapId() != mapId) return;
    HUDNotificationManager::Tell({.NoteType = "ZezuRodu",
        .ScriptId = "zezurodu",
        .Message = sector->Node().Process("[/s.activity_closed_upper]"),
        .MessageTarget = Context::Root().Process("[/s.activity_closed_lower]"),
        .Priority = 1,
        .TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds())});
    doors::Views::RequestMetaView(doors::Maps::HomePlanet(), nullptr);  // nobody tells of this map any more
}

}  // namespace qd
