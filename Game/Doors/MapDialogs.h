// What the maps open.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// The star chart: all sectors around the player's home. One may be looked at closely from the beginning.
struct DeepSpaceInitData : DialogInitProperties {
    explicit DeepSpaceInitData(int mapId = 0) : MapId(mapId) {}
    const int MapId;
};

// What the player wants to find again on the maps, and who has attacked them.
struct BookmarksInitData : DialogInitProperties {};
// The name and colour of one.
struct EditBookmarkInitData : DialogInitProperties {
    explicit EditBookmarkInitData(std::string_view bookmarkId) : BookmarkId(bookmarkId) {}
    const std::string BookmarkId;
};

}  // namespace qd
