/*
 * Changes labels frame by frame: it types a text, fades from one text to the next, adds characters
 * to a loading text, and gives a group of labels one scale. The first two receive their text in
 * UpdateValue and do the visible work in OnFrame. The other two depend on no binding: one follows
 * a timer, and the other compares the current texts with those it measured last.
 */
#include "Lib/Engine/Components/Values/TypingLabels.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextTypewriterEffect)
DESCRIBE(ContextFadeInOutLabelComponent)
DESCRIBE(LoadingTextAnimationComponent)
DESCRIBE(ResizeLabelsComponent)

// ---- Letter by letter ----

void ContextTypewriterEffect::UpdateValue(Context& context) {
    // Typing starts again with each update, even if the processed text is the same as before.
    mText = context.Process(SourceText);
    Begin();
}
void ContextTypewriterEffect::OnEnabled() {
    ContextBindComponent::OnEnabled();
    // Disabling stops just the sound, so a text that was cut off is typed again from its start,
    // while a finished one stays as it is.
    if (mIsTyping) Begin();
}
void ContextTypewriterEffect::Begin() {
    StopSound();
    mShown = 0;
    mWait = TimeBetweenCharacters;
    mIsTyping = true;
    // The label is emptied before the event, so a handler doesn't see the previous text in it.
    Show("");
    OnTypingStarted.Raise();
}
void ContextTypewriterEffect::OnFrame() {
    if (!mIsTyping) return;
    mWait -= TimeManager::GetDt();
    bool isNew = false;
    while (mWait <= 0 && mShown < mText.size()) {
        std::string_view rest = std::string_view(mText).substr(mShown);
        bool isSeen = false;
        while (!rest.empty() && !isSeen) {              // marks and spaces come with the letter behind them
            // A bracket without its closing partner is typed as a letter. For "<b> Hi" the first
            // step skips the mark and the space and shows "<b> H".
            const size_t mark = rest[0] == '[' ? rest.find(']') : rest[0] == '<' ? rest.find('>') : rest.npos;
            if (mark != rest.npos) rest.remove_prefix(mark + 1);
            else isSeen = NextCharacter(rest) != ' ';
        }
        mShown = mText.size() - rest.size();
        // The lower limit makes the wait grow even with an interval of 0, so a frame of 0.016 s
        // then types about sixteen letters and not the whole text.
        mWait += std::max(TimeBetweenCharacters, 0.001f);
        isNew = true;
    }
    if (isNew) {
        Show(std::string_view(mText).substr(0, mShown));
        if (!mSound || mSound->IsOver()) AudioEngine::Inst().Play(mSound = AudioEngine::Inst().GetSoundFromBankName("uitext"));
    }
    // The last letter also gets its full interval, so completion is reported after that pause. An
    // empty text completes after one interval.
    if (mShown >= mText.size() && mWait <= 0) End();
}
void ContextTypewriterEffect::ForceComplete() {
    if (mIsTyping) End();
}
void ContextTypewriterEffect::End() {
    // Cleared before the event is raised, so a handler sees the typing as over and may start or
    // complete a text itself.
    mIsTyping = false;
    StopSound();
    Show(mText);
    OnTypingCompleted.Raise();
}
void ContextTypewriterEffect::StopSound() {
    if (const auto sound = std::exchange(mSound, nullptr)) sound->FadeOut();
}

// ---- Fading ----

void ContextFadeInOutLabelComponent::UpdateValue(Context& context) {
    std::string text = context.Process(SourceText);
    if (text == mTargetString) return;
    mTargetString = std::move(text);
    // OnFrame now fades out from whatever alpha the label has, even in the middle of fading in.
    mIsShown = false;
}
void ContextFadeInOutLabelComponent::OnFrame() {
    auto* label = Object().Get<Label>();
    if (!label || (mIsShown && mAlpha == 1)) return;
    // With 0.2 s for a fade, a frame of 0.05 s changes the alpha by 0.25. A time of 0 makes each
    // fade take one step.
    const float step = m_FadeTime > 0 ? TimeManager::GetDt() / m_FadeTime : 1;
    if (mIsShown) {
        mAlpha = std::min(mAlpha + step, 1.0f);
    } else if (mAlpha > 0) {
        mAlpha = std::max(mAlpha - step, 0.0f);
    } else if (label->SetText(mTargetString); !mTargetString.empty()) {
        // The text is replaced only at alpha 0, and the fade in begins with the next frame. An
        // empty text never counts as shown, so the label stays transparent.
        mIsShown = true;
    }
    label->SetAlpha(mAlpha);
}

void LoadingTextAnimationComponent::OnFrame() {
    mUpdateTimeRemaining -= TimeManager::GetDt();
    // The index of -1 lets the first frame through without a wait.
    if (mCurIdx >= 0 && mUpdateTimeRemaining > 0) return;
    mUpdateTimeRemaining = m_DelayBetweenCharacters;
    // For 3 characters the index runs 0, 1, 2, 3 and back to 0. A negative count is treated as 0,
    // which leaves the starting text alone.
    mCurIdx = (mCurIdx + 1) % (std::max(m_NumCharactersToAdd, 0) + 1);
    std::string text = Context::Root().Process(m_StartKey);
    for (int i = 0; i < mCurIdx; ++i) text += m_CharacterToAdd;
    if (auto* label = Object().Get<Label>()) label->SetText(text);
}

// ---- Equal sizes ----

void ResizeLabelsComponent::OnLateFrame() {
    std::vector<std::string> texts;
    // A label that isn't running counts as empty, so switching one with a text on or off leads to
    // a new measurement.
    for (const auto& label : m_Labels) texts.push_back(label && label->IsRunning() ? label->Text() : std::string());
    if (texts == mSeen) return;
    mSeen = std::move(texts);
    float scale = 1;
    for (const auto& label : m_Labels) {
        if (!label || !label->IsRunning()) continue;
        // The label is asked for full size, and the scale read back is the one it allows. If three
        // labels give 1, 0.8 and 0.6, all of them get 0.6.
        label->SetContentScale(1);
        scale = std::min(scale, label->ContentScale());
    }
    for (const auto& label : m_Labels)
        if (label) label->SetContentScale(scale);
}

}  // namespace qd
