// Labels whose text changes over time.
#pragma once
#include "Lib/Engine/Audio/SoundInitParams.h"
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Widgets/Label.h"

namespace qd {

// Types a text with places letter by letter, with its mark-up, and again when it changes.
class ContextTypewriterEffect : public ContextBindComponent {
    DESCRIBED(ContextTypewriterEffect, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(float, TimeBetweenCharacters) = 0.5f;
    DESCRIBED_END
    bool IsTyping() const { return mIsTyping; }
    void ForceComplete();                               // shows all at once
    Event<> OnTypingStarted;
    Event<> OnTypingCompleted;                          // not for a text that another one replaced
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
    void OnEnabled() override;
    void OnFrame() override;
    void OnDisabled() override { StopSound(); }
private:
    void Begin();
    void End();
    void StopSound();
    void Show(std::string_view text) { if (auto* label = Object().Get<Label>()) label->SetText(text); }
    std::string mText;
    size_t mShown = 0;                                  // bytes of it
    float mWait = 0;
    bool mIsTyping = false;
    Ref<SoundInitParams> mSound;
};

// Fades its text out and the new one in.
class ContextFadeInOutLabelComponent : public ContextBindComponent {
    DESCRIBED(ContextFadeInOutLabelComponent, ContextBindComponent)
public:
    FIELD(std::string, SourceText);
    FIELD(float, m_FadeTime) = 0.2f;                    // each way
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return SourceText; }
    void UpdateValue(Context& context) override;
    void OnFrame() override;
private:
    std::string mTargetString;
    float mAlpha = 0;
    bool mIsShown = false;                              // the label has that text
};

// "Loading", "Loading." and so on.
class LoadingTextAnimationComponent : public ZelBehaviour {
    DESCRIBED(LoadingTextAnimationComponent, ZelBehaviour)
public:
    FIELD(std::string, m_StartKey) = "[/s.common_dialog_loading]";
    FIELD(std::string, m_CharacterToAdd) = ".";
    FIELD(int, m_NumCharactersToAdd) = 3;
    FIELD(float, m_DelayBetweenCharacters) = 0.25f;
    DESCRIBED_END
protected:
    void OnFrame() override;
private:
    float mUpdateTimeRemaining = 0;
    int mCurIdx = -1;
};

// Gives several labels the size that fits the longest text among them.
class ResizeLabelsComponent : public ZelBehaviour {
    DESCRIBED(ResizeLabelsComponent, ZelBehaviour)
public:
    FIELD(std::vector<WeakRef<Label>>, m_Labels);
    DESCRIBED_END
protected:
    void OnLateFrame() override;
private:
    std::vector<std::string> mSeen;                     // their texts when they were measured
};

}  // namespace qd
