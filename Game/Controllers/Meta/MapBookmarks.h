#pragma once
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

class BookmarkController;
class MetaObjectController;

// The player's bookmarks of places on maps. The server sends a `BookmarkController` for each. A place can have only one
// bookmark: if the player adds a second one, a message says so.
namespace MapBookmarks {
void Add(const MetaObjectController& object);
void AddPlace(Vector2 place);                                        // `place` is on the shown map
Vector2 PlaceOf(const BookmarkController& bookmark);                 // the present position; planets and rifts move
BookmarkController* BookmarkOf(const MetaObjectController& object);  // null: the object has no bookmark
// The object at the place; null: there is none, or its map isn't open.
MetaObjectController* ObjectAt(const BookmarkController& bookmark);
bool IsSectorOpen(const BookmarkController& bookmark);  // false while the place's sector is closed
std::string NameOf(const MetaObjectController& object);
// the object's position as players see it, such as "Aurelle 128, 40"
std::string TextOf(const MetaObjectController& object);
// Whether there is a bookmark for the place "MAP,X,Y", with X and Y as players see them.
bool Exists(std::string_view clientPos);
}  // namespace MapBookmarks

}  // namespace qd
