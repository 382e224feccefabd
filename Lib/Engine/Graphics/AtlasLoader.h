#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

// Finds the atlas that has a picture, and calls back exactly once, perhaps before `Load` returns. By then the atlas can
// be used for drawing. If no atlas has the picture, the callback gets a substitute atlas, which shows the same tile for
// any name, and the missing picture is logged once. Main thread.
class AtlasLoader {
public:
    static void Load(std::string_view picture, const Ref<GfxTextureAtlas::LoadedCall>& onLoaded);
    static Ref<GfxTextureAtlas> Find(std::string_view picture);  // only finds atlases in use; otherwise the substitute
    static std::string AtlasOf(std::string_view picture);        // the atlas's address; empty when none has the picture

private:
    static void OnFramesLoaded(Ref<ZelObject> asset, std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
    static void OnFramesFailed(std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
};

}  // namespace qd
