#pragma once
#include "Game/Controllers/ObjectController.h"
#include "Lib/Engine/Entity/Visual.h"
#include <map>

namespace qd {

class ControlledEntity;

// Which entity of a view shows which controller. The view that is shown has the current one.
class ControllerEntities : public ZelObject {
public:
    static ControllerEntities* Current() { return sCurrent.Get(); }
    void MakeCurrent() { sCurrent = this; }
    void RegisterControllerToEntity(const ObjectController& controller, ControlledEntity& entity);      // in place of another
    void RemoveControllerToEntityMapping(const ObjectController& controller, const ControlledEntity& entity);  // only of this one
    ControlledEntity* Find(const ObjectController& controller) const;
private:
    inline static WeakRef<ControllerEntities> sCurrent;
    std::map<const ObjectController*, WeakRef<ControlledEntity>> mEntities;
};

// The picture of an object of a server. It ends with its controller. Main thread.
class ControlledEntity : public Visual {
public:
    void Dispose() override;
    ObjectController* Controller() const { return mController.Get(); }
    // Attaches it, also in place of another one. Without a view it doesn't follow its controller's end.
    void InitController(ObjectController& controller);
    virtual void UpdateController() {}                  // look at the controller again

    Event<ControlledEntity&> OnDisposing;
    Event<> OnDisposed;
protected:
    virtual void SetController(ObjectController* controller) { mController = controller; }
    virtual void RegisterForControllerEvents();         // subclasses add theirs
    virtual void ClearControllerEvents();
    Ref<ObjectController> mController;
private:
    void Detach();
    void OnControllerDisposed() { Dispose(); }
    bool mIsDisposing = false;
};

}  // namespace qd
