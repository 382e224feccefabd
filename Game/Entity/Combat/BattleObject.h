#pragma once
#include "Game/Controllers/Combat/CombatWorldPositionable.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

// What moves freely in a battle: it stands where its controller says, or beside that where there is no room.
class BattleObject : public ControlledEntity {
public:
    void SetIso(const IsoCartXForms& iso) { mIso = &iso; }  // the view's; to be set before the controller
    CombatWorldPositionable* WorldPosController() const { return dynamic_cast<CombatWorldPositionable*>(Controller()); }
    void UpdateController() override;
    const Vector2& Aside() const { return mAside; }  // how far it makes room for others, on the display
    void SetAside(const Vector2& value) { SetPos(Pos() - std::exchange(mAside, value) + value); }
protected:
    void RegisterForControllerEvents() override;
    const IsoCartXForms& Iso() const { return *mIso; }
private:
    void OnControllerPositionUpdated(const Vector2& position) { SetPos(mIso->serverToIsoCoords(position) + mAside); }
    const IsoCartXForms* mIso = nullptr;
    Vector2 mAside{0};
};

}  // namespace qd
