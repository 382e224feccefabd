/*
 * Parses the atlas manifest into a map from picture to atlas, once on demand or at each explicit
 * `Load`, and answers lookups from that map.
 */
#include "Lib/Core/Data/AtlasManifestLoader.h"
#include "Lib/Core/GfxQualitySettings.h"
#include "Lib/Core/Logger.h"
#include "Platform/Assets/Assets.h"

namespace qd {

static constexpr Logger atlasLog = Log::GetLoggerForClass<AtlasManifestLoader>();

const AtlasManifestLoader::Map& AtlasManifestLoader::ImageToAtlas() {
    if (!mImageToAtlas) Load("data/atlasmanifest");
    return *mImageToAtlas;
}

void AtlasManifestLoader::Load(std::string_view path) {
    // The map is made before the file is read, so a missing file leaves it empty instead of unset.
    // `ImageToAtlas` can then dereference it and doesn't load again.
    mImageToAtlas.emplace();
    const Ref<ZelObject> file = Assets::LoadNow(path, BYTES_KIND);
    if (!file) return;
    for (std::string_view line : Split(dynamic_cast<BytesAsset&>(*file).Bytes, '\n')) {
        if (line.ends_with('\r')) line.remove_suffix(1);
        const size_t colon = line.find(':');
        if (colon == std::string_view::npos) continue;
        // The picture ends at a second colon, if there is one: "a:b:c" gives atlas "a" and picture
        // "b". Without it, `find` returns `npos` and `substr` cuts the huge length down to the
        // rest of the line.
        const std::string_view atlas = line.substr(0, colon),
                               image = line.substr(colon + 1, line.find(':', colon + 1) - colon - 1);
        const bool isForLowMemory = atlas.find("_min_spec") != std::string_view::npos;
        // If a picture is listed several times, the last accepted line wins.
        if (!isForLowMemory || GfxQualitySettings::Inst().MemoryLevel == GfxQuality::Level::Low)
            mImageToAtlas->insert_or_assign(std::string(image), atlas);
    }
}

std::string AtlasManifestLoader::GetAtlas(std::string_view image) const {
    if (!mImageToAtlas) return {};
    const auto found = mImageToAtlas->find(image);
    if (found != mImageToAtlas->end()) return found->second;
    if (image.ends_with(".txt"))
        atlasLog.Remote("ERROR.AtlasManifestLoader.GetAtlas",
            "Image URL ends with .txt, which will cause the lookup to fail. Image: ", image);
    return {};
}

}  // namespace qd
