#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/TypeInfo.h"
#include <random>

namespace qd {

DESCRIBE(ContextLabelComponent)
DESCRIBE_RECORD(ContextLabelArithmeticComponent::OperationEntry)
DESCRIBE(ContextLabelArithmeticComponent)
DESCRIBE_RECORD(ContextLabelFromIntValue::EditorIntStringPair)
DESCRIBE(ContextLabelFromIntValue)
DESCRIBE(ContextStringSplitComponent)
DESCRIBE(TypeWriterTextComponent)

static bool HasPlaces(std::string_view text) { return text.find('[') != text.npos && text.find(']') != text.npos; }

// ---- One text ----

void ContextLabelComponent::SetText(std::string_view value) {
    mIsSet = true;
    SourceText = value;
    ForceFullRebind();
}
void ContextLabelComponent::TakeOver(Label& label) {
    if (!label.IsLocalised()) return;
    Log::GetLoggerForClass<ContextLabelComponent>().Remote("ERROR.ContextLabelComponent.UpdateValue",
        "Label has localise enabled. Localise flag must be off if using a ContextLabelComponent: ", label.Object().Path());
    label.SetLocalised(false);
}
// "[/s.state_[state]]" keeps its outer brackets while there is no state yet. Nobody should read them. What players wrote stays.
static void HideOpenPlaces(std::string& text, std::string_view source) {
    for (size_t place = source.find("[/"), inner; place != source.npos && (inner = source.find_first_of("[]", place + 1)) != source.npos; place = source.find("[/", inner)) {
        if (source[inner] == ']') continue;
        const size_t from = text.find(source.substr(place, inner - place)), to = text.find(']', from);
        if (from != text.npos && to != text.npos) text.replace(from, to - from + 1, " ");
    }
}
void ContextLabelComponent::UpdateValue(Context& context) {
    if (SourceText.empty() && !mIsSet) return;
    if (!mLabel) mLabel = Object().Get<Label>();
    if (!mLabel) return;
    TakeOver(*mLabel);
    static std::string text;                            // used up before anybody else is called
    text.clear();
    if (context.AppendProcessed(text, SourceText, numbericScale) == Context::Expansion::HAS_ERROR) HideOpenPlaces(text, SourceText);
    if (SanitiseValue) text = StringUtil::SanitiseUserStringForDisplay(text);
    mLabel->SetText(text);
}

// ---- Numbers ----

std::string_view ContextLabelArithmeticComponent::GetBindString() {
    if (mBindString.empty())
        for (const OperationEntry& entry : m_Operations) mBindString += entry.m_ContextValue.BindString();
    return mBindString;
}
void ContextLabelArithmeticComponent::UpdateValue(Context& context) {
    float result = 0;
    for (const OperationEntry& entry : m_Operations) {
        const float operand = entry.m_ContextValue.Get(context);
        switch (entry.m_Operation) {
            case SupportedOperations::Assign: result = operand; break;
            case SupportedOperations::Add: result += operand; break;
            case SupportedOperations::Subtract: result -= operand; break;
            case SupportedOperations::Multiply: result *= operand; break;
            case SupportedOperations::Divide: result = operand == 0 ? 0 : result / operand; break;
        }
    }
    if (m_DecimalToPercent) result = std::nearbyint(result * 100);
    if (!m_TargetContextKey.empty()) context.SetItem(m_TargetContextKey, result);
    std::string text = context.Process(m_SourceText);
    for (size_t place = 0; (place = text.find("{0}", place)) != text.npos;) {
        const std::string number = ToText(result);
        text.replace(place, 3, number);
        place += number.size();
    }
    for (const WeakRef<Label>& label : m_Labels) {
        if (!label) continue;
        ContextLabelComponent::TakeOver(*label);
        label->SetText(text);
    }
}

std::string_view ContextLabelFromIntValue::GetBindString() {
    if (mBindString.empty()) {
        ValueContext = ContextUtils::RemoveContextStringBrackets(ValueContext);
        mBindString = "[" + ValueContext + "]";
        for (const EditorIntStringPair& pair : LookupArray)
            if (HasPlaces(pair.Value)) mBindString += pair.Value;
    }
    return mBindString;
}
void ContextLabelFromIntValue::UpdateValue(Context& context) {
    GetBindString();                                    // one that reads only once never asked for it
    auto* label = Object().Get<Label>();
    int value = 0;
    if (!label || !context.TryGetValue(ValueContext, value)) return;
    for (const EditorIntStringPair& pair : LookupArray)
        if (pair.Key == value) label->SetText(context.Process(pair.Value));
}

// ---- Several labels ----

void ContextStringSplitComponent::SetText(std::string_view value, std::string_view lastItemReplace) {
    SourceText = value;
    if (mReplaceLast != lastItemReplace) mPreviousValue.reset();
    mReplaceLast = lastItemReplace;
    ForceFullRebind();
}
void ContextStringSplitComponent::UpdateValue(Context& context) {
    std::string text = context.Process(SourceText, numbericScale);
    if (SanitiseValue) text = StringUtil::SanitiseUserStringForDisplay(text);
    if (text == mPreviousValue) return;
    mPreviousValue = text;
    Distribute(text);
}
void ContextStringSplitComponent::Distribute(std::string_view text) {
    std::vector<std::string> parts(1);
    for (std::string_view rest = text; !rest.empty();) {
        const std::string_view all = rest;
        const bool isWideColon = NextCharacter(rest) == U'：' && mSplitCharacter.find(':') != std::string::npos;
        const std::string_view character = all.substr(0, all.size() - rest.size());
        if (isWideColon || mSplitCharacter.find(character) != std::string::npos) parts.emplace_back();
        else parts.back() += character;
    }
    const auto show = [&](size_t label, std::string_view part) {
        if (mLabels[label]) mLabels[label]->SetText(part.substr(0, part.find_last_not_of(" \t\r\n") + 1));
    };
    const size_t labels = mLabels.size();
    if (labels == 0) return;
    if (parts.size() == 1 && labels > 1) {
        show(0, text);
        for (size_t i = 1; i < labels; ++i)
            if (mLabels[i]) mLabels[i]->SetText(EmptyValueAsSpaces ? "       " : "");
        return;
    }
    if (parts.size() < labels) return log.Error("String Split Length (", parts.size(), ") doesn't match Label Length (", labels, ")");
    for (; parts.size() > labels; parts.erase(parts.begin() + 1)) parts[0] += parts[1];
    for (size_t i = 0; i < labels; ++i) show(i, i + 1 == labels && !mReplaceLast.empty() ? mReplaceLast : parts[i]);
}
void ContextStringSplitComponent::UpdateAnchorForInfoButton(bool isShown) {
    if (!isShown || !mButtonWidget || mLabels.empty() || !mLabels.back()) return;
    mLabels.back()->Anchors().Right.Set(&mButtonWidget->Object(), 0, 0);
    mLabels.back()->UpdateAnchors();
}

// ---- Letter by letter ----

void TypeWriterTextComponent::Write(std::string_view text) {
    mTarget = text;
    mShown = 0;
    mTyping = true;
    Show("");
}
void TypeWriterTextComponent::Show(std::string_view text) {
    if (auto* label = Object().Get<Label>()) label->SetText(text);
}
void TypeWriterTextComponent::OnFrame() {
    if (!mTyping) return;
    if (mShown >= mTarget.size()) {
        mTyping = false;
        return Show(mTarget);
    }
    std::string text = mTarget.substr(0, mShown);
    std::string_view rest = std::string_view(mTarget).substr(mShown);
    NextCharacter(rest);
    if (WriterStyle == Style::Typewriter) {
        text = mTarget.substr(0, mTarget.size() - rest.size()) + "_";
    } else {
        static std::minstd_rand random;
        for (std::string_view hidden = std::string_view(mTarget).substr(mShown); !hidden.empty(); NextCharacter(hidden)) text += static_cast<char>('0' + random() % 10);
    }
    mShown = mTarget.size() - rest.size();
    Show(text);
}

}  // namespace qd
