#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Slot.h"

namespace qd {

// What the loaded content takes in memory and what was downloaded, as texts for diagnostics. Main thread.
class ResourceProfiler {
public:
    static std::vector<LoadedAsset> GetLoadedList(const AssetKind& kind);  // the smallest first
    static void LogList(const AssetKind& kind);
    static std::string GetOverview();  // of each kind: "Textures: 12.500MB (31)"
    static void LogOverview();

    // Whoever downloads content tells each file's address below the content network, and its size.
    static void AddDownload(std::string_view relativeUrl, size_t bytes);
    static int64_t GetTotalDownloaded();
    static std::string GetDownloadDataStatus();  // the total, and that of each first folder
};

}  // namespace qd
