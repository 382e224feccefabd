/*
 * Looks up and stores files by name in two folders, one in the project and one on this machine.
 * Lookups with `Find` try the project first, while new files are written to the machine's folder
 * alone. The names asked for during a build are remembered, and `SaveInProject` uses them
 * afterwards to copy missing files into the project and to delete the others there. Pictures take
 * the same path, packed as WebP.
 */
#include "Content/Tool/BuildCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Images/Image.h"
#include <cstdlib>
#include <filesystem>
#include <mutex>
#include <set>
#include <webp/decode.h>
#include <webp/encode.h>

namespace qd::buildcache {

namespace fs = std::filesystem;
constexpr float COLOUR_QUALITY = 90;

// Guards `sRequested`, since several threads may ask for files at once. `sProject` is read without
// it, so it must be set before those threads start.
static std::mutex sLock;
static std::string sProject;
static std::set<std::string> sRequested;

// Spreads the files over subfolders named after the first two characters: "3fa9.webp" lies in
// "3f/3fa9.webp".
static std::string CachedFilePath(const std::string& folder, const std::string& name) {
    return folder + "/" + name.substr(0, 2) + "/" + name;
}

static void MarkRequested(const std::string& name) {
    std::lock_guard guard(sLock);
    sRequested.insert(name);
}

// ---- Folders of the cache ----

void SetProjectFolder(const std::string& sourceFolder) { sProject = sourceFolder + "/BuildCache"; }

// The first variable that is set and not empty decides: CCACHE_DIR, then XDG_CACHE_HOME, then HOME
// with ".cache". Without them, the system's temporary folder is used.
static std::string MachineFolder() {
    const auto variable = [](const char* name) {
        const char* value = std::getenv(name);
        return fs::path(value ? value : "");
    };
    if (const fs::path own = variable("CCACHE_DIR"); !own.empty()) return (own / "pictures").string();
    fs::path caches = variable("XDG_CACHE_HOME");
    if (caches.empty()) {
        const fs::path home = variable("HOME");
        caches = home.empty() ? fs::temp_directory_path() : home / ".cache";
    }
    return (caches / "ccache" / "pictures").string();
}

// The name is noted even if the file is found, since `SaveInProject` deletes project files whose
// names weren't noted.
bool Find(const std::string& name, std::string& bytes) {
    MarkRequested(name);
    return (!sProject.empty() && ReadFile(CachedFilePath(sProject, name), bytes)) || FindOnMachine(name, bytes);
}

bool FindOnMachine(const std::string& name, std::string& bytes) {
    const std::string kept = CachedFilePath(MachineFolder(), name);
    // the file is empty if the machine stopped while writing it
    if (!ReadFile(kept, bytes) || bytes.empty()) return false;
    std::error_code ignored;
    fs::last_write_time(kept, fs::file_time_type::clock::now(), ignored);  // marks the file as still in use
    return true;
}

void Keep(const std::string& name, const std::string& bytes) {
    (void)WriteFile(CachedFilePath(MachineFolder(), name), bytes);
}

int CountMissing() {
    std::lock_guard guard(sLock);
    int missing = 0;
    for (const std::string& name : sRequested) missing += !fs::exists(CachedFilePath(sProject, name));
    return missing;
}

std::string SaveInProject() {
    std::lock_guard guard(sLock);
    std::string problem, bytes;
    // Missing files are copied before unused ones are deleted, and an error returns at once, so a
    // failed copy deletes nothing.
    for (const std::string& name : sRequested) {
        const std::string file = CachedFilePath(sProject, name);
        if (fs::exists(file)) continue;
        if (!ReadFile(CachedFilePath(MachineFolder(), name), bytes)) return name + " was asked for and never made";
        if (!WriteFile(file, bytes, &problem)) return problem;
    }
    // The paths are collected first, because deleting files during the walk could disturb the
    // iterator.
    std::vector<fs::path> unused;
    for (const auto& entry : fs::recursive_directory_iterator(sProject))
        if (entry.is_regular_file() && !sRequested.contains(entry.path().filename().string()))
            unused.push_back(entry.path());
    for (const fs::path& file : unused) fs::remove(file);
    return {};
}

// ---- Pictures ----

std::string PackPicture(const Image& image, FourthChannel fourth) {
    WebPConfig config;
    WebPPicture picture;
    if (!WebPConfigPreset(&config, WEBP_PRESET_DEFAULT, COLOUR_QUALITY) || !WebPPictureInit(&picture)) return {};
    config.alpha_quality = 100;
    config.use_sharp_yuv = 1;
    // `exact` makes WebP keep the colours under fully transparent pixels, which matter if the
    // fourth channel isn't opacity.
    config.exact = fourth == FourthChannel::ANYTHING;
    picture.width = image.Width;
    picture.height = image.Height;
    picture.use_argb = 1;
    WebPMemoryWriter writer;
    WebPMemoryWriterInit(&writer);
    picture.writer = WebPMemoryWrite;
    picture.custom_ptr = &writer;
    const int rowSize = static_cast<int>(image.RowSize());
    const bool isRead = image.Format == PixelFormat::RGBA
        ? WebPPictureImportRGBA(&picture, image.Pixels.data(), rowSize)
        : WebPPictureImportRGB(&picture, image.Pixels.data(), rowSize);
    std::string bytes;
    if (isRead && WebPEncode(&config, &picture)) bytes.assign(reinterpret_cast<const char*>(writer.mem), writer.size);
    WebPPictureFree(&picture);
    WebPMemoryWriterClear(&writer);
    return bytes;
}

// Decodes into a new image, so `image` stays unchanged if the bytes can't be read.
static bool Unpack(std::string_view bytes, Image& image) {
    const auto* data = reinterpret_cast<const uint8_t*>(bytes.data());
    WebPBitstreamFeatures features;
    if (WebPGetFeatures(data, bytes.size(), &features) != VP8_STATUS_OK) return false;
    Image read(features.width, features.height);
    if (!WebPDecodeRGBAInto(data, bytes.size(), read.Pixels.data(), read.Pixels.size(), int(read.RowSize())))
        return false;
    image = std::move(read);
    return true;
}

bool FindPicture(const std::string& digest, Image& image) {
    std::string bytes;
    return Find(digest + ".webp", bytes) && Unpack(bytes, image);
}

// Decoding the packed bytes gives `image` the same losses as the kept file. If packing failed, the
// bytes are empty, so nothing is kept and `image` stays as it was.
void KeepPicture(const std::string& digest, Image& image) {
    const std::string bytes = PackPicture(image);
    if (Unpack(bytes, image)) Keep(digest + ".webp", bytes);
}

}  // namespace qd::buildcache
