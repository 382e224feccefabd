#include "Game/Controllers/Base/BaseLines.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Comms/CommsEvents.h"

namespace qd {

const LineTable<BaseLines> BaseLines::LINES{
    // clang-format off
    {decltype(LINES)::On<&BaseLines::DispatchEvent>("v")},
    {decltype(LINES)::On<&BaseLines::ResponseOnPowerDistance>("d")},
    {decltype(LINES)::On<&BaseLines::ResponseOnRefreshTime>("q")},
    {decltype(LINES)::On<&BaseLines::ResponseOnAllDataSent>("hs")},
    {decltype(LINES)::On<&BaseLines::ResponseOnDamageResistance>("drd")},
    {decltype(LINES)::On<&BaseLines::ResponseOnDamageResistanceFailed>("drdf")},
    {decltype(LINES)::On<&BaseLines::ResponseOnAllBoxesOpened>("cab")},
    {decltype(LINES)::On<&BaseLines::ResponseOnBoxesOpened>("cmb")},
    {decltype(LINES)::On<&BaseLines::ResponseOnTestBoxProbs>("tcmb")},
    {decltype(LINES)::On<&BaseLines::ResponseOnNewsFeed>("cnfs")},
    {decltype(LINES)::On<&BaseLines::ResponseOnNewsFeed>("cnfd")},
    {decltype(LINES)::On<&BaseLines::ResponseOnNewsFeed>("onf")},
    // Each of these lines names an object of the base, which handles the line itself.
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("a")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("ac")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("aa")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("rf")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("p")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("e")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("h")},
    {decltype(LINES)::On<&BaseLines::DispatchToObject>("gma")},
    // clang-format on
};
const LineTable<BaseLines> BaseLines::GLOBAL_EVENTS(
    {
        // clang-format off
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnNotificationBlock>("ntfb")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnLootTableOverrideComplete>("ltoc")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnAntiAddictionKick>("aadc")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnAntiAddictionKickScheduled>("aadcs")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnCombatStarted>("c")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnCombatCompleted>("ce")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnTutorialVersion>("gettut")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnSkipButtonState>("getskip")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnPostBattleSplash>("sba")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnMetaDataComplete>("mtc")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnNeedRepair>("r")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnMission>("am")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnMission>("ms")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnMission>("mcn")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLines::ResponseOnMission>("mds")},
        // clang-format on
    },
    2);

// ---- Objects ----

bool BaseLines::DispatchToObject(LineSubject object, Tokens line) { return mBase.DispatchToObject(object.Id, line); }

bool BaseLines::DispatchEvent(LineSubject subject, Tokens line) {
    if (mBase.FindObj(subject.Id)) return mBase.DispatchEventToObject(subject.Id, line);
    return subject.Id == "-1" && GLOBAL_EVENTS.Dispatch(*this, line);
}

// ---- The base ----

void BaseLines::ResponseOnPowerDistance(int distance) { mBase.SetPowerDistance(distance); }

void BaseLines::ResponseOnRefreshTime(int milliseconds) {
    mBase.SetTimeToRequestedRefresh(static_cast<float>(milliseconds) / 1000);
}

void BaseLines::ResponseOnAllDataSent() { mBase.OnAllDataSent(); }

void BaseLines::ResponseOnDamageResistance(Text key, Text data) {
    mBase.Requests().ResponseOnDamageResistance(key, data);
}

void BaseLines::ResponseOnDamageResistanceFailed(Text key) { mBase.Requests().ResponseOnDamageResistanceFailed(key); }

void BaseLines::ResponseOnNewsFeed(Tokens line) {
    if (auto* news = CommunityNewsFeedSettingsController::Current()) news->ResponseOnLine(line);
}

// ---- Opened boxes ----

void BaseLines::ResponseOnAllBoxesOpened(Text opened, Text failed, std::optional<Text> items) {
    for (const Text id : Split(opened, ';')) {  // removes boxes of which the player has none left
        const Ref<BaseObjectController> box = mBase.FindObj<BaseObjectController>(id);
        if (box && box->Kind() == "MysteryBox" && box->Node().GetValueOrElse("count", 0) < 1) box->Dispose();
    }
    const auto count = [](Text ids) { return ids.empty() ? 0 : static_cast<int>(Split(ids, ';').size()); };
    int failures = 0;
    if (!FromText(failed, failures)) failures = count(failed);
    mBase.OnAllMysteryBoxesOpened.Raise(count(opened), failures, items.value_or(""));
    doors::RootView::OnOrderAnswered.Raise();
}

void BaseLines::ResponseOnBoxesOpened(std::optional<int> opened, Text items, std::optional<int> failed) {
    mBase.OnAllMysteryBoxesOpened.Raise(opened.value_or(0), failed.value_or(0), items);
    doors::RootView::OnOrderAnswered.Raise();
}

void BaseLines::ResponseOnTestBoxProbs(Text items) { log.Info("ResponseOnTestBoxProbs: ", items); }

// ---- Events that aren't about a single object ----

void BaseLines::ResponseOnNotificationBlock(std::optional<Text> isBlocked) {
    if (isBlocked) mBase.ShouldBlockNotifications = *isBlocked == "1";
}

void BaseLines::ResponseOnLootTableOverrideComplete(std::optional<Text> table) {
    if (table) mBase.OnLootTableOverrideComplete.Raise(*table);
}

void BaseLines::ResponseOnAntiAddictionKick() {
    CommsEvents::OnCommsDisconnection.Raise("aadc message received", "ste");
}

void BaseLines::ResponseOnAntiAddictionKickScheduled(
    int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay) {
    mBase.OnAntiAddictionKickScheduled.Raise(untilKick, untilNotice, betweenNotices, longestPlay);
}

void BaseLines::ResponseOnTutorialVersion(std::optional<int> version) {
    if (mBase.BaseComms()) mBase.BaseComms()->NoteAck();
    if (version) mBase.OnTutorialVersionRecieved.Raise(*version);
}

void BaseLines::ResponseOnSkipButtonState(std::optional<int> state) {
    if (state) mBase.OnSkipButtonStateReceived.Raise(*state);
}

void BaseLines::ResponseOnPostBattleSplash() { mBase.SetReadyForBattleCompleteSplash(true); }

void BaseLines::ResponseOnMetaDataComplete() { mBase.OnInitialDataLoaded.Raise(false); }

void BaseLines::ResponseOnNeedRepair() {
    mBase.CurrentBaseState = BaseController::BaseState::Damaged;
    if (mBase.BaseComms()) mBase.BaseComms()->RepairAllStore();
}

bool BaseLines::ResponseOnMission(Tokens line) {
    const Ref<BaseObjectController> missions = mBase.FindObj<BaseObjectController>(
        [](const BaseObjectController& object) { return object.Kind() == "Missions"; });
    return missions && missions->DispatchEvent(line);
}

}  // namespace qd
