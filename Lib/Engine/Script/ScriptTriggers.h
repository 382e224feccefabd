// What parts of the interface offer to scripts of the server.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Takes words of a script: "MissionsHudButtonOpen:12".
class IScriptMessageReciever {
public:
    virtual bool OnScriptMessage(std::string_view message) = 0;  // true: it was meant
protected:
    ~IScriptMessageReciever() = default;
};

// Says itself when a script that waits for the player at its object may go on. Without one, that is any click there.
class IScriptContinueTrigger {
public:
    Event<SceneObject*> OnScriptContinueEvent;
protected:
    ~IScriptContinueTrigger() = default;
};

// Stands in for the trigger of another object.
class ScriptContinueRedirectComponent : public Component, public IScriptContinueTrigger {
    DESCRIBED(ScriptContinueRedirectComponent, Component)
    FIELD(WeakRef<SceneObject>, m_Target);
    DESCRIBED_END
protected:
    void OnFirstFrame() override;
private:
    void PassOn(SceneObject* object) { OnScriptContinueEvent.Raise(object); }
};

}  // namespace qd
