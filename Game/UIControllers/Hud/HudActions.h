#pragma once
#include "Game/Controllers/Base/BaseWork.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <optional>

namespace qd {

// What a button of the head-up display does, and when the player can use it.
struct HudAction {
    std::string_view Name;
    void (*OnPressed)();                 // null if the button does nothing yet; it is hidden then
    std::optional<BaseWork> Needs = {};  // if the player can't do this now, the button is dimmed, and a tap says why
    // whether the player is already where the button leads; the button is highlighted then
    bool (*IsPlayerThere)() = nullptr;
    bool (*IsAvailable)() = nullptr;  // whether a `HudDock` has this button now; if null, it always has it
};

// A button whose function is in the table in `HudActions.cpp`. If a script hides or dims the button, this lasts until
// the script shows it again or ends.
class HudButton : public ZelBehaviour {
    DESCRIBED(HudButton, ZelBehaviour)
    FIELD(std::string, m_Action);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    DESCRIBED_END
public:
    // called by the `HudDock`; returns true if the button has appeared or disappeared since the last call
    bool ShowIfAvailable();
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<HudButton>();
    void ResponseOnClick() const {
        if (!mRow->Needs || CheckAndTell(*mRow->Needs)) mRow->OnPressed();
    }
    void Refresh();
    const HudAction* mRow = nullptr;
    bool mIsAvailable = false, mWasSeen = true;
    float mAlpha = 0;
};

// A row of buttons. It has only the buttons that the player can already use.
class HudDock : public ZelBehaviour {
    DESCRIBED(HudDock, ZelBehaviour)
    DESCRIBED_END
protected:
    void OnFirstFrame() override { Refresh(); }
    void OnFrame() override;
private:
    void Refresh() const;
};

}  // namespace qd
