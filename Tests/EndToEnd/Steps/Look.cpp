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
        // the width of the menu's buttons depends on their texts
        if (auto* menu = display.GetInSubtree<ContextMenuController>()) menu->UpdateContextMenu();
    }
    game.RunFrames(60);
    game.Picture(name);
    std::cout << UnreadableTexts(display) << TextsOutOfScreen(display) << UnreadableNames(display);
    for (const auto& [key, text] : texts) Context::Root().SetItem("s." + key, text);
}

// Saves a small picture for the pages in `Docs`.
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
    // replaces codes such as "&#91;" by their characters
    for (size_t at = 0; (at = texts.find("&#", at)) != std::string::npos; ++at) {
        const size_t end = texts.find(';', at);
        int sign = 0;
        if (FromText(std::string_view(texts).substr(at + 2, end - at - 2), sign))
            texts.replace(at, end - at + 1, 1, static_cast<char>(sign));
    }
    return texts.find(text) != std::string::npos;
}

void AwaitText(GameRun& game, std::string_view text) {
    EXPECT_TRUE(game.RunUntil([&] { return Reads(text); }, 10)) << "no text contains " << text << "; the screen shows\n"
                                                                << GameRun::Texts();
}

void AwaitNoText(GameRun& game, std::string_view text) {
    EXPECT_TRUE(game.RunUntil([&] { return !Reads(text); }, 5)) << text << " can be read";
}

const PlayedStep LOOK_ROWS[] = {
    {"picture NAME…", "saves build/pictures/NAME.png and prints which texts are cut or too small", TakePicture},
    {"photo NAME…", "saves Docs/Pictures/NAME.jpg for the README", TakePhoto},
    {"film NAME…", "saves 8 pictures, a tenth of a second apart",
        [](GameRun& game, const std::string& name) { game.Film(name, 8); }},
    {"size WIDTH HEIGHT", "resizes the window",
        [](GameRun& game, int width, int height) { Screen::SetSize(width, height), game.RunFrames(20); }},
    {"texts", "prints the texts on the screen, the log, and errors that would be reported",
        [](GameRun& game) { std::cout << GameRun::Texts() << game.Log.Lines() << game.Log.Reports(); }},
    {"lengthen", "makes all texts as long as in other languages", [](GameRun&) { LengthenTexts(); }},
    {"reads TEXT…", "fails unless the screen shows that text within 10 seconds", AwaitText},
    {"lacks TEXT…", "fails if the screen still shows that text after 5 seconds", AwaitNoText},
    {"ids", "prints the ids by which scripts name parts of the interface",
        [](GameRun& game) { ScriptIDRegistry::Inst().LogRegisteredObjects(), std::cout << game.Log.Lines(); }},
    {"sounds", "prints the sounds that have begun since the last `sounds`",
        [](PlayedSteps& steps) { std::cout << steps.TakeHeard(); }},
    {"frame-times", "prints how long 200 frames work, with the graphics driver's part unless `--look` is seldom",
        [](GameRun& game) { game.RunFrames(200); }},
    {"slow-frames MINUTES", "prints the longest frames of view changes, of dialogs and of so many minutes of play",
        TellLongestFrames},
};

}  // namespace

const StepTable LOOK_STEPS = {"Looking and checking", LOOK_ROWS};

}  // namespace qd
