#pragma once
#include "Lib/Engine/Event/ActionType.h"

namespace qd {

class SceneObject;

// Base class for everything that reacts to the player's actions. Register objects with `InputManager`.
class IEvent {
public:
    // Return true if you have used the action, so that no other object receives it.
    virtual bool OnInputChanged(ACTION_TYPE) { return false; }
    // Called for every press, movement and release, even if another object uses the action.
    virtual void OnDown() {}
    virtual void OnMove() {}
    virtual void OnUp() {}
    // An object can lock the input with `InputManager::SetLocked`, and is then the only one that receives actions.
    // These two functions are only called while it has the lock.
    virtual void OnLockedUpdate() {}  // called in each frame without an action
    // Another object wants the lock. Return false to keep it. The result is ignored if the object itself gives up its
    // lock.
    virtual bool OnLockRemoved() { return true; }
    // The player has pressed the interface. Until `OnWidgetEnd`, actions go to the widget under the finger.
    virtual void OnWidgetPress(SceneObject*) {}
    virtual void OnWidgetEnd() {}
    // These functions are only called for entities.
    virtual bool OnEnter() { return false; }  // the pointer has moved onto the entity
    virtual bool OnLeave() { return false; }
    virtual bool OnResize() { return false; }
    virtual bool OnDelay() { return false; }
protected:
    ~IEvent() = default;
};

struct KeyboardEvent {
    int Code;      // a value of `KeyCode`
    char32_t Chr;  // the character that the key types, or 0
};

// Base class for objects that react to keys. A key that is held down is reported again and again. Return true if you
// have used the key, so that no other object receives it.
class IKeyboardEvent {
public:
    virtual bool OnKeyDown(const KeyboardEvent&) { return false; }
    virtual bool OnKeyUp(const KeyboardEvent&) { return false; }
protected:
    ~IKeyboardEvent() = default;
};

}  // namespace qd
