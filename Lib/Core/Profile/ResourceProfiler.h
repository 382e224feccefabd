#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Slot.h"

namespace qd {

// Tells how much memory the content takes, and how much was downloaded. The texts are for developers. Main thread.
class ResourceProfiler {
public:
    static std::vector<LoadedAsset> GetLoadedList(const AssetKind& kind);  // sorted by size, the smallest first
    static void LogList(const AssetKind& kind);
    static std::string GetOverview();  // a line for each kind of asset, such as "Textures: 12.500MB (31)"
    static void LogOverview();

    // Call this for each downloaded file. `relativeUrl` is its address without that of the content server.
    static void AddDownload(std::string_view relativeUrl, size_t bytes);
    static int64_t GetTotalDownloaded();
    static std::string GetDownloadDataStatus();  // the total, and the share of each top folder
};

}  // namespace qd
