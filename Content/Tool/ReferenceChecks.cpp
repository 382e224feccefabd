/*
 * Looks through the built template and asset files for names of layers and pictures that don't
 * exist. It first takes the known pictures from the atlas manifest, then walks the JSON tree of
 * one file after another, with the file's path and kind set beforehand. The problems of all files
 * gather in one list, which is returned sorted.
 */
#include "Content/Tool/TemplateChecks.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Text.h"
#include <filesystem>
#include <set>

namespace qd {

namespace fs = std::filesystem;

namespace {

using Names = std::set<std::string, std::less<>>;

// The layers that a picture's record can name. The layers of a sky aren't listed here, since each sky has its own.
const Names& Layers() {
    // A name must match one of these exactly, so a new layer has to be added here, or the files
    // that use it are reported.
    static const Names names{"shieldshipadd", "shieldadd", "radar", "postmask", "backgroundPlanet-1",
        "backgroundPlanet", "backgroundPlanet+1add", "backgroundSunadd", "backgroundShips", "backgroundShipsadd",
        "fg_animated", "fg_clouds", "foreground", "bgtop", "bg3d", "base", "fxbb5lerp", "fxbb5add", "orbits", "ground",
        "solarsystem-1", "solarsystem", "solarsystemadd", "solarsystem+1", "buildingsbot-1", "buildingsbot",
        "buildings-1", "buildings", "buildingstop", "buildingstopd1", "buildingstopd2", "buildingstopd3",
        "buildingstopd4", "buildingstopd5", "buildingstop0", "buildingstop1", "buildingstop2", "buildingstop3",
        "buildingstop4", "fxbt5lerp", "fxbt5add", "fxsb5lerp", "fxsb5add", "shipsbot", "ships", "shipstop",
        "fxshipsadd", "fxst5lerp", "fxst5add", "fleet", "fleetfx-1", "fleetfx", "fleetfx+1", "fleetfx+1add",
        "fxflareadd", "fx0", "ui", "ui1", "ui2", "overlay", "overlay1", "uifx-1", "uifxadd-1", "uifx-0", "hud-1", "hud",
        "topoverlay", "toast-hud", "uifx", "uifxadd"};
    return names;
}

struct ReferenceChecker {
    void Check(const Json& json) {
        if (json.is_array())
            for (const Json& item : json) Check(item);
        // A string that stands directly in an array ends here too, since only strings with a key
        // are tested.
        if (!json.is_object()) return;
        for (const auto& [key, value] : json.items()) {
            if (!value.is_string()) {
                Check(value);
                continue;
            }
            const auto& name = value.get_ref<const std::string&>();
            if (name.empty()) continue;
            if (std::string_view(key).starts_with("Viewport") && !IsSky && !Layers().contains(name))
                Problems.push_back(Path + ": there is no layer \"" + name + "\"");
            // Only a name without a slash is looked up in the atlases: "star" is, "sky/star"
            // isn't.
            const bool isPicture = key == "Url" && name.find('/') == name.npos;
            if (isPicture && !IsEffect && !Pictures.contains(name))
                Problems.push_back(Path + ": no atlas has the picture \"" + name + "\"");
        }
    }

    const Names Pictures;
    std::vector<std::string> Problems = {};
    std::string Path = {};
    bool IsSky = false, IsEffect = false;  // pictures of effects are checked by `CheckEffects`, not here
};

// Takes what follows the first colon of a line, so "a:b" yields "b"; lines without a colon are
// skipped. If the manifest yields no text, the set stays empty, and each plain picture name
// outside the effects is reported.
Names FindPictures(const std::string& built) {
    std::string text;
    (void)ReadFile(built + "/data/atlasmanifest.txt", text);
    Names pictures;
    for (std::string_view line : Split(text, '\n'))
        if (const size_t colon = line.find(':'); colon != line.npos) pictures.emplace(line.substr(colon + 1));
    return pictures;
}

}  // namespace

std::vector<std::string> CheckReferences(const std::string& built) {
    ReferenceChecker checker{FindPictures(built)};
    // Without this test, the iterator below would throw if the folder didn't exist.
    if (!fs::exists(built + "/GameAssets")) return {};
    for (const auto& entry : fs::recursive_directory_iterator(built + "/GameAssets")) {
        const std::string path = entry.path().lexically_relative(built).generic_string();
        std::string text;
        Json json;
        if ((!path.ends_with(".template") && !path.ends_with(".asset")) || !ReadFile(entry.path().string(), text)
            || !ParseJson(text, json))
            continue;
        // One checker serves all files, so these three must be set anew before each call of
        // `Check`.
        checker.Path = path;
        checker.IsSky = path.starts_with("GameAssets/Background/");
        checker.IsEffect = path.starts_with("GameAssets/FX/");
        checker.Check(json);
    }
    // The order in which the iterator visits files isn't specified, so sorting keeps the report
    // the same from run to run.
    std::ranges::sort(checker.Problems);
    return checker.Problems;
}

}  // namespace qd
