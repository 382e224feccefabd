#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Event/ISchedule.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Slot.h"

namespace qd {

class ICommonView;

// Passes the player's input to the tree of entities. In each frame it finds the entity under the pointer. A press
// belongs to the entity on which it began. Each action is offered to this entity, then to the dialogs, to a blocking
// message and to the view.
class Normal : public Disposable, public IEvent, public IKeyboardEvent, public ISchedule {
public:
    // Functions through which input reaches dialogs, messages and the session, which belong to higher folders.
    inline static Slot<bool()> IsInMaintenance;                       // while it is true, all actions are dropped
    inline static Slot<bool(ACTION_TYPE action)> ProcessDialogInput;  // returns true if a dialog has used the action
    inline static Slot<bool()> OnBackButtonPress;                     // true: the blocking message took the Back key
    inline static Slot<void()> CloseCurrentVisibleFullscreenDialog;

    void Init();
    Entity* InputDownTarget() const { return mInputDownTarget.Get(); }  // the entity to which the present press belongs
    Entity* InputCurrentTarget() const;                                 // the entity under the pointer
    void ClearDownTarget() { mInputDownTarget = {}; }
    // The nearest entity of this class to a point of the screen. Null when none is near enough.
    template <class T> T* GetClosestEntityToScreenPoint(const Vector2& point) const {
        return static_cast<T*>(GetClosest(point, Entity::IsA<T>));
    }
    std::string GetDebugInfo() const;

    bool OnUpdate(float deltaTime) override;
    void OnDone() override {}
    bool OnInputChanged(ACTION_TYPE action) override;
    bool OnLockRemoved() override;
    void OnDown() override;
    void OnMove() override;
    void OnWidgetPress(SceneObject*) override { ClearDownTarget(); }

private:
    Entity* GetClosest(const Vector2& point, const Entity::Test& test) const;
    void SwitchFocus(Entity* next);

    LiveRef<Entity> mInputDownTarget;
    // the entity under the pointer and all its parents; the entity itself is the last one
    std::vector<LiveRef<Entity>> mFocus;
};

}  // namespace qd
