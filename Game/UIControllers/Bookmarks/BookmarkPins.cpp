// Pins over the places on the present map that the player has bookmarked.
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/BookmarkController.h"
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Views.h"
#include "Game/Entity/ControlledEntity.h"
#include "Game/UIControllers/Bookmarks/BookmarkList.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Entity/ISceneView.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/WidgetHelper.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Theme.h"
#include "Platform/Widgets/WidgetDepths.h"

namespace qd {

// One pin. It is at the upper right of the bookmarked object, so that the player can still tap the object.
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
        mThing = MapBookmarks::ObjectAt(bookmark);
        OnLateFrame();
    }

    void OnClick() {
        if (const Ref<MetaObjectController> thing = mThing.Hold()) return doors::Hud::SelectObject(thing.Get());
        if (const Ref<BookmarkController> bookmark = mBookmark.Hold()) doors::Hud::SelectObject(bookmark.Get());
    }
protected:
    void OnLateFrame() override {
        const Ref<BookmarkController> bookmark = mBookmark.Hold();
        if (bookmark && !mThing && TimeManager::TimeFifthSecondPassed) mThing = MapBookmarks::ObjectAt(*bookmark);
        const auto seen = bookmark ? PlaceFor(*bookmark) : std::nullopt;
        m_Body->SetActive(seen.has_value());
        if (seen) Object().SetLocalPosition(WidgetHelper::WidgetScreenSpaceToWorld({*seen, 0}));
    }
private:
    // where the pin is, in pixels; none if the place isn't visible
    std::optional<Vector2> PlaceFor(const BookmarkController& bookmark) const {
        // The pin is on the line from the object's centre (0) to the upper right corner of its area (1). At 0.7, the
        // pin touches the edge of a round object.
        constexpr float PART_OF_CORNER = 0.7f;
        const ISceneView* view = ISceneView::Current();
        if (!view || !view->IsMap()) return {};
        const ControllerEntities* entities = ControllerEntities::Current();
        const Entity* shown = mThing && entities ? entities->GetEntityFromController(*mThing) : nullptr;
        if (!shown) return view->OnScreen(MapBookmarks::PlaceOf(bookmark));
        const std::optional<Rect> area = view->OnScreen(*shown);
        return area ? std::optional(mix(area->Center(), area->Max(), PART_OF_CORNER)) : std::nullopt;
    }

    WeakRef<BookmarkController> mBookmark;
    WeakRef<MetaObjectController> mThing;  // the object at the bookmarked place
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
        if (map < 1) return;
        for (const auto& bookmark : AllInBase<BookmarkController>())
            if (auto* pin = bookmark->MapId() == map ? AddChild(*m_Pins, *m_Pin.Get()).Get<BookmarkPin>() : nullptr)
                pin->Init(*bookmark);
    }
private:
    void MarkStale() { mIsStale = true; }

    bool mIsStale = true;
};
DESCRIBE(BookmarkPins)

}  // namespace qd
