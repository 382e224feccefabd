/*
 * Borrows the shapes of a weapon's beam to draw a lasting line between two points. The constructor
 * picks the beam by connection type, and the other methods pass position, visibility, opacity and
 * time on to each of its shapes.
 */
#include "Game/Visual/ShapeLines.h"
#include "Lib/Engine/Entity/ISceneView.h"

namespace qd {

ModuleConnectionEffect::ModuleConnectionEffect(std::string_view connectionType, std::string_view assetNameModifier) {
    static constexpr std::pair<std::string_view, std::string_view> BEAMS[] = {{"alien", "alientendrils"},
        {"solar", "solarminingpower"}, {"barrier", "barrierwalls"}, {"altairian", "altairianconnection"}};
    // For "solar" and the modifier "_x", this loads "solarminingpower_x/descriptor.txt". If the
    // type is unknown or the beam is null, `mShapes` stays empty and the other methods have
    // nothing to loop over.
    for (const auto& [type, name] : BEAMS) {
        if (type != connectionType) continue;
        const Ref<const BeamWeaponParams> beam = GameFactory::Inst().CreateBeamWeapon(
            std::string(name) + std::string(assetNameModifier) + "/descriptor.txt");
        if (beam) mShapes = GameFactory::Inst().CreateBeamShapes(beam);
    }
}

void ModuleConnectionEffect::Dispose() {
    SafeDispose(mShapes);
    Disposable::Dispose();
}

void ModuleConnectionEffect::SetPositions(const Vector2& from, const Vector2& to) {
    for (const Ref<GfxShape>& shape : mShapes) shape->SetLine(from, to);
}

void ModuleConnectionEffect::SetVisible(bool value) {
    // Kept apart from the shapes, so that `IsVisible` gives the last value set even when there are
    // none.
    mIsVisible = value;
    for (const Ref<GfxShape>& shape : mShapes) shape->SetVisible(value);
}

void ModuleConnectionEffect::SetAlpha(uint8_t value) {
    for (const Ref<GfxShape>& shape : mShapes) shape->SetAlpha(value);
}

void ModuleConnectionEffect::UpdateAnimations(float dt) {
    for (const Ref<GfxShape>& shape : mShapes) {
        shape->UVScaleOffset(1, 1, 0.5f, 0);
        shape->Update(dt);
    }
}

}  // namespace qd
