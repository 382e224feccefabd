#pragma once
#include "Lib/Engine/Entity/ICommonView.h"

namespace qd {

class ControlledEntity;
class ICombatEntity;
class SceneBackground;
class Ship;

// What a ship asks of the battle's scene.
class ICombatView {
public:
    static ICombatView* Current() { return dynamic_cast<ICombatView*>(ICommonView::Current()); }
    virtual bool OnShipAction(Ship& ship, ACTION_TYPE action) = 0;  // a touch on it; true when it is handled
    virtual bool OnBuildingAction(const ControlledEntity& building, ACTION_TYPE action) = 0;
    // by the server's number; null when it isn't there any more
    virtual const ICombatEntity* FindEntity(uint32_t id) const = 0;
    virtual const SceneBackground& Space() const = 0;    // whose light falls on ships
    virtual bool HideShipArcs() const { return false; }  // true: how far enemy ships shoot stays secret
protected:
    ~ICombatView() = default;
};

}  // namespace qd
