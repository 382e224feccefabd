#pragma once
#include "Game/Visual/GfxMeshAtlasInstanceBackground.h"

namespace qd {

class GfxRenderAction;

// The background of a scene: for each viewport that its record lists, from the back to the front, a mesh of stars or
// clouds. It makes the viewports that aren't there and takes only those away again. Main thread.
class BackgroundList : public Disposable {
public:
    explicit BackgroundList(Ref<const BackgroundParams> params) : mParams(std::move(params)) {}
    void Add(const BackgroundViewportParams& entry, GfxRenderAction& pass, int cullingLayer);
    // Slow devices read each pixel from one copy of a sky, not from a blend of two.
    void SetSimple(bool isSimple);
    // entries whose picture can't be loaded are logged and not waited for
    bool IsLoaded() const { return mAwaited == 0; }
    void Dispose() override;

private:
    static constexpr Logger log = Log::GetLoggerForClass<BackgroundList>();
    GfxViewport& ViewportOf(std::string_view name, GfxRenderAction& pass, int cullingLayer);
    void OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, int index);

    struct Entry {
        const BackgroundViewportParams* Params;  // its part of the record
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
