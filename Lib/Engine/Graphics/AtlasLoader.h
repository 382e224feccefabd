#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

// Finds the atlas that has a picture. Calls back exactly once, perhaps inside the call: when the atlas can be drawn
// with, or, if none has the picture, with a stand-in that shows a tile for any name. The log names such a picture once.
// Main thread.
class AtlasLoader {
public:
    static void Load(std::string_view picture, const Ref<GfxTextureAtlas::LoadedCall>& onLoaded);
    static Ref<GfxTextureAtlas> Find(std::string_view picture);  // one that is in use, or the stand-in
    static std::string AtlasOf(std::string_view picture);        // the atlas's address; empty when none has the picture

private:
    static void OnFramesLoaded(Ref<ZelObject> asset, std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
    static void OnFramesFailed(std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
};

}  // namespace qd
