/*
 * Draws the pictures that come from scenes and lays them out on numbered overview pages, each with
 * its name below. The pictures are drawn in parallel and sorted by name, then placed in rows from
 * left to right until a page is full. Pictures that fail are left out and listed in the returned
 * text, while a page that fails ends the work at once.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Text.h"
#include "Platform/Images/Image.h"
#include <mutex>

namespace qd {

// `GAP` separates pictures from each other and from the page's border; `TEXT` is the height kept
// free below a picture for its name.
constexpr int WIDTH = 2000, HEIGHT = 2400, GAP = 12, TEXT = 16;
constexpr std::string_view GROUND = "#0E1826";

// Blends the picture over the page by its opacity: 200 with alpha 128 over 100 gives (200 * 128 +
// 100 * 127) / 255 = 150. Nothing is clipped, so the caller must choose a place where the picture
// fits. The page's own alpha stays as it is.
static void Lay(Image& page, const Image& picture, int left, int top) {
    for (int y = 0; y < picture.Height; ++y)
        for (int x = 0; x < picture.Width; ++x) {
            const uint8_t* from = picture.At(x, y);
            const int alpha = picture.Format == PixelFormat::RGBA ? from[3] : 255;
            uint8_t* to = page.At(left + x, top + y);
            for (int c = 0; c < 3; ++c) to[c] = static_cast<uint8_t>((from[c] * alpha + to[c] * (255 - alpha)) / 255);
        }
}

// Without `words`, all drawn scenes are shown, otherwise those whose output path contains at least
// one of the words. Returns an empty string if there was no problem.
std::string DrawSheet(
    const std::string& sourceFolder, const std::string& targetFolder, const std::vector<std::string>& words) {
    struct Shown {
        std::string Name;
        Image Picture;
    };

    std::vector<Shown> all;
    std::vector<std::function<void()>> work;
    std::mutex lock;
    std::string problems;
    for (const ContentJob& job : ContentBuilder(sourceFolder).FindJobs()) {
        if (!job.IsSceneDrawn || (!words.empty() && std::ranges::none_of(words, [&](const std::string& word) {
                return job.Output.find(word) != std::string::npos;
            })))
            continue;
        // The job is copied, since the work runs after this loop, when the builder that found the
        // jobs is gone. The other captures outlive `RunInParallel`.
        work.emplace_back([&, job] {
            ContentJob::Sources sources = job.ExtraSources;
            for (const std::string& input : job.Inputs) (void)ReadFile(sourceFolder + "/" + input, sources[input]);
            std::string problem;
            Shown shown{job.Output, {}};
            const bool isRead = ReadImage(job.Make(sources, problem), shown.Picture);
            // Wide pictures shrink to 512 pixels and keep their proportions: 1024 x 600 becomes
            // 512 x 300.
            if (isRead && shown.Picture.Width > 512)
                shown.Picture = Scaled(shown.Picture, 512, shown.Picture.Height * 512 / shown.Picture.Width);
            // Only the shared results need the lock. Taken any earlier, it would make the pictures
            // wait for each other.
            std::lock_guard guard(lock);
            if (isRead) all.push_back(std::move(shown));
            else problems += job.Output + ": " + problem + "\n";
        });
    }
    RunInParallel(work);
    // The threads finish in any order, so only sorting makes the pages the same each time.
    std::ranges::sort(all, {}, &Shown::Name);

    // Each turn makes one page. `next` isn't reset, so a page continues where the last one
    // stopped.
    for (size_t next = 0, number = 1; next < all.size(); ++number) {
        struct Place {
            size_t Index;
            int Left, Top;
        };

        std::vector<Place> places;
        int left = GAP, top = GAP, high = 0;
        for (; next < all.size(); ++next) {
            const Image& picture = all[next].Picture;
            if (left + picture.Width + GAP > WIDTH) {
                top += high + TEXT + GAP;
                left = GAP;
                high = 0;
            }
            // The picture that doesn't fit isn't counted, so it becomes the first one of the next
            // page.
            if (top + picture.Height + TEXT + GAP > HEIGHT) break;
            places.push_back({next, left, top});
            // Leaves at least 3 pixels for each character of the path: a picture 100 wide with a
            // path of 60 characters takes 180 and the gap.
            left += std::max(picture.Width, static_cast<int>(all[next].Name.size()) * 3) + GAP;
            high = std::max(high, picture.Height);
        }
        const int height = std::min(HEIGHT, top + high + TEXT + GAP);
        std::string drawing = FillPlaceholders(
            "<svg xmlns='http://www.w3.org/2000/svg' width='{0}' height='{1}'><rect width='100%' height='100%' fill='{2}'/><g fill='#9DB3C8' font-family='Play' font-size='11'>",
            WIDTH, height, GROUND);
        for (const Place& place : places) {
            const std::string& name = all[place.Index].Name;
            // Icons share their file name, so their label includes the folder: "a/b/icon.png"
            // becomes "b/icon", but "a/b/ship.png" becomes "ship".
            const size_t slash = name.rfind('/'),
                         start = name.ends_with("/icon.png") || name.ends_with("/iconbp.png")
                ? name.rfind('/', slash - 1)
                : slash;
            drawing += FillPlaceholders("<text x='{0}' y='{1}'>{2}</text>", place.Left,
                place.Top + all[place.Index].Picture.Height + 12, name.substr(start + 1, name.rfind('.') - start - 1));
        }
        std::string problem;
        Image page;
        // The ground and the names are drawn first as one picture, and the pictures are then laid
        // over it.
        if (!ReadImage(DrawPicture({{"sheet.svg", drawing + "</g></svg>"}}, problem), page)) return problem + "\n";
        for (const Place& place : places) Lay(page, all[place.Index].Picture, place.Left, place.Top);
        if (!WriteFile(targetFolder + "/sheet_" + std::to_string(number) + ".png", WritePng(page), &problem))
            return problem + "\n";
    }
    return problems;
}

}  // namespace qd
