#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

// An object of a base: the cells on which it stands, which the player can tap, and its picture, if its record has one.
// It follows its controller over the grid.
class BaseObject : public ControlledEntity {
public:
    void SetIso(const IsoCartXForms& iso) { mIso = &iso; }  // of its view; before its controller comes
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void Choose();  // as a tap does
    // `next` shows the same controller from now on; called before this one ends.
    virtual void PassOnTo(BaseObject& /*next*/) {}
    // Its corners as they are seen: left, top, bottom, right.
    std::array<Vector2, 4> Corners() const;
    // The size is in cells.
    static std::array<Vector2, 4> CornersOf(const IsoCartXForms& iso, const Vector2& position, const Vector2& size);
    // Its controller, as something that stands on the grid.
    IGridPositionableController* OnGrid() const { return dynamic_cast<IGridPositionableController*>(Controller()); }

    Event<> OnPlaced;  // or turned, or built larger
    Event<BaseObject&> OnTapped;
protected:
    void RegisterForControllerEvents() override;
    bool IsMaskHit(const Vector2& point) const override;
    void SetDisplay(const Ref<GfxDisplay>& display) override;
    void UpdateVisualPosition() override {}  // its cells are its area, whatever its picture covers
    void ExtractSize(GfxDisplay&) override {}
    const IsoCartXForms* Iso() const { return mIso; }
    virtual void SortPicture();
    void PlayHere(std::string_view bank) const;
    // Effects have their places from the middle of its ground.
    void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) override;
private:
    const IsoCartXForms* mIso = nullptr;
};

}  // namespace qd
