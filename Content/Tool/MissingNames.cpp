/*
 * Tells which names of a list have no built content. `ListMissing` points the assets at the built
 * folder, loads the game state, and then asks `Has` about each line. `Has` looks in a different
 * place for each kind: the config pack, the texts, the theme, or the asset files. The order
 * matters, because `Has` reads the shared asset folder and Context that `ListMissing` has set up.
 */
#include "Content/Tool/ContentBuilder.h"
#include "Game/Data/GameState.h"
#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Core/Data/ContentAddress.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/Theme.h"

namespace qd {

struct AssetFolder {
    std::string_view Kind, Folder;
    const AssetKind& File;
};

// Says in which folder and as which kind of asset a name is looked up. The sprite "a/b" becomes
// "UIAssets/Sprites/a/b". A kind may have one row only, since `Has` stops at the first that fits.
static const AssetFolder ASSET_FOLDERS[] = {{"sprite", "UIAssets/Sprites/", TEXTURE_KIND},
    {"ui-template", "", TEMPLATE_KIND}, {"map-look", "", TEMPLATE_KIND},
    {"sound-bank", "GameAssets/Audio/Banks/", RECORD_KIND}, {"effect", "GameAssets/FX/", RECORD_KIND},
    {"asset-path", "", RECORD_KIND}};

static bool Has(const std::string& builtFolder, std::string_view kind, std::string_view name) {
    std::string bytes;
    // This prefix decides before the kind does: such names are entries of a single pack, not
    // files.
    if (name.starts_with("config/")) {
        const Ref<ZelObject> file = Assets::LoadNow("descriptors/config/config_", BYTES_KIND);
        const auto pack = file ? BinaryDescriptorPack::Read(dynamic_cast<BytesAsset&>(*file).Bytes) : nullptr;
        return pack && pack->Find(name, bytes);
    }
    if (kind == "text") {
        Json boot;
        // A text counts as present if the Context has it and it isn't empty, or if the boot texts
        // contain its key.
        return !Context::Root().GetValueOrElse("s." + std::string(name), "").empty()
            || (ReadFile(builtFolder + "/text/boot/en_US.json", bytes) && ParseJson(bytes, boot)
                && boot.contains(name));
    }
    if (kind == "sprite" && (Theme::Current().FindIcon(name) || Theme::Current().FindFrame(name))) return true;
    for (const AssetFolder& row : ASSET_FOLDERS) {
        if (row.Kind != kind) continue;
        // The prefix "fxsystem/" has 9 characters, which are cut off: "fxsystem/a/b" is looked up
        // as "GameAssets/FX/a/b".
        const bool hasOldFolder = kind == "effect" && name.starts_with("fxsystem/");
        const std::string path = std::string(row.Folder) + std::string(name.substr(hasOldFolder ? 9 : 0));
        const AssetKind* own = ContentAddress::KindOf(ContentAddress::GetResourceType(path));
        // A name is present if any of these forms exists: the row's own kind, a template, or the
        // kind that its path suggests.
        return Assets::Has(path, row.File) || Assets::Has(TemplatePath(path), TEMPLATE_KIND)
            || Assets::Has(path + ".template", TEMPLATE_KIND) || (own && Assets::Has(path, *own));
    }
    // A kind without a row can't be checked, so its names never count as missing.
    return true;
}

std::string ListMissing(const std::string& builtFolder, const std::string& listFile) {
    std::string list, pack, schemas, result;
    if (!ReadFile(listFile, list)) return "the list can't be read\n";
    Assets::SetFolder(builtFolder);
    const std::string folder = builtFolder + "/descriptors/gamestate_en_US/";
    const auto state = New<GameState>();
    if (!ReadFile(folder + "gamestate_en_US_.bytes", pack) || !ReadFile(folder + "schemas.bytes", schemas)
        || !state->ReadPack(pack, schemas))
        result += "there are no definitions\n";

    // For each kind: how many names are missing, and how many there are.
    std::map<std::string, std::pair<int, int>, std::less<>> counts;
    for (std::string_view line : Split(list, '\n')) {
        const auto words = Split(line, '\t');
        // A line without a tab is the name of a text. Columns after the second are ignored.
        const std::string_view kind = words.size() > 1 ? words[0] : "text",
                               name = words.size() > 1 ? words[1] : words[0];
        // The client completes names that end with "_" or "/", so there is no file with exactly this name.
        if (name.empty() || name.ends_with('_') || name.ends_with('/')) continue;
        // A name that is listed twice counts twice.
        auto& [missing, all] = counts[std::string(kind)];
        ++all;
        if (Has(builtFolder, kind, name)) continue;
        ++missing;
        result += FillPlaceholders("{0}\t{1}\n", kind, name);
    }
    for (const auto& [kind, count] : counts)
        if (count.first) result += FillPlaceholders("{0}: {1} of {2} are missing\n", kind, count.first, count.second);
    return result;
}

}  // namespace qd
