#include "Game/Controllers/Base/BaseLineHandler.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BaseRequests.h"
#include "Game/Controllers/Base/CommunityNewsFeedSettingsController.h"
#include "Game/Doors/RootView.h"
#include "Lib/Engine/Comms/CommsEvents.h"

namespace qd {

const LineTable<BaseLineHandler> BaseLineHandler::LINES{
    // clang-format off
    {decltype(LINES)::On<&BaseLineHandler::DispatchEvent>("v")},
    // how many cells power reaches from a building
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnPowerDistance>("d")},
    // when the client has to ask for changes of the base
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnRefreshTime>("q")},
    // all objects of the base were sent
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnAllDataSent>("hs")},
    // how much fleets of this kind resist each kind of damage: TYPE:0.2;TYPE:0.5
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnDamageResistance>("drd")},
    // there is no such kind of fleets
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnDamageResistanceFailed>("drdf")},
    // the player has opened all their boxes: ID;ID
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnAllBoxesOpened>("cab")},
    // the player has opened several boxes
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnBoxesOpened>("cmb")},
    // the result of a test, for the log
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnTestBoxProbs>("tcmb")},
    // "cnfs,PAGE,COUNT": the addresses of the news page, and of the number of unread news
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnNewsFeed>("cnfs")},
    // "cnfd": there is no news page
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnNewsFeed>("cnfd")},
    // "onf,PAGE": opens this page or, without PAGE, the news page
    {decltype(LINES)::On<&BaseLineHandler::ResponseOnNewsFeed>("onf")},
    // Each of these lines names an object of the base, which handles the line itself.
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("a")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("ac")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("aa")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("rf")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("p")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("e")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("h")},
    {decltype(LINES)::On<&BaseLineHandler::DispatchToObject>("gma")},
    // clang-format on
};
const LineTable<BaseLineHandler> BaseLineHandler::GLOBAL_EVENTS(
    {
        // clang-format off
        // whether the player gets no notices of items won in battle, 1 or 0
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnNotificationBlock>("ntfb")},
        // all changes of this table of loot were sent
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnLootTableOverrideComplete>("ltoc")},
        // ends the session, as the player has played for too long
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnAntiAddictionKick>("aadc")},
        // when this will happen, and when the client reminds the player of it, in milliseconds
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnAntiAddictionKickScheduled>("aadcs")},
        // for the log: a battle has begun
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnCombatStarted>("c")},
        // for the log: a battle is over
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnCombatCompleted>("ce")},
        // the version of the lessons; this also answers the question whether the server is there
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnTutorialVersion>("gettut")},
        // whether the player can skip the lesson; 0: yes, -1: no
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnSkipButtonState>("getskip")},
        // the result of the last battle can be shown
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnPostBattleSplash>("sba")},
        // everything about the maps was sent
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnMetaDataComplete>("mtc")},
        // the base is damaged
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::ResponseOnNeedRepair>("r")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::DispatchToMissions>("am")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::DispatchToMissions>("ms")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::DispatchToMissions>("mcn")},
        {decltype(GLOBAL_EVENTS)::On<&BaseLineHandler::DispatchToMissions>("mds")},
        // clang-format on
    },
    2);

// ---- Objects ----

bool BaseLineHandler::DispatchToObject(LineSubject object, Tokens line) {
    return mBase.DispatchToObject(object.Id, line);
}

bool BaseLineHandler::DispatchEvent(LineSubject subject, Tokens line) {
    if (mBase.FindObj(subject.Id)) return mBase.DispatchEventToObject(subject.Id, line);
    return subject.Id == "-1" && GLOBAL_EVENTS.Dispatch(*this, line);
}

// ---- The base ----

void BaseLineHandler::ResponseOnPowerDistance(int distance) { mBase.SetPowerDistance(distance); }

void BaseLineHandler::ResponseOnRefreshTime(int milliseconds) {
    mBase.SetTimeToRequestedRefresh(static_cast<float>(milliseconds) / 1000);
}

void BaseLineHandler::ResponseOnAllDataSent() { mBase.OnAllDataSent(); }

void BaseLineHandler::ResponseOnDamageResistance(Text key, Text data) {
    mBase.Requests().ResponseOnDamageResistance(key, data);
}

void BaseLineHandler::ResponseOnDamageResistanceFailed(Text key) {
    mBase.Requests().ResponseOnDamageResistanceFailed(key);
}

void BaseLineHandler::ResponseOnNewsFeed(Tokens line) {
    if (auto* news = CommunityNewsFeedSettingsController::Current()) news->ResponseOnLine(line);
}

// ---- Opened boxes ----

void BaseLineHandler::ResponseOnAllBoxesOpened(Text opened, Text failed, std::optional<Text> items) {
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

void BaseLineHandler::ResponseOnBoxesOpened(std::optional<int> opened, Text items, std::optional<int> failed) {
    mBase.OnAllMysteryBoxesOpened.Raise(opened.value_or(0), failed.value_or(0), items);
    doors::RootView::OnOrderAnswered.Raise();
}

void BaseLineHandler::ResponseOnTestBoxProbs(Text items) { log.Info("ResponseOnTestBoxProbs: ", items); }

// ---- Events that aren't about a single object ----

void BaseLineHandler::ResponseOnNotificationBlock(std::optional<Text> isBlocked) {
    if (isBlocked) mBase.ShouldBlockNotifications = *isBlocked == "1";
}

void BaseLineHandler::ResponseOnLootTableOverrideComplete(std::optional<Text> table) {
    if (table) mBase.OnLootTableOverrideComplete.Raise(*table);
}

void BaseLineHandler::ResponseOnAntiAddictionKick() {
    CommsEvents::OnCommsDisconnection.Raise("aadc message received", "ste");
}

void BaseLineHandler::ResponseOnAntiAddictionKickScheduled(
    int64_t untilKick, int64_t untilNotice, int64_t betweenNotices, int64_t longestPlay) {
    mBase.OnAntiAddictionKickScheduled.Raise(untilKick, untilNotice, betweenNotices, longestPlay);
}

void BaseLineHandler::ResponseOnTutorialVersion(std::optional<int> version) {
    if (mBase.BaseComms()) mBase.BaseComms()->NoteAck();
    if (version) mBase.OnTutorialVersionRecieved.Raise(*version);
}

void BaseLineHandler::ResponseOnSkipButtonState(std::optional<int> state) {
    if (state) mBase.OnSkipButtonStateReceived.Raise(*state);
}

void BaseLineHandler::ResponseOnPostBattleSplash() { mBase.SetReadyForBattleCompleteSplash(true); }

void BaseLineHandler::ResponseOnMetaDataComplete() { mBase.OnInitialDataLoaded.Raise(false); }

void BaseLineHandler::ResponseOnNeedRepair() {
    mBase.CurrentBaseState = BaseController::BaseState::Damaged;
    if (mBase.BaseComms()) mBase.BaseComms()->RepairAllStore();
}

bool BaseLineHandler::DispatchToMissions(Tokens line) {
    const Ref<BaseObjectController> missions = mBase.FindObj<BaseObjectController>(
        [](const BaseObjectController& object) { return object.Kind() == "Missions"; });
    return missions && missions->DispatchEvent(line);
}

}  // namespace qd
