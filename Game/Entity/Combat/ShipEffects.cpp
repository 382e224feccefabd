#include "Game/Entity/Combat/ShipEffects.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Graphics/Fx/FxManager.h"

namespace qd {

static void Show(std::string_view effect, const Vector2& place, float intensity) {
    const FxHandle made = FxManager::Inst().CreateFxObject(effect, place, FxObject::UseViewport1);
    if (FxObject* fx = made.Get()) fx->Intensity = intensity;
}

// The animations of a warp are made for a ship of this size, and are scaled for others. The size is half of the ship's
// length on the display.
static constexpr float WARPS = 60;

void ShipEffects::WarpIn(const Vector2& place, float size) const { Show("warps/in", place, size / WARPS); }

void ShipEffects::WarpOut(const Vector2& place, float size) const { Show("warps/out", place, size / WARPS); }

void ShipEffects::ShowWith(Kind kind, std::string_view effect, float intensity, float seconds) {
    AttachedEffect& attached = mAttached[kind];
    attached.Fx.End();
    if (effect.empty()) return;
    attached = {FxManager::Inst().CreateFxObject(effect, {}, FxObject::UseViewport1),
        seconds > 0 ? TimeManager::GetGameTimeSeconds() + seconds : 0};
    if (FxObject* fx = attached.Fx.Get()) fx->Intensity = intensity;
}

void ShipEffects::Explode(const Vector2& place, float size) {
    static constexpr struct {
        float From;
        std::string_view Effect;
        float Size;
    } KINDS[] = {// `Size`: the animation is drawn for a ship of this size, and scaled for others
        {100, "explosions/large", 110}, {65, "explosions/medium", 75}, {0, "explosions/small", 45}};

    const auto kind = std::ranges::find_if(KINDS, [size](const auto& one) { return size >= one.From; });
    if (kind != std::end(KINDS)) Show(kind->Effect, place, size / kind->Size);
    End();
    mSpots.clear();
}

// Many hits in one moment would light up the whole ship, so only one of them is shown.
void ShipEffects::Hit(const Vector2& place, bool isShielded) {
    constexpr double SECONDS_BETWEEN = 0.22;
    const double now = TimeManager::GetGameTimeSeconds();
    if (!isShielded || now - mShieldLitAt < SECONDS_BETWEEN) return;
    mShieldLitAt = now;
    Show("shields/hit", place, 0.5f);
}

// The lower the ship's health, the more fires burn on it. A small ship has room for one fire only.
void ShipEffects::Update(const Vector3& place, const Quaternion& rotation, float scale, float health) {
    static constexpr struct {
        float Below, Size;
        Vector3 Aside;  // the fire's distance from the hull's middle line
        std::string_view Effect;
    } FIRES[] = {{0.8f, 0.7f, {0.5f, 0, 0}, "ships/burning"}, {0.5f, 1.2f, {-0.6f, 0, 0}, "ships/smoking"},
        {0.25f, 0.95f, {0.4f, 0.5f, 0}, "ships/burning"}};
    constexpr float NORMAL_SCALE = 14, ONE_FIRE_BELOW = 17, PUT_OUT = 0.05f;
    const size_t room = scale < ONE_FIRE_BELOW ? 1 : std::min(mSpots.size(), std::size(FIRES));
    while (mFires.size() < room && health <= FIRES[mFires.size()].Below)
        mFires.push_back(
            FxManager::Inst().CreateFxObject(FIRES[mFires.size()].Effect, Vector2(place), FxObject::UseViewport1));
    while (!mFires.empty() && health > FIRES[mFires.size() - 1].Below + PUT_OUT) {
        mFires.back().End();
        mFires.pop_back();
    }
    for (size_t i = 0; i < mFires.size(); ++i) {
        FxObject* fire = mFires[i].Get();
        if (!fire) continue;
        fire->SetPosition(Vector2(place + rotation * (mSpots[i] + FIRES[i].Aside) * scale));
        fire->Intensity = FIRES[i].Size * scale / NORMAL_SCALE;
    }
    for (AttachedEffect& attached : mAttached) {
        if (attached.Ends > 0 && TimeManager::GetGameTimeSeconds() >= attached.Ends) attached.Fx.End();
        if (FxObject* fx = attached.Fx.Get()) fx->SetPosition(Vector2(place));
    }
}

void ShipEffects::SetVisible(bool value) {
    for (const FxHandle& fire : mFires)
        if (FxObject* fx = fire.Get()) fx->SetVisible(value);
}

void ShipEffects::End() {
    for (FxHandle& fire : mFires) fire.End();
    mFires.clear();
    for (AttachedEffect& attached : mAttached) attached.Fx.End();
}

}  // namespace qd
