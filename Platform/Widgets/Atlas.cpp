#include "Platform/Widgets/Atlas.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/ShapePainter.h"
#include "Platform/Widgets/ShelfPacker.h"
#include <map>
#include <set>

namespace qd {

DESCRIBE(SpriteFolder)

namespace {

// The textures have mipmaps down to an eighth of their size. Each picture has a border that repeats its edge. In the
// smallest mipmap it is still one pixel wide, so neighbouring pictures never mix.
constexpr int LEVELS = 4, BORDER = 1 << (LEVELS - 1);

// A picture that a worker thread has read. If it goes to a shared texture ("page"), it already has its border.
struct DecodedPicture : ZelObject {
    std::vector<Image> Levels;
    int Width = 0, Height = 0;
    bool IsLarge = false;
};

Image WithBorder(const Image& image) {
    const auto padded = [](int size) { return (size + BORDER - 1) / BORDER * BORDER + 2 * BORDER; };
    Image wide(padded(image.Width), padded(image.Height));
    const auto channels = static_cast<size_t>(image.Format);
    for (int y = 0; y < wide.Height; ++y)
        for (int x = 0; x < wide.Width; ++x) {
            uint8_t* to = wide.At(x, y);
            const uint8_t* from = image.At(
                std::clamp(x - BORDER, 0, image.Width - 1), std::clamp(y - BORDER, 0, image.Height - 1));
            to[3] = 255;
            if (channels == 1) std::fill_n(to, 3, *from);
            else std::copy_n(from, channels, to);
        }
    return wide;
}

Ref<DecodedPicture> Prepare(Image image) {
    auto picture = New<DecodedPicture>();
    picture->Width = image.Width;
    picture->Height = image.Height;
    picture->IsLarge = std::max(image.Width, image.Height) > Atlas::LARGEST;
    picture->Levels = picture->IsLarge ? WithMipMaps(std::move(image)) : WithMipMaps(WithBorder(image), LEVELS);
    return picture;
}

const AssetKind PICTURE_KIND{"picture of the interface", {".png", ".jpg", ".jpeg", ".tga"},
    [](std::string bytes, std::string& problem) -> Ref<ZelObject> {
        Image image;
        return ReadImage(bytes, image, &problem) ? Prepare(std::move(image)) : nullptr;
    },
    nullptr, []() -> Ref<ZelObject> { return Prepare(StandInImage()); }};

struct Page {
    Ref<PiecewiseTexture> Shown = New<PiecewiseTexture>(Atlas::SIDE, LEVELS);
    ShelfPacker Room{Atlas::SIDE};
};

struct AtlasEntry : AtlasPicture {
    void Arrived(Ref<ZelObject> read);
    void TakeIn(const DecodedPicture& read);
    qd::Page* On = nullptr;  // null if the picture has its own texture
    ShelfPlace Where;
    size_t LargeBytes = 0;
    uint32_t Resets = 0;
    float Unit = 1;  // the size of a pixel, in units of the interface
};

struct Pictures {
    std::vector<std::unique_ptr<Page>> Pages;
    std::map<std::string, Ref<AtlasEntry>, std::less<>> ByName;
    // Pictures that worker threads have read. They are added to the textures when a frame has time for it.
    std::vector<std::pair<Ref<AtlasEntry>, Ref<DecodedPicture>>> Arrived;
    std::set<std::string, std::less<>> Missed;  // unknown names, each of which is logged only once
    size_t LargeBytes = 0;
    uint32_t Resets = 1, FinishedPictures = 0;
    float PixelsPerUnit = 1;
    bool ReadsAtOnce = false;
};

Pictures& All() {
    static Pictures all;
    return all;
}

// ---- Removing unused pictures ----

// Removes unused pictures until `isEnough` returns true, beginning with the one that wasn't shown for the longest time.
// If `isLarge` is true, it removes pictures with their own texture, otherwise pictures on shared ones.
template <class F> void RemoveUnused(bool isLarge, F isEnough) {
    auto& byName = All().ByName;
    std::vector<std::pair<uint32_t, std::string_view>> unseen;
    for (const auto& [name, picture] : byName)
        if (picture->GetObjectHeader()->IsHeldOnce() && picture->Page && (picture->LargeBytes > 0) == isLarge)
            unseen.emplace_back(picture->LastDrawing, name);
    std::ranges::sort(unseen);
    for (const auto& [drawing, name] : unseen) {
        if (isEnough()) return;
        const auto found = byName.find(name);
        AtlasEntry& picture = *found->second;
        if (picture.On) picture.On->Room.GiveBack(picture.Where);
        All().LargeBytes -= picture.LargeBytes;
        byName.erase(found);
    }
}

std::pair<Page*, ShelfPlace> FindRoom(int width, int height) {
    std::pair<Page*, ShelfPlace> found{};
    const auto isFound = [&] {
        for (const auto& page : All().Pages)
            if (const std::optional<ShelfPlace> place = page->Room.Take(width, height))
                return found = {page.get(), *place}, true;
        return false;
    };
    if (isFound()) return found;
    auto& pages = All().Pages;
    if (pages.size() >= Atlas::KEPT) RemoveUnused(false, isFound);
    if (!found.first) {
        pages.push_back(std::make_unique<Page>());
        isFound();
    }
    return found;
}

void AtlasEntry::TakeIn(const DecodedPicture& read) {
    Size = Vector2(read.Width, read.Height) * Unit;
    if (read.IsLarge) {
        Page = New<PixelTexture>(read.Levels);
        Uv = {0, 0, 1, 1};
        LargeBytes = read.Levels[0].Pixels.size() * 4 / 3;
        All().LargeBytes += LargeBytes;
        return RemoveUnused(true, [] { return All().LargeBytes <= Atlas::KEPT_LARGE; });
    }
    std::tie(On, Where) = FindRoom(read.Levels[0].Width, read.Levels[0].Height);
    On->Shown->Fill(Where.X, Where.Y, read.Levels);
    Page = On->Shown;
    constexpr float STEP = 1.0f / Atlas::SIDE;
    const auto pixels = [](int value) { return static_cast<float>(value) * STEP; };
    Uv = {
        pixels(Where.X + BORDER), 1 - pixels(Where.Y + BORDER + read.Height), pixels(read.Width), pixels(read.Height)};
}

void AtlasEntry::Arrived(Ref<ZelObject> read) {
    if (Resets == All().Resets) All().Arrived.emplace_back(this, static_cast<DecodedPicture*>(read.Get()));
}

// ---- Pictures by name ----

Ref<AtlasEntry> Store(std::string key, Image image, float unit = 1) {
    auto picture = New<AtlasEntry>();
    picture->Unit = unit;
    picture->TakeIn(*Prepare(std::move(image)));
    return All().ByName.emplace(std::move(key), picture).first->second;
}

std::string PathOf(std::string_view name) { return "UIAssets/Sprites/" + std::string(name); }

Ref<AtlasEntry> LoadPictureFile(std::string_view name, float unit = 1) {
    const std::string path = PathOf(name);
    auto picture = New<AtlasEntry>();
    picture->Resets = All().Resets;
    picture->Unit = unit;
    All().ByName.emplace(name, picture);
    if (All().ReadsAtOnce) {
        if (const Ref<ZelObject> read = Assets::LoadNow(path, PICTURE_KIND))
            picture->TakeIn(static_cast<const DecodedPicture&>(*read));
    } else {
        Assets::Load(path, PICTURE_KIND, Assets::Answer::Make<&AtlasEntry::Arrived>(picture.Get()));
    }
    return picture;
}

Ref<AtlasEntry> MakeFrame(std::string_view name, const FrameStyle& frame) {
    const float pixelsPerUnit = All().PixelsPerUnit, unit = 1 / pixelsPerUnit;
    const PaintedFrame painted = PaintFrame(frame, pixelsPerUnit);
    const bool hasFile = Assets::Has(PathOf(name), PICTURE_KIND);
    Ref<AtlasEntry> picture = hasFile ? LoadPictureFile(name, unit) : Store(std::string(name), painted.Pixels, unit);
    picture->Left = picture->Right = picture->Bottom = picture->Top = static_cast<float>(painted.Corner) * unit;
    picture->Outset = static_cast<float>(painted.Outset) * unit;
    return picture;
}

Ref<AtlasEntry> Make(std::string_view name) {
    if (const FrameStyle* frame = Theme::Current().FindFrame(name)) return MakeFrame(name, *frame);
    if (Assets::Has(PathOf(name), PICTURE_KIND)) return LoadPictureFile(name);
    if (All().Missed.emplace(name).second)
        Console::Info("There is no sprite \"" + std::string(name) + "\"; a tile stands in for it.");
    return Store(std::string(name), PaintStandIn(name, 64));
}

}  // namespace

Ref<AtlasPicture> Atlas::Find(std::string_view name, int pixels) {
    auto& all = All().ByName;
    if (const auto found = all.find(name); found != all.end()) return found->second;
    const IconStyle* icon = Theme::Current().FindIcon(name);
    if (!icon || Assets::Has(PathOf(name), PICTURE_KIND)) return Make(name);
    // An icon is drawn in exactly the size in which it is shown. Sizes of large icons are rounded up: while an icon
    // grows, it would otherwise be drawn anew in each frame.
    pixels = std::clamp(pixels, 8, 512);
    if (pixels > 32) pixels = (pixels + 7) / 8 * 8;
    std::string key = std::string(name) + "@" + ToText(pixels);
    const auto found = all.find(key);
    return found != all.end() ? found->second : Store(std::move(key), PaintIcon(*icon, pixels));
}

Ref<AtlasPicture> Atlas::White() {
    const auto found = All().ByName.find("@white");
    if (found != All().ByName.end()) return found->second;
    Image image(4, 4);
    std::ranges::fill(image.Pixels, uint8_t(255));
    return Store("@white", std::move(image));
}

uint32_t Atlas::CountResets() { return All().Resets; }

uint32_t Atlas::CountFinished() { return All().FinishedPictures; }

void Atlas::SetWaitsForPictures(bool value) { All().ReadsAtOnce = value; }

void Atlas::SetPixelsPerUnit(float value) {
    if (std::exchange(All().PixelsPerUnit, value) != value) Forget();
}

void Atlas::Forget() {
    All().ByName.clear();
    All().Arrived.clear();
    All().Pages.clear();
    All().LargeBytes = 0;
    ++All().Resets;
}

void Atlas::BeginFrame() {
    if (std::ranges::any_of(All().Pages, [](const auto& page) { return page->Shown->IsLost(); })) Forget();
    if (All().Pages.size() > KEPT) {
        const auto isEmpty = [](const auto& page) { return page->Room.IsEmpty(); };
        RemoveUnused(false, [&] {
            return std::ranges::count_if(All().Pages, isEmpty)
                >= static_cast<std::ptrdiff_t>(All().Pages.size()) - KEPT;
        });
        std::erase_if(All().Pages, isEmpty);
    }
    // how many bytes are copied in one frame; further pictures wait for the next frame
    constexpr size_t MOST_BYTES = 1 << 20;
    auto& arrived = All().Arrived;
    size_t count = 0;
    for (size_t bytes = 0; count < arrived.size() && (count == 0 || bytes < MOST_BYTES); ++count) {
        const auto& [picture, read] = arrived[count];
        bytes += read->Levels[0].Pixels.size();
        picture->TakeIn(*read);
    }
    if (count == 0) return;
    arrived.erase(arrived.begin(), arrived.begin() + static_cast<std::ptrdiff_t>(count));
    ++All().FinishedPictures;
}

Atlas::Memory Atlas::InUse() {
    return {static_cast<int>(All().Pages.size()), static_cast<int>(All().ByName.size()), All().LargeBytes};
}

}  // namespace qd
