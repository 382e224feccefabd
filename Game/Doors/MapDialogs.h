// What the maps open.
#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

class ObjectController;

// The star chart: all sectors around the player's home. With a `mapId`, it begins close to that one.
struct DeepSpaceInitData : DialogInitProperties {
    explicit DeepSpaceInitData(int mapId = 0) : MapId(mapId) {}
    const int MapId;
};

// Things on a map that lie above each other, to choose one of them.
struct MultiObjectSelectInitData : DialogInitProperties {
    struct Choice {
        WeakRef<ObjectController> Object;
        std::string Name;  // with places to fill in
    };
    std::vector<Choice> Objects;
    Vector2 Place{};           // on the map
    bool IsForEscort = false;  // the selected fleet will escort the chosen one
};

// What the player wants to find again on the maps, and who has attacked them.
struct BookmarksInitData : DialogInitProperties {};
// Changes the name and colour of a bookmark.
struct EditBookmarkInitData : DialogInitProperties {
    explicit EditBookmarkInitData(std::string_view bookmarkId) : BookmarkId(bookmarkId) {}
    const std::string BookmarkId;
};

}  // namespace qd
