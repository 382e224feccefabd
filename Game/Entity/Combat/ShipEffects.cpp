#include "Game/Entity/Combat/ShipEffects.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

static void Show(std::string_view effect, const Vector2& place, float intensity) {
    const FxHandle made = FxManager::Inst().CreateFxObject(effect, place, FxObject::UseViewport1);
    if (FxObject* fx = made.Get()) fx->Intensity = intensity;
}

static constexpr float WARPS = 60;  // made for this size

void ShipEffects::WarpIn(const Vector2& place, float size) const { Show("warps/in", place, size / WARPS); }

void ShipEffects::WarpOut(const Vector2& place, float size) const { Show("warps/out", place, size / WARPS); }

void ShipEffects::ShowWith(Kind kind, std::string_view effect, float intensity, float seconds) {
    Companion& companion = mCompanions[kind];
    companion.Fx.End();
    if (effect.empty()) return;
    companion = {FxManager::Inst().CreateFxObject(effect, {}, FxObject::UseViewport1),
        seconds > 0 ? TimeManager::GetGameTimeSeconds() + seconds : 0};
    if (FxObject* fx = companion.Fx.Get()) fx->Intensity = intensity;
}

void ShipEffects::Explode(const Vector2& place, float size) {
    static constexpr struct {
        float From;
        std::string_view Effect;
        float Size;
    } KINDS[] = {// by how large they are made for
        {100, "explosions/large", 110}, {65, "explosions/medium", 75}, {0, "explosions/small", 45}};

    const auto kind = std::ranges::find_if(KINDS, [size](const auto& one) { return size >= one.From; });
    if (kind != std::end(KINDS)) Show(kind->Effect, place, size / kind->Size);
    End();
    mSpots.clear();
}

void ShipEffects::Hit(const Vector2& place, bool isShielded) const {
    if (isShielded) Show("shields/hit", place, 0.6f);
}

// The lower its health, the more of its spots burn.
void ShipEffects::Update(const Vector3& place, const Quaternion& rotation, float scale, float health) {
    static constexpr float LIMITS[] = {0.6f, 0.4f, 0.2f};
    constexpr float USUAL = 14;
    while (mFires.size() < std::min(mSpots.size(), std::size(LIMITS)) && health <= LIMITS[mFires.size()])
        mFires.push_back(FxManager::Inst().CreateFxObject("ships/burning", Vector2(place), FxObject::UseViewport1));
    for (size_t i = 0; i < mFires.size(); ++i) {
        FxObject* fire = mFires[i].Get();
        if (!fire) continue;
        fire->SetPosition(Vector2(place + rotation * mSpots[i] * scale));
        fire->Intensity = scale / USUAL;
    }
    for (Companion& companion : mCompanions) {
        if (companion.Ends > 0 && TimeManager::GetGameTimeSeconds() >= companion.Ends) companion.Fx.End();
        if (FxObject* fx = companion.Fx.Get()) fx->SetPosition(Vector2(place));
    }
}

void ShipEffects::SetVisible(bool value) {
    for (const FxHandle& fire : mFires)
        if (FxObject* fx = fire.Get()) fx->SetVisible(value);
}

void ShipEffects::End() {
    for (FxHandle& fire : mFires) fire.End();
    mFires.clear();
    for (Companion& companion : mCompanions) companion.Fx.End();
}

}  // namespace qd
