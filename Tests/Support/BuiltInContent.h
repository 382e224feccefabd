/*
 * Writes the given files to a temporary folder, points the assets there and starts a fresh data
 * manager; the destructor undoes this. The folder's name depends only on the process, so two such
 * objects mustn't exist at once. Tests call Load to have their requests answered.
 */
#pragma once
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Workers.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// Gives a test its own files to load, a data manager and a configuration.
class BuiltInContent {
public:
    explicit BuiltInContent(const std::vector<std::pair<std::string, std::string>>& files) {
        MainThread::SetHere();
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        for (const auto& [name, bytes] : files) EXPECT_TRUE(WriteFile(mFolder + "/" + name, bytes));
        Assets::SetFolder(mFolder);
        DataManager::Inst().Init("Content");
    }
    ~BuiltInContent() {
        Assets::SetFolder("");
        std::filesystem::remove_all(mFolder);
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
    }
    BuiltInContent(const BuiltInContent&) = delete;

    // Runs frames until all requests are answered.
    static void Load() {
        // Runs at least one frame, even if nothing is pending, and at most ten, so that a request
        // without an answer can't hang the test. Several may be needed, since an answer can lead
        // to new requests.
        for (int frame = 0; frame < 10 && (frame == 0 || DataManager::Inst().PendingCount()); ++frame) {
            DataManager::Inst().Update();
            Workers::Finish();
            MainThread::RunPosted();
            EndFrame();
        }
    }
private:
    const std::string mFolder = testing::TempDir() + "content" + std::to_string(getpid());
};

}  // namespace qd
