#include "Game/Visual/PassingShips.h"
#include "Game/Visual/FlyingShip.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"

namespace qd {

static constexpr std::string_view LAYER = "backgroundShips";

const PassingShips::Group PassingShips::GROUPS[] = {
    // clang-format off
    {"engines/passing_rebel", {"rebel_cruiser", "rebel_corvette", "rebel_corvette"}, {11, 6.5f, 6.5f}, {1.3f, -0.22f}, {0.5f, -1.3f}},
    {"engines/passing_ivra", {"ivra_frigate", "ivra_corvette", "ivra_corvette"}, {9, 6, 6}, {-0.5f, -1.3f}, {-1.3f, -0.2f}},
    {"engines/passing_rebel", {"rebel_carrier", "rebel_cutter", "rebel_cutter"}, {14, 6, 6}, {0.5f, -1.35f}, {1.35f, -0.25f}},
    {"engines/passing_rebel", {"rebel_frigate", "rebel_frigate", "rebel_cutter"}, {8, 8, 6}, {-1.3f, -0.25f}, {-0.5f, -1.3f}},
    // clang-format on
};

PassingShips::PassingShips(GfxRenderAction& pass, int cullingLayer) {
    pass.CreateViewport({.Name = LAYER, .CullingLayer = cullingLayer});
    pass.CreateViewport({.Name = "backgroundShipsadd", .CullingLayer = cullingLayer}).FxDepthCompare =
        DepthCompare::LessOrEqual;  // otherwise the light of the ships' engines would be drawn over the player's base
    Load();
}

void PassingShips::Dispose() {
    SafeDispose(mShips);
    Disposable::Dispose();
}

void PassingShips::Load() {
    SafeDispose(mShips);
    mShips.clear();
    const Group& group = GROUPS[mGroup];
    for (size_t i = 0; i < std::size(group.Hulls); ++i)
        mShips.push_back(New<FlyingShip>(
            FlyingShip::Look{group.Hulls[i], group.Engine, LAYER, group.Scales[i], ShipHull::Form::PICTURE}));
}

void PassingShips::Update(float dt, const Vector2& half) {
    constexpr float UNITS_A_SECOND = 17, DEPTH = -200, BEHIND = 62, ASIDE = 46;
    const Group& group = GROUPS[mGroup];
    const Vector2 from = group.From * half, to = group.To * half, way = normalize(to - from), side(-way.y, way.x);
    mWay += dt * UNITS_A_SECOND / distance(from, to);
    // The ships fly on a plane that is tilted by 45 degrees. This is their heading on that plane.
    const float heading = glm::degrees(std::atan2(way.y / 0.70710678f, way.x));
    for (size_t i = 0; i < mShips.size(); ++i) {
        Vector2 place = mix(from, to, mWay);
        if (i > 0) place -= way * BEHIND + side * (i == 1 ? ASIDE : -ASIDE);
        const bool isInPicture = all(lessThan(abs(place), half + 150.f));  // with room for the ships' trails
        mShips[i]->Update({place, DEPTH}, -heading, isInPicture);
    }
    if (mWay < 1) return;
    mWay = 0;
    mGroup = (mGroup + 1) % std::size(GROUPS);
    Load();
}

}  // namespace qd
