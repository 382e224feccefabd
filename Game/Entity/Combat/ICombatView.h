#pragma once
#include "Lib/Engine/Entity/ICommonView.h"

namespace qd {

class ControlledEntity;
class Ship;

// What a ship asks of the battle's scene.
class ICombatView {
public:
    static ICombatView* Current() { return dynamic_cast<ICombatView*>(ICommonView::Current()); }
    virtual bool OnShipAction(Ship& ship, ACTION_TYPE action) = 0;      // by a finger on it; true: it is done
    virtual bool OnBuildingAction(const ControlledEntity& building, ACTION_TYPE action) = 0;
protected:
    ~ICombatView() = default;
};

}  // namespace qd
