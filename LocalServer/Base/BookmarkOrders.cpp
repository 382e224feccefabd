// Orders for bookmarks: places on maps, and kinds of fleets, that the player wants to find again.
#include "LocalServer/Base/Orders.h"

namespace qd::server {
namespace {

constexpr std::ptrdiff_t MAX_BOOKMARKS = 100;

BaseObject* MakeBookmark(BaseChange& base, std::string_view type) {
    const auto have = std::ranges::count_if(
        base.Base.Objects, [](const BaseObject& object) { return object.Type.starts_with("Bookmark"); });
    return have < MAX_BOOKMARKS ? &base.Make(type) : nullptr;
}

const char* Finish(BaseChange& base, const BaseObject& bookmark) {
    AppendObject(base.Lines, bookmark);
    base.Tell('v', bookmark.Id, "end");
    return nullptr;
}

// The order for a place on a map has six values, the order for a kind of fleet only four.
const char* Add(BaseChange& base, BaseObject&, const Words& values) {
    int map = 0, x = 0, y = 0;
    if (values.size() < 6) {
        const ItemType* type = base.Known.Find(values[0]);
        if (!type || type->Tag != "FleetTemplate") return "type";
        BaseObject* bookmark = MakeBookmark(base, "BookmarkTag");
        if (!bookmark) return "bookmarks";
        bookmark->Values = {{"fleetTags", std::string(values[1])}, {"obj", std::string(values[0])}};
        return Finish(base, *bookmark);
    }
    if (!FromText(values[1], map) || !FromText(values[2], x) || !FromText(values[3], y)) return "type";
    BaseObject* bookmark = MakeBookmark(base, "Bookmark");
    if (!bookmark) return "bookmarks";
    bookmark->Values = {{"name", WithBlanks(values[0])}, {"flag", 0}, {"meta", map}, {"x", x}, {"y", y},
        {"clientPos", std::string(values[4])}};
    return Finish(base, *bookmark);
}

// The first value is "name" or "flag", and the second is the new name or colour.
const char* Change(BaseChange& base, BaseObject& bookmark, const Words& values) {
    int flag = 0;
    if (values[0] == "flag" && FromText(values[1], flag)) {
        base.Set(bookmark, "flag", flag);
        return nullptr;
    }
    if (values[0] != "name" || values[1].empty() || values[1].size() > 100) return "name";
    base.Set(bookmark, "name", WithBlanks(values[1]));
    return nullptr;
}

const char* Drop(BaseChange& base, BaseObject& bookmark, const Words&) {
    base.Tell('v', bookmark.Id, "d");  // for the player's other devices, as this one has removed the bookmark already
    base.Remove(bookmark.Id);
    return nullptr;
}

constexpr OrderHandler BOOKMARK_ORDERS[] = {
    {"", "bm", 4, &Add},
    {"Bookmark", "v", 2, &Change},
    {"BookmarkTag", "v", 2, &Change},
    {"Bookmark", "r", 0, &Drop},
    {"BookmarkTag", "r", 0, &Drop},
};

}  // namespace

const HandlerTables BOOKMARK_HANDLERS{BOOKMARK_ORDERS, {}};

}  // namespace qd::server
