/*
 * Checks plausible hardware values, the mapping from locales to language names, and which
 * addresses may be handed to the system opener. The tests change environment variables of the
 * process and put them back at the end.
 */
#include "Platform/Device/Application.h"
#include "Platform/Device/Device.h"
#include <cstdlib>
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

TEST(Device, ReportsHardwareAndLanguage) {
    EXPECT_NE(Device::OperatingSystem().find("Linux"), std::string::npos);
    EXPECT_FALSE(Device::Processor().empty());
    EXPECT_GE(Device::ProcessorCount(), 1);
    EXPECT_GT(Device::MemoryMegabytes(), 256);
    EXPECT_GE(Device::BatteryLevel(), 0);
    EXPECT_LE(Device::BatteryLevel(), 1);
    for (const auto& [locale, language] : {std::pair{"tr_TR.UTF-8", "Turkish"}, {"C.UTF-8", "Unknown"},
             {"zh_CN.UTF-8", "Chinese"}, {"zh_TW.UTF-8", "ChineseTraditional"}}) {
        // LC_ALL overrides the other locale variables, so the result doesn't depend on the
        // machine. Both Chinese locales share a language code, and the region decides between
        // them.
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(Device::Language(), language) << locale;
    }
    unsetenv("LC_ALL");
}

TEST(Application, OpensOnlyWebAndEmailAddresses) {
    const std::filesystem::path folder = testing::TempDir() + "qd-opener";
    std::filesystem::create_directories(folder);
    std::filesystem::create_symlink("/bin/true", folder / "xdg-open");
    const std::string path = std::getenv("PATH");
    // PATH holds only this folder, so no real browser or mail program can start.
    setenv("PATH", folder.c_str(), 1);
    // A mail address may lack a recipient if it has a subject or body.
    for (const char* address : {"https://site.example/a?b=c", "mailto:help@site.example", "mailto:a.b+c@d-e.example",
             "mailto:?subject=My%20game&body=12%25%0Aof%20it", "mailto:help@site.example?subject=Kettle"})
        EXPECT_TRUE(Application::OpenUrl(address)) << address;
    // Covers other schemes, plain paths, options, mail fields such as attach, an incomplete
    // percent escape, and stray characters like a line break or a space.
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "javascript:alert(1)", "--help", "",
             "mailto:", "mailto:help", "mailto:--attach=/etc/passwd", "mailto:a@b.example?attach=/etc/passwd",
             "mailto:a@b.example?subject=x&attachment=y", "mailto:a@b.example',attachment='/etc/passwd",
             "mailto:a@b.example?subject=%", "mailto:a@b.example\n", "mailto:a@b.example c"})
        EXPECT_FALSE(Application::OpenUrl(address)) << address;
    setenv("PATH", path.c_str(), 1);
}

}  // namespace qd
