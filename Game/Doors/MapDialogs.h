#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

class ObjectController;

// The star chart: all sectors around the player's home. With a `mapId`, the chart first zooms in on that map.
struct StarChartInitData : DialogInitProperties {
    explicit StarChartInitData(int mapId = 0) : MapId(mapId) {}
    const int MapId;
};

// Lists objects that overlap on a map, so that the player can choose one.
struct MultiObjectSelectInitData : DialogInitProperties {
    struct Choice {
        WeakRef<ObjectController> Object;
        std::string Name;  // a text with placeholders
    };
    std::vector<Choice> Objects;
    Vector2 Place{};
    bool IsForEscort = false;  // true: the selected fleet will escort the object that the player chooses
};

// The player's bookmarks, and a list of the players who have attacked this player.
struct BookmarksInitData : DialogInitProperties {};
struct EditBookmarkInitData : DialogInitProperties {
    explicit EditBookmarkInitData(std::string_view bookmarkId) : BookmarkId(bookmarkId) {}
    const std::string BookmarkId;
};

}  // namespace qd
