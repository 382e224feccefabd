#include "Game/Controllers/HUDNotificationManager.h"
#include "Game/Doors/Views.h"
#include "Lib/Core/Utils/OSTime.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/EnumNames.h"

namespace qd {

static constexpr std::string_view IN_GAME_NOTIFICATIONS = "interface.ingamenotifications";

static bool Contains(const auto& list, const auto& item) { return std::ranges::find(list, item) != list.end(); }

// ---- One notice ----

HUDNotificationItem::HUDNotificationItem(int id, NoticeInit init) : mNotice(std::move(init)), mId(id) {
    for (const std::string_view name : Split(mNotice.GameModes, ',')) {
        ViewType view;
        if (EnumValue(name, view)) mGameModes.push_back(view);
        else HUDNotificationManager::log.Fatal("Unknown game mode: ", name);
    }
}

float HUDNotificationItem::DisplayDuration() const {
    return mNotice.NoteType == "AllianceHelp" ? 2.2f : HUDNotificationManager::NOTIFICATION_TIMEOUT_DURATION;
}

bool HUDNotificationItem::IsValidGameMode(ViewType view) const { return Contains(mGameModes, view); }

// The notice is closed first, so it also closes if its callback fails.
void HUDNotificationItem::OnClickClose() {
    if (mNotice.DismissAfterInteraction) End();
    if (mNotice.OnClick) mNotice.OnClick->Process();
}

void HUDNotificationItem::End() {
    HUDNotificationManager* manager = HUDNotificationManager::Current();
    if (!manager || !mIsQueued) return;
    HasBeenRead = true;
    manager->CloseItem(*this);
    manager->UpdateHUD();
}

// ---- The queue ----

HUDNotificationManager::HUDNotificationManager() {
    sCurrent = this;
    ClientSettingsManager::Inst().OnValueChanged.Add<&HUDNotificationManager::OnSettingChanged>(this);
    doors::Views::OnViewTypeChanged.Add<&HUDNotificationManager::SetGameMode>(this);
}

void HUDNotificationManager::Dispose() {
    Disposable::Dispose();
    if (sCurrent.Get() == this) sCurrent = nullptr;
    for (const auto& item : mNotifications) item->mIsQueued = false;
    mNotifications.clear();
    mDisplayed.clear();
}

Ref<HUDNotificationItem> HUDNotificationManager::Notify(NoticeInit notice) {
    HUDNotificationManager* manager = Current();
    return manager ? manager->AddNotification(std::move(notice)) : nullptr;
}

float HUDNotificationManager::ToTimeStamp(int64_t unixMilliseconds) {
    const double age = static_cast<double>(Clock::UnixMilliseconds() - OSTime::Limited(unixMilliseconds)) / 1000;
    return static_cast<float>(TimeManager::GetTimeSeconds() - age);
}

// Until the settings are loaded, notices are shown.
bool HUDNotificationManager::ShowsNotifications() {
    const ClientSettingsManager& settings = ClientSettingsManager::Inst();
    return !settings.HasSetting(IN_GAME_NOTIFICATIONS) || settings.GetSettingOrElse(IN_GAME_NOTIFICATIONS, true);
}

Ref<HUDNotificationItem> HUDNotificationManager::AddNotification(NoticeInit notice) {
    const auto isDisabled = [&](const std::string& name) { return Contains(mDisabledNotifications, name); };
    if (IsDisposed() || isDisabled(notice.NoteType) || isDisabled(notice.ScriptId)) return nullptr;
    if (!notice.AlwaysShows && !ShowsNotifications()) return nullptr;
    if (!notice.CanDuplicate && IsDuplicate(notice)) return nullptr;
    log.Info("Notification Spawned with message: ", notice.Message);
    if (!notice.TimeStamp) notice.TimeStamp = static_cast<float>(TimeManager::GetTimeSeconds());
    const auto item = New<HUDNotificationItem>(mNextId++, std::move(notice));
    mNotifications.push_back(item);
    mSkipped = 0;
    UpdateHUD();
    return item;
}

bool HUDNotificationManager::IsDuplicate(const NoticeInit& notice) const {
    const auto said = [](const NoticeInit& it) {
        return std::tie(it.NoteType, it.Message, it.MessageTarget, it.ScriptId);
    };
    return std::ranges::any_of(
        mNotifications, [&](const auto& other) { return said(other->Notice()) == said(notice); });
}

void HUDNotificationManager::ReEnableNotificationType(std::string_view type) {
    const auto found = std::ranges::find(mDisabledNotifications, type);
    if (found != mDisabledNotifications.end()) mDisabledNotifications.erase(found);
}

// ---- Closing ----

void HUDNotificationManager::CloseItem(HUDNotificationItem& item) {
    if (!item.mIsQueued) return;
    const Ref<HUDNotificationItem> held = &item;
    std::erase(mDisplayed, held);
    const bool isShort = item.DisplayDuration() < NOTIFICATION_TIMEOUT_DURATION;
    if (item.SeenFor > (isShort ? 0 : NOTIFICATION_MINIMUM_EXPOSURE)) item.HasBeenRead = true;
    if (!item.HasBeenRead) return;
    item.mIsQueued = false;
    std::erase(mNotifications, held);
    item.OnClose.Raise(item);
}

// Whether a notice is of this type. "Event-12" also has the type "Event".
static bool IsOfType(std::string_view own, std::string_view type) {
    return own.starts_with(type) && (own.size() == type.size() || own[type.size()] == '-');
}

void HUDNotificationManager::EndNotices(std::string_view type) {
    const Ref<HUDNotificationManager> manager = Current();
    if (!manager || type.empty()) return;  // an empty text would end all notices without a `ScriptId`
    for (const auto& item : Items(manager->mNotifications)) {
        const NoticeInit& said = item->Notice();
        if (!IsOfType(said.NoteType, type) && said.ScriptId != type && said.FrameworkResponseData != type) continue;
        item->HasBeenRead = true;
        manager->CloseItem(*item);
    }
    manager->UpdateHUD();
}

void HUDNotificationManager::OnSettingChanged(std::string_view key) {
    if (key != IN_GAME_NOTIFICATIONS) return;
    // Notices that the player has to close are only hidden. They come back when the player switches notices on again.
    if (!ShowsNotifications())
        for (const auto& item : Items(mNotifications))
            if (!item->Notice().AlwaysShows && item->Notice().AutoDismiss) item->End();
    UpdateHUD();
}

// ---- Rows ----

void HUDNotificationManager::SetController(INoticeBar* bar) {
    mController = bar;
    UpdateHUD();
}

void HUDNotificationManager::SetGameMode(ViewType view) {
    mCurrentGameMode = view;
    // The player goes to another view and has seen these notices. Those that close by themselves end now, and the
    // others stay.
    for (const auto& item : Items(mDisplayed))
        if (item->Notice().AutoDismiss) CloseItem(*item);
    UpdateHUD();
}

// An event handler may add or close a notice during the update. Then the notices are updated once more.
void HUDNotificationManager::UpdateHUD() {
    mNeedsUpdate = true;
    if (std::exchange(mIsUpdating, true)) return;

    struct End {
        bool& IsUpdating;

        ~End() { IsUpdating = false; }
    } end{mIsUpdating};

    while (std::exchange(mNeedsUpdate, false)) DisplayAppropriateNotifications();
}

size_t HUDNotificationManager::Slots() const {
    return mCurrentGameMode == ViewType::Planet || mCurrentGameMode == ViewType::Sector ? SLOTS_ON_MAPS : SLOTS;
}

void HUDNotificationManager::ShowOthers() {
    mSkipped += Slots();
    UpdateHUD();
}

// Keeps only the notices of the page that is shown. If no notice on the first page closes by itself, the last place
// there goes to one that does. Otherwise, the player might never see that notice.
void HUDNotificationManager::KeepToSlots(Items& chosen) {
    const size_t slots = Slots(), waiting = chosen.size() > slots ? chosen.size() - slots : 0;
    Context::Root().SetItem(MORE, static_cast<int>(waiting));
    if (mSkipped >= chosen.size()) mSkipped = 0;
    if (waiting == 0) return;
    const auto goes = [](const auto& item) { return item->Notice().AutoDismiss; };
    const auto end = chosen.begin() + static_cast<std::ptrdiff_t>(slots),
               passing = std::find_if(end, chosen.end(), goes);
    if (passing != chosen.end() && std::none_of(chosen.begin(), end, goes)) std::rotate(end - 1, passing, passing + 1);
    std::ranges::rotate(chosen, chosen.begin() + static_cast<std::ptrdiff_t>(mSkipped));
    chosen.resize(slots);
}

void HUDNotificationManager::DisplayAppropriateNotifications() {
    const Ref<INoticeBar> bar = mController.Hold();
    const bool showsAll = ShowsNotifications();
    Items chosen;
    if (bar)
        std::ranges::copy_if(mNotifications, std::back_inserter(chosen), [&](const auto& item) {
            return item->IsValidGameMode(mCurrentGameMode) && (showsAll || item->Notice().AlwaysShows);
        });
    std::ranges::sort(chosen, {},
        [](const auto& item) { return std::tuple(item->Notice().Priority, item->Notice().TimeStamp, item->ID()); });
    KeepToSlots(chosen);

    const Items before = std::exchange(mDisplayed, chosen);
    for (const auto& item : chosen)
        if (!Contains(before, item)) item->SeenFor = 0;
    for (const auto& item : before)
        // Only notices that close by themselves end here. Others, such as offers, are shown again later.
        if (!Contains(chosen, item) && !item->Notice().DismissAfterInteraction && item->Notice().AutoDismiss)
            CloseItem(*item);
    if (bar) bar->ShowNotices(mDisplayed);
}

}  // namespace qd
