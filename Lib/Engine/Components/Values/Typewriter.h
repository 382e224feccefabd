#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Label;
class SoundInitParams;

// Types a text with placeholders into the label on its own object, with the sound of typing. Letters that aren't typed
// yet have their place already, so no word jumps to the next line. If the player has turned motion off, the whole text
// appears at once.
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
    size_t mShown = 0;  // how many bytes of the text are typed
    float mWait = 0;
    Ref<SoundInitParams> mSoundInitParams_Text;
};

}  // namespace qd
