#include "Game/Script/SceneCommands.h"
#include "Game/Audio/AudioStateMixer.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Phone/FireBaseEvents.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Doors/ViewType.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/UIControllers/BattleResults/BattleReport.h"
#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/Views/CommonView.h"
#include "Game/Views/ViewInitParams.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Comms/CommsEvents.h"
#include "Lib/Engine/Entity/ScrollCamera.h"
#include "Lib/Engine/Event/AnswerTimeout.h"
#include "Lib/Engine/Script/ScriptInstance.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

ScriptCommands SceneCommands::GetCommands() const {
    using S = SceneCommands;
    static constexpr ScriptCommand COMMANDS[] = {
        ScriptCommand::Of<&S::SetCameraZoom>("setCameraZoom"),
        ScriptCommand::Of<&S::ZoomCameraTo>("zoomCameraTo"),
        ScriptCommand::Of<&S::FocusCameraPosition>("focusCameraPosition"),
        ScriptCommand::Of<&S::SetCameraInputEnabled>("setCameraInputEnabled"),
        ScriptCommand::Of<&S::SetGameMode>("setGameMode"),
        ScriptCommand::Of<&S::SetMetaView>("setMetaView"),
        ScriptCommand::Of<&S::SetTransitionScreenControlled>("setTransitionScreenControlled"),
        ScriptCommand::Of<&S::ShowTransitionScreen>("showTransitionScreen"),
        ScriptCommand::Of<&S::ShowTransitionScreenType>("showTransitionScreenType"),
        ScriptCommand::Of<&S::CloseTransitionScreen>("closeTransitionScreen"),
        ScriptCommand::Of<&S::StartTutorialBattle>("startTutorialBattle"),
        ScriptCommand::Of<&S::StartTutorialBattleConnectTimeout>("startTutorialBattleConnectTimeout"),
        ScriptCommand::Answered<&S::ShowBattleResultDialog>("showBattleResultDialog"),
        ScriptCommand::Of<&S::Disconnect>("disconnect"),
        ScriptCommand::Of<&S::PlayEndCombatMusic>("playEndCombatMusic"),
    };
    return COMMANDS;
}

void SceneCommands::Dispose() {
    if (mIsControllingTransitionScreen) SetTransitionScreenControlled(false);
    ScriptFunctionLibrary::Dispose();
}

// ---- The camera ----

ScrollCamera* SceneCommands::FindCamera(IfOtherView ifOther) const {
    const auto* view = GetView<CommonView>(ifOther);
    ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr;
    if (view && !camera && ifOther == IfOtherView::LOGGED) log.Error(this, "View does not have a scroll camera");
    return camera;
}

void SceneCommands::SetCameraZoom(float zoom) {
    if (ScrollCamera* camera = FindCamera(IfOtherView::LOGGED)) camera->SetZoom(zoom);
}

void SceneCommands::ZoomCameraTo(float zoom, float seconds, Curve curve) {
    const EaseFunc ease = Easing::GetEaseFunc(curve);
    if (ScrollCamera* camera = FindCamera(IfOtherView::LOGGED)) camera->SetZoom(zoom, seconds, ease);
}

void SceneCommands::FocusCameraPosition(float x, float y, float seconds, Curve curve) {
    const EaseFunc ease = Easing::GetEaseFunc(curve);
    if (ScrollCamera* camera = FindCamera(IfOtherView::LOGGED)) camera->LerpTo({x, y}, seconds, ease);
}

static void SwitchCameraInput(std::string_view, bool isOn) {
    const ISceneView* view = ISceneView::Current();
    if (ScrollCamera* camera = view ? view->GetScrollCamera() : nullptr) camera->DisableInput(!isOn);
}

void SceneCommands::SetCameraInputEnabled(bool isEnabled) {
    ScriptOverrides::Switch(&SwitchCameraInput, isEnabled);
    // `Switch` does nothing if `isEnabled` is the same as in the last call. But a new view has a camera of its own.
    SwitchCameraInput({}, isEnabled);
}

// ---- Views ----

void SceneCommands::SetGameMode(Text mode) {
    const ViewType view = doors::RootView::CurrentViewType();
    const auto showMap = [](int map) {
        if (doors::Views::CurrentMapId() != map) doors::Views::RequestMetaView(map, nullptr);
    };
    if (mode == "base" && view != ViewType::Base) doors::Views::RequestBaseView(nullptr);
    else if (mode == "combat" && view != ViewType::Combat)
        doors::Views::RequestCombatView(
            {.BattleId = "-1", .BattleLocClientCoords = Config::Inst().COMBAT_SERVER_TEST_COMBAT});
    else if (mode == "planet") showMap(doors::Maps::HomePlanet());
    else if (mode == "sector") showMap(doors::Maps::HomeSector());
}

void SceneCommands::SetMetaView(int map) { doors::Views::RequestMetaView(map, nullptr); }

static LoadingScreen* FindLoadingScreen() {
    const SceneObject* root = UIManager::Inst().UIRoot();
    return root ? root->GetInSubtree<LoadingScreen>(Inactive::INCLUDE) : nullptr;
}

// Lets the game control the loading screen again. Otherwise the screen would stay for ever after the player has skipped
// the script.
static void ReleaseLoadingScreen(std::string_view, bool isOn) {
    LoadingScreen* screen = isOn ? FindLoadingScreen() : nullptr;
    if (!screen) return;
    screen->LockToScriptControl(true);
    screen->LockToScriptControl(false);
}

void SceneCommands::SetTransitionScreenControlled(bool isControlled) {
    mIsControllingTransitionScreen = isControlled;
    if (LoadingScreen* screen = FindLoadingScreen()) screen->LockToScriptControl(isControlled);
}

void SceneCommands::ShowTransitionScreenType(Text view) {
    using enum ViewType;
    static constexpr std::pair<Text, ViewType> KINDS[] = {
        {"base", Base}, {"combat", Combat}, {"sector", Sector}, {"planet", Planet}};
    const auto* kind = std::ranges::find_if(
        KINDS, [&](const auto& each) { return EqualIgnoringCase(each.first, view); });
    if (kind == std::end(KINDS)) log.Warn(this, "Unknown view type: ", view);
    ScriptOverrides::Switch(&ReleaseLoadingScreen, false);
    if (LoadingScreen* screen = FindLoadingScreen())
        screen->Enable(kind == std::end(KINDS) ? ViewType::Base : kind->second, LoadingScreen::By::SCRIPT);
}

void SceneCommands::CloseTransitionScreen() {
    if (LoadingScreen* screen = FindLoadingScreen()) screen->Disable(LoadingScreen::By::SCRIPT);
}

// ---- The battle of a lesson ----

void SceneCommands::StartTutorialBattle(Text battle) {
    mTutorialTimeout = nullptr;
    doors::Views::RequestCombatView({.IsTutorial = true, .BattleId = std::string(battle)});
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->Refresh();
    FireBaseEvents::LogTutorialStart();
}

void SceneCommands::StartTutorialBattleConnectTimeout(float seconds) {
    if (mTutorialTimeout)
        log.Warn(this, "Attempting to start a battle connection timeout when a timeout is already running");
    ShowTransitionScreenType("combat");
    log.Info(this, "Starting tutorial timeout: ", seconds);
    mTutorialTimeout = New<AnswerTimeout>(Call::Make<&SceneCommands::OnTutorialBattleConnectTimeout>(this), seconds);
}

// If the player can't join the battle of a lesson, the tutorial is skipped. Otherwise the player would wait behind the
// loading screen for ever.
void SceneCommands::OnTutorialBattleConnectTimeout() {
    mTutorialTimeout = nullptr;
    log.Remote("CRITICAL.ScriptFunctionsCommon.onTutorialBattleConnectTimeout", "Timeout of tutorial battle connect.");
    if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->SkipTutorial();
}

struct ScriptedReportInitData : KnownBattleReportInitData {
    ScriptedReportInitData(Ref<BattleResultDescr> report, ScriptWait& wait)
        : KnownBattleReportInitData(std::move(report), {}), Wait(&wait) {}

    void OnDialogLoaded(DialogController*) override { Wait->Finish(); }

    const Ref<ScriptWait> Wait;
};

void SceneCommands::ShowBattleResultDialog(Text name, Text report, Text player) {
    if (report.find("..") != report.npos)
        return log.Error(this, "A script names a report outside of the content: ", report);
    const auto wait = New<ScriptWait>();
    Instance().WaitFor(wait);
    DataManager::Inst().Load(report,
        DataManager::LoadedCall::Make<&SceneCommands::OnReportLoaded>(this, name, player, wait),
        DataManager::ErrorCall::Make<&SceneCommands::OnReportFailed>(this, wait));
}

void SceneCommands::OnReportFailed(Text path, ScriptWait& wait) {
    log.Error(this, "There is no battle report at ", path);
    wait.Finish();
}

void SceneCommands::OnReportLoaded(Ref<ZelObject> file, Text name, Text player, ScriptWait& wait) {
    if (wait.IsDisposed()) return;
    const auto* bytes = dynamic_cast<const BytesAsset*>(file.Get());
    const Ref<BattleResultDescr> report = bytes ? BattleResultDescr::LoadFromJSON(bytes->Bytes) : nullptr;
    if (!report) return OnReportFailed(name, wait);
    for (PlayerResult& result : report->players)
        if (result.id == -1) {  // -1 stands for the player who runs the script
            (void)FromText(Config::Inst().USER_ID, result.id);
            result.playerName = player;
        }
    const auto record = New<ScriptedReportInitData>(report, wait);
    record->DialogTagOverride = name;
    UIManager::Inst().QueueDialog(record);
}

void SceneCommands::PlayEndCombatMusic(int outcome) { AudioStateMixer::Inst().PlayBattleOutcomeStinger(outcome); }

void SceneCommands::Disconnect(Text messageType, Text reason) {
    CommsEvents::OnCommsDisconnection.Raise(reason, messageType);
}

}  // namespace qd
