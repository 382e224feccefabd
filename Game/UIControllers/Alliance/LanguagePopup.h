#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Asks for the language of an alliance. A search may also be for any language: "unset".
struct AllianceLanguageInitData : DialogInitProperties {
    enum class AnyLanguage { OFFERED, NOT_OFFERED };
    AllianceLanguageInitData(std::string_view selected, AnyLanguage any, Ref<CallWith<std::string_view>> onChosen)
        : Selected(selected), Any(any), OnChosen(std::move(onChosen)) {}
    const std::string Selected;
    const AnyLanguage Any;
    const Ref<CallWith<std::string_view>> OnChosen;  // isn't told when the player closes it without a choice
};

}  // namespace qd
