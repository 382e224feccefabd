// What parts of the interface offer to scripts of the server.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Handles messages of scripts, such as "MissionsHudButtonOpen:12".
class IScriptMessageReciever {
public:
    virtual bool OnScriptMessage(std::string_view message) = 0;  // true: the message was for this object
protected:
    ~IScriptMessageReciever() = default;
};

// A script can wait until the player has used an object. By default, any click on the object ends the wait. Objects
// with this interface decide themselves when it ends.
class IScriptContinueTrigger {
public:
    Event<SceneObject*> OnScriptContinueEvent;
protected:
    ~IScriptContinueTrigger() = default;
};

// Uses the trigger of another object.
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
