#include "Game/Entity/BaseObject.h"
#include "Game/Entity/Footprint.h"
#include "Game/Entity/TutorialBuildingRestrictions.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Event/InputManager.h"

namespace qd {

std::array<Vector2, 4> BaseObject::Corners() const {
    const IGridPositionableController* object = OnGrid();
    return object ? CornersOf(*mIso, object->GridPos(), object->GridSize()) : std::array<Vector2, 4>{};
}

std::array<Vector2, 4> BaseObject::CornersOf(const IsoCartXForms& iso, const Vector2& position, const Vector2& size) {
    const auto corner = [&](float x, float y) {
        return iso.cartToIso((position + size * Vector2(x, y)) * iso.TileSize());
    };
    return {corner(0, 0), corner(1, 0), corner(0, 1), corner(1, 1)};
}

void BaseObject::UpdateController() {
    const auto [left, top, bottom, right] = Corners();
    SetArea({left.x, top.y, right.x - left.x, bottom.y - top.y});
    if (const IGridPositionableController* object = OnGrid()) mPos = mIso->cartGridToIsoCellCenter(object->GridPos());
    SortPicture();
    OnPlaced.Raise();
}

void BaseObject::SetDisplay(const Ref<GfxDisplay>& display) {
    ControlledEntity::SetDisplay(display);
    SortPicture();
}

// Sets the depth of the object's picture, so that objects farther down the screen are drawn in front. The depth is 0 at
// the uppermost corner of the grid, and less than 1 at the lowest.
void BaseObject::SortPicture() {
    const float top = mIso->cartToIso(Vector2(Footprint::GRID_SIZE, 0) * mIso->TileSize()).y;
    if (CurrentDisplay()) CurrentDisplay()->SetDepth(0.9f * (1 - Area().Center().y / top) / 2);
}

bool BaseObject::IsMaskHit(const Vector2& point) const {
    const IGridPositionableController* object = OnGrid();
    if (!object) return false;
    const Vector2 cell = mIso->isoToCart(point) / mIso->TileSize() - object->GridPos();
    return cell.x >= 0 && cell.y >= 0 && cell.x < object->GridSize().x && cell.y < object->GridSize().y;
}

bool BaseObject::OnInputChanged(ACTION_TYPE action) {
    if (action != ACTION_TYPE::Select || InputManager::Inst().HasBeenDragged()) return false;
    Choose();
    return true;
}

void BaseObject::Choose() {
    if (!TutorialBuildingRestrictions::Current().CanSelect) return;
    OnTapped.Raise(*this);
    PlaySoundHere("uiselectmodule");
}

void BaseObject::PlaySoundHere(std::string_view bank) const {
    AudioEngine::PlayBank(bank, Controller(), {AbsArea().Center(), 0});
}

void BaseObject::RegisterForControllerEvents() {
    ControlledEntity::RegisterForControllerEvents();
    if (IGridPositionableController* object = OnGrid()) {
        object->OnPositionUpdated.Add<&BaseObject::UpdateController>(this);
        object->OnGridSizeUpdated.Add<&BaseObject::UpdateController>(this);
    }
}

void BaseObject::RenderFxInstance(FxObject& fx, const FxGroupInstance& instance, const Vector3& position) {
    ControlledEntity::RenderFxInstance(fx, instance, {AbsArea().Center(), position.z});
}

}  // namespace qd
