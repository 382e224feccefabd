#pragma once
#include "Game/Controllers/Base/BaseWork.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <optional>

namespace qd {

// What a button of the head-up display does. The button's look depends only on the state of the game.
struct HudAction {
    std::string_view Name;
    void (*Run)();                       // null if the button has no function yet, and is hidden
    std::optional<BaseWork> Needs = {};  // the button is dim while this can't be done, and a tap on it says why
    bool (*IsShown)() = nullptr;         // whether the player is already where the button leads; it is highlighted then
    bool (*IsThere)() = nullptr;         // whether a `HudDock` shows the button; null if it always does
};

// A button that does what its row in `HudActions.cpp` says. It is hidden if that row has no function. If a script has
// hidden or faded the button, it stays so until the script shows it again, or ends.
class HudButton : public ZelBehaviour {
    DESCRIBED(HudButton, ZelBehaviour)
    FIELD(std::string, m_Action);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    DESCRIBED_END
public:
    bool ShowIfThere();  // called by its `HudDock`; returns true if the button was shown or hidden
protected:
    void OnCreated() override;
    void OnFrame() override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<HudButton>();
    void ResponseOnClick() const {
        if (!mRow->Needs || TellIfNot(*mRow->Needs)) mRow->Run();
    }
    void Refresh();
    const HudAction* mRow = nullptr;
    bool mIsThere = false, mWasSeen = true;
    float mAlpha = 0;
};

// A row of buttons. It shows only those that the player can already use.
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
