#include "Game/Controllers/Base/Events/Activities/ZezuRoduActivityController.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/Events/Activities/ActivityThemes.h"
#include "Game/Controllers/Base/Events/Activities/FleetTemplates.h"
#include "Game/Controllers/Base/Events/Activities/ZezuRoduController.h"
#include "Game/Controllers/Base/Events/NonResidentialSectorController.h"
#include "Game/Controllers/Base/Events/TimedEncounter.h"
#include "Game/Utils/GameContextUtils.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Process.h"
#include "Lib/Engine/GameData/ContextList.h"

namespace qd {

static constexpr std::string_view DEFAULT_THEME = ">!/static.defaultActivityTheme", DISCOUNT_SOURCE = "PeakSpend";

const PropertyTable<ZezuRoduActivityController> ZezuRoduActivityController::PROPERTIES{
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::SetTheme>("rawTheme")},
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::SetLootDescription>("lootDesc")},
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::SetLootType>("lootTypeRaw")},
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::OnVisibilityChanged>("hideInSad")},
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::OnVisibilityChanged>("hideNotification")},
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::OnDiscountsChanged>("modCount")},
    // The server may send these values before or after "modCount".
    {decltype(PROPERTIES)::On<&ZezuRoduActivityController::OnDiscountsChanged>("mods.*")},
};

ZezuRoduActivityController::ZezuRoduActivityController(ZezuRoduController& hub, Text id) : mName(id), mHub(&hub) {
    SetContext(hub.FullContextStr() + ".act." + mName);
}

void ZezuRoduActivityController::Init() {
    Node().SetPlainText("Id", mName);
    Write({{"video", ""}, {"isEvent", 0}, {"isActive", static_cast<int>(STATE_UNKNOWN)}, {"isRead", 0}, {"pinned", 0},
        {"hideInSad", 0}, {"isSoloPeakSpend", 0}, {"theme", std::string(DEFAULT_THEME)}});
    mTimer.Stop();
}

void ZezuRoduActivityController::Dispose() {
    if (IsDisposed()) return;
    mMarks.Clear();
    EndDiscounts();
    mState = STATE_HIDDEN;
    ObjectController::Dispose();
}

// ---- The activity's times ----

void ZezuRoduActivityController::SetTimes(const ActivityTimes& times) {
    const double now = TimeManager::GetTimeSeconds();
    mDates = times;
    for (double* date : {&mDates.ToDisplay, &mDates.ToStart, &mDates.ToEnd, &mDates.ToResults, &mDates.ToClose})
        *date += now;
    Node().SetItem("duration", static_cast<float>(times.ToEnd - times.ToStart));
    FollowTime(false);
}

// An activity that belongs to an event uses the event's times, which are more exact than those of the activity.
ActivityTimes ZezuRoduActivityController::TimesLeft() const {
    ActivityTimes times = mDates;
    if (const Ref<TimedEncounter> event = mEvent.Hold()) {
        times.ToDisplay = event->EventAnnounceRemaining();
        times.ToStart = event->EventStartRemaining();
        times.ToEnd = event->EventRemaining();
        times.ToResults = event->QueryDelayRemaining();
        times.ToClose = event->ShopCloseRemaining();
        return times;
    }
    const double now = TimeManager::GetTimeSeconds();
    for (double* date : {&times.ToDisplay, &times.ToStart, &times.ToEnd, &times.ToResults, &times.ToClose})
        *date -= now;
    return times;
}

void ZezuRoduActivityController::FollowTime(bool playSound) {
    const ActivityTimes times = TimesLeft();
    const ActivityState state = StateOf(times);
    mTimer.Stop();
    mNoticeTimer.End();
    if (const double left = PhaseSecondsLeft(times); left > 0)
        mTimer.Start(left, 0, Call::Make<&ZezuRoduActivityController::OnPhaseOver>(this));
    if (state == STATE_INACTIVE && times.ToStart > times.NotifOffset)
        mNoticeTimer.Run(New<ScheduledCall>(Call::Make<&ZezuRoduActivityController::OnNoticeDue>(this),
            static_cast<float>(times.ToStart - times.NotifOffset)));
    SetState(state, playSound);
}

void ZezuRoduActivityController::KeepForDialogs() {
    mIsKeptForDialogs = true;
    mEvent = nullptr;
    SetTimes({});
}

void ZezuRoduActivityController::OnNoticeDue() {
    if (const Ref<ZezuRoduController> hub = mHub.Hold()) hub->NotifyChanged(*this, false);
}

void ZezuRoduActivityController::SetState(ActivityState state, bool playSound) {
    const ActivityState old = std::exchange(mState, state);
    const Ref<ZezuRoduController> hub = mHub.Hold();
    if (!hub) return;
    Node().SetItem("isActive", static_cast<int>(state));
    if (old != state) {
        Mark();
        ReadDiscounts();
        // The activity has just begun, so the player gets another notice.
        if (old == STATE_INACTIVE && state == STATE_ACTIVE && !mIsEvent) MarkRead(false);
    }
    hub->NotifyChanged(*this, playSound && old != state);
    if (!IsDisposed() && state == STATE_CONCLUDED && playSound && !mIsEvent) hub->ResponseOnActivityRemoved(mName);
}

void ZezuRoduActivityController::SetReady() {
    mIsReady = true;
    const bool isDiscountAlone = Node().GetValueOrElse("modCount", 0) > 0 && mTargets.empty();
    Node().SetItem("isSoloPeakSpend", isDiscountAlone ? 1 : 0);
    ReadDiscounts();
}

void ZezuRoduActivityController::OnDiscountsChanged() {
    if (mIsReady) SetReady();
}

bool ZezuRoduActivityController::IsListed() const {
    const auto is = [&](const char* key) { return Node().GetValueOrElse(key, 0) != 0; };
    if (!mIsReady || is("hideInSad") || is("theme.hideInSAD")) return false;
    if (mState == STATE_STORE)
        return Node().GetValueOrElse("parentEvent.hasClaimable", 1) != 0
            || Node().GetValueOrElse("parentEvent.canConvert", 0) == 1;
    return mIsKeptForDialogs || (mState != STATE_UNKNOWN && mState != STATE_HIDDEN && mState != STATE_CONCLUDED);
}

bool ZezuRoduActivityController::WantsAttention() const {
    if (!IsListed()) return false;
    if (!IsRead() && (mState == STATE_INACTIVE || mState == STATE_ACTIVE)) return true;
    return Node().GetValueOrElse("parentEvent.hasClaimable", 0) == 1
        || (mState == STATE_ACTIVE && Node().GetValueOrElse("parentEvent.points", 0) >= 1);
}

bool ZezuRoduActivityController::WantsNotification() const {
    if (!mIsReady || Node().GetValueOrElse("theme.showNotification", 1) == 0
        || Node().GetValueOrElse("hideNotification", 0) != 0)
        return false;
    if (mState == STATE_INACTIVE) return TimesLeft().ToStart <= mDates.NotifOffset;
    return mState == STATE_ACTIVE || mState == STATE_STORE;
}

// ---- Activities that belong to events ----

// Takes over the name and looks of an event. An event without a theme of its own gets a theme from the server's list
// for activities.
void ZezuRoduActivityController::Follow(TimedEncounter& event) {
    const Context& from = event.Node();
    const std::string ownTheme = ActivityThemeOf(event.Id());
    mEvent = &event;
    mIsEvent = true;
    Write({{"isEvent", 1}, {"isRead", from.GetValueOrElse("read", 0)}, {"pinned", from.GetValueOrElse("pinned", 1)},
        {"hideInSad", from.GetValueOrElse("hideInSad", 1)},
        {"hideNotification", from.GetValueOrElse("hideNotification", 1)},
        {"sectorSlot", from.GetValueOrElse("sectorSlot", -1)}, {"parentEvent", ">!/" + event.FullContextStr()}});
    Node().SetItem("sectorSlots", from.GetValueOrElse("sectorSlots", ""));
    Node().SetItem("type", from.GetRawValue("type"));
    if (!Context::Root().GetValueOrElse(ownTheme + ".activityName", "").empty()) {
        Node().SetItem("theme", ">!/" + ownTheme);
        SetEventActivityTheme(event.Id(), event.ActivityId());
    } else if (const bool isCivilWar = event.Kind() == "CivilWarEvent"; isCivilWar || from.Item("rawActTheme"))
        SetTheme(from.GetValueOrElse("rawActTheme", "ACTIVITY_THEME_CIVIL_WAR_DEFAULT"));
    mDates.NotifOffset = from.GetValueOrElse("notifOffset", 0.f);
    std::string targets;
    if (const auto* list = dynamic_cast<const ContextList*>(from.Exists("targets")))
        for (const ContextValue target : list->GetValueIterator())
            if (const Context* fleet = target.GetContext()) targets += fleet->GetValueOrElse("type", "") + ";";
    SetTargets(targets);
    FollowTime(false);
}

// ---- Targets and prizes ----

void ZezuRoduActivityController::OnPropertySet(Text name, const Value& value) {
    PROPERTIES.Dispatch(*this, name, value);
}

void ZezuRoduActivityController::SetTheme(Text name) {
    GameContextUtils::CreateRedirect(name, "/dialog.zezuRoduSectorActivityTheme", Node(), "theme", DEFAULT_THEME, true);
    Context::Root().SetItem("activityThemes." + mName, Node().GetRawValue("theme"));
}

void ZezuRoduActivityController::SetLootDescription(Text name) {
    Node().SetItem("lootDescription", ">!/dialog.zezuRoduLootDescription." + std::string(name));
}

void ZezuRoduActivityController::SetLootType(Text name) {
    Node().SetItem("lootType", ">!/dialog.zezuRoduLootType." + std::string(name));
}

void ZezuRoduActivityController::OnVisibilityChanged() {
    Mark();
    if (const Ref<ZezuRoduController> hub = mHub.Hold()) hub->NotifyChanged(*this, false);
}

void ZezuRoduActivityController::SetTargets(Text fleets) {
    mNamedTargets = fleets;
    ListTargets();
    FleetTemplates::RequestUnknown(fleets, CallWith<Text>::Make<&ZezuRoduActivityController::OnTargetDefined>(this));
}

void ZezuRoduActivityController::ListTargets() {
    mTargets = FleetTemplates::ReadTargets(mNamedTargets);
    const Ref<ContextList> list = Node().Get<ContextList>("targets");
    list->Clear();
    for (const std::string& target : mTargets) list->SetItem("NEW", ">!/objects." + target);
    Mark();
}

void ZezuRoduActivityController::OnTargetDefined(Text /*fleet*/) {
    ListTargets();
    if (!mIsReady) return;
    SetReady();
    if (const Ref<ZezuRoduController> hub = mHub.Hold()) hub->NotifyChanged(*this, false);
}

void ZezuRoduActivityController::Mark() {
    if (mState == STATE_ACTIVE && Node().GetValueOrElse("hideInSad", 0) == 0) mMarks.Set(mTargets, mName);
    else mMarks.Clear();
}

void ZezuRoduActivityController::SetTargetSector(int mapId) {
    Node().SetItem("targetSector", ToText(mapId));
    Node().SetItem("NonResidentialSectorTheme", NonResidentialSectorController::GetSectorThemeRedirectString(mapId));
}

void ZezuRoduActivityController::RequestMysteryItems() {
    const Ref<ZezuRoduController> hub = mHub.Hold();
    if (!hub || mState != STATE_ACTIVE || mIsEvent || std::exchange(mHasRequestedBoxes, true)) return;
    std::vector<std::string> boxes;
    for (const std::string& target : mTargets)
        for (const Ref<Context>& entry : LootEntriesOf(*Context::Root().Get("objects." + target))) {
            const Context* box = entry->Exists("type");
            if (!box || box->GetValueOrElse("tag", "") != "MysteryBox" || box->GetValueOrElse("adminPanelBox", 0) != 1)
                continue;
            const std::string type = box->GetValueOrElse("type", "");
            if (!type.empty() && std::ranges::count(boxes, type) == 0) boxes.push_back(type);
        }
    for (const std::string& box : boxes)
        hub->Controller()->Requests().RequestMysteryBoxStaticContentUpdate(
            box, CallWith<Text>::Make<&ZezuRoduActivityController::OnBoxKnown>(this));
}

// ---- Discounts: "mods.0" and so on; "modCount" is their number ----

// The server describes the discounts before the activity begins. They only apply while the activity runs.
void ZezuRoduActivityController::ReadDiscounts() {
    EndDiscounts();
    const int count = Node().GetValueOrElse("modCount", 0);
    for (int i = 0; i < count; ++i) {
        const std::string place = "mods." + ToText(i);
        const Ref<Context> record = Node().Exists(place);
        if (!record) return;  // the server may send "modCount" before the discounts themselves
        // the discount's text shows the time that is left
        record->SetItem("timer", ">!/" + FullContextStr() + ".timer");
        auto discount = CostModifier::ReadRecord(*record, FullContextStr() + "." + place, DISCOUNT_SOURCE, "psdesc");
        if (mState != STATE_ACTIVE) continue;
        CostModifier::Inst().AddActivityModifier(discount);
        mDiscounts.push_back(std::move(discount));
    }
}

void ZezuRoduActivityController::EndDiscounts() {
    for (const auto& each : std::exchange(mDiscounts, {}))
        CostModifier::Inst().OnModifierEnd(each.category, each.subCategory, each.contextPath, each.currency);
}

}  // namespace qd
