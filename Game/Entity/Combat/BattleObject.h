#pragma once
#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

// An object that moves freely in a battle, such as a ship. It is drawn at its controller's position, or a little aside
// to make room for others.
class BattleObject : public ControlledEntity {
public:
    void SetIso(const IsoCartXForms& iso) { mIso = &iso; }  // the view's projection; call this before `SetController`
    CombatWorldPositionable* WorldPosController() const { return dynamic_cast<CombatWorldPositionable*>(Controller()); }
    void UpdateController() override;
    // how far the object is drawn from its own position, to make room for others
    const Vector2& DisplayOffset() const { return mDisplayOffset; }
    void SetDisplayOffset(const Vector2& value) { SetPos(Pos() - std::exchange(mDisplayOffset, value) + value); }
protected:
    void RegisterForControllerEvents() override;
    const IsoCartXForms& Iso() const { return *mIso; }
private:
    void OnControllerPositionUpdated(const Vector2& position) {
        SetPos(mIso->serverToIsoCoords(position) + mDisplayOffset);
    }
    const IsoCartXForms* mIso = nullptr;
    Vector2 mDisplayOffset{0};
};

}  // namespace qd
