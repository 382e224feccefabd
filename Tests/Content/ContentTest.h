/*
 * Gives content tests a temporary folder of their own, with helpers that write and read files by
 * names relative to it. The process id in its name keeps runs side by side apart.
 */
#pragma once
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

namespace fs = std::filesystem;

// Gives each test its own folder, and deletes it afterwards.
struct ContentTest : testing::Test {
    ContentTest() { MainThread::SetHere(); }

    ~ContentTest() override { fs::remove_all(mFolder); }

    std::string In(const std::string& name) const { return mFolder + "/" + name; }

    void Put(const std::string& name, const std::string& text) const { EXPECT_TRUE(WriteFile(In(name), text)); }

    // A file that can't be read gives the text "nothing", not an empty one.
    std::string Got(const std::string& name) const {
        std::string bytes;
        return ReadFile(In(name), bytes) ? bytes : "nothing";
    }

    const std::string mFolder = testing::TempDir() + "contentbuild" + std::to_string(getpid());
};

}  // namespace qd
