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
    // What higher rooms know and do.
    inline static Slot<bool()> IsInMaintenance;                       // then nobody gets an action
    inline static Slot<bool(ACTION_TYPE action)> ProcessDialogInput;  // true: a dialog took it
    inline static Slot<bool()> OnBackButtonPress;                     // of the blocking message; true: it took it
    inline static Slot<void()> CloseCurrentVisibleFullscreenDialog;

    void Init();
    Entity* InputDownTarget() const { return mInputDownTarget.Get(); }  // that the present press belongs to
    Entity* InputCurrentTarget() const;                                 // under the pointer
    void ClearDownTarget() { mInputDownTarget = {}; }
    // The nearest of a class around a point of the screen; null when none is near enough.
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
