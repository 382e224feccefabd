#pragma once
#include "Platform/Math/Vector.h"
#include <string>

namespace qd {

class BookmarkController;
class MetaObjectController;

// The player keeps places of maps; the server then tells of a `BookmarkController` for each. One place is kept once:
// they are told when it is there already.
namespace MapBookmarks {
void Add(const MetaObjectController& object);
void AddPlace(Vector2 place);                                // of the map that is shown
Vector2 PlaceOf(const BookmarkController& bookmark);         // on its map, now: planets and rifts move
BookmarkController* Of(const MetaObjectController& object);  // null: the player hasn't kept it
MetaObjectController* ThingAt(
    const BookmarkController& bookmark);           // null: it keeps an empty place, or its map isn't open
bool IsThere(const BookmarkController& bookmark);  // false while its sector is closed
std::string NameOf(const MetaObjectController& object);
std::string TextOf(const MetaObjectController& object);  // where it is: "Aurelle 128, 40"
bool Exists(std::string_view clientPos);                 // "MAP,X,Y" as players read it
}  // namespace MapBookmarks

}  // namespace qd
