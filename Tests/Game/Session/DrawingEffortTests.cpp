/*
 * Plays a minute of frames on several machines and checks which effort DrawingEffort ends with.
 * The current effort decides how long the next frame takes, so the test reacts to each decision of
 * Measure.
 */
#include "Game/Session/DrawingEffort.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {

using Effort = GfxQualitySettings::Effort;

// Each row is a machine, with the time that it takes for a frame at each effort.
TEST(DrawingEffort, GivesUpWhatHelpsAndNothingInVain) {
    const Ref<Window> window = OpenTestWindow(320, 240);
    const struct {
        const char* Name;
        float Full, PlainEdges, FewerPixels;  // seconds a frame
        Effort After;
    } ROWS[] = {
        {"a quick one", 1 / 60.f, 1 / 60.f, 1 / 60.f, Effort::FULL},
        {"smooth edges are too much", 1 / 40.f, 1 / 60.f, 1 / 60.f, Effort::PLAIN_EDGES},
        {"a weak chip", 1 / 20.f, 1 / 30.f, 1 / 45.f, Effort::FEWER_PIXELS},
        {"something else takes the time", 1 / 20.f, 1 / 20.f, 1 / 20.f, Effort::FULL},
    };
    GfxQualitySettings& quality = GfxQualitySettings::Inst();
    quality.TargetFramerate = 60;
    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const Ref<DrawingEffort> watch = New<DrawingEffort>();
        // The effort is the index here, so the times must follow the order of the Effort values.
        // On the last machine they are all equal: lowering the effort gains nothing, and it must
        // end at FULL.
        const float needs[] = {row.Full, row.PlainEdges, row.FewerPixels};
        for (float time = 0; time < 60;) {
            const float dt = needs[static_cast<size_t>(quality.GetEffort())];
            watch->Measure(dt);
            time += dt;
        }
        EXPECT_EQ(quality.GetEffort(), row.After);
    }
    // Puts the shared settings back, since they would otherwise carry over into other tests.
    quality.SetEffort(Effort::FULL);
    GfxQualitySettings::RecreateSingleton();
}

}  // namespace qd
