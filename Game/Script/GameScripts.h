#pragma once
#include "Lib/Engine/Script/ScriptManager.h"

namespace qd {

// Runs the scripts of one session. Registers the commands for scripts, and at the end restores what scripts have
// switched off. Main thread.
class GameScripts : public Disposable {
public:
    explicit GameScripts(IScriptComms& comms);
    void Update(float dt) { ScriptManager::Inst().Update(dt); }
    void Dispose() override;
private:
    bool RanScriptWithin(float seconds) const;
    void SwitchAllOn();
};

}  // namespace qd
