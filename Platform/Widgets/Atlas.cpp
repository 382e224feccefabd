#include "Platform/Widgets/Atlas.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/ShapePainter.h"
#include <map>
#include <set>

namespace qd {

DESCRIBE(SpriteAtlas)

namespace {

struct Page {
    Image Pixels{Atlas::SIDE, Atlas::SIDE};
    Ref<PixelTexture> Shown = New<PixelTexture>(Atlas::SIDE, Atlas::SIDE);
    int ChangedFrom = Atlas::SIDE, ChangedTo = 0;       // rows that the texture lacks
    int ShelfY = 0, ShelfHeight = 0, Used = 0;          // of the last shelf: pictures stand side by side on shelves
};

struct Pictures {
    std::vector<std::unique_ptr<Page>> Pages;
    std::map<std::string, AtlasPicture, std::less<>> ByName;
    std::set<std::string, std::less<>> Missed;          // told once
    uint32_t Generation = 1;
    float PixelsPerUnit = 1;
};
Pictures& All() {
    static Pictures all;
    return all;
}

// With the pixels at its edges once more around it, so that neighbours never shine through.
AtlasPicture Add(const Image& image) {
    const int width = image.Width + 2, height = image.Height + 2;
    auto& pages = All().Pages;
    Page* page = pages.empty() ? nullptr : pages.back().get();
    if (page && page->Used + width > Atlas::SIDE) {
        page->ShelfY += page->ShelfHeight;
        page->ShelfHeight = page->Used = 0;
    }
    if (!page || page->ShelfY + height > Atlas::SIDE) page = pages.emplace_back(std::make_unique<Page>()).get();
    const int left = page->Used + 1, top = page->ShelfY + 1;
    page->Used += width;
    page->ShelfHeight = std::max(page->ShelfHeight, height);

    const auto channels = static_cast<size_t>(image.Format);
    for (int y = -1; y <= image.Height; ++y)
        for (int x = -1; x <= image.Width; ++x) {
            const uint8_t* from = image.At(std::clamp(x, 0, image.Width - 1), std::clamp(y, 0, image.Height - 1));
            uint8_t* to = page->Pixels.At(left + x, top + y);
            std::copy_n(from, channels, to);
            if (image.Format == PixelFormat::RGB) to[3] = 255;
        }
    page->ChangedFrom = std::min(page->ChangedFrom, top - 1);
    page->ChangedTo = std::max(page->ChangedTo, top + image.Height + 1);

    constexpr float STEP = 1.0f / Atlas::SIDE;
    const auto pixels = [](int value) { return static_cast<float>(value); };
    return {.Page = page->Shown, .Uv = {pixels(left) * STEP, 1 - pixels(top + image.Height) * STEP, pixels(image.Width) * STEP, pixels(image.Height) * STEP},
        .Size = {image.Width, image.Height}};
}

bool ReadFileOf(std::string_view name, Image& image) {
    for (std::string_view ending : {".png", ".jpg", ".tga"}) {
        const std::string path = "UIAssets/Sprites/" + std::string(name) + std::string(ending);
        const Ref<ZelObject> file = Assets::LoadNow(path, BYTES_KIND);
        if (!file) continue;
        std::string problem;
        if (ReadImage(static_cast<const BytesAsset&>(*file).Bytes, image, &problem) && image.Width + 2 <= Atlas::SIDE && image.Height + 2 <= Atlas::SIDE) return true;
        Console::Problem("The picture " + path + " can't be shown: " + (problem.empty() ? "it is too large" : problem));
    }
    return false;
}

AtlasPicture Make(std::string_view name, int pixels) {
    Image image;
    const bool hasFile = ReadFileOf(name, image);
    if (const FrameStyle* frame = Theme::Current().FindFrame(name)) {
        const PaintedFrame painted = PaintFrame(*frame, All().PixelsPerUnit);
        AtlasPicture picture = Add(hasFile ? image : painted.Pixels);
        const float unit = 1 / All().PixelsPerUnit;
        picture.Left = picture.Right = picture.Bottom = picture.Top = static_cast<float>(painted.Corner) * unit;
        picture.Outset = static_cast<float>(painted.Outset) * unit;
        picture.Size *= unit;
        return picture;
    }
    if (hasFile) return Add(image);
    AtlasPicture picture;
    if (const IconStyle* icon = Theme::Current().FindIcon(name)) picture = Add(PaintIcon(*icon, pixels));
    else {
        if (All().Missed.emplace(name).second) Console::Info("There is no sprite \"" + std::string(name) + "\"; a tile stands in for it.");
        picture = Add(PaintStandIn(name, 64));
    }
    picture.Size = Vector2(24);
    return picture;
}

}  // namespace

const AtlasPicture& Atlas::Find(std::string_view name, int pixels) {
    auto& all = All().ByName;
    if (const auto found = all.find(name); found != all.end()) return found->second;
    if (!Theme::Current().FindIcon(name)) return all.emplace(name, Make(name, 0)).first->second;
    // An icon is drawn for the size at which it is seen; large ones in steps, as they may be growing.
    pixels = std::clamp(pixels, 8, 512);
    if (pixels > 32) pixels = (pixels + 7) / 8 * 8;
    std::string key = std::string(name) + "@" + ToText(pixels);
    const auto found = all.find(key);
    return found != all.end() ? found->second : all.emplace(std::move(key), Make(name, pixels)).first->second;
}

const AtlasPicture& Atlas::White() {
    auto& all = All().ByName;
    if (const auto found = all.find("@white"); found != all.end()) return found->second;
    Image image(4, 4);
    std::ranges::fill(image.Pixels, uint8_t(255));
    return all.emplace("@white", Add(image)).first->second;
}

uint32_t Atlas::Generation() { return All().Generation; }
void Atlas::Forget() {
    All().ByName.clear();
    All().Pages.clear();
    ++All().Generation;
}
void Atlas::Upload() {
    for (const auto& page : All().Pages) {
        page->Shown->SetRows(page->Pixels, page->ChangedFrom, page->ChangedTo);
        page->ChangedFrom = SIDE;
        page->ChangedTo = 0;
    }
}
void Atlas::EndFrame() {
    if (All().Pages.size() > KEPT) Forget();
}
void Atlas::SetPixelsPerUnit(float value) {
    if (std::exchange(All().PixelsPerUnit, value) != value) Forget();
}

}  // namespace qd
