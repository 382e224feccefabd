#pragma once
#include "Lib/Core/Singleton.h"
#include <map>
#include <string>

namespace qd {

// Tells which atlas (a texture with many pictures) contains a picture. The file "data/atlasmanifest" has a line
// "atlas:picture" for each picture. Atlases named "…_min_spec" are only for devices with little memory. Main thread.
class AtlasManifestLoader : public Singleton<AtlasManifestLoader> {
public:
    using Map = std::map<std::string, std::string, std::less<>>;
    const Map& ImageToAtlas();  // reads "data/atlasmanifest" when it is first called
    void Load(std::string_view path);
    // The atlas that contains the picture, or "" if the picture isn't listed or the file hasn't been read yet.
    std::string GetAtlas(std::string_view image) const;
private:
    std::optional<Map> mImageToAtlas;
};

}  // namespace qd
