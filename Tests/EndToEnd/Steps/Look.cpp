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

// Replaces codes such as "&#91;" by their characters.
std::string Decoded(std::string texts) {
    for (size_t at = 0; (at = texts.find("&#", at)) != std::string::npos; ++at) {
        const size_t end = texts.find(';', at);
        int sign = 0;
        if (FromText(std::string_view(texts).substr(at + 2, end - at - 2), sign))
            texts.replace(at, end - at + 1, 1, static_cast<char>(sign));
    }
    return texts;
}

std::string ReadTexts() { return Decoded(GameRun::Texts()); }

// Only finds whole words: "15 Ore" doesn't have "5 Ore".
bool HasWords(std::string_view texts, std::string_view words) {
    const auto isInWord = [&](size_t at) {
        return at && at < texts.size() && std::isalnum(texts[at - 1]) && std::isalnum(texts[at]);
    };
    for (size_t at = 0; (at = texts.find(words, at)) != texts.npos; ++at)
        if (!isInWord(at) && !isInWord(at + words.size())) return true;
    return false;
}

void AwaitWords(GameRun& game, std::string_view words) {
    EXPECT_TRUE(game.RunUntil([&] { return HasWords(ReadTexts(), words); }, 10))
        << "no text contains " << words << "; the screen shows\n"
        << GameRun::Texts();
}

void AwaitNewWords(PlayedSteps& steps, std::string_view words) {
    EXPECT_FALSE(HasWords(Decoded(steps.TextsBefore), words))
        << "the screen showed " << words << " before; `still` checks that a text stays";
    AwaitWords(steps, words);
}

constexpr double EFFECT = 1;  // seconds until a step has changed the screen

void CheckOldWords(PlayedSteps& steps, std::string_view words) {
    EXPECT_TRUE(HasWords(Decoded(steps.TextsBefore), words))
        << "the screen didn't show " << words << " before; use `reads`";
    steps.Game().Wait(EFFECT);
    EXPECT_TRUE(HasWords(ReadTexts(), words)) << words << " is gone; the screen shows\n" << GameRun::Texts();
}

void AwaitNoText(PlayedSteps& steps, std::string_view text) {
    std::string& before = steps.TextsBefore = Decoded(steps.TextsBefore);
    const auto isGone = [&] { return ReadTexts().find(text) == std::string::npos; };
    const bool wasThere = before.find(text) != before.npos || !isGone();
    if (!wasThere) steps.Game().Wait(EFFECT);
    EXPECT_TRUE(wasThere ? steps.Game().RunUntil(isGone, 5) : isGone()) << text << " can be read";
    for (size_t at = 0; (at = before.find(text)) != before.npos;) before.erase(at, text.size());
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
    {"reads TEXT…", "fails unless the last press or other event brings these words within 10 seconds", AwaitNewWords},
    {"still TEXT…", "fails unless the screen showed these words before that event, and still does", CheckOldWords},
    {"lacks TEXT…", "fails if the screen shows that text after a second, or after 5 if it was there before",
        AwaitNoText},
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
