#pragma once
#include "Lib/Engine/Entity/Entity.h"
#include "Lib/Engine/Event/ISchedule.h"
#include "Lib/Engine/Event/SubscriberList.h"
#include "Platform/Base/Slot.h"

namespace qd {

class ISceneView;

// Passes the player's input to entities. A press belongs to the entity on which it began. Each action is offered to
// this entity, then to the dialogs, to the open message window and to the view, until one of them uses it.
class Normal : public Disposable, public IEvent, public IKeyboardEvent, public ISchedule {
public:
    // Set by `Game`, which has the dialogs, the message window and the session.
    inline static Slot<bool()> IsInMaintenance;                       // while this is true, all actions are ignored
    inline static Slot<bool(ACTION_TYPE action)> ProcessDialogInput;  // returns true if a dialog has used the action
    inline static Slot<bool()> OnBackButtonPress;  // returns true if an open message window has used the Back key
    inline static Slot<void()> CloseCurrentVisibleFullscreenDialog;

    void Init();
    Entity* InputDownTarget() const { return mInputDownTarget.Get(); }  // the entity on which the current press began
    Entity* InputCurrentTarget() const;
    void ClearDownTarget() { mInputDownTarget = {}; }
    // null if no entity is near enough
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
    // The parents of the entity under the pointer, and the entity itself as the last element.
    std::vector<LiveRef<Entity>> mFocus;
};

}  // namespace qd
