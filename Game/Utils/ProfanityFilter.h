#pragma once
#include "Lib/Core/Singleton.h"
#include "Platform/Text/Regex.h"
#include <map>

namespace qd {

// Checks whether the texts of players are fit for others, and masks bad words. Accepts everything until its files are
// loaded. Main thread.
class ProfanityFilter : public Singleton<ProfanityFilter> {
public:
    void Init();

    // Replaces all characters of bad words by `replaceChar`. Characters with two units in UTF-16 are replaced by two.
    std::string FilterMessage(std::string_view message, char replaceChar) const;
    // Some words are bad in one language and harmless in another. With `includeIgnoredMatches`, they are bad in all
    // languages: use it for names, which all players see.
    bool IsProfane(std::string_view message, bool includeIgnoredMatches) const;
    // Whether the text has a word of the Chinese list. Blanks inside the word are ignored.
    bool ValidateChinese(std::string_view message) const;

    // The highest and the lowest length of a player's name. The server may change both.
    int MaxNameChar = 14, MinNameChar = 3;
    bool IsCorrectSizeBaseName(std::string_view name) const;
    bool IsAcceptableBaseName(std::string_view name) const;  // checks everything except `MaxNameChar`
    bool IsBadBaseFleetName(std::string_view name) const { return HasMatch("BadBaseFleetName", name); }
    bool IsBadAllianceName(std::string_view name) const;
    bool IsBadAllianceTag(std::string_view tag) const;
    bool IsBadAllianceDescription(std::string_view text) const { return IsProfane(text, true); }

    // These functions check text while the player types. `before` is the text to the left of the cursor.
    bool IsBadInputCharacter(std::string_view text) const { return HasMatch("CharacterInputFilter", text); }
    bool IsBadAllianceNameInput(std::string_view before, char32_t character) const;
    bool IsBadAllianceTagInput(std::string_view before, char32_t character) const;
    bool IsBadAllianceDescriptionInput(char32_t character) const;
    // Returns the character that is inserted into the name of a player, fleet or bookmark; 0 if it isn't allowed.
    char32_t ValidateNameCharacter(std::string_view text, char32_t addedChar) const;
    std::string ReplaceProfaneBookmarkCharacters(std::string_view name, std::string_view replacement) const;

private:
    struct Filter {
        Regex Pattern;
        std::vector<std::string_view> IgnoredLanguages;
        bool IsIgnored() const;
    };
    struct SearchNode {
        bool IsWord = false;
        std::map<char32_t, SearchNode> Children;
    };
    void OnProfanityDataLoaded(Ref<ZelObject> data);
    void OnProfanityChineseDataLoaded(Ref<ZelObject> data);
    bool HasMatch(std::string_view set, std::string_view text, bool includeIgnoredMatches = false) const;
    size_t FindWordEnd(std::u32string_view text, size_t start) const;
    std::string MaskWords(std::string_view message, char replaceChar) const;

    std::map<std::string, std::vector<Filter>, std::less<>> mFilters;
    SearchNode mWords;
};

}  // namespace qd
