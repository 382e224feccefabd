#pragma once
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Slot.h"

namespace qd {

// What the loaded content takes in memory and what was downloaded, as texts for diagnostics. Main thread.
class ResourceProfiler {
public:
    static std::vector<LoadedAsset> GetLoadedList(const AssetKind& kind);  // the smallest first
    static void LogList(const AssetKind& kind);
    static std::string GetOverview();  // a line for each kind of asset: "Textures: 12.500MB (31)"
    static void LogOverview();

    // Call it for each downloaded file. The address is relative to the content network.
    static void AddDownload(std::string_view relativeUrl, size_t bytes);
    static int64_t GetTotalDownloaded();
    static std::string GetDownloadDataStatus();  // the total, and how much of it belongs to each top folder
};

}  // namespace qd
