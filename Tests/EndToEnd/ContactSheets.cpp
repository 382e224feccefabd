/*
 * Gathers pictures of the game's screens, halves them and tiles them with their names onto
 * numbered JPEG sheets in build/pictures. Pictures saved by an earlier run are read first and
 * freshly drawn samples are added behind them, so the sheets follow that order. Both sources
 * deliver the same pair of name and halved picture, so the drawing step need not know where one
 * came from. Each stage is local to its function, so the one for samples is gone before the one
 * for sheets is made.
 */
#include "Platform/Base/Files.h"
#include "Platform/Images/Jpeg.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/DialogStage.h"
#include <filesystem>

namespace qd {
namespace {

struct SeenScreen {
    std::string Name;
    Image Picture;
};

// Returns the picture in half of its size.
Image Smaller(const Image& picture) { return WithMipMaps(picture, 2).back(); }

// Reads the pictures that `./play` has saved in build/pictures, in the order of `Screens.txt`.
std::vector<SeenScreen> ReadPlayed() {
    std::vector<SeenScreen> screens;
    std::string list, problem;
    EXPECT_TRUE(ReadFile("Tests/EndToEnd/Screens.txt", list, &problem)) << problem;
    for (const std::string_view line : Split(list, '\n'))
        for (const std::string_view step : Split(line.starts_with('#') ? "" : line, ';')) {
            constexpr std::string_view PICTURE = "picture ";
            const size_t at = step.find(PICTURE);
            // A step after a semicolon keeps its leading space, so the word may start at 0 or 1:
            // "building 34; picture menu" gives 1 and the name "menu". Without the word, the
            // result is npos, which is also above 1.
            if (at > 1) continue;
            const std::string name(step.substr(at + PICTURE.size()));
            std::string file;
            Image picture;
            if (ReadFile("build/pictures/" + name + ".png", file, &problem) && ReadImage(file, picture, &problem))
                screens.push_back({name, Smaller(picture)});
            else ADD_FAILURE() << problem;
        }
    return screens;
}

// Shows all templates that have a sample, as `client --show` does.
std::vector<SeenScreen> ShowSamples() {
    const std::string content = Paths::Program() + "/Content/", END = ".sample.json";
    std::vector<std::string> paths;
    for (const auto& file : std::filesystem::recursive_directory_iterator(content))
        if (const std::string path = file.path().lexically_relative(content).generic_string(); path.ends_with(END))
            paths.push_back(path.substr(0, path.size() - END.size()));
    // The directory iterator promises no order; sorting keeps the samples in the same order from
    // run to run.
    std::ranges::sort(paths);
    std::vector<SeenScreen> screens;
    DialogStage stage(1280, 800);
    for (const std::string& path : paths) {
        SceneObject& shown = stage.Show(path);
        stage.Frames(30);
        stage.Draw();
        // Without a slash, rfind gives npos and npos + 1 wraps to 0, so the whole path becomes the
        // name.
        screens.push_back({std::string(path.substr(path.rfind('/') + 1)), Smaller(Screen::ReadPixels())});
        shown.DestroyNow();
    }
    return screens;
}

void DrawSheets(const std::vector<SeenScreen>& screens) {
    constexpr int COLUMNS = 4, ROWS = 5, WIDTH = 480, HEIGHT = 300, GAP = 12, NAME = 32;  // pixels
    constexpr int SHEET_WIDTH = COLUMNS * (WIDTH + GAP) + GAP, SHEET_HEIGHT = ROWS * (HEIGHT + NAME + GAP) + GAP;
    DialogStage stage(SHEET_WIDTH, SHEET_HEIGHT);
    const float unit = InterfaceRoot::CurrentUnitsPerPixel();
    // Takes the centre of a part in pixels from the top left corner and turns it into units from
    // the middle, with y upwards: on a sheet of 1980 by 1732 pixels, (0, 0) becomes (-990, 866)
    // times unit.
    const auto add = [&](SceneObject& parent, float x, float y, float width, float height) -> SceneObject& {
        return stage.Stage.Add("Part", Vector2(x - SHEET_WIDTH / 2.0f, SHEET_HEIGHT / 2.0f - y) * unit,
            Vector2(width, height) * unit, &parent);
    };
    for (size_t first = 0, sheet = 1; first < screens.size(); first += COLUMNS * ROWS, ++sheet) {
        SceneObject& all = *New<SceneObject>("Sheet", stage.Stage.Root.Get());
        for (size_t i = first; i < std::min(screens.size(), first + COLUMNS * ROWS); ++i) {
            // The seventh picture of a sheet has i - first = 6, so column 2 and row 1: x = 12 +
            // 240 + 2 * 492 = 1236 and y = 12 + 150 + 344 = 506.
            const float x = GAP + WIDTH / 2.0f + static_cast<float>((i - first) % COLUMNS * (WIDTH + GAP)),
                        y = GAP + HEIGHT / 2.0f + static_cast<float>((i - first) / COLUMNS * (HEIGHT + NAME + GAP));
            auto& picture = add(all, x, y, WIDTH, HEIGHT).Add<TextureWidget>();
            picture.Resize(Vector2(WIDTH, HEIGHT) * unit);
            picture.SetTexture(New<PixelTexture>(screens[i].Picture));
            const std::string look = fmt::format(R"({{"label": {{"FontSize": {}}}}})", static_cast<int>(20 * unit));
            SceneObject& place = add(all, x, y + (HEIGHT + NAME) / 2.0f, WIDTH, NAME);
            Label& name = *stage.Stage.Load(look, &place).Get<Label>();
            name.Resize(Vector2(WIDTH, NAME) * unit);
            name.SetText(screens[i].Name);
        }
        stage.Draw();
        std::string problem;
        EXPECT_TRUE(
            WriteFile(fmt::format("build/pictures/sheet-{}.jpg", sheet), WriteJpeg(Screen::ReadPixels(), 88), &problem))
            << problem;
        // Otherwise, this sheet would still be there when the next one is drawn.
        all.DestroyNow();
    }
}

}  // namespace

// Only runs for `./play --sheets`.
TEST(Sheets, ShowAllScreens) {
    if (!std::getenv("SHEETS")) GTEST_SKIP() << "only ./play --sheets draws all screens";
    std::vector<SeenScreen> screens = ReadPlayed();
    std::ranges::move(ShowSamples(), std::back_inserter(screens));
    DrawSheets(screens);
}

}  // namespace qd
