/*
 * Checks the built visual effects and returns a text for each problem. CheckEffects first gathers
 * the effects from the templates and only then checks them, since an effect can name one whose
 * file is read later. Each is tested for a lifetime, events, known pictures and known other
 * effects, and then for a chain of events that leads back to itself. The checker keeps the name of
 * the current effect, which Check sets and Report puts before each problem.
 */
#include "Content/Tool/TemplateChecks.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <map>
#include <set>

namespace qd {

namespace fs = std::filesystem;

namespace {

constexpr std::string_view FX_FOLDER = "GameAssets/FX/", FX_ATLASES = "fxsystem";

std::set<std::string> FindEffectPictures(const std::string& built) {
    // If the manifest can't be read, the set stays empty and each sprite or trail is reported as
    // having no picture.
    std::string text;
    (void)ReadFile(built + "/data/atlasmanifest.txt", text);
    std::set<std::string> pictures;
    for (std::string_view line : Split(text, '\n'))
        if (const size_t colon = line.find(':');
            colon != line.npos && line.substr(0, colon).find(FX_ATLASES) != line.npos)
            pictures.emplace(line.substr(colon + 1));
    return pictures;
}

struct EffectChecker {
    // Removes the folder that a name may begin with: "fxsystem/hud/ring" is the effect "hud/ring".
    static std::string PlainName(std::string name) { return name.starts_with("fxsystem/") ? name.substr(9) : name; }

    void Report(const std::string& problem) {
        Problems.push_back(std::string(FX_FOLDER) + Name + ".template: " + problem);
    }

    void CheckNext(const std::string& name) {
        // An empty name means that nothing follows, which is allowed.
        if (!name.empty() && !Effects.contains(PlainName(name))) Report("there is no effect " + name);
    }

    void Check(const std::string& name, const Json& params) {
        Name = name;
        if (params.value("EventsTime", 0.0) <= 0) Report("it lives for no time: \"EventsTime\"");
        CheckNext(params.value("Hit", ""));
        CheckNext(params.value("Miss", ""));
        const Json events = params.value("Events", Json::array());
        if (events.empty()) Report("it has no events, so it shows nothing");
        for (const Json& event : events) {
            const std::string type = event.value("Type", ""), picture = event.value("Url", "");
            if ((type == "Sprite" || type == "Trail") && !Pictures.contains(picture))
                Report("no atlas of effects has the picture \"" + picture + "\"");
            if (type == "Sprite" && event.value("SpriteData", Json::object()).value("Keyframes", Json::array()).empty())
                Report("a sprite has no keyframes");
            if (type == "FxObject") CheckNext(event.value("FxObjectData", Json::object()).value("FxObjectName", ""));
        }
    }

    // Whether the effect `from` starts the effect `name`, directly or through others.
    bool LeadsTo(const std::string& from, const std::string& name, std::set<std::string>& seen) const {
        const auto effect = Effects.find(from);
        // `seen` lets each effect be entered once, so the search also ends in a circle that `name`
        // isn't part of. For A to B to C to B, the search for A returns false, while B and C are
        // found by their own searches.
        if (effect == Effects.end() || !seen.insert(from).second) return false;
        for (const Json& event : effect->second.value("Events", Json::array())) {
            // Only events count as starting an effect; Hit and Miss are tested in Check for their
            // existence alone.
            if (event.value("Type", "") != "FxObject") continue;
            const std::string child = PlainName(event.value("FxObjectData", Json::object()).value("FxObjectName", ""));
            if (child == name || LeadsTo(child, name, seen)) return true;
        }
        return false;
    }

    const std::set<std::string> Pictures;
    std::map<std::string, Json> Effects = {};
    std::vector<std::string> Problems = {};
    std::string Name = {};
};

}  // namespace

std::vector<std::string> CheckEffects(const std::string& built) {
    EffectChecker checker{FindEffectPictures(built)};
    const std::string folder = built + "/" + std::string(FX_FOLDER);
    if (!fs::exists(folder)) return {};
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        const std::string path = entry.path().lexically_relative(folder).generic_string();
        std::string text;
        Json json;
        // A template that can't be read or parsed is passed over, so an effect that names it is
        // reported instead.
        if (!path.ends_with(".template") || !ReadFile(entry.path().string(), text) || !ParseJson(text, json)) continue;
        // If a file has several FxParams components, emplace keeps the first. The name is the path
        // in the folder without the 9 characters of ".template".
        for (const Json& component : json.value("components", Json::array()))
            if (component.value("is", "") == "FxParams")
                checker.Effects.emplace(path.substr(0, path.size() - 9), component.value("Params", Json::object()));
    }
    for (const auto& [name, params] : checker.Effects) {
        checker.Check(name, params);
        std::set<std::string> seen;
        // Has to follow Check for the same effect, as Report uses the name set there. `seen` is
        // new for each effect, because entries from an earlier search would cut this one short.
        if (checker.LeadsTo(name, name, seen)) checker.Report("it makes itself without end");
    }
    return checker.Problems;
}

}  // namespace qd
