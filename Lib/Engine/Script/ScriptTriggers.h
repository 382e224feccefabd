// What parts of the interface offer to scripts of the server.
#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

// Takes messages of a script, such as "MissionsHudButtonOpen:12".
class IScriptMessageReciever {
public:
    virtual bool OnScriptMessage(std::string_view message) = 0;  // true: the message was for this object
protected:
    ~IScriptMessageReciever() = default;
};

// A script can wait for the player at an object, by default for any click there. An object with this interface decides
// itself when the script may go on.
class IScriptContinueTrigger {
public:
    Event<SceneObject*> OnScriptContinueEvent;
protected:
    ~IScriptContinueTrigger() = default;
};

// Passes on the trigger of another object.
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
