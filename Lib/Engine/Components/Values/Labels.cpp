#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/GameData/ContextUtils.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(ContextLabelComponent)

// ---- ContextLabelComponent ----

void ContextLabelComponent::SetText(std::string_view value) {
    mIsSet = true;
    SourceText = value;
    ForceFullRebind();
}

void ContextLabelComponent::DisableTranslation(Label& label) {
    if (!label.IsLocalised()) return;
    Log::GetLoggerForClass<ContextLabelComponent>().Remote("ERROR.ContextLabelComponent.UpdateValue",
        "Label has localise enabled. Localise flag must be off if using a ContextLabelComponent: ",
        label.Object().Path());
    label.SetLocalised(false);
}

// A placeholder can contain another one. If the inner one has no value yet, removes the whole placeholder, so that the
// player sees no part of it. Brackets that players have written are kept.
static void RemoveUnexpandedPlaceholders(std::string& text, std::string_view source) {
    size_t inner = 0;
    for (size_t place = source.find("[/"); place != source.npos; place = source.find("[/", inner)) {
        inner = source.find_first_of("[]", place + 1);
        if (inner == source.npos) return;
        if (source[inner] == ']') continue;
        const size_t from = text.find(source.substr(place, inner - place)), to = text.find(']', from);
        if (from != text.npos && to != text.npos) text.replace(from, to - from + 1, " ");
    }
}

void ContextLabelComponent::UpdateValue(Context& context) {
    if (SourceText.empty() && !mIsSet) return;
    if (!mLabel) mLabel = Object().Get<Label>();
    if (!mLabel) return;
    DisableTranslation(*mLabel);
    static std::string text;  // static to keep its memory; nothing that is called meanwhile uses this text
    text.clear();
    if (context.AppendProcessed(text, SourceText, numbericScale) == Context::Expansion::HAS_ERROR)
        RemoveUnexpandedPlaceholders(text, SourceText);
    if (SanitiseValue) text = StringUtil::SanitiseUserStringForDisplay(text);
    mLabel->SetText(text);
}

}  // namespace qd
