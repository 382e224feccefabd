#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

// The cells on which an object of a base stands, as a place that the player can tap. It follows its controller over the grid.
class GridFootprint : public ControlledEntity {
public:
    explicit GridFootprint(const IsoCartXForms& iso) : mIso(iso) {}
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    // Its corners as they are seen: left, top, bottom, right.
    std::array<Vector2, 4> Corners() const;

    Event<> OnPlaced;                                   // or turned, or built larger
    Event<GridFootprint&> OnTapped;
protected:
    void RegisterForControllerEvents() override;
    void ClearControllerEvents() override;
    bool IsMaskHit(const Vector2& point) const override;
private:
    IGridPositionableController* OnGrid() const { return dynamic_cast<IGridPositionableController*>(Controller()); }
    const IsoCartXForms& mIso;                          // of the view that made it
};

}  // namespace qd
