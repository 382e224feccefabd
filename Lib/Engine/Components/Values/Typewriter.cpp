/*
 * Types a text by moving a byte position through it, a character at a time. The label receives the
 * whole text throughout, with the part not yet typed made transparent, which keeps the layout
 * still. UpdateValue starts a new text, OnFrame moves the position, and ForceComplete is the
 * common end for a finished text, a disabled component and motion that is switched off.
 */
#include "Lib/Engine/Components/Values/Typewriter.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/Motion.h"

namespace qd {

DESCRIBE(ContextTypewriterEffect)

// The length of the formatting code at the beginning of a text, such as "[b]" or "</font>".
static size_t MarkUpLength(std::string_view text) {
    if (!text.starts_with('[') && !text.starts_with('<')) return 0;
    const size_t end = text.find(text.front() == '[' ? ']' : '>');
    // A bracket that is never closed counts as an ordinary character. "[b]" gives 3.
    return end == text.npos ? 0 : end + 1;
}

// Removes colours from the part of the text that hasn't been typed yet, as they would make it visible.
static std::string WithoutColours(std::string_view text) {
    std::string plain;
    while (!text.empty()) {
        const size_t tag = MarkUpLength(text);
        const std::string_view mark = text.substr(0, tag);
        // Eight bytes is the length of a colour code with its brackets, such as "[ff8800]".
        const bool isColour = mark == "[-]" || mark.size() == 8 || mark.find("font") != mark.npos;
        // Where no code begins, the length is 0 and one byte is copied, so the loop moves on in
        // either case.
        if (!isColour) plain += text.substr(0, std::max<size_t>(tag, 1));
        text.remove_prefix(std::max<size_t>(tag, 1));
    }
    return plain;
}

void ContextTypewriterEffect::UpdateValue(Context& context) {
    std::string text = context.Process(SourceText);
    // An update that gives the same text doesn't start the typing again.
    if (text == mText) return;
    mText = std::move(text);
    mShown = 0;
    mWait = TimeBetweenCharacters;
    if (Motion::AreOn()) Show();
    else ForceComplete();
}

void ContextTypewriterEffect::ForceComplete() {
    // The position must reach the end before Show is called, as Show then leaves out the
    // transparent part.
    mShown = mText.size();
    StopSound();
    Show();
}

void ContextTypewriterEffect::OnFrame() {
    if (!IsTyping()) return;
    mWait -= TimeManager::GetDt();
    if (mWait > 0) return;
    // A long frame types several characters. With 0.05 s between them, a first frame of 0.12 s
    // leaves a wait of -0.07, so two are typed and the wait ends at 0.03.
    while (mWait <= 0 && IsTyping()) {
        std::string_view rest = std::string_view(mText).substr(mShown);
        while (const size_t tag = MarkUpLength(rest)) rest.remove_prefix(tag);
        // A space costs no time, so the loop goes straight on to the character behind it.
        const bool isSpace = rest.starts_with(' ');
        if (!rest.empty()) NextCharacter(rest);
        // What was taken from the front of the rest, codes included, is now visible.
        mShown = mText.size() - rest.size();
        if (!isSpace) mWait += TimeBetweenCharacters;
    }
    if (!IsTyping()) return ForceComplete();
    // the sound is that of a single key, so it is repeated
    if (!mSoundInitParams_Text || mSoundInitParams_Text->IsOver())
        AudioEngine::Inst().Play(mSoundInitParams_Text = AudioEngine::Inst().GetSoundFromBankName("uitext"));
    Show();
}

void ContextTypewriterEffect::OnDisabled() {
    ContextBindComponent::OnDisabled();
    // A text that was interrupted is complete when the component is enabled again.
    ForceComplete();
}

void ContextTypewriterEffect::Show() {
    auto* label = Object().Get<Label>();
    if (!label) return;
    ContextLabelComponent::DisableTranslation(*label);
    const std::string_view typed = std::string_view(mText).substr(0, mShown);
    label->SetText(IsTyping() ? std::string(typed) + "<font color=#00000000>"
                + WithoutColours(std::string_view(mText).substr(mShown)) + "</font>"
                              : mText);
}

void ContextTypewriterEffect::StopSound() {
    if (const auto sound = std::exchange(mSoundInitParams_Text, nullptr)) sound->FadeOut();
}

}  // namespace qd
