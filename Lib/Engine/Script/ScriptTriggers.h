// Interfaces for parts of the user interface that react to scripts.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Receives messages from scripts, such as "MissionsHudButtonOpen:true".
class IScriptMessageReciever {
public:
    virtual bool OnScriptMessage(std::string_view message) = 0;  // return true if the message was for this object
protected:
    ~IScriptMessageReciever() = default;
};

// A script can wait until the player has used an object, which usually means a click on it. Objects with this interface
// decide themselves when the wait ends.
class IScriptContinueTrigger {
public:
    Event<SceneObject*> OnScriptContinueEvent;
protected:
    ~IScriptContinueTrigger() = default;
};

// The script waits for another object instead of this one.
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
