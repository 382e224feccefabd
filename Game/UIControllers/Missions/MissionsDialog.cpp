#include "Game/UIControllers/Missions/MissionsDialog.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Doors/CampaignDialogs.h"
#include "Game/Doors/CharacterBio.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/Accordion/AccordionList.h"
#include "Game/UIControllers/Common/MissionTarget.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static Ref<MissionsController> Missions() { return FindInBase<MissionsController>(); }

static std::string CategoryOf(const Context& mission) {
    return mission.GetNonEmptyStringOrElse("category", mission.GetValueOrElse("type.category", ""));
}

static bool IsScript(const Context& mission) { return CategoryOf(mission) == "SCRIPT"; }

// ---- The buttons of a mission ----

class AccordionListMission : public ZelBehaviour {
    DESCRIBED(AccordionListMission, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<ContextPathComponent>, mContextPath);
    METHOD(OnClaimClick);
    METHOD(OnShowClick);
    METHOD(OnHelpClick);
    DESCRIBED_END
public:
    void OnHelpClick() {
        OpenDialog<CharacterBioInitData>(
            Context::Root().GetValueOrElse(mContextPath->Path().substr(1) + ".person", ""));
    }

    void OnClaimClick() {
        if (const Ref<MissionsController> missions = Missions()) missions->CollectMission(MissionId());
        AudioEngine::PlayBank("uicollect");
    }

    void OnShowClick() {
        const Ref<MissionsController> missions = Missions();
        if (!missions) return;
        const std::string id = MissionId();
        // From now on the hints in other dialogs are for the selected mission.
        Context::Root().SetItem("hud.lastSelectedMission", id);
        missions->OnMissionsChanged.Raise();
        const Context* mission = missions->Mission(id);
        if (mission && IsScript(*mission)) missions->TriggerMissionScript(id);
        else ShowMissionTarget(*missions, id);
    }
private:
    std::string MissionId() const { return mContextPath->Path().substr(mContextPath->Path().rfind('.') + 1); }
};
DESCRIBE(AccordionListMission)

// ---- The list ----

// The order of the missions. Completed ones come first, then those with a time limit, those with a script, battles, and
// all others.
static std::tuple<bool, std::ptrdiff_t, int> OrderOf(const Context& mission) {
    static constexpr std::string_view CATEGORIES[] = {"TIMED", "SCRIPT", "COMBAT"};
    const bool isTimed = mission.GetValueOrElse("isTimedMission", 0) != 0;
    const auto category = isTimed ? std::begin(CATEGORIES) : std::ranges::find(CATEGORIES, CategoryOf(mission));
    return {MissionsController::IsMissionUnclaimed(mission), category - std::begin(CATEGORIES),
        mission.GetValueOrElse("type.order", 0)};
}

// The page with the list of missions. It is used in the missions' own dialog and in the player's profile.
class MissionsPage : public TabContent {
    DESCRIBED(MissionsPage, TabContent)
public:
    REQUIRED_FIELD(WeakRef<AccordionListManager>, m_MissionsList);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Nothing);
    // the portrait of the character who gives the selected mission; not set if there is no room for it
    FIELD(WeakRef<ContextPathComponent>, m_Person);
    DESCRIBED_END
protected:
    void OnCreated() override {
        const Ref<MissionsController> missions = Missions();
        if (!missions) return;
        missions->OnMissionsChanged.Add<&MissionsPage::ResponseOnChange>(this);
        m_MissionsList->OnItemToggled.Add<&MissionsPage::ResponseOnToggled>(this);
        // what the player must do first may have changed, for example because a fleet was repaired
        doors::RootView::OnBaseChanged.Add<&MissionsPage::ShowNeed>(this);
    }

    void OnFrame() override {
        if (std::exchange(mHasChanged, false)) LoadMissionList();
    }
private:
    void ResponseOnChange() { mHasChanged = true; }

    void ResponseOnToggled(AccordionListItem& entry) {
        const Ref<MissionsController> missions = Missions();
        mIsClosed = !entry.IsOpen();
        if (!missions || mIsClosed) return;
        missions->MarkAsRead(entry.RawName());
        ShowNeed();
        if (m_Person) m_Person->SetPath(missions->Path() + "." + std::string(entry.RawName()));
    }

    // Says what the player must do before they can begin the mission, for example repair a fleet. In this case, the
    // button "Show me" leads to the fleet.
    void ShowNeed() const {
        const Ref<MissionsController> missions = Missions();
        const AccordionListItem* open = m_MissionsList->GetSelectedItem();
        Context* mission = missions && open ? missions->Mission(open->RawName()) : nullptr;
        if (mission) mission->SetPlainText("need", MissionNeed(*mission));
    }

    void LoadMissionList() {
        const Ref<MissionsController> missions = Missions();
        const Context* node = missions ? missions->CurrentContext() : nullptr;
        if (!node) return;
        std::vector<std::string> paths;
        int open = 0;
        for (const std::string_view key : node->Keys()) {
            Context* mission = MissionsController::IsMission(key) ? missions->Mission(key) : nullptr;
            if (!mission || !MissionsController::IsShown(*mission)) continue;
            // a mission with a script begins with a press on "Show me"
            mission->SetItem("isScript", IsScript(*mission) ? 1 : 0);
            paths.push_back(missions->Path() + "." + std::string(key));
            open += MissionsController::IsMissionUnclaimed(*mission);
        }
        std::ranges::stable_sort(paths, {}, [](const std::string& path) { return OrderOf(Context::Root().At(path)); });
        if (mNumMissions >= 0 && open > mNumMissions) AudioEngine::PlayBank("uimissionnew");
        mNumMissions = open;
        // the player sees the daily mission here, so its notice is removed
        doors::RootView::Base()->OnDailyMission.Raise("");
        m_Nothing->SetActive(paths.empty());
        if (m_Person) m_Person->Object().SetActive(!paths.empty());
        m_MissionsList->InitListFromData(paths);
        if (!paths.empty() && !m_MissionsList->GetSelectedItem() && !mIsClosed)
            m_MissionsList->SelectItem(std::string_view(paths.front()).substr(paths.front().rfind('.') + 1));
    }

    int mNumMissions = -1;  // the number of open missions, or -1 before the list is filled
    // `mIsClosed`: the player has closed the open mission, so no other one opens by itself.
    bool mHasChanged = true, mIsClosed = false;
};
DESCRIBE(MissionsPage)

class MissionsDialogController : public DialogController {
    DESCRIBED(MissionsDialogController, DialogController)
    REQUIRED_FIELD(WeakRef<MissionsPage>, m_Page);
    METHOD(OnCampaignsClick);
    DESCRIBED_END
public:
    void OnCampaignsClick() { OpenDialog<CampaignsInitData>(); }

    void InitDialog(MissionHubInitData& record) {
        if (!record.MissionId.empty()) m_Page->m_MissionsList->mDefaultKey = record.MissionId;
    }

    bool GoTo(MissionHubInitData& record) {
        AccordionListManager& list = *m_Page->m_MissionsList;
        const AccordionListItem* wanted = list.GetItemByName(record.MissionId);
        // if the mission is open already, selecting it would close it
        if (wanted && !wanted->IsOpen()) list.SelectItem(record.MissionId);
        return true;
    }
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        const Ref<MissionsController> missions = Missions();
        if (!missions) return Close();
        missions->OnDisposed.Add<&MissionsDialogController::Close>(this);
    }

    // Makes the dialog as high as its list, within limits.
    void OnFrame() override {
        constexpr int FRAME_HEIGHT = 100, MIN_HEIGHT = 260, MAX_HEIGHT = 650, GAP = 8;
        int height = FRAME_HEIGHT;
        for (const auto* item : m_Page->m_MissionsList->Object().GetAllInSubtree<AccordionListItem>())
            height += item->Object().Get<Widget>()->Height() + GAP;
        Object().Get<Widget>()->SetHeight(std::clamp(height, MIN_HEIGHT, MAX_HEIGHT));
    }
};
DESCRIBE(MissionsDialogController)

static const RegisteredDialog MISSION_DIALOGS[] = {
    {"MissionHub", 50, 10, "UIAssets/Missions/MissionsDialog.template",
        &RegisteredDialogs::Add<MissionsDialogController, MissionHubInitData>},
};
static const RegisteredDialogs MISSIONS(MISSION_DIALOGS);

// ---- No room for a mission's reward ----

static void OnMissionResourcesFullConfirmation(std::string_view button, std::string_view missionId) {
    const Ref<MissionsController> missions = Missions();
    if (missions && button == "yes") missions->CollectMission(missionId, MissionsController::IfFull::COLLECT_ANYWAY);
}

// Each reward for which there is no room gets its own popup, so the popup's tag contains the id of the mission.
void SpawnMissionsResourceFullConfirmationDialog(std::string_view missionId) {
    const Ref<MissionsController> missions = Missions();
    if (!missions || !missions->Mission(missionId)) return;
    missions->EndCollecting(missionId);
    doors::Popups::Add({.Tag = "nesmiss." + std::string(missionId),
        .Message = "[name]\n[/dialog.messagebox.nesmiss.message]",
        .Callback = PopupCall::Make<&OnMissionResourcesFullConfirmation>(nullptr, std::string(missionId)),
        .ContextPath = fmt::format("/{}.{}", missions->FullContextStr(), missionId),
        .ContextString = "/dialog.messagebox.nesmiss"});
}

}  // namespace qd
