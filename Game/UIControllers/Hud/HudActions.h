#pragma once
#include "Game/Controllers/Base/BaseWork.h"
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include <optional>

namespace qd {

// What a button of the heads-up display does. Its look follows from the state of the game alone.
struct HudAction {
    std::string_view Name;
    void (*Run)();                       // null while it leads nowhere: its button isn't there
    std::optional<BaseWork> Needs = {};  // the button is dim while that can't be done, and says why
    bool (*IsShown)() = nullptr;         // whether the player is there already: the button is lit then
    bool (*IsThere)() = nullptr;         // whether a `HudDock` shows the button by now; null: always
};

// Makes a button do what its row in `HudActions.cpp` says. Its own object is hidden while that leads nowhere. What a
// script has hidden or faded stays so until that script shows it, or ends.
class HudButton : public ZelBehaviour {
    DESCRIBED(HudButton, ZelBehaviour)
    FIELD(std::string, m_Action);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Button);
    DESCRIBED_END
public:
    bool ShowIfThere();  // called by its `HudDock`; true if this has shown or hidden the button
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

// A row of buttons. Shows only those that are of use to the player by now.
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
