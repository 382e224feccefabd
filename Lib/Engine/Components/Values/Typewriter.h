#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Label;
class SoundInitParams;

// Types a text with places into the label on its own object, with the sound of typing. What isn't typed yet has its
// place already: no word jumps to the next line. Where motion is off, all stands at once.
class ContextTypewriterEffect : public ContextBindComponent {
    DESCRIBED(ContextTypewriterEffect, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(float, TimeBetweenCharacters) = 0.5f;  // seconds
    DESCRIBED_END
    bool IsTyping() const { return mShown < mText.size(); }
    void ForceComplete();
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
    void OnFrame() override;
    void OnDisabled() override;
private:
    void Show();
    void StopSound();
    std::string mText;
    size_t mShown = 0;  // bytes of it that are typed
    float mWait = 0;
    Ref<SoundInitParams> mSoundInitParams_Text;
};

}  // namespace qd
