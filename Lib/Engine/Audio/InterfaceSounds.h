#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Lib/Engine/Audio/SoundInitParams.h"

namespace qd {

// A sound that is given by the name of a sound event or of a sound bank. It is looked up when it is first played, since
// dialogs may be created before the audio engine.
class NamedSound {
public:
    void Play(std::string_view event, std::string_view bank);
private:
    std::string mName;
    Ref<SoundInitParams> mRequest;
};

// The sounds of a button. Their names may be changed at any time.
class UISoundScript : public ZelBehaviour {
    DESCRIBED(UISoundScript, ZelBehaviour)
    METHOD(OnHover);
    METHOD(OnPress);
    METHOD(OnClick);
public:
    FIELD(std::string, HoverEventName);
    FIELD(std::string, HoverBankName);
    FIELD(std::string, PressEventName);
    FIELD(std::string, PressBankName);
    FIELD(std::string, ClickEventName);
    FIELD(std::string, ClickBankName) = "uiselect";
    DESCRIBED_END
    void OnHover(bool isOver) {
        if (isOver) mHover.Play(HoverEventName, HoverBankName);
    }
    void OnPress(bool isPressed) {
        if (isPressed) mPress.Play(PressEventName, PressBankName);
    }
    void OnClick() { mClick.Play(ClickEventName, ClickBankName); }
private:
    NamedSound mHover, mPress, mClick;
};

}  // namespace qd
