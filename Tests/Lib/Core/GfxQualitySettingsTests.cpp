/*
 * Checks how display quality is derived from a device profile and a battery mode, and how it is
 * applied to the window. The first test is a table that compares what Quality::Of() returns; the
 * second goes through the GfxQualitySettings singleton and reads the effect from Screen and
 * Application.
 */
#include "Lib/Core/GfxQualitySettings.h"
#include "Platform/Device/Application.h"
#include "Platform/Graphics/Screen.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {

using Quality = GfxQuality;
constexpr auto FAST = Quality::BatteryMode::MaximizePerformance, SAVING = Quality::BatteryMode::MaximizeBatteryLife;

TEST(QualitySettings, DependOnDeviceModelDensityAndResolution) {
    using enum Quality::Platform;
    using enum Quality::Level;

    // A profile holds name, density, width and height. Without a known model, TabletHigh needs a
    // density above 250 and more than 1,600,000 pixels: 1600 * 1000 is not enough, 1600 * 1001 is.
    // Known models are matched in upper or lower case.
    const struct {
        const char* Name;
        DeviceProfile Device;
        Quality::BatteryMode Mode;
        Quality::Platform Platform;
        // Falls in steps with the height: 1 below 1200, then 0.9, 0.8 from 1400 and 0.7 from 1600.
        // Saving the battery multiplies it by 0.9 on TabletLow, so 0.7 becomes 0.63, and by 0.8 on
        // TabletHigh.
        float Resolution;
        int Rate, Sync;
        // For the dense rows Font is density / 200 * Resolution, as in 480 / 200 * 0.7 = 1.68, and
        // Backdrop is 160 / density but at least 0.5.
        float Font, Backdrop;
        int Post;
        Quality::Level Effects;
        // The diagonal decides: 7.5 inches or more make a tablet. A density of 0 allows no such
        // division, and the device counts as mobile.
        proto::DeviceTypes Kind;
    } ROWS[] = {
        // clang-format off
        {"this desktop", DESKTOP_WINDOW, FAST, TabletHigh, 1, 60, 1, 1, 1, 2, Medium, proto::DeviceTypes::Tablet},
        {"and its battery", DESKTOP_WINDOW, SAVING, TabletHigh, 0.8f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"a dense phone", {"?", 480, 1080, 1920}, FAST, TabletHigh, 0.7f, 30, 2, 1.68f, 0.5f, 0, Medium, proto::DeviceTypes::Mobile},
        {"250 is not dense yet", {"?", 250, 1080, 1920}, FAST, TabletLow, 0.7f, 30, 2, 0.875f, 0.64f, 0, Low, proto::DeviceTypes::Tablet},
        {"few pixels", {"?", 251, 1600, 1000}, FAST, TabletLow, 1, 30, 2, 1.255f, 160 / 251.0f, 0, Low, proto::DeviceTypes::Tablet},
        {"one more", {"?", 251, 1600, 1001}, FAST, TabletHigh, 1, 30, 2, 1.255f, 160 / 251.0f, 0, Medium, proto::DeviceTypes::Tablet},
        {"below 1200 lines", {"?", 200, 1000, 1199}, FAST, TabletLow, 1, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"1200", {"?", 200, 1000, 1200}, FAST, TabletLow, 0.9f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"1400", {"?", 200, 1000, 1400}, FAST, TabletLow, 0.8f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"1600", {"?", 200, 1000, 1600}, FAST, TabletLow, 0.7f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"1600, saving", {"?", 200, 1000, 1600}, SAVING, TabletLow, 0.63f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"7.4 inches", {"?", 100, 740, 0}, FAST, TabletLow, 1, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Mobile},
        {"7.5 inches", {"?", 100, 750, 0}, FAST, TabletLow, 1, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"unknown density", {"?", 0, 2000, 1000}, FAST, TabletLow, 1, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Mobile},
        {"a known model", {"SAMSUNG sm-g920f", 160, 1000, 800}, FAST, TabletHigh, 0.8f, 60, 1, 1, 1, 2, Medium, proto::DeviceTypes::Tablet},
        {"and its battery", {"samsung SM-G920F", 160, 1000, 800}, SAVING, TabletHigh, 0.64f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        {"a name with a comma", {"iPad3,2", 160, 2048, 1536}, FAST, TabletLow, 0.75f, 30, 2, 1, 1, 0, Low, proto::DeviceTypes::Tablet},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        const Quality quality = Quality::Of(row.Device, row.Mode);
        EXPECT_EQ(quality.CurrentPlatform, row.Platform);
        EXPECT_FLOAT_EQ(quality.ScreenResolutionMultiplier, row.Resolution);
        EXPECT_EQ(quality.TargetFramerate, row.Rate);
        EXPECT_EQ(quality.SyncCount, row.Sync);
        EXPECT_FLOAT_EQ(quality.FontSizeMultiplier, row.Font);
        EXPECT_FLOAT_EQ(quality.BackdropSizeMultiplier, row.Backdrop);
        EXPECT_EQ(quality.PostprocessingDivider, row.Post);
        EXPECT_EQ(quality.FxEvents, row.Effects);
        EXPECT_EQ(quality.CurrentDevice, row.Kind);
    }
}

TEST(QualitySettings, RepeatedChangesUseTheRealSizeOfTheScreen) {
    const Ref<Window> window = OpenTestWindow(1600, 1200);
    Device::SetProfile(SHARP_TABLET);
    GfxQualitySettings& settings = GfxQualitySettings::Inst();

    // The scale is 0.9, and 0.9 * 0.8 = 0.72 when saving. The repeated step must change nothing;
    // taking the already reduced width as the base would give 1152 * 0.72 = 829.
    const struct {
        Quality::BatteryMode Mode;
        int Width, Height;
    } STEPS[] = {{FAST, 1440, 1080}, {SAVING, 1152, 863}, {SAVING, 1152, 863}, {FAST, 1440, 1080}};

    for (const auto& step : STEPS) {
        settings.UpdateBatteryMode(step.Mode);
        EXPECT_EQ(Screen::Width(), step.Width);
        EXPECT_EQ(Screen::Height(), step.Height);
        EXPECT_EQ(Application::FramesPerSecond(), 30);
    }
    // Screen, device profile and settings are shared by the whole process, so they are put back
    // for the tests that follow.
    Device::SetProfile(PLAIN_TABLET);
    Screen::SetScale(1);
    EXPECT_EQ(Screen::Width(), 1600);
    GfxQualitySettings::RecreateSingleton();
}

}  // namespace qd
