#include "LocalServer/Definitions.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <cmath>

namespace qd::server {

static Json ReadDefinitions(const std::string& path) {
    std::string bytes, problem;
    Json json;
    if (!ReadFile(path, bytes, &problem)) throw std::runtime_error(problem);
    if (!ParseJson(bytes, json, &problem)) throw std::runtime_error(path + ": " + problem);
    return json.at("root").at("objects");
}

static ModuleType ReadModuleType(const Json& json) {
    ModuleType type{json.at("tag"), json.value("upgradesTo", ""), json.at("level"), {}, 0, {}};
    for (const Json& item : json.at("cost").at("item")) {
        const int amount = item.at("@amount");
        if (item.at("@id") == "Time") type.Seconds = amount;
        else type.Cost.emplace_back(item.at("@id"), amount);
    }
    for (int level = 1; json.contains("max" + ToText(level)); ++level) type.Most.push_back(json.at("max" + ToText(level)));
    return type;
}

bool Definitions::Load(const std::string& folder, std::string& problem) {
    try {
        for (const Json& json : ReadDefinitions(folder + "/modules.json"))
            if (json.value("filter", "") == "Module" && json.contains("cost")) mModules[json.at("type")] = ReadModuleType(json);
        for (const Json& json : ReadDefinitions(folder + "/resources.json")) {
            if (json.at("type") != "Time") continue;
            mInitialDivisor = std::stod(json.at("initialDivisor").get<std::string>());
            mPowerTerm = std::stod(json.at("powerTerm").get<std::string>());
            mFinalDivisor = std::stod(json.at("finalDivisor").get<std::string>());
        }
        return true;
    } catch (const std::exception& error) {
        return problem = "The definitions in " + folder + " can't be used: " + error.what(), false;
    }
}

const ModuleType* Definitions::Find(std::string_view type) const {
    const auto found = mModules.find(type);
    return found == mModules.end() ? nullptr : &found->second;
}

int Definitions::CoinsFor(double seconds) const {
    if (seconds <= FREE_SECONDS) return 0;
    return std::max(static_cast<int>(std::nearbyint(std::pow(seconds / mInitialDivisor, mPowerTerm) / mFinalDivisor)), 1);
}

}  // namespace qd::server
