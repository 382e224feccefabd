#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Entity/Visual.h"
#include <map>

namespace qd {

class ControlledEntity;

// The base class of all views of the game. It knows which entity on the screen shows which object of the server.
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
    // Attaches the controller. If a subclass adds event handlers of its own, call this only once for each entity, since
    // those handlers aren't removed.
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
