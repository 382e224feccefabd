#include "Content/Tool/Atlases.h"
#include "Content/Tool/Pictures.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Images/Image.h"
#include <mutex>

namespace qd {

constexpr std::string_view DRAWN = "Drawn/", ATLASES = "atlases/", MANIFEST = "data/atlasmanifest.txt",
                           PACKER_VERSION = "7";
constexpr int SIDE = 2048;  // pixels; every device can use textures of this size
// Pixels around each picture that repeat its edge, so that mipmaps of the texture show no neighbours.
constexpr int BORDER = 4;

namespace {

struct Frame {
    std::string Key;
    Image Picture;
    HotSpot Spot;
    int Left = 0, Top = 0;
};

struct Page {
    std::vector<Frame*> Frames;
    int Width = 0, Height = 0;
};

int Padded(int length) { return (length + 2 * BORDER + 3) / 4 * 4; }

// Places the pictures of a page in rows, the highest pictures first. Strokes are pictures that are repeated along a
// line, so each needs a row of its own. Returns false if the pictures don't fit.
bool Arrange(Page& page, bool isStrokes) {
    std::ranges::stable_sort(page.Frames, std::greater(), [](const Frame* frame) { return frame->Picture.Height; });
    int left = 0, top = 0, high = 0;
    page.Width = 0;
    for (Frame* frame : page.Frames) {
        const int width = isStrokes ? frame->Picture.Width : Padded(frame->Picture.Width),
                  height = Padded(frame->Picture.Height);
        if (isStrokes || left + width > SIDE) {
            top += high;
            left = high = 0;
        }
        frame->Left = isStrokes ? 0 : left + BORDER;
        frame->Top = top + BORDER;
        left += width;
        high = std::max(high, height);
        page.Width = std::max(page.Width, left);
    }
    page.Height = top + high;
    return page.Width <= SIDE && page.Height <= SIDE;
}

// Puts as many pictures on a page as fit, in the order of their names, since pictures with similar names are often seen
// together. All frames of one picture are put on the same page.
std::vector<Page> FillPages(std::vector<Frame>& frames, bool isStrokes) {
    std::vector<Page> pages;
    for (size_t next = 0, end = 0; next < frames.size(); next = end) {
        while (end < frames.size() && frames[end].Key == frames[next].Key) ++end;
        Page more = pages.empty() ? Page() : pages.back();
        for (size_t i = next; i < end; ++i) more.Frames.push_back(&frames[i]);
        if (!pages.empty() && Arrange(more, isStrokes)) {
            pages.back() = std::move(more);
            continue;
        }
        Page& fresh = pages.emplace_back();
        for (size_t i = next; i < end; ++i) fresh.Frames.push_back(&frames[i]);
        if (!Arrange(fresh, isStrokes)) return {};
    }
    // An attempt to add a picture moves the page's other pictures, even if the new one doesn't fit. So all pages are
    // arranged again.
    for (Page& page : pages) (void)Arrange(page, isStrokes);
    return pages;
}

// Copies a picture to its place, and repeats the pixels at its edges around it.
void Put(Image& page, const Frame& frame) {
    const Image& picture = frame.Picture;
    const auto channels = static_cast<size_t>(picture.Format);
    for (int y = -BORDER; y < picture.Height + BORDER; ++y)
        for (int x = -BORDER; x < picture.Width + BORDER; ++x) {
            // a stroke is as wide as the page, so it has no border at the left and right
            if (frame.Left + x < 0 || frame.Left + x >= page.Width) continue;
            uint8_t* to = page.At(frame.Left + x, frame.Top + y);
            to[3] = 255;
            std::copy_n(
                picture.At(std::clamp(x, 0, picture.Width - 1), std::clamp(y, 0, picture.Height - 1)), channels, to);
        }
}

std::string Describe(const Page& page, const std::string& url, bool isStrokes) {
    std::map<std::string, Json> frames;
    std::vector<const Frame*> byName(page.Frames.begin(), page.Frames.end());
    // Sorts the frames by their address in memory, which is also the order of their file names. An animation needs this
    // order.
    std::ranges::sort(byName);
    for (const Frame* frame : byName) {
        const auto share = [](int part, int whole) { return double(part) / whole; };
        frames[frame->Key].push_back({{"Umin", share(frame->Left, page.Width)},
            {"Umax", share(frame->Left + frame->Picture.Width, page.Width)}, {"Vmin", share(frame->Top, page.Height)},
            {"Vmax", share(frame->Top + frame->Picture.Height, page.Height)}, {"HotspotX", frame->Spot.X},
            {"HotspotY", frame->Spot.Y}});
    }
    Json atlas{{"is", "AtlasFrameParams"}, {"Size", {page.Width, page.Height}}, {"Url", url}};
    if (isStrokes) atlas["RepeatsSideways"] = true;
    for (const auto& [key, infos] : frames) atlas["Frames"].push_back({{"Key", key}, {"FrameInfo", infos}});
    return WriteJson(atlas);
}

// Packs the pictures of one folder. Returns the atlases' files by their paths.
std::map<std::string, std::string> Pack(
    const std::string& name, const std::vector<std::pair<std::string, std::string>>& pictures, std::string& problem) {
    std::vector<Frame> frames;
    for (const auto& [path, bytes] : pictures) {
        const size_t start = path.rfind('/') + 1;
        Frame& frame = frames.emplace_back(path.substr(start, path.find_first_of("@.", start) - start));
        std::string why;
        if (!ReadImage(bytes, frame.Picture, &why))
            return problem += path + ": " + why, std::map<std::string, std::string>();
        frame.Spot = HotSpotOf(bytes).value_or(HotSpot{frame.Picture.Width / 2, frame.Picture.Height / 2});
    }
    std::map<std::string, std::string> files;
    const bool isStrokes = name.starts_with("strokes");
    const bool isRubble = name == "ruins";  // ruins look good enough with fewer shades and pixels
    const int step = isRubble ? 8 : 4;
    const std::vector<Page> pages = FillPages(frames, isStrokes);
    if (pages.empty()) problem += "Drawn/" + name + ": a picture, or the frames of one, don't fit into an atlas";
    for (size_t i = 0; i < pages.size(); ++i) {
        const std::string path = std::string(ATLASES) + name + "/" + name
            + (pages.size() > 1 ? "_" + std::to_string(i + 1) : ""),
                          texture = path + ".png";
        Image image(pages[i].Width, pages[i].Height);
        for (const Frame* frame : pages[i].Frames) Put(image, *frame);
        bool isFull = true;
        for (size_t at = 3; at < image.Pixels.size() && isFull; at += 4) isFull = image.Pixels[at] == 255;
        const auto add = [&](const std::string& name, const Image& pixels) {
            files[isFull ? std::string(ContentAddress::StripExtension(name)) + ".jpg" : name] = isFull
                ? WriteJpeg(pixels)
                : WriteSmallPng(MergeSimilarPixels(pixels, step), step);
        };
        if (isRubble) image = Resized(image, image.Width * 5 / 8, image.Height * 5 / 8);
        // The client asks for `texture`, which ends with ".png" even if `add` writes a JPEG file.
        add(texture, image);
        add(ContentAddress::GetMipUrl(texture), Resized(image, image.Width / 2, image.Height / 2));
        files[path + ".asset"] = Describe(pages[i], texture, isStrokes);
    }
    return files;
}

}  // namespace

std::vector<std::string> PackAtlases(const std::string& folder, const std::map<std::string, std::string>& old,
    std::map<std::string, std::string>& index, int& made) {
    std::map<std::string, std::vector<std::string>> folders;  // the paths of the drawn pictures, by folder
    for (const auto& [path, digest] : index)
        if (path.starts_with(DRAWN) && path.find('/', DRAWN.size()) != std::string::npos)
            folders[path.substr(DRAWN.size(), path.find('/', DRAWN.size()) - DRAWN.size())].push_back(path);

    std::vector<std::function<void()>> work;
    std::vector<std::string> problems;
    std::mutex lock;
    for (const auto& [name, paths] : folders) {
        std::string all(PACKER_VERSION);
        for (const std::string& path : paths) all += path + index.at(path);
        const std::string digest = DigestOf(all), mark = std::string(ATLASES) + name + "/";
        size_t kept = 0;
        for (const auto& [path, before] : old)
            if (before == digest && path.starts_with(mark)) kept += index.emplace(path, digest).second;
        if (kept) continue;
        work.emplace_back([&, name, digest, paths] {
            std::vector<std::pair<std::string, std::string>> pictures;
            std::string problem;
            for (const std::string& path : paths)
                (void)ReadFile(folder + "/" + path, pictures.emplace_back(path, "").second, &problem);
            for (const auto& [path, bytes] : Pack(name, pictures, problem)) {
                (void)WriteFile(folder + "/" + path, bytes, &problem);
                std::lock_guard guard(lock);
                index.emplace(path, digest);
                ++made;
            }
            std::lock_guard guard(lock);
            if (!problem.empty()) problems.push_back(problem);
        });
    }
    if (folders.empty()) return problems;
    RunInParallel(work);

    std::string manifest, before, problem;
    for (const auto& [path, digest] : index) {
        std::string text;
        Json atlas;
        if (!path.starts_with(ATLASES) || !path.ends_with(".asset") || !ReadFile(folder + "/" + path, text)
            || !ParseJson(text, atlas))
            continue;
        for (const Json& frame : atlas["Frames"]) manifest += path + ":" + frame["Key"].get<std::string>() + "\n";
    }
    index.emplace(MANIFEST, DigestOf(manifest));
    if (!ReadFile(folder + "/" + std::string(MANIFEST), before) || before != manifest)
        if (++made; !WriteFile(folder + "/" + std::string(MANIFEST), manifest, &problem)) problems.push_back(problem);
    return problems;
}

}  // namespace qd
