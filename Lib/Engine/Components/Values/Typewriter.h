#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"

namespace qd {

class Label;
class SoundInitParams;

// Shows a text with placeholders letter by letter, with the sound of typing. All letters have their final positions
// from the beginning, so that no word moves to the next line.
class ContextTypewriterEffect : public ContextBindComponent {
    DESCRIBED(ContextTypewriterEffect, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(float, TimeBetweenCharacters) = 0.5f;  // in seconds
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
    size_t mShown = 0;  // the bytes of the text that are visible
    float mWait = 0;
    Ref<SoundInitParams> mSoundInitParams_Text;
};

}  // namespace qd
