#include "Content/Tool/Translations.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>

namespace qd {

namespace fs = std::filesystem;

// ---- Texts in definitions ----

// Takes the placeholders and marks out of a text, such as "[name:U]" and "</b>", and returns them sorted.
static std::vector<std::string> TakePlaceholders(std::string& text) {
    std::vector<std::string> found;
    std::string words;
    int depth = 0;
    for (const char letter : text) {
        const bool opens = letter == '[' || letter == '<', closes = letter == ']' || letter == '>';
        if (opens && depth++ == 0) found.emplace_back();
        (depth > 0 ? found.back() : words) += letter;
        if (closes && depth > 0) --depth;
    }
    text = std::move(words);
    std::ranges::sort(found);
    return found;
}

// Whether a value of the definitions is a text that players read. The others are ids, rules and names of files.
static bool IsShown(std::string_view key, std::string text) {
    static constexpr std::string_view ENDINGS[] = {"name", "title", "text", "description", "desc", "message",
        "instructions", "line", "tooltip", "points", "string", "itemstr", "upper", "single", "splash", "remain",
        "startsin", "closed", "recommendation"};
    std::string lower;
    AppendLower(lower, key);
    if (std::ranges::none_of(ENDINGS, [&](std::string_view ending) { return lower.ends_with(ending); })) return false;
    (void)TakePlaceholders(text);
    const std::string_view words = Trimmed(text);
    const auto isCapital = [](char letter) { return letter >= 'A' && letter <= 'Z'; };
    // A single word is a name such as "Bridge", but "AllianceInfo" and "ui_icons_box" are ids.
    return words.find(' ') != words.npos
        || (words.size() > 1 && isCapital(words[0]) && std::ranges::none_of(words.substr(1), isCapital));
}

static void ForShownTexts(Json& definitions, const std::function<void(Json& text)>& use, std::string_view key = {}) {
    if (definitions.is_object())
        for (const auto& [name, value] : definitions.items()) ForShownTexts(value, use, name);
    else if (definitions.is_array())
        for (Json& value : definitions) ForShownTexts(value, use, key);
    else if (definitions.is_string() && IsShown(key, definitions.get<std::string>())) use(definitions);
}

std::string PackTranslation(const ContentJob::Sources& sources, std::string& problem) {
    ContentJob::Sources all;
    Json translation, document;
    for (const auto& [path, text] : sources)
        if (path.starts_with("text/") && path != ENGLISH_TEXTS && !ParseJson(text, translation, &problem))
            return problem = path + ": " + problem, "";
    const auto translate = [&](Json& text, const std::string& key) {
        if (const auto own = translation.find(key); own != translation.end() && own->is_string()) text = *own;
    };
    for (const auto& [path, text] : sources) {
        if (path.starts_with("text/") && path != ENGLISH_TEXTS) continue;
        if (!ParseJson(text, document, &problem)) return problem = path + ": " + problem, "";
        if (path == ENGLISH_TEXTS)
            for (const auto& [key, english] : document.items()) translate(english, key);
        else ForShownTexts(document, [&](Json& english) { translate(english, english.get<std::string>()); });
        all[path] = WriteJson(document);
    }
    return PackDefinitions(all, problem);
}

// ---- What a translation lacks ----

static Json ReadObject(const fs::path& file) {
    std::string text;
    Json json;
    return ReadFile(file, text) && ParseJson(text, json) && json.is_object() ? json : Json::object();
}

static Json EnglishTexts(const fs::path& sources) {
    Json texts = ReadObject(sources / ENGLISH_TEXTS);
    std::vector<fs::path> files;
    std::error_code isMissing;
    for (const auto& entry : fs::directory_iterator(sources / "definitions", isMissing)) files.push_back(entry.path());
    std::ranges::sort(files);
    for (const fs::path& file : files) {
        if (file.extension() != ".json") continue;
        Json document = ReadObject(file);
        ForShownTexts(document, [&](Json& text) { texts[text.get<std::string>()] = text; });
    }
    return texts;
}

std::string ListTexts(const std::string& sources) { return EnglishTexts(sources).dump(2) + "\n"; }

static void Tell(std::string& line, std::string_view what, const std::vector<std::string>& keys) {
    constexpr size_t MOST = 20;
    if (keys.empty()) return;
    line += fmt::format("{}{} {}: ", line.empty() ? "" : "; ", keys.size(), what);
    for (size_t i = 0; i < std::min(keys.size(), MOST); ++i) line += fmt::format("{}{:.50}", i ? ", " : "", keys[i]);
    if (keys.size() > MOST) line += " …";
}

// Returns what a translation must keep of a text. ":l" isn't part of it: English writes the names of things with small
// letters within a sentence, but other languages may not.
static std::vector<std::string> PlaceholdersToKeep(std::string text) {
    constexpr std::string_view SMALL_LETTERS = ":l]";
    std::vector<std::string> found = TakePlaceholders(text);
    for (std::string& each : found)
        if (each.ends_with(SMALL_LETTERS)) each.replace(each.size() - SMALL_LETTERS.size(), SMALL_LETTERS.size(), "]");
    std::ranges::sort(found);
    return found;
}

static std::string Compare(const Json& english, const Json& translation) {
    std::vector<std::string> missing, unknown, different;
    for (const auto& [key, text] : english.items()) {
        const auto own = translation.find(key);
        if (own == translation.end() || !own->is_string()) {
            missing.push_back(key);
            continue;
        }
        const std::string before = text.is_string() ? text.get<std::string>() : "";
        if (PlaceholdersToKeep(before) != PlaceholdersToKeep(own->get<std::string>())) different.push_back(key);
    }
    for (const auto& [key, text] : translation.items())
        if (!english.contains(key)) unknown.push_back(key);
    std::string line;
    Tell(line, "missing, shown in English", missing);
    Tell(line, "unknown", unknown);
    Tell(line, "with other placeholders than in English", different);
    return line;
}

std::vector<std::string> CheckTranslations(const std::string& sources) {
    std::vector<std::string> lines;
    const auto languages = Config::AllLanguageList();
    for (const std::string folder : {"text", "text/boot"}) {
        std::vector<fs::path> files;
        std::error_code isMissing;
        for (const auto& entry : fs::directory_iterator(fs::path(sources) / folder, isMissing))
            if (entry.path().extension() == ".json" && entry.path().stem() != "en_US") files.push_back(entry.path());
        if (files.empty()) continue;
        const Json english = folder == "text" ? EnglishTexts(sources)
                                              : ReadObject(fs::path(sources) / folder / "en_US.json");
        std::ranges::sort(files);
        for (const fs::path& file : files) {
            const bool isKnown = std::ranges::find(languages, file.stem().string(), &Config::Language::Code)
                != languages.end();
            const std::string line = isKnown ? Compare(english, ReadObject(file))
                                             : "the game doesn't offer this language: see Config::AllLanguageList";
            if (!line.empty()) lines.push_back(folder + "/" + file.filename().string() + ": " + line);
        }
    }
    return lines;
}

}  // namespace qd
