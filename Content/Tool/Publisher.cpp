#include "Content/Tool/BuildCache.h"
#include "Content/Tool/ContentBuilder.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/BundleManifest.h"
#include "Platform/Assets/DownloadCache.h"
#include "Platform/Base/Files.h"
#include "Platform/Images/Image.h"
#include <filesystem>

namespace qd {

namespace fs = std::filesystem;

// Returns the bundle to which a file belongs. Each folder of the second level, such as "gameassets/audio", has a bundle
// of its own.
static std::string BundleOf(const std::string& path) {
    // The client needs this file first, to check whether it can read the definitions.
    if (path.ends_with("/schemas.bytes")) return std::string(BundleManifest::PRELOAD_FILE);
    const size_t first = path.find('/'), second = path.find('/', first + 1);
    if (first == std::string::npos || second == std::string::npos) return std::string(BundleManifest::PRELOAD_FILE);
    // Small copies of pictures have a bundle of their own, which loads before the rest.
    return path.substr(0, second) + (path.find("/mips/") != std::string::npos ? "_mips.kapsel" : ".kapsel");
}

// Returns the name by which the client asks for a file. Names such as "config_.bytes" get the platform's name after the
// "_".
static std::string NetworkPath(const std::string& path) {
    constexpr std::string_view ENDING = "_.bytes", PHOTO = ".jpg";
    // The client asks for all pictures as ".png", and recognises the format by the file's first bytes.
    if (path.ends_with(PHOTO)) return path.substr(0, path.size() - PHOTO.size()) + ".png";
    return path.ends_with(ENDING)
        ? path.substr(0, path.size() - ENDING.size() + 1) + std::string(Config::PLATFORM_TOKEN) + ".bytes"
        : path;
}

// Compresses large pictures. Their files become about two thirds smaller.
static void UseCompressedPictures(std::map<std::string, std::vector<PackedFile>>& bundles) {
    constexpr size_t LARGE_BYTES = 16 << 10;
    std::vector<std::function<void()>> all;
    for (auto& [url, files] : bundles)
        for (PackedFile& file : files)
            if (file.Bytes.size() >= LARGE_BYTES && file.Name.ends_with(".png") && file.Bytes.starts_with("\x89PNG"))
                all.emplace_back([&file] {
                    Image image;
                    if (!ReadImage(file.Bytes, image) || image.Format == PixelFormat::COVERAGE) return;
                    std::string packed = buildcache::PackPicture(image, FourthChannel::ANYTHING);
                    if (!packed.empty() && packed.size() < file.Bytes.size()) file.Bytes = std::move(packed);
                });
    RunInParallel(all);
}

std::string PublishContent(const std::string& builtFolder, const std::string& targetFolder) {
    std::map<std::string, std::vector<PackedFile>> bundles{{std::string(BundleManifest::PRELOAD_FILE), {}}};
    std::string problem;
    std::vector<std::string> paths;
    for (const auto& entry : fs::recursive_directory_iterator(builtFolder))
        if (const std::string path = entry.path().lexically_relative(builtFolder).generic_string();
            entry.is_regular_file() && !path.starts_with('.') && !path.starts_with("Drawn/"))
            // The pictures in "Drawn/" are left out, since the atlases contain them.
            paths.push_back(path);
    std::ranges::sort(paths);
    for (const std::string& path : paths) {
        PackedFile& file = bundles[BundleOf(path)].emplace_back("assets/" + NetworkPath(path), "");
        if (!ReadFile(builtFolder + "/" + path, file.Bytes, &problem)) return problem;
    }

    UseCompressedPictures(bundles);

    const auto write = [&](std::string url, const std::string& bytes) {
        std::ranges::replace(url, '/', '_');  // all bundles lie in one folder
        return WriteFile(
            targetFolder + "/assets/bundles/" + std::string(Config::PLATFORM_TOKEN) + "_" + url, bytes, &problem);
    };
    std::vector<Ref<AssetBundleInfo>> infos;
    std::vector<BundleManifest::Entry> entries;
    for (const auto& [url, files] : bundles) {
        if (files.empty()) continue;
        const std::string bytes = Bundle::Pack(files);
        const auto info = infos.emplace_back(New<AssetBundleInfo>());
        info->Url = url;
        info->UrlWithPrefix = std::string(Config::PLATFORM_TOKEN) + "_" + url;
        info->Hash = DigestOf(bytes);
        info->LengthBytes = static_cast<int64_t>(bytes.size());
        BundleManifest::Entry& entry = entries.emplace_back(*info);
        for (const PackedFile& file : files) entry.Assets.push_back(file.Name.substr(file.Name.find('/') + 1));
        if (!write(url, bytes)) return problem;
    }
    const auto writeManifest = [&](std::string_view url, const std::string& name, std::string bytes) {
        const PackedFile file{name, std::move(bytes)};
        return write(std::string(url), Bundle::Pack({&file, 1}));
    };
    if (!writeManifest(BundleManifest::OLD_FILE, "manifest.bytes", BundleManifest::WriteOld(entries))) return problem;
    if (!writeManifest(BundleManifest::ManifestFileName, "manifest_new.txt", BundleManifest::WriteNew(entries)))
        return problem;
    return {};
}

}  // namespace qd
