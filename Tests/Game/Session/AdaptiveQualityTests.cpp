/*
 * Simulates a minute on several machines and checks which level of detail AdaptiveQuality settles
 * on. Each measured frame time depends on the current level, so a change made by Measure affects
 * the next frames.
 */
#include "Game/Session/AdaptiveQuality.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {

using Detail = GfxQualitySettings::Detail;

// Each row is a machine. It says how long a frame takes at each level of quality.
TEST(AdaptiveQuality, LowersOnlyWhatMakesTheGameFaster) {
    const Ref<Window> window = OpenTestWindow(320, 240);
    const struct {
        const char* Name;
        float Full, PlainEdges, FewerPixels;  // seconds per frame
        Detail After;
    } ROWS[] = {
        {"a fast device", 1 / 60.f, 1 / 60.f, 1 / 60.f, Detail::FULL},
        {"smooth edges take too much time", 1 / 40.f, 1 / 60.f, 1 / 60.f, Detail::PLAIN_EDGES},
        {"a weak graphics chip", 1 / 20.f, 1 / 30.f, 1 / 45.f, Detail::FEWER_PIXELS},
        {"something else takes the time", 1 / 20.f, 1 / 20.f, 1 / 20.f, Detail::FULL},
    };
    GfxQualitySettings& quality = GfxQualitySettings::Inst();
    quality.TargetFramerate = 60;
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const Ref<AdaptiveQuality> watch = New<AdaptiveQuality>();
        // The level serves as the index, so the order must be that of the Detail values. The weak
        // chip goes from 20 to 30 to 45 frames per second and stays at the lowest level.
        const float needs[] = {row.Full, row.PlainEdges, row.FewerPixels};
        for (float time = 0; time < 60;) {
            const float dt = needs[static_cast<size_t>(quality.GetDetail())];
            watch->Measure(dt);
            time += dt;
        }
        EXPECT_EQ(quality.GetDetail(), row.After);
    }
    // The settings are shared by the whole process, so later tests must not inherit a lowered
    // level.
    quality.SetDetail(Detail::FULL);
    GfxQualitySettings::RecreateSingleton();
}

}  // namespace qd
