/*
 * Adds up the sizes of loaded assets by kind, and the downloaded bytes by top folder. The asset
 * figures are read from `Assets` at each call, so they show the present state. Downloads gather in
 * one static list without a lock, and nothing here clears it, so its totals cover the whole run of
 * the program.
 */
#include "Lib/Core/Profile/ResourceProfiler.h"
#include "Lib/Core/Logger.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Models/ModelTemplate.h"
#include "Platform/Sound/AudioClip.h"
#include <fmt/format.h>
#include <numeric>

namespace qd {

static constexpr Logger resourceLog = Log::GetLoggerForClass<ResourceProfiler>();

// A megabyte is 2^20 bytes here, so 1,572,864 bytes give 1.5.
static double Megabytes(auto bytes) { return static_cast<double>(bytes) / (1 << 20); }

// ---- Assets in memory ----

std::vector<LoadedAsset> ResourceProfiler::GetLoadedList(const AssetKind& kind) {
    std::vector<LoadedAsset> list = Assets::ListLoaded(kind);
    // Assets of equal size keep the order in which `ListLoaded` returned them.
    std::ranges::stable_sort(list, {}, &LoadedAsset::Bytes);
    return list;
}

void ResourceProfiler::LogList(const AssetKind& kind) {
    for (const LoadedAsset& asset : GetLoadedList(kind))
        resourceLog.Info(fmt::format("{} size: {:.3f}MB", asset.Name, Megabytes(asset.Bytes)));
}

std::string ResourceProfiler::GetOverview() {
    const std::pair<std::string_view, const AssetKind&> KINDS[] = {
        {"Textures", TEXTURE_KIND}, {"Audio", SOUND_KIND}, {"Material", MATERIAL_KIND}, {"Mesh", MODEL_KIND}};
    std::string text;
    for (const auto& [name, kind] : KINDS) {
        const std::vector<LoadedAsset> list = Assets::ListLoaded(kind);
        // The type of the start value is the type of the sum. With a plain 0, the total would be
        // kept in an `int` and couldn't go beyond 2 GB.
        const size_t bytes = std::accumulate(list.begin(), list.end(), size_t(0),
            [](size_t sum, const LoadedAsset& asset) { return sum + asset.Bytes; });
        text += fmt::format("{}{}: {:.3f}MB ({})", text.empty() ? "" : "\n", name, Megabytes(bytes), list.size());
    }
    return text;
}

void ResourceProfiler::LogOverview() {
    resourceLog.Info("TOTALS:");
    resourceLog.Info(GetOverview());
}

// ---- Downloads ----

// The downloaded bytes for each top folder, in the order of the first downloads.
static std::vector<std::pair<std::string, int64_t>> sDownloaded;

void ResourceProfiler::AddDownload(std::string_view relativeUrl, size_t bytes) {
    // Both kinds of slashes end the folder name, so "maps/a.bin" counts for "maps". Without a
    // slash, the search gives `npos` and the whole address becomes the name of the group, such as
    // "list.json".
    const std::string_view folder = relativeUrl.substr(0, relativeUrl.find_first_of("/\\"));
    auto group = std::ranges::find(sDownloaded, folder, &std::pair<std::string, int64_t>::first);
    // Adding an entry can move the vector's memory, which makes the old iterator invalid, so the
    // one that `emplace` returns has to replace it.
    if (group == sDownloaded.end()) group = sDownloaded.emplace(group, folder, 0);
    group->second += static_cast<int64_t>(bytes);
}

int64_t ResourceProfiler::GetTotalDownloaded() {
    return std::accumulate(sDownloaded.begin(), sDownloaded.end(), int64_t(0),
        [](int64_t sum, const auto& group) { return sum + group.second; });
}

std::string ResourceProfiler::GetDownloadDataStatus() {
    std::string text = fmt::format("\nDownloaded\n\tTotal:{:.2f}MB", Megabytes(GetTotalDownloaded()));
    for (const auto& [folder, bytes] : sDownloaded) text += fmt::format("\n\t{}: {:.2f}MB", folder, Megabytes(bytes));
    return text;
}

}  // namespace qd
