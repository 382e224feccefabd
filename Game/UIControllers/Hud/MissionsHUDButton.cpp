#include "Game/UIControllers/Hud/MissionsHUDButton.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/MissionsController.h"
#include "Game/Controllers/Base/Modules/ModuleController.h"
#include "Game/Controllers/Base/MysteryBoxController.h"
#include "Game/Data/BaseNames.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/UIControllers/Common/ItemActions.h"
#include "Game/UIControllers/Common/MissionTarget.h"
#include "Game/UIControllers/Common/NewMysteryBoxes.h"
#include "Game/UIControllers/Common/Toasts/RewardToast.h"
#include "Game/Views/Base/LocateModule.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(MissionsHUDButton)

static constexpr std::string_view LAST_SELECTED = "hud.lastSelectedMission", UNREAD = "hud.unreadmissions",
                                  WORK = "hud.missionWork", NEED = "hud.missionNeed", BOXES = "hud.missionBoxes",
                                  PRIZES = "hud.missionstocollect";
static constexpr std::string_view IS_OPEN = "interface.missionbutton";  // a client setting

void MissionsHUDButton::OnCreated() {
    HudFlyoutButton::OnCreated();
    for (const std::string_view key : {LAST_SELECTED, WORK, NEED}) Context::Root().SetItem(key, "");
    for (const std::string_view key : {UNREAD, PRIZES, BOXES}) Context::Root().SetItem(key, 0);
    m_Panel->SetActive(false);
    doors::Views::OnViewTypeChanged.Add<&MissionsHUDButton::ResponseOnViewType>(this);
    doors::RootView::OnTutorialState.Add<&MissionsHUDButton::ResponseOnTutorialState>(this);
    OpenFor(doors::RootView::CurrentViewType());
}

void MissionsHUDButton::ResponseOnTutorialState() { OpenFor(doors::RootView::CurrentViewType()); }

static bool IsMap(ViewType view) { return view == ViewType::Planet || view == ViewType::Sector; }

void MissionsHUDButton::ResponseOnViewType(ViewType view) {
    mHasCollected = false;
    const DisplayMode display = KindOf(view).Display;
    if (display == DisplayMode::BATTLE) mHasFought = true;
    else if (display == DisplayMode::HOME && !std::exchange(mHasFought, false))
        mBefore = {mCurrentMission, ProgressOf(mCurrentMission)};
    OpenFor(view);
}

// Opens or closes the panel when another view opens. On maps the panel would be in the way, so it only opens for a
// reward, for something that the player must do before the mission, or after a battle that counts for the mission.
void MissionsHUDButton::OpenFor(ViewType view) {
    if (doors::RootView::TutorialState() == TutorialStateType::Active && mHasBeenSet) return;
    const Ref<MissionsController> missions = mMissions.Hold();
    const Context* mission = missions && !missions->IsDisposed() ? missions->Mission(mCurrentMission) : nullptr;
    const bool hasAdvanced = mBefore.first == mCurrentMission && mBefore.second < ProgressOf(mCurrentMission);
    if (IsMap(view))
        SetOpenState(mission
            && (mHasCollected || hasAdvanced || mission->GetValueOrElse("state", "") == "complete" || !mNeed.empty()));
    else if (KindOf(view).Display == DisplayMode::HOME)
        SetOpenState(ClientSettingsManager::Inst().GetSettingOrElse(IS_OPEN, true));
    else return;
    mHasBeenSet = true;
}

int MissionsHUDButton::ProgressOf(std::string_view missionId) const {
    const Ref<MissionsController> missions = mMissions.Hold();
    const Context* mission = missions && !missions->IsDisposed() ? missions->Mission(missionId) : nullptr;
    return mission ? mission->GetValueOrElse("progress", 0) : 0;
}

void MissionsHUDButton::SaveState() const {
    if (!IsMap(doors::RootView::CurrentViewType())) ClientSettingsManager::Inst().SetSetting(IS_OPEN, IsOpen());
}

bool MissionsHUDButton::OnScriptMessage(std::string_view message) {
    constexpr std::string_view OPEN = "MissionsHudButtonOpen:";
    if (!message.starts_with(OPEN)) return false;
    bool isOpen = false;
    if (FromText(message.substr(OPEN.size()), isOpen)) SetOpenState(isOpen);
    return true;
}

void MissionsHUDButton::OnFrame() {
    if (TimeManager::TimeOneSecondPassed) LookForOther();
    if (std::exchange(mHasChanged, false)) LoadMissionList();
    if (TimeManager::TimeFifthSecondPassed) ShowWork(), ShowNeed(), ShowBoxes();
}

Ref<MissionsController> MissionsHUDButton::Missions() {
    if (const Ref<MissionsController> held = mMissions.Hold(); held && !held->IsDisposed()) return held;
    const Ref<MissionsController> found = FindInBase<MissionsController>();
    if (!found) return nullptr;
    found->OnMissionsChanged.Add<&MissionsHUDButton::ResponseOnChange>(this);
    found->OnRewardReady.Add<&MissionsHUDButton::ResponseOnReward>(this);
    found->OnDisposed.Add<&MissionsHUDButton::ResponseOnChange>(this);
    mMissions = found.Get();
    return found;
}

// ---- Choosing the mission ----

static bool Makes(const ModuleController& module, const std::string& type);

// The building that is making what the mission requires, or null.
static const ModuleController* FindBuildingMaking(const std::string& type) {
    return !type.empty()
        ? FindInBase<ModuleController>([&](const ModuleController& module) { return Makes(module, type); })
        : nullptr;
}

// Whether the player can do the next step of the mission now, or after a short wait.
static bool CanAdvanceSoon(const Context& mission) {
    constexpr float LONG = 60;  // seconds; a shorter wait doesn't matter
    const ModuleController* maker = FindBuildingMaking(mission.GetValueOrElse("param1", ""));
    return maker ? maker->Node().GetValueOrElse("activeProcess.rem", 0.f) < LONG : IsWithinReach(mission);
}

// Shows another mission if the player can't continue this one now, for example because they lack resources.
void MissionsHUDButton::LookForOther() {
    const Ref<MissionsController> missions = Missions();
    const Context* mission = missions ? missions->Mission(mCurrentMission) : nullptr;
    // Dialogs read from "hud.missionTarget" what the present mission requires. A dialog that was opened for another
    // mission has changed this value, so it is set again when no dialog is open.
    if (mission && !UIManager::Inst().IsFullScreenDialogOpen()) WriteMissionTarget(*missions, mCurrentMission);
    if (!mission || !MissionsController::IsMissionUnclaimed(*mission) || CanAdvanceSoon(*mission)) return;
    const bool isGone = IsEnemyGone(*mission);
    for (const std::string_view key : missions->Node().Keys()) {
        const Context* other = MissionsController::IsMission(key) ? missions->Mission(key) : nullptr;
        mHasChanged |= other && MissionsController::IsShown(*other)
            && (CanAdvanceSoon(*other) || (isGone && !IsEnemyGone(*other)));
    }
}

void MissionsHUDButton::LoadMissionList() {
    const Ref<MissionsController> missions = Missions();
    const Context* node = missions ? missions->CurrentContext() : nullptr;
    std::vector<std::string> complete, open;
    int unread = 0;
    if (node)
        for (const std::string_view key : node->Keys()) {
            const Context* mission = MissionsController::IsMission(key) ? missions->Mission(key) : nullptr;
            if (!mission || !MissionsController::IsShown(*mission)) continue;
            const std::string state = mission->GetValueOrElse("state", "");
            (state == "complete" ? complete : open).emplace_back(key);
            if (state != "read") ++unread;
        }
    Context::Root().SetItem(UNREAD, unread);
    // the number that is shown on the button for missions
    Context::Root().SetItem(PRIZES, static_cast<int>(complete.size()));
    m_Panel->SetActive(!complete.empty() || !open.empty());
    if (!m_Panel->IsActive()) return;
    const std::string last = Context::Root().GetValueOrElse(LAST_SELECTED, "");
    const auto has = [&](const std::vector<std::string>& list) { return std::ranges::find(list, last) != list.end(); };
    const auto daily = std::ranges::find_if(open, [](const std::string& key) { return key.find("DAY") != key.npos; });
    const auto isForNow = [&](const std::string& key) { return CanAdvanceSoon(*missions->Mission(key)); };
    // The mission that the player has selected comes first, unless they can't continue it now.
    if (has(complete) || (has(open) && isForNow(last))) return SetDisplayedMission(*missions, last);
    if (!complete.empty()) return SetDisplayedMission(*missions, complete.front());
    const std::string first = has(open) || daily == open.end() ? last : *daily;
    std::ranges::stable_partition(open, [&](const std::string& key) { return key == first; });
    auto next = std::ranges::find_if(open, isForNow);
    // if the player can't continue any mission now, shows one that waits for the work of a building
    if (next == open.end())
        next = std::ranges::find_if(open, [&](const std::string& key) {
            return FindBuildingMaking(missions->Mission(key)->GetValueOrElse("param1", ""));
        });
    // otherwise, the player can at least buy what is missing, but can't find an enemy that is gone
    if (next == open.end())
        next = std::ranges::find_if(
            open, [&](const std::string& key) { return !IsEnemyGone(*missions->Mission(key)); });
    SetDisplayedMission(*missions, next != open.end() ? *next : open.front());
}

void MissionsHUDButton::SetDisplayedMission(MissionsController& missions, std::string_view key) {
    if (mCurrentMission != key) log.Info("Showing mission: ", key);
    mCurrentMission = key;
    missions.UpdateTargets(key);
    WriteMissionTarget(missions, key);
    missions.MarkAsRead(key);
    m_Mission->SetPath(missions.Path() + "." + mCurrentMission);
    if (const ViewType view = doors::RootView::CurrentViewType(); IsMap(view)) OpenFor(view);
}

// Whether the building is making what a mission requires. Then the panel shows the remaining time, so that the player
// doesn't order it twice.
static bool Makes(const ModuleController& module, const std::string& type) {
    const Context* node = module.CurrentContext();
    const std::string_view work = module.GetCurrentStateTag();
    constexpr std::string_view MAKING[] = {"build", "upgrade", "research", "conship", "craft", "concomp"};
    // other kinds of work, such as repairs, don't make anything
    if (!node || std::ranges::find(MAKING, work) == std::end(MAKING)) return false;
    if (work == "build") return node->GetValueOrElse("type.type", "") == type;
    if (type == "Recipe") return work == "craft";  // this mission accepts any recipe
    if (work == "concomp") return Context::Root().GetValueOrElse("objects." + type + ".filter", "") == "Component";
    if (work == "upgrade") return node->GetValueOrElse("type.upgradesTo.type", "") == type;
    const Context* product = node->Exists("product");  // the ship, the research or the crafted item
    return product
        && (product->GetValueOrElse("type.type", "") == type || product->GetValueOrElse("type", "") == type
            || product->GetValueOrElse("product", "") == type);
}

void MissionsHUDButton::ShowWork() {
    const ModuleController* building = FindBuildingMaking(Context::Root().GetValueOrElse("hud.missionTarget", ""));
    Context::Root().SetItem(WORK, building ? building->Id() : "");
    if (building) m_Work->SetPath(building->Path());
}

void MissionsHUDButton::ShowNeed() {
    const Ref<MissionsController> missions = Missions();
    if (!missions || mCurrentMission.empty()) return;
    WriteMissionNeed(*missions, mCurrentMission);
    std::string need = Context::Root().GetValueOrElse(NEED, "");
    if (need == mNeed) return;
    mNeed = std::move(need);
    if (const ViewType view = doors::RootView::CurrentViewType(); IsMap(view)) OpenFor(view);
}

// Finds a box that the player hasn't opened yet and that may contain what the mission requires.
const MysteryBoxController* MissionsHUDButton::HelpfulBox() {
    const Ref<MissionsController> missions = Missions();
    const Context* mission = missions ? missions->Mission(mCurrentMission) : nullptr;
    const bool isAtWork = !Context::Root().GetValueOrElse(WORK, "").empty();
    if (!mission || !MissionsController::IsMissionUnclaimed(*mission) || isAtWork || !LacksPrice(*mission))
        return nullptr;
    return ItemActions::Workshop()
        ? FindInBase<MysteryBoxController>([](const MysteryBoxController& box) { return box.Count() > 0; })
        : nullptr;
}

void MissionsHUDButton::ShowBoxes() { Context::Root().SetItem(BOXES, HelpfulBox() ? 1 : 0); }

void MissionsHUDButton::ResponseOnReward(std::string_view missionId) {
    const Ref<MissionsController> missions = Missions();
    const Context* mission = missions ? missions->Mission(missionId) : nullptr;
    // without a workshop, boxes open by themselves, and the player has already seen the contents
    const bool opensByItself = mission && mission->GetValueOrElse("type.itemType.tag", "") == "MysteryBox"
        && !ItemActions::Workshop();
    if (!mission) return;
    std::vector<std::pair<std::string, int64_t>> rewards;
    for (const std::string_view type : BaseNames::RESOURCE_TYPES_MAIN)
        rewards.emplace_back(type, mission->GetValueOrElse("type." + std::string(type), 0));
    rewards.emplace_back("Amber", mission->GetValueOrElse("amber", 0));
    rewards.emplace_back("Coins", mission->GetValueOrElse("type.Coins", 0));
    const std::string person = mission->GetValueOrElse("person", "");
    if (opensByItself)
        NewMysteryBoxes::OpenTakenBox(
            mission->GetValueOrElse("type.itemType.type", ""), {mission->Process("[/s.box_why_mission]"), person});
    else
        rewards.emplace_back(
            mission->GetValueOrElse("type.itemType.type", ""), mission->GetValueOrElse("type.itemCount", 0));
    constexpr double NEW = 12;  // seconds; if the reward would have to wait longer, it isn't shown
    ShowRewards(mission->Process("[name]"), std::move(rewards), person, NEW);
}

// ---- Taps on the panel ----

void MissionsHUDButton::Go() {
    const Ref<MissionsController> missions = Missions();
    const Context* mission = missions ? missions->Mission(mCurrentMission) : nullptr;
    if (!mission) return;
    // An older toast would delay the toast for this reward, or cover the building to which the panel leads.
    if (IToastDialog* toast = UIManager::Inst().CurrentToast(); toast && toast->WasSeen()) toast->Close();
    if (!MissionsController::IsMissionUnclaimed(*mission)) {
        mHasCollected = true;
        // the menu of the building to which the mission has led the player may still be open
        if (doors::Hud::IsContextMenuOpen()) doors::Hud::SelectObject(nullptr);
        missions->CollectMission(mCurrentMission);
        return AudioEngine::PlayBank("uicollect");
    }
    if (const std::string building = Context::Root().GetValueOrElse(WORK, ""); !building.empty())
        return LocateModule(building);
    if (const MysteryBoxController* box = HelpfulBox()) return ItemActions::ShowBoxes(*box);
    if (!ShowMissionTarget(*missions, mCurrentMission)) OpenDialog<MissionHubInitData>(mCurrentMission);
}

}  // namespace qd
