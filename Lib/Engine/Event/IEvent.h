#pragma once
#include "Lib/Engine/Event/ActionType.h"

namespace qd {

class SceneObject;

// Who takes the player's actions; registers with the `InputManager`. Override what you need.
class IEvent {
public:
    virtual bool OnInputChanged(ACTION_TYPE) { return false; }  // true: it is done, and nobody else is asked
    // Called for every press, movement and release, whoever takes the action.
    virtual void OnDown() {}
    virtual void OnMove() {}
    virtual void OnUp() {}
    // The exclusive lock. While you hold it, all actions come to you alone.
    virtual void OnLockedUpdate() {}  // each frame without an action
    // Somebody else wants the lock: false refuses. When you gave it up yourself, the answer doesn't count.
    virtual bool OnLockRemoved() { return true; }
    // The interface was pressed: until `OnWidgetEnd`, actions go to what lies under the finger there.
    virtual void OnWidgetPress(SceneObject*) {}
    virtual void OnWidgetEnd() {}
    // Only entities get these.
    virtual bool OnEnter() { return false; }  // the pointer is over it
    virtual bool OnLeave() { return false; }
    virtual bool OnResize() { return false; }
    virtual bool OnDelay() { return false; }
protected:
    ~IEvent() = default;
};

struct KeyboardEvent {
    int Code;      // a `KeyCode`
    char32_t Chr;  // what it types; 0 for nothing
};

// Who takes single keys, again and again while they are held. True: it is done, and nobody else is asked.
class IKeyboardEvent {
public:
    virtual bool OnKeyDown(const KeyboardEvent&) { return false; }
    virtual bool OnKeyUp(const KeyboardEvent&) { return false; }
protected:
    ~IKeyboardEvent() = default;
};

}  // namespace qd
