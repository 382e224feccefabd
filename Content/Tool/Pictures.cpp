/*
 * Draws pictures from POV-Ray scenes. `FindDrawnPictures` turns a JSON list into one job for each
 * level and frame, and puts the settings among the job's sources. `DrawScene` reads them back,
 * gets the picture from `Render`, then crops, recolours and encodes it. `Render` asks the build
 * cache before it starts the renderer, and its digest leaves out settings that only matter later,
 * so pictures that differ only in these share one rendering. PNG files also carry a hot spot,
 * which `WithHotSpot` writes and `HotSpotOf` reads.
 */
#include "Content/Tool/Pictures.h"
#include "Content/Tool/BuildCache.h"
#include "Content/Tool/SceneSources.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include "Platform/Images/Jpeg.h"
#include <array>
#include <cmath>
#include <cstdio>
#include <fcntl.h>
#include <filesystem>
#include <mutex>
#include <png.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>
#include <zlib.h>

extern char** environ;

namespace qd {

namespace fs = std::filesystem;
constexpr std::string_view LOOK_VERSION = "1";  // change it to draw all pictures anew
constexpr int ICON_VERSION = 2;                 // change it to make all icons anew from the drawn pictures
// The key of the settings among a job's sources. It is no path, so `Render` neither writes it to a
// file nor puts it into the digest.
constexpr std::string_view VALUES = "values";
constexpr int TILE_SIZE = 96;  // half the width of a building's cell on the ground, in pixels
// The sine of 45 degrees. It shortens the ground's depth, which the picture shows from above at a
// slant.
constexpr float VIEW_SINE = 0.70710678f;

// ---- The list of pictures ----

static void Merge(Json& values, const Json& more) {
    // Values of `more` win over those with the same key. Anything but an object changes nothing,
    // so a row may be null.
    if (more.is_object()) values.update(more);
}

// Replaces each `place` in the text. The search goes on behind the filling, so a filling that
// contains `place` can't cause an endless loop. `place` must not be empty.
static std::string Filled(std::string text, std::string_view place, const std::string& filling) {
    for (size_t at = text.find(place); at != std::string::npos; at = text.find(place, at + filling.size()))
        text.replace(at, place.size(), filling);
    return text;
}

static std::string DrawScene(const ContentJob::Sources& sources, std::string& problem);

// Combines each scene of a family with each of its picture patterns. A list that can't be used
// yields a single job that fails, so the build reports it like other broken sources.
std::vector<ContentJob> FindDrawnPictures(
    const std::string& list, const std::function<std::string(const std::string&)>& read) {
    // "a/b/list.json" gives "a/b/". Without a slash, `rfind` returns `npos`, and adding 1 makes it
    // 0, so the folder is empty.
    const std::string folder = list.substr(0, list.rfind('/') + 1);
    std::vector<ContentJob> jobs;
    Json families;
    std::string problem;
    if (!ParseJson(read(list), families, &problem) || !families.is_array()) {
        // Parses the list again when the job runs, to get the parser's message. If parsing
        // succeeds, the list was valid JSON but no array.
        const auto fail = [](const ContentJob::Sources& sources, std::string& problem) {
            Json json;
            if (ParseJson(sources.begin()->second, json, &problem)) problem = "it needs a list of families";
            return std::string();
        };
        return {{list, {list}, fail}};
    }
    // Families may share scenes, so the sources of each scene are gathered once and then copied
    // into its jobs.
    std::map<std::string, ContentJob::Sources> scenes;
    for (const Json& family : families)
        for (const auto& [name, row] : family.at("scenes").items())
            for (const auto& [pattern, picture] : family.at("pictures").items()) {
                // The more special setting wins: first the family's values, then the scene's, then
                // the picture's.
                Json values = family.value("values", Json::object());
                Merge(values, row);
                Merge(values, picture);
                // The setting "scene" lets several names be drawn from one file with different
                // values.
                const std::string scene = folder + values.value("scene", name) + ".pov";
                const auto [sources, isNew] = scenes.try_emplace(scene);
                if (isNew) sources->second = SceneSources(scene, read);
                const int levels = values.value("levels", 0), only = values.value("level", 0),
                          frames = values.value("frames", 1);
                const std::string ending = values.value("photo", false) ? ".jpg" : ".png",
                                  named = Filled(pattern, "{name}", name) + ending;
                // These keys only steer this loop. If they stayed, raising "levels" from 3 to 4
                // would change the sources of the first three pictures too.
                for (const char* key : {"levels", "level", "frames", "scene"}) values.erase(key);
                // Makes the icon version part of the job's sources. Its key has a small first
                // letter, so it doesn't enter the digest in `Render`, and the rendered pictures
                // stay valid.
                if (values.contains("fit") || values.contains("most")) values["finish"] = ICON_VERSION;
                // "level" 3 gives just level 3, "levels" 3 gives 1, 2 and 3. With neither, the
                // loop runs once with level 0, and the scene gets no LEVEL.
                for (int level = only ? only : std::min(levels, 1); level <= (only ? only : levels); ++level)
                    for (int frame = 0; frame < frames; ++frame) {
                        if (level) values["LEVEL"] = level;
                        if (frames > 1) {
                            values["FRAME"] = frame;
                            values["FRAMES"] = frames;
                        }
                        // Frames get at least two digits: "{name}_{level}_{frame}" becomes
                        // "mill_2_07.png" for level 2 and frame 7 of "mill".
                        const std::string output = Filled(Filled(named, "{level}", std::to_string(level)), "{frame}",
                            (frame < 10 ? "0" : "") + std::to_string(frame));
                        ContentJob& job = jobs.emplace_back(
                            output, std::vector<std::string>(), DrawScene, false, sources->second, true);
                        job.ExtraSources.emplace(VALUES, WriteJson(values));
                    }
            }
    return jobs;
}

// ---- From the renderer's linear light to a picture ----

namespace {

struct LinearImage {  // a picture in linear light: four channels a pixel, with colours multiplied by alpha
    int Width = 0, Height = 0;
    std::vector<float> Pixels;
};

// What `Blur` uses as the pixels beyond a picture's edges: dark ones, or copies of the last pixel.
enum class Edges { DARK, GO_ON };

// Blurs three times with a box, which comes close to a Gaussian blur.
void Blur(LinearImage& light, float radius, Edges edges) {
    // The box reaches this far to both sides. A radius of 9 gives 5, so the box is 11 pixels wide.
    // It is at least 1, so even a tiny radius blurs a little.
    const int reach = std::max(1, int(radius * 0.6f + 0.5f));
    std::vector<float> line;
    // Rows and columns take turns, three passes each. Alpha isn't blurred.
    for (int pass = 0; pass < 6; ++pass) {
        const bool isRow = pass % 2 == 0;
        const int length = isRow ? light.Width : light.Height, lines = isRow ? light.Height : light.Width;
        // `step` leads from a value to its neighbour in the same line, `next` from one line to the
        // next. Both count floats, not pixels.
        const size_t row = size_t(light.Width) * 4, step = isRow ? 4 : row, next = isRow ? row : 4;
        line.resize(size_t(length));
        const auto valueAt = [&](int place) {
            if (place < 0 || place >= length)
                return edges == Edges::DARK ? 0 : line[size_t(std::clamp(place, 0, length - 1))];
            return line[size_t(place)];
        };
        for (size_t i = 0; i < size_t(lines); ++i)
            for (size_t channel = 0; channel < 3; ++channel) {
                float* at = &light.Pixels[i * next + channel];
                // The line is copied first, because the loop below overwrites values that the box
                // still needs.
                for (size_t j = 0; j < line.size(); ++j) line[j] = at[j * step];
                float sum = 0;
                for (int j = -reach; j <= reach; ++j) sum += valueAt(j);
                for (int j = 0; j < length; ++j) {
                    // Adding and subtracting floats can leave a sum slightly below 0, hence the
                    // limit.
                    at[size_t(j) * step] = std::max(0.0f, sum) / float(2 * reach + 1);
                    sum += valueAt(j + reach + 1) - valueAt(j - reach);
                }
            }
    }
}

// Squeezes light of any strength into 0 to 1, with soft highlights: 1 becomes about 0.80, and only
// much brighter light reaches 1.
float Film(float x) { return std::clamp(x * (2.51f * x + 0.03f) / (x * (2.43f * x + 0.59f) + 0.14f), 0.0f, 1.0f); }

// Converts linear light to an sRGB byte, rounded to the nearest: 0.5 becomes 188.
uint8_t ToScreen(float x) {
    x = std::clamp(x, 0.0f, 1.0f);
    return uint8_t((x <= 0.0031308f ? 12.92f * x : 1.055f * std::pow(x, 1 / 2.4f) - 0.055f) * 255 + 0.5f);
}

// Turns the renderer's light into a picture with normal colours. Bright lamps get a glow, whose size is `scale`.
Image ToneMap(const LinearImage& light, float scale) {
    LinearImage near{light.Width, light.Height, std::vector<float>(light.Pixels.size())};
    for (size_t i = 0; i < light.Pixels.size(); i += 4) {
        // The share of a pixel's light that lies above 1.15 feeds the glow: a brightest channel of
        // 2.3 gives one half, 1.15 or less gives nothing. One share for all three channels keeps
        // the lamp's hue. The tiny minimum avoids a division by zero.
        const float most = std::max({light.Pixels[i], light.Pixels[i + 1], light.Pixels[i + 2]}),
                    share = std::max(0.0f, 1 - 1.15f / std::max(most, 1e-6f));
        for (size_t c = 0; c < 3; ++c) near.Pixels[i + c] = light.Pixels[i + c] * share;
    }
    LinearImage far = near;
    // The glow is the sum of a narrow and a wide blur of the same lamps.
    Blur(near, 2.5f * scale, Edges::DARK);
    Blur(far, 9 * scale, Edges::DARK);
    Image image(light.Width, light.Height);
    for (size_t i = 0; i < light.Pixels.size(); i += 4) {
        const float alpha = light.Pixels[i + 3];
        std::array<float, 3> color{};
        // Grows with the glow, so that light around an object stays visible where nothing was
        // drawn.
        float cover = alpha;
        for (size_t c = 0; c < 3; ++c) {
            // The curve isn't linear, so it needs the colour without alpha. Afterwards alpha is
            // multiplied in again.
            color[c] = alpha > 0 ? Film(light.Pixels[i + c] / alpha * 0.85f) * alpha : 0;
            // The glow fills only the room left below 1, so a colour can't overflow.
            color[c] += (1 - color[c]) * (1 - std::exp(-(near.Pixels[i + c] * 0.5f + far.Pixels[i + c] * 0.8f)));
            cover = std::max(cover, color[c]);
        }
        cover = std::min(cover, 1.0f);
        // An `Image` stores colours that aren't multiplied by opacity. A glow of 0.5, 0.25, 0 on
        // an empty pixel has a cover of 0.5, so it is stored as the light 1, 0.5, 0 with opacity
        // 128.
        for (size_t c = 0; c < 3; ++c) image.Pixels[i + c] = cover > 0 ? ToScreen(color[c] / cover) : 0;
        image.Pixels[i + 3] = uint8_t(cover * 255 + 0.5f);
    }
    return image;
}

// ---- The renderer ----

std::string RunRenderer(const fs::path& folder, std::vector<std::string> words) {
    // These pointers lead into `words`, which must not change until the program has started. The
    // list has to end with a null pointer.
    std::vector<char*> arguments;
    for (std::string& word : words) arguments.push_back(word.data());
    arguments.push_back(nullptr);
    const std::string log = (folder / "log").string();
    posix_spawn_file_actions_t files;
    posix_spawn_file_actions_init(&files);
    posix_spawn_file_actions_addopen(&files, 0, "/dev/null", O_RDONLY, 0);
    posix_spawn_file_actions_addopen(&files, 1, log.c_str(), O_WRONLY | O_CREAT | O_TRUNC, 0600);
    // Sends errors to the same log. It has to follow the opening of the log as output 1, since it
    // copies that.
    posix_spawn_file_actions_adddup2(&files, 1, 2);
    pid_t child = 0;
    const int trouble = posix_spawnp(&child, arguments[0], &files, nullptr, arguments.data(), environ);
    posix_spawn_file_actions_destroy(&files);
    if (trouble) return "the program " + words[0] + " can't be started; Tools/install Tools/packages brings it";
    // Lowers the renderer's priority, so that the machine stays usable during long builds.
    setpriority(PRIO_PROCESS, id_t(child), 10);
    int state = 0;
    // A signal can interrupt the wait without the child having ended, so it is repeated.
    while (waitpid(child, &state, 0) < 0 && errno == EINTR) {}
    if (WIFEXITED(state) && WEXITSTATUS(state) == 0) return {};
    std::string text;
    (void)ReadFile(log, text);
    const size_t error = text.find("Error:");
    // Returns the log from the start of the line with the first "Error:", at most 400 characters.
    // If that is the very first line, `rfind` finds nothing, and adding 1 gives 0.
    return error == std::string::npos ? "the renderer failed" : text.substr(text.rfind('\n', error) + 1, 400);
}

// The renderer reports an error by its line number in a copy of the scene that authors don't have. Replaces the number
// by the line's text.
std::string WithItsLine(const std::string& problem, const ContentJob::Sources& sources) {
    constexpr std::string_view LINE = "' line ";
    // Takes the file's name from between the last slash and "' line ". An empty problem has
    // neither, so success passes through unchanged.
    const size_t place = problem.find(LINE), name = problem.rfind('/', place);
    if (place == problem.npos || name == problem.npos) return problem;
    const std::string file = problem.substr(name + 1, place - name - 1);
    const size_t number = std::strtoul(problem.c_str() + place + LINE.size(), nullptr, 10);
    for (const auto& [path, text] : sources) {
        const std::vector<std::string_view> lines = Split(text, '\n');
        if (fs::path(path).filename() == file && number > 0 && number <= lines.size())
            return file + ", \"" + std::string(lines[number - 1]) + "\"" + problem.substr(problem.find(':', place));
    }
    return problem;
}

bool ReadLight(const std::string& file, LinearImage& light) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_file(&png, file.c_str())) return false;
    // Makes libpng deliver 16 bits a channel in linear light, with colours already multiplied by
    // alpha, as `LinearImage` needs them.
    png.format = PNG_FORMAT_LINEAR_RGB_ALPHA;
    std::vector<png_uint_16> pixels(size_t(png.width) * png.height * 4);
    if (!png_image_finish_read(&png, nullptr, pixels.data(), 0, nullptr)) return false;
    light = {int(png.width), int(png.height), std::vector<float>(pixels.size())};
    // The renderer writes colours at a quarter of their brightness, since the file can't store the bright light of
    // lamps.
    for (size_t i = 0; i < pixels.size(); ++i) light.Pixels[i] = float(pixels[i]) / 65535 * (i % 4 == 3 ? 1 : 4);
    return true;
}

// ---- Drawing ----

// Renders a whole scene and turns it into a picture. If several threads need the same scene at once, it is rendered
// only once.
bool Render(const ContentJob::Sources& sources, const Json& values, int width, int height, float tile, Image& image,
    std::string& problem) {
    // The scene sees TILE and those settings whose names begin with a capital letter. The others
    // are for this program alone.
    std::vector<std::string> declared{"TILE=" + std::to_string(tile)};
    for (const auto& [key, value] : values.items())
        if (std::isupper(static_cast<unsigned char>(key[0]))) declared.push_back(key + "=" + value.dump());
    // Collects all that influences the rendering. A new setting that changes what the renderer
    // draws has to get in here, or an old picture would be found instead.
    std::string scene, all(LOOK_VERSION);
    for (const auto& [path, text] : sources) {
        if (path == VALUES) continue;
        // The file to render is the one that ends with ".pov"; the rest are files that it
        // includes. With several such files, the last one would be drawn.
        if (path.ends_with(".pov")) scene = fs::path(path).filename().string();
        all += path + '\n' + text + '\n';
    }
    for (const std::string& one : declared) all += one + ' ';
    const std::string digest = DigestOf(all + std::to_string(width) + "x" + std::to_string(height));

    // One lock for each digest. Entries stay until the program ends, so a thread that comes later
    // finds the same lock.
    static std::mutex lock;
    static std::map<std::string, std::shared_ptr<std::mutex>> running;
    std::shared_ptr<std::mutex> own;
    {
        // Held only while looking up the scene's own lock, so different scenes can be rendered
        // side by side.
        std::lock_guard guard(lock);
        auto& found = running[digest];
        if (!found) found = std::make_shared<std::mutex>();
        own = found;
    }
    // A second thread with the same scene waits here, and then finds the picture that the first
    // has kept. If the first failed, the second tries again.
    std::lock_guard guard(*own);
    if (buildcache::FindPicture(digest, image)) return true;

    std::string folder = (fs::temp_directory_path() / "pictureXXXXXX").string();
    if (!mkdtemp(folder.data())) return problem = "no folder for the renderer", false;
    // All sources land in one folder under their bare names, so the files of a scene must have
    // different names even if their folders differ.
    for (const auto& [path, text] : sources)
        if (path != VALUES && !WriteFile(folder + "/" + fs::path(path).filename().string(), text, &problem))
            return false;
    // "+UA" asks for transparency, "+FN16" and the gamma of 1 for the 16-bit linear PNG that
    // `ReadLight` expects, and "-D" for no window.
    std::vector<std::string> words{"povray", "+L" + folder, "+I" + folder + "/" + scene, "+O" + folder + "/raw.png",
        "+W" + std::to_string(width), "+H" + std::to_string(height),
        // Only a single thread ("+WT1") draws the same bytes each time.
        "+UA", "+FN16", "File_Gamma=1.0", "+A0.1", "+AM2", "+R2", "+WT1", "-D"};
    for (const std::string& one : declared) words.push_back("Declare=" + one);
    problem = WithItsLine(RunRenderer(folder, words), sources);
    LinearImage light;
    if (problem.empty() && !ReadLight(folder + "/raw.png", light)) problem = "the renderer left no picture";
    // Comes before the check for problems, so that a failed rendering leaves no folder behind
    // either.
    fs::remove_all(folder);
    if (!problem.empty()) return false;
    // The glow grows with the drawing scale: 64 pixels a unit give 1, 96 give 1.5.
    image = ToneMap(light, tile / 64);
    buildcache::KeepPicture(digest, image);
    return true;
}

// ---- Changes to drawn pictures ----

struct Area {
    // `Right` and `Bottom` lie one past the last pixel, so differences are sizes.
    int Left, Top, Right, Bottom;
};

// Finds the smallest area with all visible pixels; opacity up to 2 counts as invisible. The area
// starts inside out, so the first visible pixel sets all four sides.
Area SeenArea(const Image& image) {
    Area area{image.Width, image.Height, 0, 0};
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x)
            if (image.At(x, y)[3] > 2)
                area = {std::min(area.Left, x), std::min(area.Top, y), std::max(area.Right, x + 1),
                    std::max(area.Bottom, y + 1)};
    // An empty picture still gets an area of one pixel, because callers divide by its size.
    if (area.Right <= area.Left) area = {0, 0, 1, 1};
    return area;
}

// Scales an area of the image to another size. Each new pixel is the mean of the old pixels that it covers, weighted by
// their alpha.
Image Resized(const Image& image, const Area& area, int width, int height) {
    Image result(width, height);
    const float stepX = float(area.Right - area.Left) / float(width),
                stepY = float(area.Bottom - area.Top) / float(height);
    // How much of the old pixel `at` lies between `from` and `to`: pixel 3 and the range 2.5 to
    // 3.25 share 0.25.
    const auto share = [](int at, float from, float to) {
        return std::max(0.0f, std::min(float(at + 1), to) - std::max(float(at), from));
    };
    for (int y = 0; y < height; ++y)
        for (int x = 0; x < width; ++x) {
            const float left = float(area.Left) + float(x) * stepX, top = float(area.Top) + float(y) * stepY,
                        right = left + stepX, bottom = top + stepY;
            std::array<float, 4> sum{};
            for (int row = int(top); row < std::min(int(std::ceil(bottom)), image.Height); ++row)
                for (int column = int(left); column < std::min(int(std::ceil(right)), image.Width); ++column) {
                    const uint8_t* pixel = image.At(column, row);
                    // Weighting by opacity keeps the colour of transparent pixels out of the
                    // edges.
                    const float alpha = share(column, left, right) * share(row, top, bottom) * float(pixel[3]);
                    for (size_t c = 0; c < 3; ++c) sum[c] += float(pixel[c]) * alpha;
                    sum[3] += alpha;
                }
            uint8_t* to = result.At(x, y);
            for (size_t c = 0; c < 3; ++c) to[c] = sum[3] > 0 ? uint8_t(std::min(255.0f, sum[c] / sum[3] + 0.5f)) : 0;
            // Opacity is the mean over the whole covered area, so an edge that is half empty
            // becomes half transparent.
            to[3] = uint8_t(std::min(255.0f, sum[3] / (stepX * stepY) + 0.5f));
        }
    return result;
}

// Puts the visible part of a picture in the middle of a square. A part that is too large is made smaller.
Image Fitted(const Image& image, int side) {
    const Area area = SeenArea(image);
    // The limit of 1 means that small parts are never enlarged. A part of 200 by 100 in a square
    // of 50 is scaled by 0.25 to 50 by 25, and lies 12 pixels below the top.
    const float scale = std::min(float(side) / float(std::max(area.Right - area.Left, area.Bottom - area.Top)), 1.0f);
    const int width = std::max(1, int(float(area.Right - area.Left) * scale)),
              height = std::max(1, int(float(area.Bottom - area.Top) * scale));
    const Image inner = Resized(image, area, width, height);
    Image result(side, side);
    for (int y = 0; y < height; ++y)
        std::copy_n(inner.At(0, y), inner.RowSize(), result.At((side - width) / 2, (side - height) / 2 + y));
    return result;
}

// Turns a picture into a blueprint: white and blue lines on transparent blue.
void MakeBlueprint(Image& image) {
    // Each pixel needs its neighbours as they were, so the loop reads from a copy.
    const Image from = image;
    const auto bright = [&](int x, int y) {
        const uint8_t* pixel = from.At(std::clamp(x, 0, from.Width - 1), std::clamp(y, 0, from.Height - 1));
        // Brightness is multiplied by opacity, so an object's outline against empty ground shows
        // up as a line too.
        return (0.3f * float(pixel[0]) + 0.6f * float(pixel[1]) + 0.1f * float(pixel[2])) / 255 * float(pixel[3]) / 255;
    };
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x) {
            // Lines appear where brightness changes between the neighbours on both sides.
            const float line = std::min(
                1.0f, 1.7f * std::hypot(bright(x + 1, y) - bright(x - 1, y), bright(x, y + 1) - bright(x, y - 1)));
            const float fill = bright(x, y) * 0.35f;
            uint8_t* pixel = image.At(x, y);
            const std::array<float, 3> low{0.07f, 0.28f, 0.52f}, high{0.80f, 0.95f, 1.0f};
            for (size_t c = 0; c < 3; ++c)
                pixel[c] = uint8_t(std::lerp(low[c], high[c], std::min(1.0f, line + fill)) * 255);
            // Plain areas keep 55% of their opacity; a line of 0.45 or more keeps all of it.
            pixel[3] = uint8_t(float(pixel[3]) * std::min(1.0f, 0.55f + line));
        }
}

// Fills in the fourth channel of a planet's surface, which says how much light it reflects. Seas reflect the most.
void SetShine(Image& image, bool hasSeas) {
    // land reflects little, but never 0: smaller copies of the picture lose the colour of pixels with 0
    constexpr int DRY = 64;
    for (size_t i = 0; i < image.Pixels.size(); i += 4) {
        // Water is where blue exceeds red by more than 20, and pale pixels lose some of their
        // shine. The colour 40, 60, 90 gives (50 - 20) * 4 - 40 = 80. White gives a negative
        // number, which is raised to `DRY`.
        const int blue = image.Pixels[i + 2] - image.Pixels[i],
                  bright = std::min({image.Pixels[i], image.Pixels[i + 1], image.Pixels[i + 2]});
        image.Pixels[i + 3] = uint8_t(hasSeas ? std::clamp((blue - 20) * 4 - bright, DRY, 255) : DRY);
    }
}

constexpr std::array<float, 3> SPACE{4, 10, 22};  // the dark colour behind scenes in opaque pictures

// Makes a blurred background for dialogs, half as large as `image`. A `dim` below 1 makes it darker.
Image Backdrop(const Image& image, float dim, float blur) {
    Image result = Resized(image, {0, 0, image.Width, image.Height}, image.Width / 2, image.Height / 2);
    // Only borrowed for `Blur`: these are screen values from 0 to 255, not linear light.
    LinearImage light{result.Width, result.Height, std::vector<float>(result.Pixels.size())};
    for (size_t i = 0; i < light.Pixels.size(); i += 4)
        for (size_t c = 0; c < 3; ++c)
            light.Pixels[i + c] = std::lerp(
                SPACE[c], float(result.Pixels[i + c]) * dim, float(result.Pixels[i + 3]) / 255);
    // The radius follows the width, so the blur looks the same at any size. Continued edges keep
    // the border from getting darker.
    Blur(light, float(result.Width) / 100 * blur, Edges::GO_ON);
    for (size_t i = 0; i < light.Pixels.size(); ++i)
        result.Pixels[i] = i % 4 == 3 ? uint8_t(255) : uint8_t(std::min(255.0f, light.Pixels[i] + 0.5f));
    return result;
}

}  // namespace

Image Resized(const Image& image, int width, int height) {
    return Resized(image, {0, 0, image.Width, image.Height}, width, height);
}

// Writes a PNG file quickly, though it becomes larger. Players get large pictures in another format.
static std::string WriteLargePng(const Image& image) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.flags = PNG_IMAGE_FLAG_FAST;
    png.width = png_uint_32(image.Width);
    png.height = png_uint_32(image.Height);
    png.format = PNG_FORMAT_RGBA;
    // An upper bound for the file's size, so one call is enough. The call then sets `size` to the
    // real length.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string file(size, '\0');
    if (!png_image_write_to_memory(&png, file.data(), &size, 0, image.Pixels.data(), 0, nullptr)) return {};
    file.resize(size);
    return file;
}

// Rounds colours to multiples of `step`, which must be at least 1, because fewer different values
// compress better. With 4, 130 becomes 132, and 255 would become 256 but is limited. Fully
// transparent pixels become black, since their colour can't be seen; `i | 3` is the index of the
// same pixel's opacity.
std::string WriteSmallPng(Image image, int step) {
    for (size_t i = 0; i < image.Pixels.size(); ++i)
        if (i % 4 != 3)
            image.Pixels[i] = image.Pixels[i | 3] ? uint8_t(std::min((image.Pixels[i] + step / 2) / step * step, 255))
                                                  : uint8_t(0);
    constexpr int LARGE_PIXELS = 256 * 256;
    return image.Width * image.Height < LARGE_PIXELS ? WritePng(image) : WriteLargePng(image);
}

// Lets a pixel take the colour of its left neighbour if both are equally opaque and nearly alike.
// The neighbour may already have been changed, so a run is compared with its first colour and
// can't drift: with a limit of 4, the reds 10, 13, 16 become 10, 10, 16.
Image MergeSimilarPixels(Image image, int most) {
    for (int y = 0; y < image.Height; ++y)
        for (int x = 1; x < image.Width; ++x) {
            uint8_t *pixel = image.At(x, y), *left = pixel - 4;
            if (pixel[3] == left[3] && std::abs(pixel[0] - left[0]) <= most && std::abs(pixel[1] - left[1]) <= most
                && std::abs(pixel[2] - left[2]) <= most)
                std::copy_n(left, 3, pixel);
        }
    return image;
}

std::string WriteIcon(Image image) {
    constexpr int STEP = 4, OPACITY_STEP = 8;
    // Opacity is rounded first, because only equally opaque pixels are merged afterwards. An
    // opacity of 3 becomes 0, so `WriteSmallPng` then clears the colour as well.
    for (size_t i = 3; i < image.Pixels.size(); i += 4)
        image.Pixels[i] = uint8_t(std::min((image.Pixels[i] + OPACITY_STEP / 2) / OPACITY_STEP * OPACITY_STEP, 255));
    return WriteSmallPng(MergeSimilarPixels(std::move(image), STEP), STEP);
}

// JPEG has no transparency, so the picture is laid over `SPACE` first.
std::string WriteJpeg(const Image& image) {
    Image filled(image.Width, image.Height, PixelFormat::RGB);
    for (int y = 0; y < image.Height; ++y)
        for (int x = 0; x < image.Width; ++x)
            for (size_t c = 0; c < 3; ++c)
                filled.At(x, y)[c] = uint8_t(
                    std::lerp(SPACE[c], float(image.At(x, y)[c]), float(image.At(x, y)[3]) / 255));
    return WriteJpeg(filled, 92);
}

// Makes the file of one job. Size and hot spot are worked out from the settings before and after
// rendering, and must follow each crop.
static std::string DrawScene(const ContentJob::Sources& sources, std::string& problem) {
    Json values;
    if (!ParseJson(sources.at(std::string(VALUES)), values, &problem)) return {};
    // For a building, `cells` is its size in cells of the base's grid, and `units` its length in the scene, along the x
    // axis. Other pictures have a size in pixels.
    const Json ground = values.value("cells", Json(0));
    // One number means a square ground, a list gives both sides. 0 means that the picture is no
    // building.
    const float cells = ground.is_array() ? ground.at(0).get<float>() : ground.get<float>(),
                cellsY = ground.is_array() ? ground.at(1).get<float>() : cells;
    const int margin = values.value("margin", 16);  // pixels around the object, for its shadow and glow
    // `tile` is the number of pixels for one unit of the scene: 2 cells that are 4 units long give
    // 96 * 2 / 4 = 48.
    const float units = values.value("units", cells),
                tile = values.value("tile", cells > 0 ? float(TILE_SIZE) * cells / units : 64.0f);
    // The picture shows the building's ground from a corner. `side` and `sideY` are the widths, in pixels, that the two
    // front sides of the ground take up in the picture.
    const float side = tile * units, sideY = cells > 0 ? side * cellsY / cells : side;
    int width = 0, height = 0;
    if (cells > 0) {
        // With the default settings, 2 by 2 cells have two sides of 192 pixels, so the width is
        // 384 + 32 = 416. The height is 271.5 for the ground and 307.2 for what stands on it, cut
        // to 578, plus 32: 610.
        width = int(side + sideY + 0.5f) + 2 * margin;
        height = int((side + sideY) * VIEW_SINE + values.value("high", 3.2f) * tile) + 2 * margin;
    } else {
        const Json size = values.value("size", Json(256));
        width = size.is_array() ? size.at(0).get<int>() : size.get<int>();
        height = size.is_array() ? size.at(1).get<int>() : width;
    }
    if (width < 1 || height < 1 || width > MAX_IMAGE_SIDE || height > MAX_IMAGE_SIDE)
        return problem = "its size can't be drawn", std::string();
    Image image;
    if (!Render(sources, values, width, height, tile, image, problem)) return {};

    // The middle, unless it is a building: 2 by 2 cells with the default settings get 16 + 96 =
    // 112 and 610 - 16 - 136 = 458.
    HotSpot spot{width / 2, height / 2};
    // A building's position is the centre of its first cell, even if it covers several cells.
    if (cells > 0) spot = {margin + int(side / cells + 0.5f), height - margin - int(sideY * VIEW_SINE + 0.5f)};
    const Area seen = SeenArea(image);
    const bool isIcon = values.contains("fit") || values.contains("most");
    // "fit" sets the side of the square. "most" only limits it: with 128, a visible part of 90 by
    // 60 gets a square of 90, one of 300 by 200 gets 128. Without both the result is 0, and the
    // picture is cropped instead.
    if (const int fit = values.value(
            "fit", std::min(values.value("most", 0), std::max(seen.Right - seen.Left, seen.Bottom - seen.Top)))) {
        image = Fitted(image, fit);
        spot = {fit / 2, fit / 2};
    } else if (!values.value("whole", false)) {
        image = Resized(image, seen, seen.Right - seen.Left, seen.Bottom - seen.Top);
        // Cropping moves the upper left corner, so the spot moves by the same amount.
        spot = {spot.X - seen.Left, spot.Y - seen.Top};
    }
    if (values.value("blueprint", false)) MakeBlueprint(image);
    // Has to come after the crop, since it replaces opacity by shine. Even `false` counts here: it
    // makes the whole surface dry.
    if (values.contains("seas")) SetShine(image, values["seas"].get<bool>());
    if (const float dim = values.value("dim", 0.0f); dim > 0) image = Backdrop(image, dim, values.value("blur", 1.0f));
    // JPEG files get no hot spot. The same setting chose the ending ".jpg" in `FindDrawnPictures`.
    if (values.value("photo", false)) return WriteJpeg(image);
    return WithHotSpot(isIcon ? WriteIcon(std::move(image)) : WriteSmallPng(std::move(image)), spot);
}

// ---- Hot spots ----

constexpr size_t FIRST_CHUNK = 8, HEADER_END = 33, PLACE_LENGTH = 9;  // positions and lengths in a PNG file, in bytes

// Reads four bytes, highest first, as PNG stores numbers. The caller makes sure that they exist.
// Without the cast, bytes above 127 could count as negative.
static uint32_t NumberAt(std::string_view bytes, size_t at) {
    uint32_t number = 0;
    for (size_t i = 0; i < 4; ++i) number = number << 8 | static_cast<uint8_t>(bytes[at + i]);
    return number;
}

static void AppendNumber(std::string& bytes, uint32_t number) {
    for (int shift = 24; shift >= 0; shift -= 8) bytes += static_cast<char>(number >> shift & 255);
}

std::string WithHotSpot(const std::string& png, HotSpot spot) {
    // Too short for a PNG signature and header. This also passes on the empty result of a failed
    // write.
    if (png.size() < HEADER_END) return png;
    // The chunk stores where the picture's upper left corner lies, measured from the hot spot, so both numbers are
    // negative.
    std::string chunk = "oFFs";
    // A negative number is stored as its two's complement: -112 becomes the bytes FF FF FF 90.
    AppendNumber(chunk, static_cast<uint32_t>(-spot.X));
    AppendNumber(chunk, static_cast<uint32_t>(-spot.Y));
    chunk += '\0';  // the unit: pixels
    // The chunk goes right behind the header, because PNG wants it before the image data.
    std::string all = png.substr(0, HEADER_END);
    // The length counts the data alone: two numbers of 4 bytes and the unit. The checksum below
    // also covers the chunk's name.
    AppendNumber(all, PLACE_LENGTH);
    all += chunk;
    AppendNumber(all,
        static_cast<uint32_t>(crc32(0, reinterpret_cast<const Bytef*>(chunk.data()), static_cast<uInt>(chunk.size()))));
    return all + png.substr(HEADER_END);
}

// Walks from chunk to chunk until it finds the hot spot, and returns nothing if there is none.
std::optional<HotSpot> HotSpotOf(std::string_view png) {
    for (size_t at = FIRST_CHUNK; at + 12 <= png.size();) {
        // Besides its data, a chunk has 12 bytes: length, name and checksum. The loop's condition
        // keeps this subtraction from going below 0.
        const size_t length = NumberAt(png, at), left = png.size() - at - 12;
        // The chunk claims more data than the file has left, so the file is cut off or no PNG.
        if (length > left) return {};
        if (png.substr(at + 4, 4) == "oFFs" && length == PLACE_LENGTH)
            return HotSpot{-static_cast<int>(NumberAt(png, at + 8)), -static_cast<int>(NumberAt(png, at + 12))};
        at += length + 12;
    }
    return {};
}

}  // namespace qd
