#pragma once
#include <string_view>

namespace qd {

// Introduces somebody of the story: "sybil".
void OpenCharacterBioPopup(std::string_view character);
void CloseCharacterBioPopup();
std::string_view CharacterOfMission(int characterIdx);  // who gives it; empty: nobody

}  // namespace qd
