#include "Game/UIControllers/Notices/MaintenanceNotices.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/ScriptTriggerController.h"
#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Controllers/Meta/MapNames.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Script/ScriptManager.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

using Of = MaintenanceAnnouncerController::Of;

MaintenanceNotices::MaintenanceNotices(BaseController& base) : mBase(&base) {
    base.OnMaintenanceAnnoucementChanged.Add<&MaintenanceNotices::ResponseOnAnnouncement>(this);
    doors::RootView::OnTutorialState.Add<&MaintenanceNotices::ResponseOnTutorialState>(this);
}

Ref<MaintenanceAnnouncerController> MaintenanceNotices::FindAnnouncer() const {
    const Ref<BaseController> base = mBase.Hold();
    Announcer* announcer = base ? base->GetMainBaseObject<Announcer>(BaseNames::TAG_MAINTENANCE_ANNOUNCER) : nullptr;
    return announcer && !announcer->IsDisposed() ? announcer : nullptr;
}

// Lists the names of the sectors that will close, which the server's texts don't contain. Sectors without a name are
// only counted.
static std::string SectorsOf(const MaintenanceAnnouncerController& announcer, size_t mostLetters) {
    const Ref<NonResidentialSectorController> known = doors::Maps::EventSectors();
    const std::string list = announcer.Node().GetValueOrElse("sectorList", "");
    std::string names;
    int others = 0;
    for (const std::string_view id : Split(list, ',')) {
        int sector = 0;
        if (!FromText(Trimmed(id), sector) || (sector != doors::Maps::HomeSector() && !(known && known->Find(sector))))
            continue;
        const std::string name = MapNames::Of(sector);
        const std::string more = names.empty() ? name : names + ", " + name;
        if (name.empty() || (!names.empty() && Utf16Length(more) > mostLetters)) ++others;
        else names = more;
    }
    if (names.empty()) return announcer.Node().Process("[sectorNotifThemeData.firstLine]");
    return others == 0 ? names : names + " " + Context::Filled("[/s.away_more]", {others});
}

static void NameSectors(const MaintenanceAnnouncerController& announcer) {
    // How many letters of sectors' names fit into the notice: `FIT_INTO_NOTICE` if it names all sectors, and
    // `FIT_BESIDE_REST` if it also says how many sectors it leaves out.
    constexpr size_t FIT_INTO_NOTICE = 24, FIT_BESIDE_REST = 13;
    const std::string all = SectorsOf(announcer, std::string::npos);
    announcer.Node().SetPlainText("sectorNames", all);
    announcer.Node().SetPlainText(
        "sectorNotice", Utf16Length(all) <= FIT_INTO_NOTICE ? all : SectorsOf(announcer, FIT_BESIDE_REST));
}

void MaintenanceNotices::ResponseOnTutorialState() {
    const Ref<Announcer> announcer = FindAnnouncer();
    if (!announcer) return;
    for (const bool isOfSectors : {false, true}) ResponseOnAnnouncement(*announcer, isOfSectors);
}

static std::string PopupTag(const std::string& popup) { return "MAINTAINENCE_" + popup; }

static std::array<std::string, 2> DialogsOf(bool isOfSectors) {
    const auto tagOf = [](const char* popup) { return doors::Popups::GetGenericPopupTag(PopupTag(popup)); };
    return {tagOf(isOfSectors ? "sectorAnnounce" : "announce"), tagOf(isOfSectors ? "sectorCombat" : "combat")};
}

// Closes the popups of an announcement that was withdrawn, also those that are still waiting to open.
static void ClosePopups(bool isOfSectors) {
    for (const std::string& tag : DialogsOf(isOfSectors)) UIManager::Inst().CloseDialogWithTag(tag);
}

static bool IsGameMaintenancePopupOpen() {
    return std::ranges::any_of(
        DialogsOf(false), [](const std::string& tag) { return UIManager::Inst().DialogPackageWithTagExists(tag); });
}

void MaintenanceNotices::ResponseOnAnnouncement(Announcer& announcer, bool isOfSectors) {
    const std::string type = isOfSectors ? "SectorMaintenanceAnnounce" : "MaintenanceAnnounce";
    const bool isAnnounced = announcer.IsAnnounced(isOfSectors ? Of::SECTORS : Of::GAME);
    if (!isAnnounced) ClosePopups(isOfSectors);
    if (!isAnnounced || doors::RootView::TutorialState() != TutorialStateType::Inactive) {
        HUDNotificationManager::EndNotices(type);
        // The popup about sectors may have waited until the popup about the whole game was closed. Now `Update` tries
        // to open it.
        mHasNews = true;
        return;
    }
    if (isOfSectors) NameSectors(announcer);
    HUDNotificationManager::Notify({.NoteType = type,
        .ScriptId = type,
        .Priority = 0,
        .OnClick = Call::Make<&MaintenanceNotices::ExplainAgain>(this, isOfSectors ? Of::SECTORS : Of::GAME),
        .GameModes = "Base,Planet,Sector,Combat,BaseCombat,CombatReplay",
        .DismissAfterInteraction = false,
        .AutoDismiss = false,
        .SwipeToDismiss = false,
        .AlwaysShows = true,
        .Template = isOfSectors ? "UIAssets/UI/HUD/NotificationSectorMaintenance.template"
                                : "UIAssets/UI/HUD/NotificationMaintenance.template",
        .ContextPath = announcer.Path()});
    mHasNews = true;
}

// Opens the popups when the player can be interrupted.
void MaintenanceNotices::Update(float) {
    if ((!mHasNews && !mPopupToRepeat) || !TimeManager::TimeFifthSecondPassed) return;
    if (mPopupToRepeat && TryLaunchMaintenanceAnnouncement(*mPopupToRepeat, Announcer::Seen::COUNTS_NOT))
        mPopupToRepeat.reset();
    if (!mHasNews) return;
    const Ref<Announcer> announcer = FindAnnouncer();
    // The popup about the whole game comes first, and the one about sectors after it.
    const bool isOfGame = announcer && !announcer->PopupToShow(Of::GAME, Announcer::Seen::COUNTS).empty();
    if (!isOfGame && IsGameMaintenancePopupOpen()) return;
    const Of first = isOfGame ? Of::GAME : Of::SECTORS;
    if (TryLaunchMaintenanceAnnouncement(first, Announcer::Seen::COUNTS)) mHasNews = isOfGame;
}

bool MaintenanceNotices::TryLaunchMaintenanceAnnouncement(Of what, Announcer::Seen seen) const {
    const Ref<Announcer> announcer = FindAnnouncer();
    if (!announcer) return true;
    const Ref<ScriptTriggerController> triggers = ScriptTriggerController::Current();
    if (ScriptManager::Inst().HasRunningScript() || (triggers && triggers->IsTriggerRunning())) return false;
    if (doors::Hud::IsLoadingScreenActive() || doors::RootView::TutorialState() != TutorialStateType::Inactive)
        return false;
    const std::string popup = announcer->PopupToShow(what, seen);
    if (popup.empty()) return true;
    // during a battle the player sees only the notice, and the popup opens afterwards
    const bool isInBattle = doors::RootView::IsBattleShown();
    if (isInBattle && seen == Announcer::Seen::COUNTS) return false;
    const auto text = [&](const char* key) {
        return announcer->Node().Process("[" + popup + "PopupThemeData." + key + "]");
    };
    const bool isOfSectors = popup.starts_with("sector");
    if (isOfSectors) NameSectors(*announcer);
    const PopupMessage message{.Tag = PopupTag(popup),
        .Title = text("title"),
        .Message = (isOfSectors ? "[sectorNames]\n" : "") + text("message"),
        .ContextPath = announcer->Path()};
    if (!doors::Popups::Add(message, doors::Popups::Force::NO)) return false;
    // the popup was accepted, so it needn't be added again
    announcer->ClearPopup(popup);
    // The popup which says that battles can't begin any more replaces the announcement, which may still be open.
    if (popup == "combat" || popup == "sectorCombat")
        UIManager::Inst().CloseDialogWithTag(
            doors::Popups::GetGenericPopupTag(PopupTag(isOfSectors ? "sectorAnnounce" : "announce")));
    return true;
}

}  // namespace qd
