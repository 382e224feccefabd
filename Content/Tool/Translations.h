// Translations of the game. Each file of `Content/text` has the texts of one language by their keys. Names and
// descriptions of ships, buildings and events are in the definitions; for these, the English text is the key.
#pragma once
#include "Content/Tool/ContentBuilder.h"

namespace qd {

constexpr std::string_view ENGLISH_TEXTS = "text/en_US.json";

// Packs the definitions with the texts of another language. Texts that it lacks stay English.
std::string PackTranslation(const ContentJob::Sources& sources, std::string& problem);
// Returns all texts that can be translated, in English, as the JSON with which a translation begins.
std::string ListTexts(const std::string& sources);
// Returns a line for each translation that differs from the English texts in more than its words. The game can be
// played with it all the same.
[[nodiscard]] std::vector<std::string> CheckTranslations(const std::string& sources);

}  // namespace qd
