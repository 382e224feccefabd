#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Event.h"
#include "Platform/Scene/SceneObject.h"
#include "Platform/Widgets/Tween.h"

namespace qd {

// A button that opens and closes a panel of the head-up display. When the panel opens, it first slides out, and then
// its contents appear. When it closes, the contents disappear first.
class HudFlyoutButton : public ZelBehaviour {
    DESCRIBED(HudFlyoutButton, ZelBehaviour)
public:
    FIELD(std::string, m_FlyoutName);
    FIELD(WeakRef<Tween>, m_ContainerTween);  // slides the panel out and back
    FIELD(WeakRef<Tween>, m_ContentsTween);
    FIELD(WeakRef<SceneObject>, m_Contents);
    FIELD(WeakRef<Tween>, m_MiniContainerTween);  // moves the small panel that is visible while this one is closed
    METHOD(OnTargetsButtonPressed);
    METHOD(OnGoldButtonPressed);
    DESCRIBED_END

    bool IsOpen() const { return mOpen; }
    void OnTargetsButtonPressed();  // opens or closes the panel; presses less than a second apart are ignored
    void OnGoldButtonPressed();
    virtual void SaveState() const {}  // called when the player has opened or closed the panel
    void SetOpenState(bool open);
    Event<HudFlyoutButton&> OnFlyoutOpened;
protected:
    void OnCreated() override;
    virtual void Go() {}
private:
    static constexpr double BUTTON_WAIT_TIME = 1;  // the least number of seconds between two presses
    void ResponseOnContainerTween();
    void ResponseOnContentsTween();
    double mLastPressTime = -BUTTON_WAIT_TIME;
    Vector2 mPressedAt{};
    bool mOpen = false;
};

// Makes sure that at most one panel of a group is open. "/hud.flyoutState" is the name of the open panel, or "none".
class HudFlyoutManager : public ZelBehaviour {
    DESCRIBED(HudFlyoutManager, ZelBehaviour)
    FIELD(std::vector<WeakRef<HudFlyoutButton>>, m_FlyoutButtons);
    DESCRIBED_END
public:
    void OpenFlyout(std::string_view name) const;
protected:
    void OnCreated() override;
private:
    void HandleOnFlyoutOpened(HudFlyoutButton& opened);
};

}  // namespace qd
