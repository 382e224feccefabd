/*
 * Turns built hulls into one cropped picture per heading. `DrawShipHeadings` collects the hulls
 * with their digests, skips those whose pictures are up to date, and takes a sheet for the others
 * from the cache or from `Drawing`. The sheets are drawn one after another on the calling thread,
 * while cutting and writing are queued and run in parallel at the end. The digest ties the steps
 * together: it is the key in the picture cache and the value by which the index recognises an
 * unchanged hull.
 */
#include "Content/Tool/BuildCache.h"
#include "Content/Tool/ContentBuilder.h"
#include "Content/Tool/Pictures.h"
#include "Content/Tool/Ships/ShipRenderer.h"
#include "Game/Data/ShipPictureRules.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Graphics/SceneRenderer.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Scene/World.h"
#include <atomic>
#include <filesystem>
#include <mutex>

namespace qd {
namespace {

namespace fs = std::filesystem;
using namespace ShipPictureRules;

constexpr const char* HEADINGS_VERSION = "2";  // change it to draw all pictures anew
// `SHARPER`: the hull is drawn twice as large, then made smaller
constexpr int CELLS_A_ROW = 8, CELL = 160, SHARPER = 2;
constexpr std::string_view SHIPS = "GameAssets/Ship/";

struct BuiltHull {
    std::vector<std::string> Models;
    // For the hull "…/rebel_cruiser/hull_red.glb", `Name` is "rebel_cruiser_red" and `Folder` is
    // "Drawn/ships_rebel_red/".
    std::string Name, Folder;
    // A hash of `HEADINGS_VERSION`, the hull's models and the faction's two texture sheets, so a
    // change to one of them leads to new pictures.
    std::string Digest;

    std::string FileAt(int heading) const {
        return Folder + Name + (heading < 10 ? "@0" : "@") + std::to_string(heading) + ".png";
    }
};

std::vector<BuiltHull> FindHulls(const std::string& builtFolder) {
    std::vector<BuiltHull> hulls;
    const std::string top = builtFolder + "/" + std::string(SHIPS);
    if (!fs::exists(top)) return hulls;
    for (const auto& entry : fs::recursive_directory_iterator(top)) {
        std::string file = entry.path().stem().string();
        const std::string ship = entry.path().parent_path().filename().string();
        if (file == "body") file = "hull";  // a ship that consists of several pieces has a file "body", not "hull"
        if (entry.path().extension() != ".glb" || !file.starts_with("hull")) continue;
        // For "hull_red" in the folder "rebel_cruiser", `skin` is "_red" and `faction` is "rebel".
        // For plain "hull", `skin` is empty, so the names get no suffix.
        const std::string skin = file.substr(4), faction = ship.substr(0, ship.find('_'));
        BuiltHull& hull = hulls.emplace_back(ships::FilesOf(builtFolder, std::string(SHIPS) + ship + "/" + file),
            ship + skin, "Drawn/ships_" + faction + skin + "/");
        std::string all(HEADINGS_VERSION), part;
        std::vector<std::string> sources = hull.Models;
        for (const char* sheet : {".color.png", ".detail.png"}) sources.push_back(std::string(SHIPS) + faction + sheet);
        // A source that can't be read adds nothing to the digest.
        for (const std::string& source : sources)
            if (ReadFile(builtFolder + "/" + source, part)) all += part;
        hull.Digest = DigestOf(all);
    }
    // A directory is listed in no fixed order; sorting gives each build the same sequence.
    std::ranges::sort(hulls, {}, &BuiltHull::Name);
    return hulls;
}

// Draws a hull from all directions ("headings"), side by side on one sheet. This machine keeps the sheet for all copies
// of the project.
class Drawing {
public:
    // Opens the window at the first hull that isn't in the cache, so a build without such hulls
    // opens none. Later calls return at once with an empty string, which means success.
    [[nodiscard]] std::string Prepare(const std::string& builtFolder) {
        std::string problem;
        if (mWindow) return problem;
        mWindow = Window::Open({.Width = 64, .Height = 64, .IsHeadless = true}, problem);
        Assets::SetFolder(builtFolder);
        return problem;
    }

    ~Drawing() {
        if (mWindow) Assets::SetFolder("");
    }

    static Image Draw(const BuiltHull& hull) {
        // The division drops a last row that isn't full, so `HEADINGS` must be a multiple of
        // `CELLS_A_ROW`.
        constexpr int WIDTH = CELLS_A_ROW * CELL, HEIGHT = HEADINGS / CELLS_A_ROW * CELL;
        World world;
        const Ref<ZelObject> model = ships::LoadHull(hull.Models);
        const auto renderer = New<SceneRenderer>(world);
        const auto target = New<RenderTexture>(WIDTH * SHARPER, HEIGHT * SHARPER, DepthBuffer::MADE, "Headings");
        target->SetSmoothing(4);
        const auto shipRenderer = New<ships::ShipRenderer>(WIDTH * SHARPER, HEIGHT * SHARPER, Color::CLEAR, target);
        // Puts each ship's origin in the middle of its cell: ship 9 is in column 1 and row 1, at
        // (480, 480) on the enlarged sheet. The angle is negative because `ShipRenderer` counts
        // headings clockwise, while these pictures are numbered counterclockwise.
        for (int i = 0; i < HEADINGS; ++i)
            shipRenderer->AddAt(static_cast<const SceneObject&>(*model),
                (static_cast<float>(i % CELLS_A_ROW) + 0.5f) * CELL * SHARPER,
                (static_cast<float>(i / CELLS_A_ROW) + 0.5f) * CELL * SHARPER, PIXELS_A_UNIT * SHARPER,
                -360.0f * static_cast<float>(i) / HEADINGS);
        world.RunFrame();
        return Resized(ships::WithPlainColors(target->ReadPixels()), WIDTH, HEIGHT);
    }
private:
    Ref<Window> mWindow;
};

// Cuts the picture of one heading out of the sheet, without its transparent edges. The picture's hot spot is the middle
// of the hull.
std::string Cut(const Image& sheet, int heading) {
    constexpr int CLEAR = 6;
    const int left = heading % CELLS_A_ROW * CELL, top = heading / CELLS_A_ROW * CELL;
    // The search starts with the 2 x 2 pixels around the middle (79 to 81). So an empty cell still
    // gives a valid picture, and the hot spot lies inside it. `x1` and `y1` are exclusive: pixels
    // from 30 to 129 give a width of 100 and a hot spot at 50.
    int x0 = CELL / 2 - 1, y0 = x0, x1 = CELL / 2 + 1, y1 = x1;
    for (int y = 0; y < CELL; ++y)
        for (int x = 0; x < CELL; ++x)
            if (sheet.At(left + x, top + y)[3] > CLEAR) {
                x0 = std::min(x0, x);
                x1 = std::max(x1, x + 1);
                y0 = std::min(y0, y);
                y1 = std::max(y1, y + 1);
            }
    Image picture(x1 - x0, y1 - y0);
    for (int y = y0; y < y1; ++y) std::copy_n(sheet.At(left + x0, top + y), picture.RowSize(), picture.At(0, y - y0));
    return WithHotSpot(WriteSmallPng(std::move(picture)), {CELL / 2 - x0, CELL / 2 - y0});
}

}  // namespace

int DrawShipHeadings(const std::string& builtFolder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, std::vector<std::string>& problems) {
    std::atomic<int> made = 0;
    std::mutex lock;
    std::vector<std::function<void()>> work;
    Drawing drawing;
    for (const BuiltHull& hull : FindHulls(builtFolder)) {
        // Heading 0 stands for all headings in the index, as they share one digest. The last file
        // must exist too, since the pictures are written in ascending order.
        const auto before = old.find(hull.FileAt(0));
        const bool isMade = before != old.end() && before->second == hull.Digest
            && fs::exists(builtFolder + "/" + hull.FileAt(HEADINGS - 1));
        // Hulls that are up to date are entered as well, so the new index doesn't lose their
        // pictures.
        for (int i = 0; i < HEADINGS; ++i) index.emplace(hull.FileAt(i), hull.Digest);
        if (isMade) continue;
        std::string problem;
        Image sheet;
        if (!buildcache::FindPicture(hull.Digest, sheet)) {
            if (problem = drawing.Prepare(builtFolder); !problem.empty())
                return problems.push_back("headings of ships: " + problem), made;
            sheet = Drawing::Draw(hull);
            buildcache::KeepPicture(hull.Digest, sheet);
        }
        // `hull` and `sheet` are copied, because the work runs after this pass of the loop has
        // ended. `made` is atomic and `problems` is guarded by `lock`, since several hulls are cut
        // at once.
        work.emplace_back([&, hull, sheet] {
            std::string trouble;
            for (int i = 0; i < HEADINGS; ++i, ++made) {
                if (WriteFile(builtFolder + "/" + hull.FileAt(i), Cut(sheet, i), &trouble)) continue;
                std::lock_guard guard(lock);
                problems.push_back(trouble);
            }
        });
    }
    RunInParallel(work);
    return made;
}

}  // namespace qd
