#pragma once
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

class BookmarkController;
class MetaObjectController;

// Bookmarks of places on maps. The server sends a `BookmarkController` for each bookmark. Each place can have only one;
// if the player tries to add a second one, a message says so.
namespace MapBookmarks {
void Add(const MetaObjectController& object);
void AddPlace(Vector2 place);                         // `place` is on the shown map
Vector2 PlaceOf(const BookmarkController& bookmark);  // where the place is now on its map: planets and rifts move
BookmarkController* Of(const MetaObjectController& object);  // null: the player has no bookmark of this object
MetaObjectController* ThingAt(
    const BookmarkController& bookmark);           // null: there is no object at this place, or its map isn't open
bool IsThere(const BookmarkController& bookmark);  // false while the sector of the place is closed
std::string NameOf(const MetaObjectController& object);
std::string TextOf(const MetaObjectController& object);  // the position of the object, such as "Aurelle 128, 40"
// whether there is a bookmark of the place "MAP,X,Y", with X and Y as the interface shows them
bool Exists(std::string_view clientPos);
}  // namespace MapBookmarks

}  // namespace qd
