#include "Game/Visual/ShapeLines.h"
#include "Lib/Engine/Entity/ICommonView.h"

namespace qd {

ModuleConnectionEffect::ModuleConnectionEffect(std::string_view connectionType, std::string_view assetNameModifier) {
    static constexpr std::pair<std::string_view, std::string_view> BEAMS[] = {{"alien", "alientendrils"},
        {"solar", "solarminingpower"}, {"barrier", "barrierwalls"}, {"altairian", "altairianconnection"}};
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

SegmentedShapeLine::SegmentedShapeLine(std::string_view name, std::string_view viewport, int numSegments) {
    const Ref<GfxShape> first = GameFactory::Inst().CreateShape(name, viewport);
    if (!first) return;
    mShapes.push_back(first);
    while (static_cast<int>(mShapes.size()) < numSegments) mShapes.push_back(first->Clone());
    SetVisible(false);
}

void SegmentedShapeLine::Dispose() {
    SafeDispose(mShapes);
    Disposable::Dispose();
}

void SegmentedShapeLine::SetVisible(bool value) {
    mVisible = value;
    for (const Ref<GfxShape>& shape : mShapes) shape->SetVisible(value);
}

void SegmentedShapeLine::Draw(const Vector2& start, const Vector2& end) {
    const ICommonView* view = ICommonView::Current();
    if (mShapes.size() < 2 || !view) return;
    const auto at = [&](size_t i) {
        return view->ToDisplayPos(mix(start, end, static_cast<float>(i) / static_cast<float>(mShapes.size())));
    };
    for (size_t i = 0; i < mShapes.size(); ++i) mShapes[i]->SetLine(at(i), at(i + 1));
}

}  // namespace qd
