#include "Game/UIControllers/ContextMenu/ContextMenuController.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Base/Files.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Images/Jpeg.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Tests/EndToEnd/LongestFrames.h"
#include "Tests/EndToEnd/Steps/Step.h"
#include "Tests/Support/LongTexts.h"
#include "Tests/Support/UnreadableNames.h"
#include <iostream>

namespace qd {
namespace {

void TakePicture(GameRun& game, const std::string& name) {
    std::map<std::string, std::string> texts;
    SceneObject& display = InterfaceRoot::All().front()->Object();
    if (std::getenv("LONG")) {
        texts = LengthenTexts();
        // the menu places its buttons by their words
        if (auto* menu = display.GetBelow<ContextMenuController>()) menu->UpdateContextMenu();
    }
    game.RunFrames(60);
    game.Picture(name);
    std::cout << UnreadableTexts(display) << TextsOutOfScreen(display) << UnreadableNames(display);
    for (const auto& [key, text] : texts) Context::Root().SetItem("s." + key, text);
}

// For pages that people read, so it has to be small.
void TakePhoto(GameRun& game, const std::string& name) {
    constexpr int QUALITY = 78;
    TakePicture(game, name);
    std::string file, problem;
    Image picture;
    EXPECT_TRUE(ReadFile("build/pictures/" + name + ".png", file, &problem) && ReadImage(file, picture, &problem)
        && WriteFile("Docs/Pictures/" + name + ".jpg", WriteJpeg(picture, QUALITY), &problem))
        << problem;
}

bool Reads(std::string_view text) {
    std::string texts = GameRun::Texts();
    for (size_t at = 0; (at = texts.find("&#", at)) != std::string::npos; ++at) {  // signs that labels don't interpret
        const size_t end = texts.find(';', at);
        int sign = 0;
        if (FromText(std::string_view(texts).substr(at + 2, end - at - 2), sign))
            texts.replace(at, end - at + 1, 1, static_cast<char>(sign));
    }
    return texts.find(text) != std::string::npos;
}

void AwaitText(GameRun& game, std::string_view text) {
    EXPECT_TRUE(game.RunUntil([&] { return Reads(text); }, 10)) << "nobody reads " << text << " among\n"
                                                                << GameRun::Texts();
}

void AwaitNoText(GameRun& game, std::string_view text) {
    EXPECT_TRUE(game.RunUntil([&] { return !Reads(text); }, 5)) << text << " can be read";
}

const PlayedStep LOOK_ROWS[] = {
    {"picture NAME…", "in build/pictures; says which texts are cut or too small", TakePicture},
    {"photo NAME…", "in Docs/Pictures, for the README", TakePhoto},
    {"film NAME…", "8 pictures, a tenth of a second apart",
        [](GameRun& game, const std::string& name) { game.Film(name, 8); }},
    {"size WIDTH HEIGHT", "of the window",
        [](GameRun& game, int width, int height) { Screen::SetSize(width, height), game.RunFrames(20); }},
    {"texts", "that can be read, the log, and errors that would be reported",
        [](GameRun& game) { std::cout << GameRun::Texts() << game.Log.Lines() << game.Log.Reports(); }},
    {"lengthen", "all texts, as in a language of long words", [](GameRun&) { LengthenTexts(); }},
    {"reads TEXT…", "the player does, soon", AwaitText},
    {"lacks TEXT…", "the player doesn't read it, or soon no more", AwaitNoText},
    {"ids", "by which scripts know parts of the interface",
        [](GameRun& game) { ScriptIDRegistry::Inst().LogRegisteredObjects(), std::cout << game.Log.Lines(); }},
    {"sounds", "that have begun since the last time", [](PlayedSteps& steps) { std::cout << steps.TakeHeard(); }},
    {"pace", "how long 200 frames work, with the driver's part unless drawing seldom",
        [](GameRun& game) { game.RunFrames(200); }},
    {"pauses MINUTES", "a table of the longest frames: of changes of view, dialogs, so many minutes of play",
        TellLongestFrames},
};

}  // namespace

const StepTable LOOK_STEPS = {"To see and hear", LOOK_ROWS};

}  // namespace qd
