#pragma once
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Lib/Core/Data/DataManager.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Device/Paths.h"

namespace qd {

// Loads the game's own content for a test, as the build has made it.
struct GameContent {
    GameContent() {
        MainThread::SetHere();
        Start();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Assets::SetFolder(Paths::Program() + "/Content");
        DataManager::Inst().Init("Content");
    }
    ~GameContent() {
        Assets::SetFolder("");
        Start();
    }
    static void Start() {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        AtlasManifestLoader::RecreateSingleton();
    }
};

}  // namespace qd
