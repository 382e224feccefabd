#include "Game/Script/GameScripts.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/ViewType.h"
#include "Game/Script/BaseCommands.h"
#include "Game/Script/CombatCommands.h"
#include "Game/Script/DialogCommands.h"
#include "Game/Script/LessonCancelCommands.h"
#include "Game/Script/MetaCommands.h"
#include "Game/Script/PointingCommands.h"
#include "Game/Script/SceneCommands.h"
#include "Game/Script/ScriptOverrides.h"
#include "Game/Script/SwitchCommands.h"
#include "Game/Script/WaitCommands.h"
#include "Platform/Widgets/InputLock.h"

namespace qd {

GameScripts::GameScripts(IScriptComms& comms) {
    ScriptManager& manager = ScriptManager::Inst();
    manager.Init(comms);
    using enum ScriptManager::Given;
    manager.RegisterLibrary<WaitCommands, LessonCancelCommands, PointingCommands, SceneCommands, DialogCommands,
        SwitchCommands>("common", ALWAYS);
    manager.RegisterLibrary<BaseCommands>("base", ON_DEMAND);
    manager.RegisterLibrary<CombatCommands>("combat", ON_DEMAND);
    manager.RegisterLibrary<MetaCommands>("meta", ON_DEMAND);
    manager.OnAllEnded.Add<&GameScripts::SwitchAllOn>(this);
    doors::RootView::OnTutorialState.Add<&GameScripts::SwitchAllOn>(this);
    doors::Hud::AreShortcutKeysOff.SetFunction<&SwitchCommands::AreShortcutKeysOff>();
    doors::RootView::RanScriptWithin.Set<&GameScripts::RanScriptWithin>(this);
}

bool GameScripts::RanScriptWithin(float seconds) const {
    const ScriptManager& manager = ScriptManager::Inst();
    return manager.HasRunningScript() || manager.TimeSinceLastScript() < seconds;
}

// Switches on all parts of the game that scripts have switched off. Does nothing while there are scripts or the
// tutorial goes on, as the next script relies on what the last one has switched off.
void GameScripts::SwitchAllOn() {
    if (!ScriptManager::Inst().HasScripts() && doors::RootView::TutorialState() != TutorialStateType::Active)
        ScriptOverrides::AllOn();
}

void GameScripts::Dispose() {
    Disposable::Dispose();
    ScriptOverrides::AllOn();
    ScriptManager::RecreateSingleton();
    InputLock::ClearAllLockData();
}

}  // namespace qd
