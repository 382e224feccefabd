#include "Game/Script/GameScripts.h"
#include "Game/Doors/RootView.h"
#include "Platform/Widgets/InputLock.h"

namespace qd {

GameScripts::GameScripts(IScriptComms& comms) {
    ScriptManager& manager = ScriptManager::Inst();
    manager.Init(comms);
    doors::RootView::RanScriptWithin.Set<&GameScripts::RanScriptWithin>(this);
}
bool GameScripts::RanScriptWithin(float seconds) const {
    const ScriptManager& manager = ScriptManager::Inst();
    return manager.HasRunningScript() || manager.TimeSinceLastScript() < seconds;
}

void GameScripts::Dispose() {
    Disposable::Dispose();
    ScriptManager::RecreateSingleton();
    InputLock::ClearAllLockData();
}

}  // namespace qd
