// The window with all bookmarks of the player, and the small dialog for a bookmark's name and colour.
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Doors/MapDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Common/BaseAttack.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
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
    static bool CanOpen(BookmarksInitData& /*record*/) { return BaseAttack::AllowsDialog("buabm"); }

    void InitDialog(BookmarksInitData&) { AudioEngine::PlayBank("uibuttonbasebookmarks"); }

    // The map and the head-up display stay visible beside this dialog.
    void OnGainFocus() override {
        DialogController::OnGainFocus();
        if (Manager()) Manager()->HideConcealableHUDLayerDialogs(false);
    }
};
DESCRIBE(BookmarkDialogController)

class RenameBookmarkController : public DialogController {
    DESCRIBED(RenameBookmarkController, DialogController)
    REQUIRED_FIELD(WeakRef<InputField>, m_BookmarkNameInput);
    FIELD(std::vector<WeakRef<MultiStateButton>>, m_Colors);  // in the order grey, gold, green, red, blue
    METHOD(OnColorChangeGrey);
    METHOD(OnColorChangeGold);
    METHOD(OnColorChangeTeal);
    METHOD(OnColorChangeRed);
    METHOD(OnColorChangeBlue);
    METHOD(OnAcceptChangeClick);
    METHOD(OnDeleteClick);
    DESCRIBED_END
public:
    static bool CanOpen(EditBookmarkInitData& /*record*/) { return BaseAttack::AllowsDialog("buabm"); }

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
        // An unchanged name isn't sent, because it could overwrite a new name from another device.
        if (name != mOldName) bookmark->SetName(name);
        Close();
    }

    void OnDeleteClick() {
        const Ref<BaseBookmarkController> bookmark = mBookmark.Hold();
        Close();
        if (bookmark) bookmark->Delete();
    }
private:
    // Saves the colour at once, without a press on "Save".
    void Choose(int flag) const {
        if (const Ref<BaseBookmarkController> bookmark = mBookmark.Hold()) bookmark->SetFlag(flag);
        ShowColor(flag);
    }

    void ShowColor(int flag) const {
        const size_t color = flag > 0 ? static_cast<size_t>(flag) - 1 : 0;  // a new bookmark is grey
        for (size_t i = 0; i < m_Colors.size(); ++i)
            if (m_Colors[i]) m_Colors[i]->SetSelected(i == color);
    }

    // Removes characters that a name can't have, such as commas, which separate the words of a server line.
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

static const RegisteredDialog BOOKMARK_DIALOGS[] = {
    {"Bookmarks", 50, 10, "UIAssets/Bookmarks/BookmarksDialog.template",
        &RegisteredDialogs::Add<BookmarkDialogController, BookmarksInitData>},
    {"EditBookmark", 40, 1, "UIAssets/Bookmarks/EditBookmark.template",
        &RegisteredDialogs::Add<RenameBookmarkController, EditBookmarkInitData>},
};
static const RegisteredDialogs BOOKMARK_LIST(BOOKMARK_DIALOGS);

}  // namespace qd
