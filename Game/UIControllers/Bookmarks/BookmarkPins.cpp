// What the player has kept on the map that they look at, as pins over its places.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/UIControllers/Bookmarks/BookmarkList.h"
#include "Lib/Engine/Entity/ICommonView.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Depths.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

class BookmarkPin : public ZelBehaviour {
    DESCRIBED(BookmarkPin, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Body);
    REQUIRED_FIELD(WeakRef<Widget>, m_Flag);
    METHOD(OnClick);
    DESCRIBED_END
public:
    void Init(BookmarkController& bookmark) {
        mBookmark = &bookmark;
        if (const Color* color = Theme::Current().FindColor(ColorOfFlag(bookmark.Node().GetValueOrElse("flag", 0))))
            m_Flag->SetColor(*color);
        OnLateFrame();
    }

    void OnClick() {
        if (const Ref<BookmarkController> bookmark = mBookmark.Hold()) doors::Hud::Choose(bookmark.Get());
    }
protected:
    void OnLateFrame() override {
        const Ref<BookmarkController> bookmark = mBookmark.Hold();
        const ICommonView* view = ICommonView::Current();
        const auto seen = bookmark && view && view->IsMap() ? view->OnScreen(MapBookmarks::PlaceOf(*bookmark))
                                                            : std::nullopt;
        m_Body->SetActive(seen.has_value());
        if (seen) Object().SetLocalPosition(WidgetHelper::WidgetScreenSpaceToWorld({*seen, 0}));
    }
private:
    WeakRef<BookmarkController> mBookmark;
};
DESCRIBE(BookmarkPin)

class BookmarkPins : public DialogController {
    DESCRIBED(BookmarkPins, DialogController)
    FIELD(TemplateRef, m_Pin);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Pins);
    DESCRIBED_END
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        doors::RootView::OnBaseChanged.Add<&BookmarkPins::MarkStale>(this);
        doors::Views::OnMapIdChanged.Add<&BookmarkPins::MarkStale>(this);
        doors::Views::OnControllerDataLoaded.Add<&BookmarkPins::MarkStale>(this);
    }

    void OnFrame() override {
        if (!std::exchange(mIsStale, false)) return;
        for (const Ref<SceneObject>& old : std::vector(m_Pins->Children())) old->Destroy();
        const int map = doors::Views::CurrentMapId();
        const Ref<BaseController> base = doors::RootView::Base();
        if (!base || map < 1) return;
        for (const auto& bookmark : base->FindAllObjectsOf<BookmarkController>())
            if (auto* pin = bookmark->MapId() == map ? AddChild(*m_Pins, *m_Pin.Get()).Get<BookmarkPin>() : nullptr)
                pin->Init(*bookmark);
    }
private:
    void MarkStale() { mIsStale = true; }

    bool mIsStale = true;
};
DESCRIBE(BookmarkPins)

}  // namespace qd
