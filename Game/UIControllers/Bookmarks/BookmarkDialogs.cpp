// The window with all that the player has kept, and the small one in which they name and colour a bookmark.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/QuietBase.h"
#include "Game/UIControllers/Dialogs/DialogList.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

class BookmarkDialogController : public DialogController {
    DESCRIBED(BookmarkDialogController, DialogController)
    DESCRIBED_END
public:
    static bool CanOpen(BookmarksInitData& /*record*/) { return QuietBase::LetsOpen("buabm"); }

    void InitDialog(BookmarksInitData&) { AudioEngine::PlayBank("uibuttonbasebookmarks"); }

    // The map and the HUD stay in view beside this dialog.
    void OnGainFocus() override {
        DialogController::OnGainFocus();
        if (Manager()) Manager()->HideConcealableHUDLayerDialogs(false);
    }
};
DESCRIBE(BookmarkDialogController)

class RenameBookmarkController : public DialogController {
    DESCRIBED(RenameBookmarkController, DialogController)
    REQUIRED_FIELD(WeakRef<InputField>, m_BookmarkNameInput);
    FIELD(std::vector<WeakRef<MultiStateButton>>, m_Colors);  // grey, gold, green, red, blue
    METHOD(OnColorChangeGrey);
    METHOD(OnColorChangeGold);
    METHOD(OnColorChangeTeal);
    METHOD(OnColorChangeRed);
    METHOD(OnColorChangeBlue);
    METHOD(OnAcceptChangeClick);
    METHOD(OnDeleteClick);
    DESCRIBED_END
public:
    static bool CanOpen(EditBookmarkInitData& /*record*/) { return QuietBase::LetsOpen("buabm"); }

    void InitDialog(EditBookmarkInitData& record) {
        const Ref<BaseBookmarkController> bookmark = FindInBase<BaseBookmarkController>(record.BookmarkId);
        if (!bookmark) return Close();
        mBookmark = bookmark.Get();
        bookmark->OnDisposed.Add<&RenameBookmarkController::Close>(this);
        mOldName = bookmark->Node().GetValueOrElse("name", "");
        m_BookmarkNameInput->SetValue(mOldName);
        m_BookmarkNameInput->OnValueChanged.Add<&RenameBookmarkController::CleanName>(this);
        ShowColor(bookmark->Node().GetValueOrElse("flag", 0));
    }

    void OnColorChangeGrey() { Choose(1); }

    void OnColorChangeGold() { Choose(2); }

    void OnColorChangeTeal() { Choose(3); }

    void OnColorChangeRed() { Choose(4); }

    void OnColorChangeBlue() { Choose(5); }

    void OnAcceptChangeClick() {
        const Ref<BaseBookmarkController> bookmark = mBookmark.Hold();
        if (!bookmark) return Close();
        std::string name(Trimmed(m_BookmarkNameInput->GetValue()));
        if (name.empty()) name = Context::Root().Process("[/s.untitled_bookmark]");
        if (name != mOldName) bookmark->SetName(name);  // it may have another one by now, from another device
        Close();
    }

    void OnDeleteClick() {
        const Ref<BaseBookmarkController> bookmark = mBookmark.Hold();
        Close();
        if (bookmark) bookmark->Delete();
    }
private:
    // The colour is saved at once, however the player leaves. Only a new name waits for "Save".
    void Choose(int flag) const {
        if (const Ref<BaseBookmarkController> bookmark = mBookmark.Hold()) bookmark->SetFlag(flag);
        ShowColor(flag);
    }

    void ShowColor(int flag) const {
        const size_t color = flag > 0 ? static_cast<size_t>(flag) - 1 : 0;  // a new one is grey
        for (size_t i = 0; i < m_Colors.size(); ++i)
            if (m_Colors[i]) m_Colors[i]->SetSelected(i == color);
    }

    // A comma would part the server's line.
    void CleanName() {
        std::string name = ProfanityFilter::Inst().ReplaceProfaneBookmarkCharacters(
            m_BookmarkNameInput->GetValue(), "");
        std::erase(name, ',');
        if (name != m_BookmarkNameInput->GetValue()) m_BookmarkNameInput->SetValue(name);
    }

    WeakRef<BaseBookmarkController> mBookmark;
    std::string mOldName;
};
DESCRIBE(RenameBookmarkController)

static const DialogRow BOOKMARK_DIALOGS[] = {
    {"Bookmarks", 50, 10, "UIAssets/Bookmarks/BookmarksDialog.template",
        &DialogList::Add<BookmarkDialogController, BookmarksInitData>},
    {"EditBookmark", 40, 1, "UIAssets/Bookmarks/EditBookmark.template",
        &DialogList::Add<RenameBookmarkController, EditBookmarkInitData>},
};
static const DialogList BOOKMARK_LIST(BOOKMARK_DIALOGS);

}  // namespace qd
