#pragma once
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

class BookmarkController;
class MetaObjectController;

// Bookmarks of places on maps. The server sends a `BookmarkController` for each. A place can be kept only once, and the
// player is told if it is kept already.
namespace MapBookmarks {
void Add(const MetaObjectController& object);
void AddPlace(Vector2 place);                                // of the map that is shown
Vector2 PlaceOf(const BookmarkController& bookmark);         // on its map, now: planets and rifts move
BookmarkController* Of(const MetaObjectController& object);  // null: the player hasn't kept it
MetaObjectController* ThingAt(
    const BookmarkController& bookmark);           // null: it keeps an empty place, or its map isn't open
bool IsThere(const BookmarkController& bookmark);  // false while the sector of the place is closed
std::string NameOf(const MetaObjectController& object);
std::string TextOf(const MetaObjectController& object);  // the place of the object: "Aurelle 128, 40"
bool Exists(std::string_view clientPos);  // whether the place "MAP,X,Y" is kept, with X and Y as players read them
}  // namespace MapBookmarks

}  // namespace qd
