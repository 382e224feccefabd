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
    setenv("LC_ALL", "tr_TR.UTF-8", 1);
    EXPECT_EQ(Device::Language(), "Turkish");
    setenv("LC_ALL", "C.UTF-8", 1);
    EXPECT_EQ(Device::Language(), "Unknown");
    unsetenv("LC_ALL");
}

TEST(Application, OpensOnlyWhatIsForABrowser) {
    for (const char* address : {"file:///etc/passwd", "/bin/sh", "javascript:alert(1)", "--help", ""})
        EXPECT_FALSE(Application::OpenUrl(address)) << address;
}

}  // namespace qd
