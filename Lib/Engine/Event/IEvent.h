#pragma once
#include "Lib/Engine/Event/ActionType.h"

namespace qd {

class SceneObject;

// Base of whoever takes the player's actions and registers with the `InputManager`. Override what you need.
class IEvent {
public:
    virtual bool OnInputChanged(ACTION_TYPE) { return false; }  // true: the action is used up, and nobody else is asked
    // Called for every press, movement and release, whoever takes the action.
    virtual void OnDown() {}
    virtual void OnMove() {}
    virtual void OnUp() {}
    // The exclusive lock. While you hold it, all actions come to you alone.
    virtual void OnLockedUpdate() {}  // each frame that brings no action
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
    char32_t Chr;  // the character that it types, or 0
};

// Base of whoever takes single keys. A held key comes again and again. True: it is used up, and nobody else is asked.
class IKeyboardEvent {
public:
    virtual bool OnKeyDown(const KeyboardEvent&) { return false; }
    virtual bool OnKeyUp(const KeyboardEvent&) { return false; }
protected:
    ~IKeyboardEvent() = default;
};

}  // namespace qd
