#include "Game/Session/SessionLines.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Data/GameState.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Session/GatewaySession.h"
#include "Game/Session/InterfaceLanguage.h"
#include "Game/UIControllers/Notices/Reminders.h"
#include "Game/UIControllers/Settings/ChatLanguages.h"
#include "Game/Utils/Loot/LootTableOverrideData.h"
#include "Game/Utils/Loot/MysteryBoxUtils.h"
#include "Lib/Core/ClientProperties.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Process/MultiStageCallback.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Comms/GatewayConnection.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Base64.h"

namespace qd {

using Lines = LineTable<SessionLines>;

const Lines SessionLines::LINES{
    // says nothing, but shows that the server is there
    {Lines::On<&SessionLines::Ignore>("#")},
    // replaces one of the game's texts; VALUE is Base64
    {Lines::On<&SessionLines::OverrideString>("sto")},
    // a setting of the player that the server has stored
    {Lines::On<&SessionLines::LoadServerSetting>("cls")},
    // all these settings
    {Lines::On<&SessionLines::LoadServerSettings>("clsj")},
    // "cgf,NAME:VALUE,…": flags of the game, for the node `gameflags`
    {Lines::On<&SessionLines::ResponseOnGameFlags>("cgf")},
    // "ral,PLAYER:COUNT,…": who has attacked the player lately, and how often
    {Lines::On<&SessionLines::ResponseOnRecentAttackers>("ral")},
    // work that is shorter than this can be finished at once for free
    {Lines::On<&SessionLines::SetFreeTime>("ft")},
    // has no effect, as the game doesn't show daily coins any more
    {Lines::On<&SessionLines::CheckDailyCoins>("dcc")},
    // the player's group in each test: TEST:GROUP;TEST:GROUP. Those of DATA_GROUPS change definitions
    {Lines::On<&SessionLines::ResponseOnABConfig>("abt")},
    // the base's server is ready
    {Lines::On<&SessionLines::OnBaseConnected>("r")},
    // the client has to find out again whether the device can share texts
    {Lines::On<&SessionLines::WritePlatformContext>("*")},
    {Lines::On<&SessionLines::DispatchToMetrics>("vp")},
};
// Messages from the server that begin with "v". Their third word says what has happened.
const Lines SessionLines::EVENTS(
    {
        {Lines::On<&SessionLines::OnLanguageChanged>("lang")},
        {Lines::On<&SessionLines::OnChatLanguageChanged>("chatlang")},
        // the client has to sign in again, at this node of the gateway
        {Lines::On<&SessionLines::OnNodeChanged>("recnt")},
        // "v,-1,my,TYPE,1,ITEMS,CHANCES": what a box of this type contains for certain, and what perhaps
        {Lines::On<&SessionLines::OnMysteryBoxData>("my")},
        // "v,-1,lto,TABLE,HOW,LEAST_PROGRESS,ADDED,REMOVED": changes a table of loot
        {Lines::On<&SessionLines::OverrideLootTable>("lto")},
    },
    2);

SessionLines::SessionLines(GatewaySession& session) : mSession(&session) {}

bool SessionLines::Dispatch(Tokens line) {
    return line[0] == "v" ? EVENTS.Dispatch(*this, line) : LINES.Dispatch(*this, line);
}

static bool SplitPair(std::string_view entry, std::string_view& name, std::string_view& value) {
    const size_t colon = entry.find(':');
    if (colon == entry.npos) return false;
    name = entry.substr(0, colon);
    value = entry.substr(colon + 1);
    value = value.substr(0, value.find(':'));
    return true;
}

// ---- Values for the data tree ----

// Replaces one of the game's own texts. Unlike `SetPlainText`, `SetItem` allows placeholders in the text.
void SessionLines::OverrideString(Text key, Text value) {
    std::string text;
    if (!FromBase64(value, text)) throw BadLine("a text isn't Base64");
    Context::Root().SetItem("s." + std::string(key), text);
}

void SessionLines::ResponseOnGameFlags(Tokens line) {
    const Ref<Context> flags = Context::Root().Get("gameflags");
    for (const Text entry : line.subspan(1)) {
        Text name, value;
        if (entry.empty()) continue;
        const bool isPair = SplitPair(entry, name, value);
        DebugUtils::Assert(isPair && std::ranges::count(entry, ':') == 1, "Invalid game flag string: ", entry);
        if (!isPair) throw BadLine("a flag has no value");
        if (name != "irsec_end_time") {
            flags->SetPlainText(name, value);
            continue;
        }
        int endTime = 0;
        if (!FromText(value, endTime)) throw BadLine("a time isn't a number");
        flags->SetItem("irsecEvent.endTime", endTime);
    }
    Reminders::OnGameFlags.Raise();
}

void SessionLines::ResponseOnRecentAttackers(Tokens line) {
    std::string attackers;
    for (const Text entry : line.subspan(1)) {
        if (entry.empty()) break;
        Text id, count;
        if (!SplitPair(entry, id, count)) throw BadLine("an attacker has no count");
        const std::string path = "instances.base." + std::string(id);
        Context::Root().SetPlainText(path + ".attackCount", count);
        (attackers += path) += ',';
    }
    Context::Root().SetItem("dialog.bookmarks.recentattackers", attackers);
    // makes the dialogs that list attackers show the new list
    if (const Ref<BaseController> base = doors::RootView::Base()) base->NoteChange();
}

void SessionLines::WritePlatformContext() {
    Context::Root().SetItem("platform.enableBrag", mSession->PlatformComms()->CanBrag() ? 1 : 0);
}

// ---- Settings ----

void SessionLines::LoadServerSetting(Text key, const RestOfLine& value) {
    ClientSettingsManager::Inst().LoadServerSetting(key, value.Text);
}

void SessionLines::LoadServerSettings(const RestOfLine& json) {
    ClientSettingsManager::Inst().LoadServerSettingsFromJSON(json.Text);
}

void SessionLines::SetFreeTime(int seconds) {
    if (GameState* gameState = mSession->GetGameState()) gameState->SetFreeTimeSeconds(seconds);
}

void SessionLines::OnBaseConnected() {
    log.Info("Player connected to the base server");
    mSession->BaseComms()->SendDeviceType(
        ToText(ClientProperties::GetDevicePlatform()), ToText(GfxQualitySettings::Inst().CurrentDevice));
    mSession->RecordDeviceToken();
}

// ---- Tests: groups of players for whom some definitions differ ----

std::string SessionLines::GetABTestConfig(Text test) const {
    if (mABTestDataConfig)
        if (const auto found = mABTestDataConfig->find(test); found != mABTestDataConfig->end()) return found->second;
    return "default";
}

// Stores the player's group in each A/B test. Both lists look like "test:group;test:group". The tests in `dataGroups`
// also change the game's definitions.
void SessionLines::ResponseOnABConfig(Text dataGroups, Text otherGroups) {
    log.Info("ResponseOnABConfig");
    if (mABTestDataConfig) return;
    mABTestDataConfig.emplace();
    std::vector<std::pair<std::string, std::string>> changes;
    const auto read = [&](Text groups, bool changesData) {
        for (const Text entry : Split(groups, ';')) {
            Text test, group;
            if (entry.empty()) continue;
            log.Info(changesData ? "[data] A/B Config: " : "A/B Config: ", entry);
            if (!SplitPair(entry, test, group) || !mABTestDataConfig->emplace(test, group).second) return false;
            Context::Root().Get("config.ab")->SetPlainText(test, group);
            if (changesData) changes.emplace_back(test, group);
        }
        return true;
    };
    const bool areRead = read(dataGroups, true) && read(otherGroups, false);
    const Ref<MultiStageCallback> loading = MultiStageCallback::Create(
        "ABConfigLoad", Call::Make<&SessionLines::OnGameABDataLoaded>(this));
    if (GameState* gameState = areRead ? mSession->GetGameState() : nullptr)
        gameState->LoadABTestOverrides(std::move(changes), loading->CreateChildCall("LoadABOverrides"));
    loading->Dispose();
    if (!areRead) throw BadLine("a test has no group, or two");
}

void SessionLines::OnGameABDataLoaded() {
    DataManager::Inst().RemoveDescriptorPack("config");
    log.Info("AB Test Data Loaded");
    if (GameState* gameState = mSession->GetGameState()) gameState->SetupPostABStaticData();
    mSession->OnTestGroups.Raise();
}

// ---- Events ----

bool SessionLines::DispatchToMetrics(Tokens line) {
    return mSession->GetFirstTimeMetrics().OnPersistentEvent(line), false;
}

void SessionLines::OnLanguageChanged(Text code) {
    InterfaceLanguage::ResponseOnSetLanguage(code, *mSession->FrameworkComms());
}

void SessionLines::OnChatLanguageChanged(Text code) {
    Config::Inst().SetChatLanguage(code);
    ChatLanguages::Show();
}

void SessionLines::OnNodeChanged(Text nodeId) {
    log.Info("EVENT_RECONNECT_WITH_NEW_NODE_ID GatewayNode specified: ", nodeId);
    if (nodeId.empty()) return;
    GatewayConnection::SetGatewayNodeId(nodeId);
    doors::Session::ReloadForServer("Server Reload with NodeID:" + std::string(nodeId));
}

// This function and the next one return false if the line is about a certain object, which then handles it. Lines about
// no object have "-1" as their second word.
bool SessionLines::OnMysteryBoxData(Tokens line) {
    if (line[1] != "-1") return false;
    if (MysteryBoxUtils::OnMysteryBoxInfo.IsEmpty())
        return log.Info("Ignoring mystery box info as there are no subscribers"), true;
    const MysteryBoxData box = MysteryBoxUtils::ToMysteryBoxData(line);
    if (box.IsValid()) MysteryBoxUtils::OnMysteryBoxInfo.Raise(box);
    else {
        const Text name = line.size() > 3 ? line[3] : "";
        log.Remote("ERROR.BaseController.ResponseOnMysteryBoxData", "Failed to load data for mystery box: ", name);
        MysteryBoxUtils::OnMysteryBoxUnknown.Raise(name);
    }
    return true;
}

bool SessionLines::OverrideLootTable(Tokens line) {
    if (line[1] != "-1") return false;
    const LootTableOverrideData changes = LootHelper::CreateNewLootTableOverride(line);
    if (Context* table = Context::Root().Exists("lootTables." + changes.mName); table && changes.IsValid())
        changes.WriteValuesToContext(*table);
    return true;
}

}  // namespace qd
