/*
 * Plans and carries out the making of ship files from recipes, factions, skins and piece cuts.
 * `FindShips` turns the source paths into jobs, each with an output, its inputs and a maker
 * function. A maker receives just the texts of its inputs and finds them by the ending of their
 * path, so a job must list each file that its maker reads. What differs between similar jobs, such
 * as the detail or the piece, is a template argument, since a maker has no parameter for it.
 * Materials, records and models refer to each other by output path, so those names must agree
 * between the makers and `FindShips`.
 */
#include "Content/Tool/Ships/Recipe.h"
#include "Content/Tool/Ships/Ships.h"
#include "Content/Tool/Ships/TrimSheet.h"
#include "Platform/Images/Image.h"
#include <span>

namespace qd {
namespace {

// Folders, and endings of file names. A `SKIN` file has other paints for all ships of a faction. A `PIECES` file says
// where a ship is cut into pieces.
constexpr std::string_view FOLDER = "Ships/", MADE = "GameAssets/Ship/", RECIPE = ".json", FACTION = ".faction",
                           SKIN = ".skin", PIECES = ".pieces";

// The version is passed to a job as an extra source, next to the texts of its files.
constexpr const char* VERSION = "4";         // change it to make all ships anew
constexpr const char* PARAMS_VERSION = "7";  // change it to make only the files "params.template" anew

// Takes what lies between the folder and the first dot: "Ships/rebel_cruiser.json" gives
// "rebel_cruiser". The path must begin with `FOLDER`, because its length is cut off without a look
// at the text.
std::string NameOf(std::string_view path) {
    return std::string(path.substr(FOLDER.size(), path.find('.') - FOLDER.size()));
}

// Parses the first source with this ending. A missing source or broken JSON throws, so callers
// needn't check the result.
Json ReadSource(const ContentJob::Sources& sources, std::string_view ending) {
    for (const auto& [path, text] : sources) {
        if (!path.ends_with(ending)) continue;
        Json json;
        std::string problem;
        if (!ParseJson(text, json, &problem)) throw std::runtime_error(path + ": " + problem);
        return json;
    }
    throw std::runtime_error("there is no such faction");
}

// One of the sources must have this ending, since the result of the search is used directly.
std::string NameOf(const ContentJob::Sources& sources, std::string_view ending) {
    return NameOf(
        std::ranges::find_if(sources, [&](const auto& source) { return source.first.ends_with(ending); })->first);
}

Json ReadPaints(const ContentJob::Sources& sources) {
    Json faction = ReadSource(sources, FACTION);
    // The skin's paints replace those of the same name and leave the others. If the faction has
    // paints a and b and the skin has b, the result is the faction's a with the skin's b. A job
    // for a model has at most one skin among its sources.
    if (std::ranges::any_of(sources, [](const auto& source) { return source.first.ends_with(SKIN); }))
        faction["paints"].update(ReadSource(sources, SKIN).at("paints"));
    return faction;
}

// "Ships/rebel-red.skin" has the name "rebel-red", which gives "red".
std::string SkinOf(std::string_view path) { return NameOf(path).substr(NameOf(path).find('-') + 1); }

// Skinned hulls use their faction's material too. A skin's paints reach the model through
// `ships::Build`, not through a material of their own.
std::string MaterialOf(const ContentJob::Sources& sources) {
    return std::string(MADE) + NameOf(sources, FACTION) + ".mat";
}

ships::Ship BuildShip(const ContentJob::Sources& sources, ships::Detail detail) {
    const Json recipe = ReadSource(sources, RECIPE);
    ships::Ship ship = ships::Build(recipe, ReadPaints(sources), detail);
    // `Hull` has three corners per triangle. A ship may have exactly as many triangles as allowed:
    // without a limit in the recipe, 15000 corners pass and 15003 fail. A ship in pieces is
    // counted as a whole, before it is cut.
    const size_t triangles = ship.Hull.size() / 3, most = recipe.value("triangles", 5000U);
    if (triangles <= most) return ship;
    throw std::runtime_error(
        "it has " + std::to_string(triangles) + " triangles, its recipe allows " + std::to_string(most));
}

template <ships::Detail D> std::string MakeModel(const ContentJob::Sources& sources, std::string&) {
    return ships::WriteModel(BuildShip(sources, D), MaterialOf(sources));
}

// Some ships consist of three pieces. `MakePiece` builds the whole ship, and keeps only the triangles of one piece.
enum class Piece { BACK, BODY, FRONT };

template <Piece P> std::string MakePiece(const ContentJob::Sources& sources, std::string&) {
    const Json cuts = ReadSource(sources, PIECES);
    const float back = cuts.at("back"), front = cuts.at("front");
    ships::Ship ship = BuildShip(sources, ships::Detail::ALL);
    ships::Corners piece;
    // Triangles aren't split; the average y of the corners decides who owns one. With cuts at -10
    // and 12, corners at 10, 12 and 17 average 13 and belong to the front. A triangle exactly on a
    // cut belongs to the piece with the higher y. The three jobs build the same ship with the same
    // cuts, so together they keep each triangle once.
    for (auto corner = ship.Hull.begin(); corner != ship.Hull.end(); corner += 3) {
        const float y = (corner[0].Position.y + corner[1].Position.y + corner[2].Position.y) / 3;
        Piece owner = Piece::BODY;
        if (y < back) owner = Piece::BACK;
        else if (y >= front) owner = Piece::FRONT;
        if (owner == P) piece.insert(piece.end(), corner, corner + 3);
    }
    ship.Hull = std::move(piece);
    ship.Turrets.clear();  // turrets of a ship in pieces don't turn
    return ships::WriteModel(ship, MaterialOf(sources));
}

std::string MakeRecord(const ContentJob::Sources& sources, std::string&) {
    const std::string folder = std::string(MADE) + NameOf(sources, RECIPE) + "/";
    // Lists a mesh in its normal paint and in each skin. The object names are the outputs of
    // `FindShips` without ".glb", for example ".../hull_red".
    const auto mesh = [&](const std::string& name) {
        Json skins = {{{"SkinName", ""}, {"EngineObjectName", folder + name}}};
        for (const auto& [path, text] : sources)
            if (path.ends_with(SKIN))
                skins.push_back({{"SkinName", SkinOf(path)}, {"EngineObjectName", folder + name + "_" + SkinOf(path)}});
        return Json{{"Name", name}, {"Skins", skins}};
    };
    // Uses the faction without its skins, since one record serves all paints and several skins may
    // be among the sources. Just the ship's dummies are needed here, so the triangle limit isn't
    // checked.
    const ships::Ship ship = ships::Build(
        ReadSource(sources, RECIPE), ReadSource(sources, FACTION), ships::Detail::PLACES);
    Json flames = Json::array();
    for (const ships::Dummy& dummy : ship.Dummies)
        if (dummy.Name.starts_with("exhaust"))
            flames.push_back({{"Fx", "engines/" + NameOf(sources, FACTION)}, {"Slot", dummy.Name}, {"Is3D", true}});
    Json record{{"is", "ShipParams"}, {"Class", "Ship"}, {"Death", {{"ExtraLifeTime", 0.9}}},
        {"Damage", {{"EnableDamageVolumes", true}}}, {"Viewport", "ships"}, {"Meshes", {mesh("hull"), mesh("far")}},
        {"MeshStates", {{{"State", "normal"}, {"MeshName", "hull"}}, {{"State", "lod"}, {"MeshName", "far"}}}},
        {"Dummies", ships::WriteDummies(ship)},
        {"FxGroups", {{"FxGroups", {{{"Name", "exhaust"}, {"GroupIndex", "Exhaust"}, {"Items", flames}}}}}}};
    // The presence of a pieces file among the sources marks a ship in pieces. Its three pieces are
    // added to the meshes "hull" and "far".
    if (std::ranges::any_of(sources, [](const auto& source) { return source.first.ends_with(PIECES); })) {
        record["is"] = "MegaShipParams";
        record["Class"] = "MegaShip";
        record["Material"] = MaterialOf(sources);
        for (const char* name : {"body", "front", "back"})
            record["Meshes"].push_back(
                {{"Name", name}, {"Skins", {{{"SkinName", "0"}, {"EngineObjectName", folder + name}}}}});
    }
    return Json{{"components", Json::array({record})}}.dump(1);
}

std::string ToPng(std::vector<uint8_t> pixels, int width, int height) {
    // `pixels` replaces the image's own buffer, so it must hold four bytes for each pixel of this
    // size.
    Image image(width, height);
    image.Pixels = std::move(pixels);
    return WritePng(image);
}

// The argument picks one part of the painted sheet. The jobs for colour and detail both paint the
// whole sheet and keep a different part.
template <std::vector<uint8_t> ships::Sheet::* Part> std::string MakeSheet(
    const ContentJob::Sources& sources, std::string&) {
    return ToPng(
        std::move(ships::PaintSheet(ReadSource(sources, FACTION)).*Part), ships::Sheet::SIZE, ships::Sheet::SIZE);
}

std::string MakeMaterial(const ContentJob::Sources& sources, std::string&) {
    const std::string name = NameOf(sources, FACTION), path = std::string(MADE) + name;
    const auto surface = [&](const char* part) { return Json{{"Surface", path + part}}; };
    Json values{{"_MainTex", surface(".color.png")}, {"_BumpMap", surface(".detail.png")},
        {"_Cube", std::string(MADE) + "surroundings_cube.png"}};
    // The names are paired with `around.Soft` by index, so their order matters.
    constexpr const char* SOFT[] = {
        "_CombatSHAr", "_CombatSHAg", "_CombatSHAb", "_CombatSHBr", "_CombatSHBg", "_CombatSHBb", "_CombatSHC"};
    const ships::Surroundings around = ships::PaintSurroundings();
    for (size_t i = 0; i < std::size(SOFT); ++i)
        values[SOFT[i]] = {around.Soft[i].x, around.Soft[i].y, around.Soft[i].z, around.Soft[i].w};
    return Json{{"Name", name}, {"Shader", "ShipPBR"}, {"Values", values}}.dump(1);
}

std::string MakeSurroundings(const ContentJob::Sources&, std::string&) {
    // The picture is one row of six squares, hence the width of six sides.
    return ToPng(ships::PaintSurroundings().Color, ships::Surroundings::SIDE * 6, ships::Surroundings::SIDE);
}

}  // namespace

std::vector<ContentJob> FindShips(const std::vector<std::string>& paths) {
    // Skins come last, since they reuse the light that was computed for the hulls with normal paints.
    std::vector<ContentJob> jobs, skins;
    for (const std::string& path : paths) {
        if (!path.starts_with(FOLDER)) continue;
        const std::string name = NameOf(path), made = std::string(MADE) + name;
        // Appends exactly one job to `jobs`; the handling of skins below relies on this.
        const auto add = [&](const std::string& output, const std::vector<std::string>& inputs, ContentJob::Maker make,
                             const char* version = VERSION) {
            jobs.push_back({.Output = output,
                .Inputs = inputs,
                .Make = make,
                .ExtraSources = {{"version", version}},
                .IsKept = true});
        };
        if (path.ends_with(FACTION)) {
            add(made + ".color.png", {path}, MakeSheet<&ships::Sheet::Color>);
            add(made + ".detail.png", {path}, MakeSheet<&ships::Sheet::Detail>);
            add(made + ".mat", {path}, MakeMaterial);
        } else if (path.ends_with(RECIPE)) {
            // "rebel_cruiser" belongs to "Ships/rebel.faction". The path is derived from the name
            // and isn't looked up in `paths`.
            const std::string faction = std::string(FOLDER) + name.substr(0, name.find('_')) + std::string(FACTION);
            const std::string pieces = std::string(FOLDER) + name + std::string(PIECES);
            const bool hasPieces = std::ranges::find(paths, pieces) != paths.end();
            if (hasPieces) {
                add(made + "/back.glb", {path, faction, pieces}, MakePiece<Piece::BACK>);
                add(made + "/body.glb", {path, faction, pieces}, MakePiece<Piece::BODY>);
                add(made + "/front.glb", {path, faction, pieces}, MakePiece<Piece::FRONT>);
            } else add(made + "/hull.glb", {path, faction}, MakeModel<ships::Detail::ALL>);
            add(made + "/far.glb", {path, faction}, MakeModel<ships::Detail::DISTANT>);
            // The record names the ship's skins, so each skin is also an input of its job. A new
            // skin file thereby changes the record's inputs.
            std::vector<std::string> all{path, faction};
            if (hasPieces) all.push_back(pieces);
            for (const std::string& skin : paths) {
                // The dash is part of the prefix, so "Ships/rebel-" doesn't match a faction whose
                // name merely begins with "rebel".
                if (!skin.ends_with(SKIN)
                    || !skin.starts_with(faction.substr(0, faction.size() - FACTION.size()) + "-"))
                    continue;
                add(made + "/hull_" + SkinOf(skin) + ".glb", {path, faction, skin}, MakeModel<ships::Detail::ALL>);
                add(made + "/far_" + SkinOf(skin) + ".glb", {path, faction, skin}, MakeModel<ships::Detail::DISTANT>);
                // Moves the two jobs just added to the end of `skins`, then removes the emptied
                // entries from `jobs`.
                std::move(jobs.end() - 2, jobs.end(), std::back_inserter(skins));
                jobs.erase(jobs.end() - 2, jobs.end());
                all.push_back(skin);
            }
            add(made + "/params.template", all, MakeRecord, PARAMS_VERSION);
        }
    }
    std::ranges::move(skins, std::back_inserter(jobs));
    // The surroundings are the same for all factions, so there is one job for them.
    // `MakeSurroundings` ignores its sources; the first faction file merely serves as the input.
    // Without a faction there is no such job.
    const auto faction = std::ranges::find_if(
        paths, [](const std::string& path) { return path.starts_with(FOLDER) && path.ends_with(FACTION); });
    if (faction != paths.end())
        jobs.push_back({std::string(MADE) + "surroundings_cube.png", {*faction}, MakeSurroundings, false,
            {{"version", VERSION}}, false, true});
    return jobs;
}

}  // namespace qd
