#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Entity/Visual.h"
#include <map>

namespace qd {

class ControlledEntity;

// Knows which entity of a view shows which controller. Every view of the game is such an object.
class ControllerEntities {
public:
    static ControllerEntities* Current();  // the view that is shown, or null
    // If another entity has shown this controller so far, this one replaces it.
    void RegisterControllerToEntity(const ObjectController& controller, ControlledEntity& entity);
    // Does nothing if another entity shows the controller now.
    void RemoveControllerToEntityMapping(const ObjectController& controller, const ControlledEntity& entity);
    ControlledEntity* GetEntityFromController(const ObjectController& controller) const;
protected:
    virtual ~ControllerEntities() = default;
private:
    std::map<const ObjectController*, WeakRef<ControlledEntity>> mEntities;
};

// The entity that shows an object of a server. It ends with its controller. Main thread.
class ControlledEntity : public Visual {
public:
    void Dispose() override;
    ObjectController* Controller() const { return mController.Get(); }
    // Attaches the controller. If a subclass adds event handlers, its entities must keep the same controller for life,
    // as the handlers aren't removed.
    void InitController(ObjectController& controller);
    virtual void UpdateController() {}

    Event<ControlledEntity&> OnDisposing;
    Event<> OnDisposed;
protected:
    virtual void SetController(ObjectController* controller) { mController = controller; }
    virtual void RegisterForControllerEvents();  // subclasses also add their own event handlers here
    Ref<ObjectController> mController;
private:
    void Detach();
    void OnControllerDisposed() { Dispose(); }
    bool mIsDisposing = false;
};

}  // namespace qd
