#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Entity/Visual.h"
#include <map>

namespace qd {

class ControlledEntity;

// Which entity of a view shows which controller. Every view of the game is one.
class ControllerEntities {
public:
    static ControllerEntities* Current();  // of `ICommonView::Current`; null while none is shown
    // The entity takes the place of another one that showed this controller.
    void RegisterControllerToEntity(const ObjectController& controller, ControlledEntity& entity);
    // Does nothing when another entity shows the controller by now.
    void RemoveControllerToEntityMapping(const ObjectController& controller, const ControlledEntity& entity);
    ControlledEntity* GetEntityFromController(const ObjectController& controller) const;
protected:
    virtual ~ControllerEntities() = default;
private:
    std::map<const ObjectController*, WeakRef<ControlledEntity>> mEntities;
};

// The picture of an object of a server. It ends with its controller. Main thread.
class ControlledEntity : public Visual {
public:
    void Dispose() override;
    ObjectController* Controller() const { return mController.Get(); }
    // Attaches the controller. A class that adds event handlers keeps the same one for life, as they aren't removed.
    // While no view is shown, the picture doesn't end with its controller.
    void InitController(ObjectController& controller);
    virtual void UpdateController() {}  // look at the controller again

    Event<ControlledEntity&> OnDisposing;
    Event<> OnDisposed;
protected:
    virtual void SetController(ObjectController* controller) { mController = controller; }
    virtual void RegisterForControllerEvents();  // subclasses add theirs, which end with the picture
    Ref<ObjectController> mController;
private:
    void Detach();
    void OnControllerDisposed() { Dispose(); }
    bool mIsDisposing = false;
};

}  // namespace qd
