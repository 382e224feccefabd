#pragma once
#include "Lib/Core/Singleton.h"
#include <map>
#include <string>

namespace qd {

// Knows which atlas has a picture of the interface or the scene. Reads this from the built-in text
// "data/atlasmanifest", which has a line "atlas:picture" for each picture. Atlases for devices with little memory,
// "…_min_spec", are ignored on other devices. Main thread.
class AtlasManifestLoader : public Singleton<AtlasManifestLoader> {
public:
    using Map = std::map<std::string, std::string, std::less<>>;
    const Map& ImageToAtlas();  // reads the manifest at the first call
    void Load(std::string_view path);
    // The atlas that has the picture. Empty when the picture isn't listed, or the manifest hasn't been read yet.
    std::string GetAtlas(std::string_view image) const;
private:
    std::optional<Map> mImageToAtlas;
};

}  // namespace qd
