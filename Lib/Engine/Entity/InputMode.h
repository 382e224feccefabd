#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Event/ISchedule.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Slot.h"

namespace qd {

class ICommonView;

// Leads the player's input through the tree of entities: each frame the pointer enters and leaves them, a press finds
// the one that it belongs to, and each action is offered to that one, to the dialogs, to the blocking message and to
// the view.
class Normal : public Disposable, public IEvent, public IKeyboardEvent, public ISchedule {
public:
    // Slots through which input reaches dialogs, messages and the session, which lie in higher folders.
    inline static Slot<bool()> IsInMaintenance;                       // while it is true, all actions are dropped
    inline static Slot<bool(ACTION_TYPE action)> ProcessDialogInput;  // true: a dialog took it
    inline static Slot<bool()> OnBackButtonPress;                     // true: the blocking message took the Back key
    inline static Slot<void()> CloseCurrentVisibleFullscreenDialog;

    void Init();
    Entity* InputDownTarget() const { return mInputDownTarget.Get(); }  // the entity to which the present press belongs
    Entity* InputCurrentTarget() const;                                 // the entity under the pointer
    void ClearDownTarget() { mInputDownTarget = {}; }
    // The entity of this class that is nearest to a point of the screen. Null when none is near enough.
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
    std::vector<LiveRef<Entity>> mFocus;  // the entity under the pointer, last, and those above it
};

}  // namespace qd
