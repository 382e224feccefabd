#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Json.h"

namespace qd {

static constexpr Logger filterLog("ProfanityFilter");

static constexpr std::string_view SETS[] = {"Filters", "BadAllianceBaseNameFilter", "BadBaseFleetName",
    "CharacterInputFilter", "BadAllianceName", "AllianceNameInputFilter", "BadAllianceTag", "AllianceTagInputFilter",
    "AllianceDescInputFilter"};
static constexpr std::string_view COLOUR_IN_SOME_LANGUAGES = R"(\bn[e3]gr[o0](e?s)?\b)";

// ---- Files ----

void ProfanityFilter::Init() {
    StringUtil::FilterProfanity.Set<&ProfanityFilter::FilterMessage>(this);
    if (mFilters.size() == std::size(SETS)) return;
    DataManager::Inst().Load<&ProfanityFilter::OnProfanityDataLoaded>("config/load/ProfanityCfg.txt", this);
    if (Config::Inst().CHINESE_FILTERING)
        DataManager::Inst().Load<&ProfanityFilter::OnProfanityChineseDataLoaded>(
            "config/load/ProfanityChineseCfg.txt", this);
}

void ProfanityFilter::OnProfanityDataLoaded(Ref<ZelObject> data) {
    const auto* file = dynamic_cast<const BytesAsset*>(data.Get());
    Json sets;
    if (!file || !ParseJson(file->Bytes, sets) || !sets.is_object()) return;
    for (const auto& [name, patterns] : sets.items()) {
        if (!patterns.is_array()) continue;
        if (std::ranges::find(SETS, name) == std::end(SETS)) {
            filterLog.Error("Unknown type: ", name);
            continue;
        }
        std::vector<Filter>& filters = mFilters[name];
        filters.clear();
        for (const Json& pattern : patterns) {
            if (!pattern.is_string()) continue;
            try {
                filters.push_back({Regex(pattern.get_ref<const std::string&>(), Regex::Letters::ANY_CASE), {}});
            } catch (const Error& error) {
                filterLog.Error(name, ": ", error.what());
            }
        }
        if (name == "Filters")
            filters.push_back({Regex(COLOUR_IN_SOME_LANGUAGES, Regex::Letters::ANY_CASE), {"pt_BR", "es_ES"}});
    }
}

// Converts a text to lower case. Each character stays one character, so that positions in the text are still valid.
static std::u32string ToLowerUtf32(std::string_view text) {
    std::u32string letters;
    std::string small;
    while (!text.empty()) {
        const std::string_view before = text;
        (void)NextCharacter(text);
        small.clear();
        AppendLower(small, before.substr(0, before.size() - text.size()), *Config::Inst().CURRENT_CULTURE);
        std::string_view rest = small;
        letters += NextCharacter(rest);
    }
    return letters;
}

void ProfanityFilter::OnProfanityChineseDataLoaded(Ref<ZelObject> data) {
    const auto* file = dynamic_cast<const BytesAsset*>(data.Get());
    if (!file) return;
    SearchNode* node = &mWords;
    for (const char32_t letter : ToLowerUtf32(file->Bytes) + U'\n') {
        if (letter != '\n' && letter != '\r') {
            node = &node->Children[letter];
            continue;
        }
        if (node != &mWords) node->IsWord = true;
        node = &mWords;
    }
}

// ---- Search ----

bool ProfanityFilter::Filter::IsIgnored() const {
    return std::ranges::find(IgnoredLanguages, Config::Inst().DEFAULT_LANGUAGE) != IgnoredLanguages.end();
}

bool ProfanityFilter::HasMatch(std::string_view set, std::string_view text, bool includeIgnoredMatches) const {
    const auto found = mFilters.find(set);
    return found != mFilters.end() && std::ranges::any_of(found->second, [&](const Filter& filter) {
        return (includeIgnoredMatches || !filter.IsIgnored()) && filter.Pattern.IsMatch(text);
    });
}

// Returns the end of the longest bad word that begins at `start`, or `start` if there is none. Blanks inside the word
// are ignored.
size_t ProfanityFilter::FindWordEnd(std::u32string_view text, size_t start) const {
    size_t end = start;
    const SearchNode* node = &mWords;
    for (size_t i = start; i < text.size(); ++i) {
        if (text[i] == ' ' && text[start] != ' ') continue;
        const auto next = node->Children.find(text[i]);
        if (next == node->Children.end()) break;
        node = &next->second;
        if (node->IsWord) end = i + 1;
    }
    return end;
}

static std::string Mask(std::string_view text, char replaceChar) { return std::string(Utf16Length(text), replaceChar); }

std::string ProfanityFilter::MaskWords(std::string_view message, char replaceChar) const {
    const std::u32string letters = ToLowerUtf32(message);
    std::string masked;
    size_t maskedEnd = 0;
    for (size_t i = 0; i < letters.size(); ++i) {
        if (i >= maskedEnd) maskedEnd = FindWordEnd(letters, i);
        const std::string_view before = message;
        (void)NextCharacter(message);
        const std::string_view character = before.substr(0, before.size() - message.size());
        masked += i < maskedEnd ? Mask(character, replaceChar) : std::string(character);
    }
    return masked;
}

std::string ProfanityFilter::FilterMessage(std::string_view message, char replaceChar) const {
    if (Config::Inst().CHINESE_FILTERING) return MaskWords(message, replaceChar);
    static const Regex visible(R"((*UCP)\S)");
    std::string masked(message);
    const auto filters = mFilters.find("Filters");
    if (filters == mFilters.end()) return masked;
    for (const Filter& filter : filters->second) {
        if (filter.IsIgnored()) continue;
        masked = filter.Pattern.Replace(masked, [&](const Regex::Match& word) {
            return visible.Replace(
                word[0], [&](const Regex::Match& character) { return Mask(character[0], replaceChar); });
        });
    }
    return masked;
}

bool ProfanityFilter::ValidateChinese(std::string_view message) const {
    static const Regex blanks(R"((*UCP)\s+)");
    const std::u32string letters = ToLowerUtf32(
        blanks.Replace(message, [](const Regex::Match&) { return std::string(); }));
    for (size_t i = 0; i < letters.size(); ++i)
        if (FindWordEnd(letters, i) != i) return true;
    return false;
}

bool ProfanityFilter::IsProfane(std::string_view message, bool includeIgnoredMatches) const {
    return HasMatch("Filters", message, includeIgnoredMatches)
        || (Config::Inst().CHINESE_FILTERING && ValidateChinese(message));
}

// ---- Names ----

bool ProfanityFilter::IsCorrectSizeBaseName(std::string_view name) const {
    const int length = static_cast<int>(Utf16Length(name));
    return MinNameChar <= length && length <= MaxNameChar;
}

bool ProfanityFilter::IsAcceptableBaseName(std::string_view name) const {
    return static_cast<int>(Utf16Length(name)) >= MinNameChar && !IsProfane(name, true)
        && !HasMatch("BadAllianceBaseNameFilter", name) && !IsBadBaseFleetName(name);
}

bool ProfanityFilter::IsBadAllianceName(std::string_view name) const {
    return HasMatch("BadAllianceBaseNameFilter", name) || HasMatch("BadAllianceName", name) || IsProfane(name, true);
}

bool ProfanityFilter::IsBadAllianceTag(std::string_view tag) const {
    return HasMatch("BadAllianceBaseNameFilter", tag) || HasMatch("BadAllianceTag", tag) || IsProfane(tag, true);
}

// Returns the typed character together with the one before it, since some characters are only allowed after certain
// others.
static std::string TextOf(std::string_view before, char32_t character) {
    size_t last = before.size();
    while (last > 0 && (before[--last] & 0xC0) == 0x80) {}
    std::string text(before.substr(last));
    AppendCharacter(text, character);
    return text;
}

bool ProfanityFilter::IsBadAllianceNameInput(std::string_view before, char32_t character) const {
    return HasMatch("AllianceNameInputFilter", TextOf(before, character));
}

bool ProfanityFilter::IsBadAllianceTagInput(std::string_view before, char32_t character) const {
    return HasMatch("AllianceTagInputFilter", TextOf(before, character));
}

bool ProfanityFilter::IsBadAllianceDescriptionInput(char32_t character) const {
    return HasMatch("AllianceDescInputFilter", TextOf({}, character));
}

// Returns 0 if the player may not type this character. If the name is already invalid, only the character itself is
// checked, so that the player can go on typing.
char32_t ProfanityFilter::ValidateNameCharacter(std::string_view text, char32_t addedChar) const {
    const std::string added = TextOf({}, addedChar);
    const bool isFree = text.empty() || IsBadBaseFleetName(text);
    const bool isBad = IsBadInputCharacter(added) || (!isFree && IsBadBaseFleetName(std::string(text) + added));
    return isBad ? 0 : addedChar;
}

std::string ProfanityFilter::ReplaceProfaneBookmarkCharacters(
    std::string_view name, std::string_view replacement) const {
    std::string clean(name);
    if (const auto filters = mFilters.find("CharacterInputFilter"); filters != mFilters.end())
        for (const Filter& filter : filters->second)
            clean = filter.Pattern.Replace(clean, [&](const Regex::Match&) { return std::string(replacement); });
    return clean;
}

}  // namespace qd
