#include "Content/Tool/TemplateChecks.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Lib/Engine/GameData/ExpressionManager.h"
#include "Platform/Assets/Assets.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Culture.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Templates/Template.h"
#include <filesystem>
#include <set>

namespace qd {

namespace fs = std::filesystem;

namespace {

struct Texts {
    explicit Texts(const std::string& file) {
        std::string text;
        Json json;
        if (!ReadFile(file, text) || !ParseJson(text, json) || !json.is_object()) return;
        for (const auto& [key, value] : json.items()) Keys.insert(key);
    }

    std::set<std::string, std::less<>> Keys;
};

struct Checker {
    void Check(const Json& json) {
        if (json.is_string()) return CheckText(json.get_ref<const std::string&>(), json);
        if (json.is_object()) CheckConditions(json);
        if (json.is_structured())
            for (const Json& item : json) Check(item);
    }

    // Reports conditions that the client doesn't know. They would never be true, and nobody would notice.
    void CheckCondition(const Json& object, const char* key) {
        const auto found = object.find(key);
        if (found != object.end() && found->is_string()
            && !ExpressionManager::Inst().IsRegistered(found->get_ref<const std::string&>()))
            Report("there is no condition \"" + found->get<std::string>() + "\"", *found);
    }

    void CheckConditions(const Json& object) {
        CheckCondition(object, "Cause");
        // In an object with a "ContextValue1", the "Condition" isn't a name, but says how to compare two values.
        if (!object.contains("ContextValue1")) CheckCondition(object, "Condition");
        else if (object.value("Condition", "") == "CompiledCondition") CheckCondition(object, "ContextValue1");
        for (const auto& [list, key] : {std::pair("UpdateStates", "Value"), {"DisabledStates", "State"}})
            if (const auto rows = object.find(list); rows != object.end() && rows->is_array())
                for (const Json& row : *rows) CheckCondition(row, key);
    }

    void CheckText(const std::string& text, const Json& place) {
        if (text.starts_with('@') && !Files.contains(TemplatePath(text))) Report("there is no template " + text, place);
        if (text.starts_with("pre_") && !Boot.Keys.contains(text))
            Report("there is no text \"" + text + "\" in text/boot", place);
        constexpr std::string_view START = "[/s.";
        for (size_t at = text.find(START); at != text.npos; at = text.find(START, at + 1)) {
            const size_t from = at + START.size(), to = text.find_first_of("[]:@", from);
            // This key contains a value that is only known while the game runs.
            if (to == text.npos || text[to] == '[') continue;
            const std::string name = text.substr(from, to - from);
            if (!Game.Keys.contains(name)) Report("there is no text \"" + name + "\" in text/en_US.json", place);
        }
    }

    void Report(const std::string& problem, const Json& place) {
        Problems.push_back(Path + ":" + std::to_string(LineOf(place, *File, Text)) + ": " + problem);
    }

    const Texts &Game, &Boot;
    std::set<std::string> Files = {};
    std::vector<std::string> Problems = {};
    std::string Path = {}, Text = {};
    const Json* File = nullptr;
};

}  // namespace

std::vector<std::string> CheckTemplates(const std::string& sources, const std::string& built) {
    const Texts game(sources + "/text/en_US.json"), boot(sources + "/text/boot/en_US.json");
    RegisterExpressions();
    Checker checker{game, boot};
    std::vector<std::string> paths, records;
    for (const auto& entry : fs::recursive_directory_iterator(sources)) {
        const std::string path = entry.path().lexically_relative(sources).generic_string(),
                          ending = entry.path().extension();
        if (!entry.is_regular_file() || (ending != ".template" && ending != ".asset")) continue;
        std::string lower;
        AppendLower(lower, path.substr(0, path.size() - ending.size()));
        checker.Files.insert(lower);
        if (lower != TemplatePath(path))
            checker.Problems.push_back(path
                + ": paths leave out folders that are called \"Templates\", \"Prefabs\" or \"Assets\": this file belongs to "
                + TemplatePath(path));
        else (ending == ".template" ? paths : records).push_back(path);
    }
    std::vector<std::string> made;
    for (const auto& entry : fs::recursive_directory_iterator(built)) {
        const std::string path = entry.path().lexically_relative(built).generic_string();
        if (!path.ends_with(".template") || fs::exists(sources + "/" + path)) continue;
        checker.Files.insert(TemplatePath(path));
        made.push_back(path);
    }
    std::ranges::sort(paths);
    std::ranges::sort(records);
    records.insert(records.begin(), paths.begin(), paths.end());
    for (const std::string& path : records) {
        Json json;
        if (!ReadFile(sources + "/" + path, checker.Text) || !ParseJson(checker.Text, json)) continue;
        checker.Path = path;
        checker.File = &json;
        checker.Check(json);
    }

    // Loads all templates with the client's own reader, which reports all other mistakes. `made` lists the templates
    // that the build has made from ".family" files.
    paths.insert(paths.end(), made.begin(), made.end());
    Assets::SetFolder(built);
    const int listener = Console::AddListener([&](Console::Level level, std::string_view text, std::string_view) {
        const std::string folder = built + "/";
        if (level != Console::Level::INFO)
            checker.Problems.emplace_back(text.starts_with(folder) ? text.substr(folder.size()) : text);
    });
    for (const std::string& path : paths) (void)Template::Find(path);
    Template::ForgetAll();
    Console::RemoveListener(listener);
    return checker.Problems;
}

}  // namespace qd
