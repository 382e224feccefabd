#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/UIControllers/Common/MenuActions.h"
#include "Lib/Engine/UIManagement/UIManager.h"

namespace qd {

static const MenuAction<BaseBookmarkController> BOOKMARK_MENU[] = {
    {ContextButton::Go_To_Bookmark, [](BaseBookmarkController&) { OpenDialog<BookmarksInitData>(); }},
    {ContextButton::Dispose_Bookmark, [](BaseBookmarkController& bookmark) { bookmark.Delete(); }},
};
static const MenuActions<BaseBookmarkController> BOOKMARKS(BOOKMARK_MENU);

}  // namespace qd
