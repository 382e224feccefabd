#pragma once
#include "Lib/Core/Singleton.h"
#include <map>
#include <string>

namespace qd {

// Which atlas has a picture of the interface or the scene, from the built-in text "data/atlasmanifest": a line
// "atlas:picture" for each. Atlases for devices with little memory, "…_min_spec", are left out on others. Main thread.
class AtlasManifestLoader : public Singleton<AtlasManifestLoader> {
public:
    using Map = std::map<std::string, std::string, std::less<>>;
    const Map& ImageToAtlas();  // reads the manifest when it is first asked for
    void Load(std::string_view path);
    // The atlas that has the picture. Empty when it isn't listed, and before anything was read.
    std::string GetAtlas(std::string_view image) const;
private:
    std::optional<Map> mImageToAtlas;
};

}  // namespace qd
