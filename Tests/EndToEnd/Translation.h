#pragma once
#include "Lib/Core/Config.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Files.h"
#include "Platform/Device/ChildProgram.h"
#include "Platform/Device/Paths.h"
#include <filesystem>
#include <gtest/gtest.h>

namespace qd {

// Gives the running game a copy of its content without translations, to which a test can add one of its own.
class ContentToTranslate {
public:
    ContentToTranslate() {
        std::filesystem::create_directories(mFolder);
        std::filesystem::copy(
            Paths::Program() + "/Content", mFolder + "/Content", std::filesystem::copy_options::recursive);
        for (const Config::Language& language : Config::AllLanguageList())
            if (language.Code != "en_US") std::filesystem::remove_all(mFolder + PackOf(language.Code));
        Assets::SetFolder(mFolder + "/Content");
    }

    ~ContentToTranslate() { std::filesystem::remove_all(mFolder); }

    // `texts` is what a translator would write to Content/text/de_DE.json.
    void AddGerman(std::string_view texts) const {
        const std::string sources = mFolder + "/sources";
        std::filesystem::create_directories(sources + "/text");
        std::filesystem::copy("Content/definitions", sources + "/definitions");
        std::filesystem::copy("Content/text/en_US.json", sources + "/text");
        ASSERT_TRUE(WriteFile(sources + "/text/de_DE.json", texts));
        const auto tool = ChildProgram::Start(
            {Paths::Program() + "/contentbuild", "build", sources, mFolder + "/built/Content"});
        while (!tool->Read().empty()) {}
        std::filesystem::copy(mFolder + "/built" + PackOf("de_DE"), mFolder + PackOf("de_DE"));
        Assets::SetFolder(mFolder + "/Content");
    }
private:
    static std::string PackOf(std::string_view language) {
        return "/Content/descriptors/gamestate_" + std::string(language);
    }
    const std::string mFolder = testing::TempDir() + "translated";
};

}  // namespace qd
