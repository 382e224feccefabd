#include "Platform/Device/Application.h"
#include "Platform/Device/Device.h"
#include <cstdlib>
#include <gtest/gtest.h>

namespace qd {

TEST(Device, TellsWhatThisMachineIs) {
    EXPECT_NE(Device::OperatingSystem().find("Linux"), std::string::npos);
    EXPECT_FALSE(Device::Processor().empty());
    EXPECT_GE(Device::ProcessorCount(), 1);
    EXPECT_GT(Device::MemoryMegabytes(), 256);
    EXPECT_GE(Device::BatteryLevel(), 0);
    EXPECT_LE(Device::BatteryLevel(), 1);
    for (const auto& [locale, language] : {std::pair{"tr_TR.UTF-8", "Turkish"}, {"C.UTF-8", "Unknown"},
             {"zh_CN.UTF-8", "Chinese"}, {"zh_TW.UTF-8", "ChineseTraditional"}}) {
        setenv("LC_ALL", locale, 1);
        EXPECT_EQ(Device::Language(), language) << locale;
    }
    unsetenv("LC_ALL");
}

TEST(Application, OpensOnlyWhatIsForABrowser) {
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "javascript:alert(1)", "--help", ""})
        EXPECT_FALSE(Application::OpenUrl(address)) << address;
}

}  // namespace qd
