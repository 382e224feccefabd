#include "Game/Entity/Combat/BeamRectShapeUI.h"
#include "Game/Visual/GameFactory.h"

namespace qd {

BeamRectShapeUI::BeamRectShapeUI(std::string_view side, std::string_view look) {
    const std::vector<std::string_view> parts = Split(look, ':');
    const auto create = [&](size_t part, std::string_view usual) {
        const std::string_view name = part < parts.size() && !parts[part].empty() ? parts[part] : usual;
        return GameFactory::Inst().CreateShape(std::string(side) + "/" + std::string(name), "shipsbot");
    };
    mFill = create(0, "strip");
    mCharge = create(0, "strip");
    for (Ref<GfxShape>& edge : mEdges) edge = create(1, "line");
    if (parts.size() > 2) (void)FromText(parts[2], mCorner);
}

void BeamRectShapeUI::Dispose() {
    SafeDispose(mFill);
    SafeDispose(mCharge);
    SafeDispose(mEdges);
    Disposable::Dispose();
}

void BeamRectShapeUI::Show(GfxShape* shape, const Vector2& from, const Vector2& to, float alpha) const {
    if (!shape) return;
    shape->SetVisible(alpha > 0);
    shape->SetAlpha(static_cast<uint8_t>(static_cast<float>(shape->Descr()->Color.a) * std::clamp(alpha, 0.f, 1.f)));
    shape->SetLine(from, to);
}

void BeamRectShapeUI::Render(const Vector2& from, const Vector2& to, const Vector2& half, float charged, float alpha) {
    for (GfxShape* fill : {mFill.Get(), mCharge.Get()})
        if (fill) {
            fill->SetOverrideNormal(Normalized(half));
            fill->SetWidth(2 * length(half));
        }
    Show(mFill.Get(), from, to, alpha);
    Show(mCharge.Get(), from, mix(from, to, std::clamp(charged, 0.f, 1.f)), alpha);
    const Vector2 corners[] = {from - half, to - half, to + half, from + half};
    const float part = std::min(mCorner / std::max(distance(from, to), 1.f), 0.5f);
    for (size_t i = 0; i < mEdges.size(); ++i)
        Show(mEdges[i].Get(), corners[i], part > 0 ? mix(corners[i], corners[i ^ 1], part) : corners[(i + 1) % 4],
            alpha);
}

}  // namespace qd
