#pragma once
#include "Game/Visual/GfxMeshAtlasInstanceBackground.h"

namespace qd {

class GfxRenderAction;

// The background of a scene: meshes of stars or clouds, each in its own viewport. `BackgroundParams` lists the
// viewports from the back to the front. Main thread.
class BackgroundList : public Disposable {
public:
    explicit BackgroundList(Ref<const BackgroundParams> params) : mParams(std::move(params)) {}
    void Add(const BackgroundViewportParams& entry, GfxRenderAction& pass, int cullingLayer);
    // If true, each pixel is read from one mipmap of the sky, not from a blend of two, which is faster.
    void SetSimple(bool isSimple);
    // also true if a picture couldn't be loaded
    bool IsLoaded() const { return mAwaited == 0; }
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<BackgroundList>();
    GfxViewport& ViewportOf(std::string_view name, GfxRenderAction& pass, int cullingLayer);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, int index);

    struct Entry {
        const BackgroundViewportParams* Params;
        WeakRef<GfxViewport> Viewport;
        Ref<GfxMeshAtlasInstanceBackground> Batch;
        Ref<GfxTextureAtlas> Atlas = {};
    };
    const Ref<const BackgroundParams> mParams;
    std::vector<Entry> mEntries;
    std::vector<WeakRef<GfxViewport>> mOwnViewports;
    int mAwaited = 0;
};

}  // namespace qd
