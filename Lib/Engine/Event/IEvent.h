#pragma once
#include "Lib/Engine/Event/ActionType.h"

namespace qd {

class SceneObject;

// Base of objects that handle the player's actions; register them with the `InputManager`. Override what you need.
class IEvent {
public:
    // true: the action is used up, and no other object gets it
    virtual bool OnInputChanged(ACTION_TYPE) { return false; }
    // Called for every press, movement and release, even if another object uses the action.
    virtual void OnDown() {}
    virtual void OnMove() {}
    virtual void OnUp() {}
    // These two are for the holder of the exclusive lock, which alone gets all actions.
    virtual void OnLockedUpdate() {}  // called in each frame without an action
    // Another subscriber wants the lock; return false to refuse. The result is ignored when the holder itself gives up
    // the lock.
    virtual bool OnLockRemoved() { return true; }
    // The player has pressed the interface. Until `OnWidgetEnd`, actions go to the widget under the finger.
    virtual void OnWidgetPress(SceneObject*) {}
    virtual void OnWidgetEnd() {}
    // These are only called for entities.
    virtual bool OnEnter() { return false; }  // the pointer has moved onto the entity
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

// Base of objects that handle single keys. A key that is held is reported repeatedly. If a method returns true, the key
// is used up, and no other object gets it.
class IKeyboardEvent {
public:
    virtual bool OnKeyDown(const KeyboardEvent&) { return false; }
    virtual bool OnKeyUp(const KeyboardEvent&) { return false; }
protected:
    ~IKeyboardEvent() = default;
};

}  // namespace qd
