#pragma once
#include "Game/Controllers/GridPositionable.h"
#include "Game/Entity/ControlledEntity.h"
#include "Lib/Core/Math/IsoCartXForms.h"

namespace qd {

// An object of a base: the cells on which it stands, which the player can tap, and its picture, if it has one. It
// follows its controller over the grid.
class BaseObject : public ControlledEntity {
public:
    // The projection of the view. Call this before the entity gets its controller.
    void SetIso(const IsoCartXForms& iso) { mIso = &iso; }
    void UpdateController() override;
    bool OnInputChanged(ACTION_TYPE action) override;
    void Choose();  // does the same as a tap on the object
    // Called before `next` takes the place of this entity, for example after an upgrade. If the player is dragging this
    // entity, they go on with `next`.
    virtual void PassDragTo(BaseObject& /*next*/) {}
    // The corners of the object's ground on the display: left, top, bottom, right.
    std::array<Vector2, 4> Corners() const;
    // `size` is in cells.
    static std::array<Vector2, 4> CornersOf(const IsoCartXForms& iso, const Vector2& position, const Vector2& size);
    IGridPositionableController* OnGrid() const { return dynamic_cast<IGridPositionableController*>(Controller()); }

    Event<> OnPlaced;  // the object was placed or turned, or has become larger
    Event<BaseObject&> OnTapped;
protected:
    void RegisterForControllerEvents() override;
    bool IsMaskHit(const Vector2& point) const override;
    void SetDisplay(const Ref<GfxDisplay>& display) override;
    // These functions do nothing, so that only the cells of the object react to taps, and not its whole picture.
    void UpdateVisualPosition() override {}
    void ExtractSize(GfxDisplay&) override {}
    const IsoCartXForms* Iso() const { return mIso; }
    virtual void SortPicture();
    void PlaySoundHere(std::string_view bank) const;
    // The positions of effects are relative to the middle of the object's ground.
    void RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) override;
private:
    const IsoCartXForms* mIso = nullptr;
};

}  // namespace qd
