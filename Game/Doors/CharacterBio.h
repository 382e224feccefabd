#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"

namespace qd {

// Introduces a character of the story, such as "sybil".
struct CharacterBioInitData : DialogInitProperties {
    explicit CharacterBioInitData(std::string_view character) : Character(character) {}
    const std::string Character;
    bool CanLoadDialog() override { return !Character.empty(); }
};

}  // namespace qd
