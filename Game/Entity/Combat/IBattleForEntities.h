#pragma once
#include "Lib/Engine/Entity/ISceneView.h"

namespace qd {

class ControlledEntity;
class ICombatEntity;
class SceneBackground;
class Ship;

// What ships and buildings need from the view that shows their battle.
class IBattleForEntities {
public:
    static IBattleForEntities* Current() { return dynamic_cast<IBattleForEntities*>(ISceneView::Current()); }
    // called for a tap on the ship; returns true if it was handled
    virtual bool OnShipAction(Ship& ship, ACTION_TYPE action) = 0;
    virtual bool OnBuildingAction(const ControlledEntity& building, ACTION_TYPE action) = 0;
    // Finds a ship or building by the server's number. Null if it no longer exists.
    virtual const ICombatEntity* FindEntity(uint32_t id) const = 0;
    virtual const SceneBackground& Space() const = 0;    // the background, whose light falls on ships
    virtual bool HideShipArcs() const { return false; }  // true: the ranges of enemy ships aren't shown
protected:
    ~IBattleForEntities() = default;
};

}  // namespace qd
