/*
 * Checks that pictures from files reach the screen through shared texture pages, and that room is
 * freed or used again when pictures go out of view. PictureFolder writes plain PNG files whose
 * names and colors follow from a number, AddSprite shows one by its number, Settle runs frames
 * until no more arrive, and Seen reads a color back from the screen. ShelfPacker, which gives out
 * places on a square, is tested alone with random requests.
 */
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Random.h"
#include "Platform/Base/Workers.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/Atlas.h"
#include "Platform/Widgets/ShelfPacker.h"
#include "Platform/Widgets/Sprite.h"
#include "Tests/Support/InterfaceStage.h"
#include <filesystem>
#include <gtest/gtest.h>

using namespace qd;

namespace {

// The casts keep the lowest eight bits: 83 gives 3071, 8383 and 83, thus (255, 191, 83). Numbers
// from 0 to 255 differ in blue, but two that are 256 apart share a color.
Color32 ColorOf(int number) {
    return {static_cast<uint8_t>(number * 37), static_cast<uint8_t>(number * 101), static_cast<uint8_t>(number)};
}

struct PictureFolder {
    PictureFolder(int count, int side) {
        for (int i = 0; i < count; ++i) {
            Image image(side, side, PixelFormat::RGB);
            const Color32 color = ColorOf(i);
            for (size_t pixel = 0; pixel < image.Pixels.size(); pixel += 3)
                std::copy_n(&color.r, 3, &image.Pixels[pixel]);
            std::string problem;
            if (!WriteFile(Path + "/UIAssets/Sprites/n" + ToText(i) + ".png", WritePng(image), &problem))
                throw std::runtime_error(problem);
        }
        Assets::SetFolder(Path);
        // Names such as n0 come up again in other tests, so pictures from an earlier folder must
        // be forgotten. Without waiting, a frame can be drawn while files are still being read.
        Atlas::Forget();
        Atlas::SetWaitsForPictures(false);
    }

    ~PictureFolder() {
        // Reading must end before the folder is removed. The settings, which later tests share,
        // are put back as well.
        Workers::Finish();
        Atlas::SetWaitsForPictures(true);
        Atlas::Forget();
        Assets::SetFolder("");
        std::filesystem::remove_all(Path);
    }

    const std::string Path = testing::TempDir() + "atlas."
        + testing::UnitTest::GetInstance()->current_test_info()->name();
};

void Settle(InterfaceStage& stage) {  // runs frames until all pictures are loaded
    stage.Frame();
    // seen starts one off the real count, so the loop runs at least once. It ends after a round in
    // which no picture was finished.
    for (uint32_t seen = Atlas::CountFinished() - 1; seen != Atlas::CountFinished();) {
        seen = Atlas::CountFinished();
        Workers::Finish();
        stage.Frame();
    }
}

Color32 Seen(const Vector2& place) {
    const Image image = Screen::ReadPixels();
    // The middle of the screen is pixel (512, 384), and rows count downwards while y goes up:
    // (-350, -225) is read at (162, 609).
    const uint8_t* pixel = image.At(static_cast<int>(512 + place.x), static_cast<int>(384 - place.y));
    return {pixel[0], pixel[1], pixel[2]};
}

Sprite& AddSprite(SceneObject& parent, int number, const Vector2& place, float side) {
    auto object = New<SceneObject>("Picture", &parent);
    object->SetLocalPosition({place, 0});
    Sprite& sprite = object->Add<Sprite>();
    sprite.SetName("n" + ToText(number));
    sprite.Resize(Vector2(side));
    return sprite;
}

}  // namespace

TEST(Atlas, KeepsVisiblePicturesAndReleasesOthers) {
    InterfaceStage stage;
    // Shows more pictures at once than fit on the pages. Each must be read only once, and stay.
    constexpr int COUNT = 170, COLUMNS = 17;
    const PictureFolder folder(COUNT, 256);
    // Whole-number division gives the row: 83 is in column 15 of row 4, thus at (350, -25).
    const auto placeOf = [](int number) { return Vector2(number % COLUMNS * 50 - 400, number / COLUMNS * 50 - 225); };
    auto page = New<SceneObject>("Page", stage.Root.Get());
    for (int i = 0; i < COUNT; ++i) AddSprite(*page, i, placeOf(i), 40);
    New<SceneObject>("Ground")->Add<Camera>().SetDepth(-1);
    stage.Frame();
    EXPECT_EQ(Seen(placeOf(1)), Color32(0, 0, 0));  // the picture is still being read, and the frame doesn't wait
    Settle(stage);
    for (int i : {0, 1, 83, COUNT - 1}) EXPECT_EQ(Seen(placeOf(i)), ColorOf(i)) << i;
    EXPECT_EQ(Atlas::InUse().Pages, 4);
    const uint32_t arrivals = Atlas::CountFinished();
    // If pictures in view pushed others in view out, those would be read again and the count would
    // rise.
    for (int i = 0; i < 10; ++i) stage.Frame();
    EXPECT_EQ(Atlas::CountFinished(), arrivals);

    page->SetActive(false);
    stage.Frame();
    stage.Frame();
    EXPECT_LE(Atlas::InUse().Pages, Atlas::KEPT);

    page->SetActive(true);
    Settle(stage);
    EXPECT_EQ(Seen(placeOf(83)), ColorOf(83));
}

TEST(Atlas, ReusesThePlacesOfPicturesThatWereScrolledAway) {
    InterfaceStage stage;
    constexpr int COUNT = 300;
    const PictureFolder folder(COUNT, 256);
    auto list = New<SceneObject>("List", stage.Root.Get());
    Panel& panel = list->Add<Panel>();
    panel.SetClipping(true);
    panel.SetClipRegion({}, {800, 700});
    // -i / 3 rounds towards zero, so pictures 3, 4 and 5 are at -220, one row down.
    for (int i = 0; i < COUNT; ++i) AddSprite(*list, i, {i % 3 * 220 - 220, -i / 3 * 220}, 200);
    int most = 0;
    for (int step = 0; step <= 100; ++step) {
        list->SetLocalPosition({0, static_cast<float>(step * 220), 0});
        // The list moves up and its clip region down by the same amount, so the region stays in
        // place on the screen.
        panel.SetClipOffset({0, static_cast<float>(step * -220)});
        if (step % 10 == 0) Settle(stage);
        else stage.Frame();
        most = std::max(most, Atlas::InUse().Pages);
        // The row in the middle now has step * 3 + 1 as its middle picture, so step 10 shows
        // number 31. Step 100 is past the last row, 99.
        if (step % 10 == 0 && step < 100) {
            EXPECT_EQ(Seen({0, 0}), ColorOf(step * 3 + 1)) << step;
        }
    }
    EXPECT_LE(most, Atlas::KEPT);
    EXPECT_LE(Atlas::InUse().Pictures, Atlas::KEPT * 49 + 12);
}

TEST(Atlas, LargePicturesGetTheirOwnTextures) {
    InterfaceStage stage;
    const PictureFolder folder(6, 1500);
    Sprite& sprite = AddSprite(*stage.Root, 0, {}, 300);
    for (int i = 0; i < 6; ++i) {
        sprite.SetName("n" + ToText(i));
        Settle(stage);
        EXPECT_EQ(Seen({}), ColorOf(i));
        EXPECT_LE(Atlas::InUse().LargeBytes, Atlas::KEPT_LARGE);
    }
}

TEST(ShelfPacker, PlacesNeverOverlapAndAllCanBeFreed) {
    constexpr int SIDE = 256;
    ShelfPacker packer(SIDE);
    Random random(5);
    std::vector<ShelfPlace> taken;
    std::vector<char> isTaken(SIDE * SIDE);
    // Fails if a cell has the value already, so it notices a place that overlaps a taken one as
    // well as one that is freed twice.
    const auto mark = [&](const ShelfPlace& place, char value) {
        for (int y = place.Y; y < place.Y + place.Height; ++y)
            for (int x = place.X; x < place.X + place.Width; ++x) {
                ASSERT_NE(isTaken[static_cast<size_t>(y * SIDE + x)], value);
                isTaken[static_cast<size_t>(y * SIDE + x)] = value;
            }
    };
    int refused = 0;
    for (int i = 0; i < 4000; ++i) {
        // Giving back has a chance of 40% at first, so the square fills up, and then of 55%, so it
        // empties again.
        if (!taken.empty() && random.Unit() < (i < 2000 ? 0.4f : 0.55f)) {
            const size_t index = static_cast<size_t>(random.Range(0, static_cast<int>(taken.size())));
            mark(taken[index], 0);
            packer.GiveBack(taken[index]);
            taken.erase(taken.begin() + static_cast<std::ptrdiff_t>(index));
        } else if (const auto place = packer.Take(8 * random.Range(1, 9), 8 * random.Range(1, 9))) {
            ASSERT_TRUE(place->X + place->Width <= SIDE && place->Y + place->Height <= SIDE);
            mark(*place, 1);
            taken.push_back(*place);
        } else {
            ++refused;
        }
    }
    EXPECT_GT(refused, 0);
    for (const ShelfPlace& place : taken) packer.GiveBack(place);
    EXPECT_TRUE(packer.IsEmpty());
}
