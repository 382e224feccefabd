#pragma once
#include "Lib/Engine/Script/ScriptManager.h"

namespace qd {

// The scripts of one session: says what they can do, runs them, and puts right what they leave. Main thread.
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
