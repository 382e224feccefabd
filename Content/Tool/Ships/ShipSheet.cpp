/*
 * Draws built ships for three uses: a sheet for looking at them, the loading screen's picture and
 * the icons. In each case a `LoadedShip` is shown by a `ShipRenderer`, the world runs a frame, and
 * then the picture is read. The window must be open and the assets' folder set before a ship is
 * loaded. Icons are drawn one after another and then encoded and written in parallel. A file of
 * marks beside the built folder lets a later build skip ships that haven't changed.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/Ships/ShipRenderer.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Scene/World.h"
#include <atomic>
#include <filesystem>
#include <mutex>

namespace qd {

using ships::ShipRenderer;

namespace {

// The size of one ship's cell on a sheet of several ships. `DrawLoadingScreen` has a `WIDTH` and
// `HEIGHT` of its own, which hide these.
constexpr int WIDTH = 480, HEIGHT = 400, COLUMNS = 4;
constexpr std::string_view VOYAGE = "UIAssets/Textures/Loading/ships.png";
// `FindBuilt` looks for these classes in this order, so it also sets the order on the sheet. A
// ship of another class isn't found.
constexpr const char* CLASSES[] = {
    "corvette", "frigate", "cutter", "destroyer", "cruiser", "battleship", "carrier", "flagship"};

struct Faction {
    const char* Name;
    Color32 Flame;
};

// A ship belongs to the faction with which its name begins.
constexpr Faction FACTIONS[] = {{"rebel", {255, 140, 46}}, {"ivra", {64, 217, 255}}, {"alien", {140, 255, 64}}};

std::vector<Dummy> ReadDummies(const std::string& file) {
    std::string text;
    Json json;
    std::vector<Dummy> dummies;
    Reading reading;
    // The path through the JSON follows the record that the ship's job writes to
    // "params.template". If the file can't be read or parsed, the list stays empty and the ship is
    // drawn without flames.
    if (ReadFile(file, text) && ParseJson(text, json)) ReadValue(dummies, json["components"][0]["Dummies"], reading);
    return dummies;
}

struct LoadedShip {
    // `skin` includes its underscore, such as "_red". The distant model is loaded in normal paint
    // whatever the skin. Throws if the hull or the distant model is missing.
    LoadedShip(const std::string& builtFolder, const std::string& name, const std::string& skin = {}) {
        const std::string path = "GameAssets/Ship/" + name + "/";
        Hull = ships::LoadHull(ships::FilesOf(builtFolder, path + "hull" + skin));
        Far = Assets::LoadNow(path + "far.glb", MODEL_KIND);
        if (!Hull || !Far) throw std::runtime_error(name + " has no model");
        Dummies = ReadDummies(builtFolder + "/" + path + "params.template");
        // The result is used unchecked, so the name must begin with a name in `FACTIONS`. The
        // names from `FindBuilt` and in the loading screen's table do.
        Flame = std::ranges::find_if(FACTIONS, [&](const Faction& faction) {
            return name.starts_with(faction.Name);
        })->Flame;
    }

    const SceneObject& Model() const { return static_cast<const SceneObject&>(*Hull); }

    const SceneObject& Small() const { return static_cast<const SceneObject&>(*Far); }

    Ref<ZelObject> Hull, Far;
    std::vector<Dummy> Dummies;
    Color32 Flame;
};

// Returns the paints in which a ship's hull was built: "" is the normal one, "_red" a red one.
std::vector<std::string> FindSkins(const std::string& builtFolder, const std::string& name) {
    constexpr std::string_view HULL = "hull";
    std::vector<std::string> skins;
    // The folder must exist. `FindBuilt` ensures this, as it returns just ships with a
    // "params.template" in their folder.
    for (const auto& entry : std::filesystem::directory_iterator(builtFolder + "/GameAssets/Ship/" + name)) {
        const std::string file = entry.path().stem().string();
        if (entry.path().extension() != ".glb") continue;
        // a ship that consists of several pieces has a file "body", not "hull"
        if (file == "body") skins.emplace_back();
        // "hull" gives "" and "hull_red" gives "_red". Other models, such as "far", "front" and
        // "back", add nothing.
        if (file.starts_with(HULL)) skins.push_back(file.substr(HULL.size()));
    }
    std::ranges::sort(skins);
    return skins;
}

// Each word is the beginning of a name: "rebel_c" selects the rebels' corvette, cutter, cruiser
// and carrier, as far as they are built. Without words, all built ships are returned.
std::vector<std::string> FindBuilt(const std::string& builtFolder, const std::vector<std::string>& names) {
    std::vector<std::string> found;
    for (const Faction& faction : FACTIONS)
        for (const char* kind : CLASSES) {
            const std::string name = std::string(faction.Name) + "_" + kind;
            const bool isWanted = names.empty()
                || std::ranges::any_of(names, [&](const std::string& word) { return name.starts_with(word); });
            if (isWanted && std::filesystem::exists(builtFolder + "/GameAssets/Ship/" + name + "/params.template"))
                found.push_back(name);
        }
    return found;
}

}  // namespace

std::string DrawShips(
    const std::string& builtFolder, const std::string& picture, const std::vector<std::string>& names) {
    const std::vector<std::string> found = FindBuilt(builtFolder, names);
    if (found.empty()) return "there is no such ship";
    const bool isSingle = found.size() == 1;
    // The number of rows is rounded up: 10 ships take 4 columns and 3 rows, a picture of 1920 x
    // 1200. `found` isn't empty here, so there is at least one column to divide by.
    const int columns = std::min(COLUMNS, static_cast<int>(found.size())),
              rows = (static_cast<int>(found.size()) + columns - 1) / columns;
    const int width = isSingle ? 1280 : columns * WIDTH, height = isSingle ? 900 : rows * HEIGHT;

    std::string problem;
    // The window has the picture's full size, since the ships are drawn straight to the screen and
    // not to a texture.
    const Ref<Window> window = Window::Open({.Width = width, .Height = height, .IsHeadless = true}, problem);
    if (!window) return problem;
    Screen::SetSmoothing(4);
    Assets::SetFolder(builtFolder);
    World world;
    const auto renderer = New<SceneRenderer>(world);
    const auto shipRenderer = New<ShipRenderer>(width, height, Color(0.045f, 0.065f, 0.11f));
    for (size_t i = 0; i < found.size(); ++i) {
        const LoadedShip ship(builtFolder, found[i]);
        // Must precede the calls of `Add`, which take the flames from it.
        shipRenderer->SetShip(ship.Flame, ship.Dummies);
        // The divisions are done in whole numbers before the cast. With 4 columns, ship 5 is in
        // column 1 and row 1, so its cell starts at (480, 400).
        const float x = static_cast<float>(static_cast<int>(i) % columns * WIDTH),
                    y = static_cast<float>(static_cast<int>(i) / columns * HEIGHT);
        // A single ship gets a fixed layout for 1280 x 900: a large view, one with damage, one
        // with an owner's colours that faces the other way, and the distant model in its small
        // size.
        if (isSingle) {
            ShaderValues hurt, owned;
            hurt.Set("_Health", Vector4(0.3f, 0.5f, 0.9f, 0.5f));
            owned.Set("_TeamColor", Vector4(0.15f, 0.65f, 1, 1));
            owned.Set("_ShieldTint", Vector4(0.3f, 0.7f, 1, 1));
            shipRenderer->Add(ship.Model(), 640, 330, 900, 30);
            shipRenderer->Add(ship.Model(), 320, 740, 380, 30, hurt);
            shipRenderer->Add(ship.Model(), 800, 740, 380, 210, owned);
            shipRenderer->Add(ship.Small(), 1130, 740, ShipRenderer::SMALL, 30);
        } else {
            shipRenderer->Add(ship.Model(), x + WIDTH / 2, y + 175, 430, 30);
            // Shows the distant model at headings 30, 150 and 270. The offsets 144, 240 and 336
            // lie evenly around the cell's middle at 240.
            for (int way = 0; way < 3; ++way)
                shipRenderer->Add(ship.Small(), x + 144 + static_cast<float>(way * 96), y + HEIGHT - 36,
                    ShipRenderer::SMALL, 30 + 120 * static_cast<float>(way));
        }
        shipRenderer->AddLabel(found[i], x + 10, y + 8);
    }
    // One frame draws the ships and labels that were added above.
    world.RunFrame();
    return Screen::SavePng(picture) ? "" : "the picture can't be written";
}

// ---- The loading screen's picture ----

// Draws the ships in the loading screen's picture, where they fly past the edge of a planet. The farthest ship comes
// first.
static void DrawLoadingScreen(const std::string& builtFolder) {
    constexpr int WIDTH = 1600, HEIGHT = 1000;
    // `Light` below 1 darkens a ship, which sets the farther ones back. The order matters, since
    // each ship is laid over the ones before it.
    constexpr struct {
        const char* Ship;
        float X, Y, Pixels;
        double Light;
    } SHIPS[] = {{"ivra_cruiser", 920, 125, 215, 0.72}, {"ivra_frigate", 1035, 245, 265, 0.84},
        {"ivra_corvette", 1450, 545, 100, 0.8}, {"ivra_corvette", 1340, 645, 145, 0.9},
        {"ivra_frigate", 1275, 800, 215, 0.95}, {"ivra_battleship", 600, 602, 1200, 1}};
    World world;
    const auto renderer = New<SceneRenderer>(world);
    const auto target = New<RenderTexture>(WIDTH, HEIGHT, DepthBuffer::MADE, "Voyage");
    target->SetSmoothing(4);
    const auto shipRenderer = New<ShipRenderer>(WIDTH, HEIGHT, Color::CLEAR, target);
    Image all(WIDTH, HEIGHT);
    for (const auto& row : SHIPS) {
        const LoadedShip ship(builtFolder, row.Ship);
        shipRenderer->SetShip(ship.Flame, ship.Dummies);
        shipRenderer->Add(ship.Model(), row.X, row.Y, row.Pixels, 30);
        // Each ship gets a frame of its own, so that its light can be changed before it is laid
        // over the picture.
        world.RunFrame();
        const Image drawn = target->ReadPixels();  // its colours are multiplied by their opacity
        // Lays the ship over the picture so far. `i | 3` is the opacity of the pixel to which byte
        // `i` belongs, for example 7 for bytes 4 to 7; opacity itself isn't darkened. A colour of
        // 100 with opacity 128 and light 0.72 over 200 gives 72 + 200 * 127 / 255, which is 171.
        // The limit of 255 is needed because flames add brightness without covering what lies
        // below.
        for (size_t i = 0; i < all.Pixels.size(); ++i)
            all.Pixels[i] = static_cast<uint8_t>(std::min(255.0,
                drawn.Pixels[i] * (i % 4 == 3 ? 1 : row.Light) + all.Pixels[i] * (255 - drawn.Pixels[i | 3]) / 255.0));
        // Without this, the next frame would show this ship again.
        shipRenderer->Clear();
    }
    std::string problem;
    // The colours in `all` are still multiplied by their opacity, so they are divided just before
    // writing. A failure throws here, while failed icons are added to `problems`.
    if (!WriteFile(builtFolder + "/" + std::string(VOYAGE), WriteIcon(ships::WithPlainColors(all)), &problem))
        throw std::runtime_error(problem);
}

// ---- Icons ----

// Returns the folder of a ship's icons, named like the folders of other objects: "ship/rebel/cruiser" for
// "rebel_cruiser".
static std::string FolderOf(std::string name) {
    // The name must contain an underscore; the first one separates faction and class.
    name[name.find('_')] = '/';
    return "GameAssets/UIComponents/ship/" + name + "/";
}

// Puts an icon in the middle of a square. The pictures in the ships' own folders are square.
static Image PadToSquare(const Image& drawn) {
    const int side = drawn.Width;
    Image square;
    square.Width = square.Height = side;
    square.Pixels.resize(static_cast<size_t>(side) * side * 4);
    // The rows keep their width, so the picture can be copied as one block. An icon of 256 x 192
    // starts after 32 empty rows, at byte 32768, and the zeros around it are transparent. The
    // height must not exceed the width, or the offset would be negative.
    const auto above = static_cast<std::ptrdiff_t>((side - drawn.Height) / 2) * side * 4;
    std::ranges::copy(drawn.Pixels, square.Pixels.begin() + above);
    return square;
}

// Returns the number of icon files written, counting copies under other names, but not the loading
// screen's picture. It is 0 if no ship has changed.
int DrawShipIcons(const std::string& builtFolder, std::vector<std::string>& problems) {
    struct Icon {
        const char* Ending;
        int Width, Height;
        bool IsPlan;  // whether the icon is for blueprints, which consist of bright lines
    };

    // Each size is drawn separately instead of being scaled down from the largest.
    constexpr Icon ICONS[] = {{"_largeicon", 640, 480, false}, {"_icon", 256, 192, false}, {"_iconbp", 256, 192, true},
        {"_miniicon", 96, 72, false}};
    struct Due {
        // `Line` contains a hash of the ship's files. It is saved, so that the next build knows whether the ship has
        // changed.
        std::string Name, Skin, Line;
    };
    constexpr std::string_view VERSION = "7";  // change it to draw all icons anew
    // this file lies beside the built folder, since the client doesn't load it
    const std::string marks = builtFolder + ".ships";
    std::string text;
    (void)ReadFile(marks, text);
    std::vector<Due> due;
    std::string now;
    for (const std::string& name : FindBuilt(builtFolder, {}))
        for (const std::string& skin : FindSkins(builtFolder, name)) {
            // The digest covers the version, the hull's models and the faction's colour sheet.
            std::string source(VERSION), part;
            constexpr const char* SHIPS = "GameAssets/Ship/";
            std::vector<std::string> files = ships::FilesOf(builtFolder, SHIPS + name + "/hull" + skin);
            files.push_back(SHIPS + name.substr(0, name.find('_')) + ".color.png");
            for (const std::string& file : files)
                if (ReadFile(builtFolder + "/" + file, part)) source += part;
            const std::string line = name + skin + " " + DigestOf(source) + "\n";
            // Collects the lines of unchanged ships too, since `now` replaces the whole file of
            // marks at the end.
            now += line;
            // A ship is due if its name, paint and digest aren't found together, or if one of two
            // files that stand for its icons has been deleted.
            if (text.find(line) == std::string::npos
                || !std::filesystem::exists(builtFolder + "/UIAssets/Sprites/ship_" + name + skin + "_miniicon.png")
                || !std::filesystem::exists(builtFolder + "/" + FolderOf(name) + "icon.png"))
                due.push_back({name, skin, line});
        }
    // Returns before a window is opened. The loading screen's picture is therefore redrawn just
    // when at least one ship is due.
    if (due.empty()) return 0;

    std::string problem;
    // The window can be small, since the icons are drawn to textures of their own size.
    const Ref<Window> window = Window::Open({.Width = 64, .Height = 64, .IsHeadless = true}, problem);
    if (!window) return problems.push_back("icons of ships: " + problem), 0;
    Assets::SetFolder(builtFolder);
    std::atomic<int> count = 0;
    std::mutex lock;
    std::vector<std::function<void()>> work;
    for (const Icon& icon : ICONS) {
        // One world, target and renderer serve all due ships of this size. They end with this
        // pass, which is possible because the queued work holds copies of the pixels.
        World world;
        const auto renderer = New<SceneRenderer>(world);
        const auto target = New<RenderTexture>(icon.Width, icon.Height, DepthBuffer::MADE, "Icon");
        target->SetSmoothing(4);
        const auto shipRenderer = New<ShipRenderer>(icon.Width, icon.Height, Color::CLEAR, target);
        for (const auto& [name, skin, line] : due) {
            // Pictures for blueprints show no paint, so all paints of a ship share them.
            if (icon.IsPlan && !skin.empty()) continue;
            const LoadedShip ship(builtFolder, name, skin);
            // For an icon 256 pixels wide, the ship is up to 220 pixels wide with its middle at
            // 141. That leaves about 31 pixels on the left, where the engines are at heading 30,
            // and 5 on the right.
            const float side = static_cast<float>(icon.Width);
            // Without dummies, `Add` draws no flames, so a blueprint shows the hull alone.
            shipRenderer->SetShip(ship.Flame, icon.IsPlan ? std::vector<Dummy>() : ship.Dummies);
            // Leaves room for the ship's flames.
            shipRenderer->Add(
                ship.Model(), side * 0.55f, static_cast<float>(icon.Height) * 0.52f, side * 0.86f, 30, {}, icon.IsPlan);
            // The frame must run before `ReadPixels` below, or the texture would not yet show this
            // ship.
            world.RunFrame();
            // The icon becomes a sprite, and some icons are also saved in the ship's own folder.
            const std::string_view ending = icon.Ending;
            // The ship's own folder has no place for skins, so it gets the pictures in normal
            // paint. For "_icon" of "rebel_cruiser", the path becomes
            // "GameAssets/UIComponents/ship/rebel/cruiser/icon.png".
            const bool isInFolder = skin.empty() && (icon.IsPlan || ending == "_icon");
            std::vector<std::string> sprites{"ship_" + name + skin + icon.Ending};
            // This picture is also used in blueprints of unknown ships.
            if (icon.IsPlan && name == "rebel_cruiser") sprites.emplace_back("ship_rebel_artillery1_iconbp");
            const std::string own = isInFolder ? FolderOf(name) + std::string(ending.substr(1)) + ".png" : "";
            // The pixels are read now, while the target still shows this ship, and are kept in the
            // closure with `sprites` and `own`. What the work uses by reference is declared
            // outside the loops and lives until the work is done.
            work.emplace_back([&, sprites, own, drawn = target->ReadPixels()] {
                const auto write = [&](const std::string& path, const std::string& file) {
                    std::string trouble;
                    if (WriteFile(builtFolder + "/" + path, file, &trouble)) {
                        ++count;
                        return;
                    }
                    // `count` is atomic, but the vector of problems is shared by the threads and
                    // needs the lock.
                    std::lock_guard guard(lock);
                    problems.push_back(trouble);
                };
                const Image plain = ships::WithPlainColors(drawn);
                const std::string file = WriteIcon(plain);
                for (const std::string& sprite : sprites) write("UIAssets/Sprites/" + sprite + ".png", file);
                if (!own.empty()) write(own, WriteIcon(PadToSquare(plain)));
            });
            // Empties the scene for the next ship, as the renderer is reused.
            shipRenderer->Clear();
        }
    }
    RunInParallel(work);
    // Needs the window and the assets' folder from above. It comes before the marks are saved: if
    // it throws, the old marks remain, and ships with a new digest are still due in the next
    // build.
    DrawLoadingScreen(builtFolder);
    (void)WriteFile(marks, now);
    Assets::SetFolder("");
    return count;
}

}  // namespace qd
