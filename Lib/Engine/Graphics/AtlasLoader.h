#pragma once
#include "Lib/Engine/Graphics/GfxTextureAtlas.h"

namespace qd {

// Finds the atlas (a texture with many pictures) that contains a picture. `onLoaded` is called exactly once, when the
// atlas is ready for drawing, perhaps before `Load` returns. For an unknown picture, it receives a substitute atlas,
// which shows a placeholder. Main thread.
class AtlasLoader {
public:
    static void Load(std::string_view picture, const Ref<GfxTextureAtlas::LoadedCall>& onLoaded);
    // only finds atlases that are in use; otherwise returns the substitute
    static Ref<GfxTextureAtlas> Find(std::string_view picture);
    static std::string AtlasOf(std::string_view picture);  // the address of the atlas; empty if there is none

private:
    static void OnFramesLoaded(Ref<ZelObject> asset, std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
    static void OnFramesFailed(std::string_view url, GfxTextureAtlas::LoadedCall& onLoaded);
};

}  // namespace qd
