#include "Game/Visual/DrawnBeam.h"
#include "Lib/Engine/Graphics/ShapeParams.h"
#include "Tests/Support/FxStage.h"
#include <gtest/gtest.h>

namespace qd {

// When the gun stops firing, the glow at the gun must end. Shots that have already left it fly on.
TEST(DrawnBeam, GlowAtTheGunEndsWhenItStopsFiring) {
    const FxStage stage(EffectTexts{{"muzzle",
        R"({"EventsTime": 50, "Events": [{"Type": "Sprite", "Url": "glow", "SpriteData": {"ViewportName": "add", "ViewportName1": "ships_add", "LifeTime": 50, "Keyframes": [{"Size": [1, 1]}]}}]})"}});
    struct Look : ZelObject {
        BeamWeaponParams Beam;
    };
    const auto look = New<Look>();
    look->Beam.SourceFx = look->Beam.TriggerFx = look->Beam.BurstActiveFx = "muzzle";
    const auto beam = New<DrawnBeam>(PartOf<const BeamWeaponParams>(look.Header(), look->Beam));
    const auto glows = [&](bool isFiring) {
        for (int i = 0; i < 3; ++i) {
            beam->Update({{0, 0, 0}, {5000, 0, 0}}, {.IsFiring = isFiring, .IsBurst = true}, 0.05f);
            stage.Frame(0.05f);
        }
        return FxManager::Inst().GetNumObjects() > 0;
    };
    EXPECT_TRUE(glows(true));
    EXPECT_FALSE(glows(false));
    EXPECT_TRUE(beam->IsSeen());
    beam->Dispose();
}

TEST(DrawnBeam, StartsInFrontOfItsGunButNotBehindItsTarget) {
    const FxStage stage(EffectTexts{});
    struct Look : ZelObject {
        BeamWeaponParams Beam;
    };
    const auto look = New<Look>();
    look->Beam.SourceOffset = 30;
    const auto beam = New<DrawnBeam>(PartOf<const BeamWeaponParams>(look.Header(), look->Beam));
    for (const auto& [target, begin] : {std::pair(100.f, 30.f), {20.f, 20.f}, {0.f, 0.f}}) {
        beam->Update({{0, 0, 0}, {target, 0, 0}}, {.IsFiring = true}, 0.05f);
        EXPECT_FLOAT_EQ(beam->GetLightPosition().x, begin) << target;
    }
    beam->Dispose();
}

}  // namespace qd
