#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Lets the player choose the language of an alliance. For searches there is also the choice "any language".
struct AllianceLanguageInitData : DialogInitProperties {
    enum class AnyLanguage { OFFERED, NOT_OFFERED };
    AllianceLanguageInitData(std::string_view selected, AnyLanguage any, Ref<CallWith<std::string_view>> onChosen)
        : Selected(selected), Any(any), OnChosen(std::move(onChosen)) {}
    const std::string Selected;
    const AnyLanguage Any;
    const Ref<CallWith<std::string_view>> OnChosen;  // not called when the player closes the dialog without a choice
};

}  // namespace qd
