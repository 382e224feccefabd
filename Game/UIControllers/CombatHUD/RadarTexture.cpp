#include "Game/Views/Battle/BattleRadar.h"
#include "Game/Views/Battle/CombatView.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Event/IEvent.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/RenderTexture.h"
#include "Platform/Widgets/Pointer.h"
#include "Platform/Widgets/TextureWidget.h"

namespace qd {

// The radar of a battle, with a frame around the visible part. The keys '[' and ']' zoom in and out.
class RadarTexture : public ZelBehaviour, public IKeyboardEvent {
    DESCRIBED(RadarTexture, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<TextureWidget>, m_Picture);
    REQUIRED_FIELD(WeakRef<Widget>, m_CameraFrame);
    METHOD(OnPress);
    METHOD(OnStartDrag);
    METHOD(OnDrag);
    DESCRIBED_END
    void OnPress(bool isDown) {
        if (isDown) OnDrag();
    }
    void OnStartDrag() { OnDrag(); }
    void OnDrag();
    bool OnKeyDown(const KeyboardEvent& event) override;
protected:
    void OnCreated() override { InputManager::Inst().RegisterKeyboard(this); }
    void OnFrame() override;
    void OnZelDestroy() override {
        InputManager::Inst().UnregisterKeyboard(this);
        ZelBehaviour::OnZelDestroy();
    }
private:
    static BattleRadar* Radar() { return CombatView::Current() ? &CombatView::Current()->Radar() : nullptr; }
};
DESCRIBE(RadarTexture)

static Vector2 SizeOf(const Widget& widget) { return {widget.Width(), widget.Height()}; }

void RadarTexture::OnFrame() {
    const BattleRadar* radar = Radar();
    if (!radar) return;
    m_Picture->SetTexture(radar->Texture());
    const Vector2 size = SizeOf(*m_Picture);
    const Rect seen = radar->CameraAreaOnRadar();
    m_CameraFrame->SetSize(ToInt(seen.width * size.x), ToInt(seen.height * size.y));
    const Vector2 middle = (seen.Center() - 0.5f) * size;
    m_CameraFrame->Object().SetLocalPosition({middle.x, -middle.y, 0});
}

void RadarTexture::OnDrag() {
    BattleRadar* radar = Radar();
    if (!radar) return;
    const Vector2 finger(m_Picture->Object().ToLocal({Pointer::Shared().WorldPosition(), 0})),
        place = finger / SizeOf(*m_Picture);
    radar->LookAt(clamp(Vector2(place.x, -place.y) + 0.5f, Vector2(0), Vector2(1)));
}

bool RadarTexture::OnKeyDown(const KeyboardEvent& event) {
    BattleRadar* radar = Radar();
    if (!radar || (event.Code != '[' && event.Code != ']')) return false;
    radar->Zoom(event.Code == ']' ? 1 : -1);
    return true;
}

}  // namespace qd
