#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/UIControllers/Common/MenuActions.h"

namespace qd {

static const MenuAction<BaseBookmarkController> BOOKMARK_MENU[] = {
    {ContextButton::Dispose_Bookmark, [](BaseBookmarkController& bookmark) { bookmark.Delete(); }},
};
static const MenuActions<BaseBookmarkController> BOOKMARKS(BOOKMARK_MENU);

}  // namespace qd
