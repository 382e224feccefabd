// The bookmark button of the head-up display. A tap opens the list of bookmarks. The player can also drag the button to
// an object or place on the map to bookmark it.
#include "Game/Controllers/Meta/MapBookmarks.h"
#include "Game/Controllers/Meta/MetaController.h"
#include "Game/Views/Maps/MetaView.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

class BookmarkDragButton : public ZelBehaviour {
    DESCRIBED(BookmarkDragButton, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_Pin);  // follows the finger while the button is dragged
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    METHOD(OnEndDrag);
    DESCRIBED_END
public:
    void OnStartDrag() {
        if (!Pointer::Shared().CanDragAway() || !MetaView::Current()) return;
        AudioEngine::PlayBank("uiitempickup");
        m_Pin->SetActive(true);
        OnDrag();
    }

    // The pin is faint over places that can't be bookmarked.
    void OnDrag() {
        constexpr float ALPHA_OUTSIDE_MAP = 0.4f, ABOVE_FINGER = 30;
        if (!m_Pin->IsActive()) return;
        m_Pin->SetPosition({Pointer::Shared().WorldPosition() + Vector2(0, ABOVE_FINGER), m_Pin->Position().z});
        m_Pin->Get<Widget>()->SetAlpha(IsOverMap() ? 1 : ALPHA_OUTSIDE_MAP);
    }

    void OnEndDrag() {
        MetaView* view = MetaView::Current();
        if (!m_Pin->IsActive()) return;
        m_Pin->SetActive(false);
        if (!view || !IsOverMap()) return;
        AudioEngine::PlayBank("uiitemdrop");
        const Vector2 finger = Pointer::Shared().Position();
        const MetaObject* touched = view->FindTouched(finger);
        if (touched && touched->Shown()) MapBookmarks::Add(*touched->Shown());
        else MapBookmarks::AddPlace(view->ScreenToGamePos(finger, view->GameCamera()));
    }
protected:
    void OnDisabled() override { m_Pin->SetActive(false); }
private:
    // Whether the finger is over the part of the map where fleets can fly.
    static bool IsOverMap() {
        const MetaView* view = MetaView::Current();
        if (!view || HitArea::FindAt({Pointer::Shared().WorldPosition(), 0})) return false;
        const MetaController& map = view->ShownController();
        return map.IsSectorMap()
            || map.Geometry().Contains(view->ScreenToGamePos(Pointer::Shared().Position(), view->GameCamera()));
    }
};
DESCRIBE(BookmarkDragButton)

}  // namespace qd
