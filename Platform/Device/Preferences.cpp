#include "Platform/Device/Preferences.h"
#include "Platform/Base/Console.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Value.h"
#include <filesystem>

namespace qd {
namespace {

struct PreferencesState {
    std::string Path;
    std::map<std::string, Value, std::less<>> Values;
    bool IsChanged = false;
} sPreferences;

void SetPreference(std::string_view key, Value value) {
    Value& held = sPreferences.Values[std::string(key)];
    if (held == value) return;
    held = std::move(value);
    sPreferences.IsChanged = true;
}

template <class T> T ReadPreference(std::string_view key, T otherwise) {
    auto found = sPreferences.Values.find(key);
    // `Read` leaves `otherwise` as it is if the stored value can't be converted.
    if (found != sPreferences.Values.end()) (void)found->second.Read(otherwise);
    return otherwise;
}

}  // namespace

void Preferences::Open(const std::string& path) {
    Close();
    sPreferences.Path = path;
    std::string bytes, problem;
    if (!std::filesystem::exists(path)) return;
    Json json;
    if (ReadFile(path, bytes, &problem) && ParseJson(bytes, json, &problem) && json.is_object()) {
        for (const auto& [key, value] : json.items()) sPreferences.Values[key] = ToValue(value);
        return;
    }
    Console::Warning("The preferences can't be read and start anew: " + problem);
    std::error_code ignored;
    std::filesystem::rename(path, path + ".broken", ignored);
}

void Preferences::Close() { sPreferences = {}; }

bool Preferences::Has(std::string_view key) { return sPreferences.Values.contains(key); }

std::string Preferences::GetText(std::string_view key, std::string_view otherwise) {
    return ReadPreference(key, std::string(otherwise));
}

int Preferences::GetInt(std::string_view key, int otherwise) { return ReadPreference(key, otherwise); }

void Preferences::SetText(std::string_view key, std::string_view text) { SetPreference(key, text); }

void Preferences::SetInt(std::string_view key, int number) { SetPreference(key, number); }

void Preferences::Remove(std::string_view key) {
    auto found = sPreferences.Values.find(key);
    if (found == sPreferences.Values.end()) return;
    sPreferences.Values.erase(found);
    sPreferences.IsChanged = true;
}

bool Preferences::Save() {
    if (!sPreferences.IsChanged || sPreferences.Path.empty()) return true;
    Json json = Json::object();
    for (const auto& [key, value] : sPreferences.Values) json[key] = ToJson(value);
    std::string problem;
    if (!WriteFile(sPreferences.Path, json.dump(2, ' ', false, Json::error_handler_t::replace) + "\n", &problem)) {
        Console::Problem("The preferences can't be saved: " + problem);
        return false;
    }
    sPreferences.IsChanged = false;
    return true;
}

}  // namespace qd
