#include "Game/Visual/BackgroundList.h"
#include "Lib/Engine/Graphics/AtlasLoader.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"

namespace qd {

GfxViewport& BackgroundList::ViewportOf(std::string_view name, GfxRenderAction& pass, int cullingLayer) {
    if (GfxViewport* known = Gfx::Inst().GetViewport(name)) return *known;
    GfxViewport& made = pass.CreateViewport({.Name = name, .CullingLayer = cullingLayer});
    mOwnViewports.push_back(&made);
    return made;
}

void BackgroundList::Add(const BackgroundViewportParams& entry, GfxRenderAction& pass, int cullingLayer) {
    const int index = static_cast<int>(mEntries.size());
    mEntries.push_back({&entry, &ViewportOf(entry.Viewport, pass, cullingLayer), nullptr});
    if (!entry.DynamicViewportName.empty()) ViewportOf(entry.DynamicViewportName, pass, cullingLayer);
    const BackgroundMeshParams* mesh = mParams->FindMesh(entry.MeshName);
    const std::string_view picture = mesh ? mesh->Picture() : std::string_view();
    if (picture.empty()) return log.Error("The background ", mParams->Name, " has nothing to show in ", entry.Viewport);
    ++mAwaited;
    AtlasLoader::Load(picture, GfxTextureAtlas::LoadedCall::Make<&BackgroundList::OnAtlasLoaded>(this, index));
}

void BackgroundList::OnAtlasLoaded(Ref<GfxTextureAtlas> atlas, int index) {
    --mAwaited;
    Entry& entry = mEntries[static_cast<size_t>(index)];
    if (!entry.Viewport) return;
    entry.Atlas = atlas;
    entry.Batch = New<GfxMeshAtlasInstanceBackground>(
        *entry.Viewport, *mParams->FindMesh(entry.Params->MeshName), *entry.Params, std::move(atlas));
    entry.Viewport->Add(GfxBatchKind::Mesh, entry.Params->MeshName, entry.Batch);
}

void BackgroundList::SetSimple(bool isSimple) {
    constexpr int ALL = 2;  // a usual sky uses the mipmaps 0 to 2, a simple one only the largest, 0
    for (const Entry& entry : mEntries)
        if (const Ref<Texture> texture = entry.Atlas ? entry.Atlas->GetTexture() : nullptr)
            texture->SetMaxMipMap(isSimple ? 0 : ALL);
}

void BackgroundList::Dispose() {
    for (const Entry& entry : std::exchange(mEntries, {})) {
        if (entry.Batch && entry.Viewport) entry.Viewport->Remove(*entry.Batch);
        if (entry.Batch) entry.Batch->Dispose();
    }
    for (const WeakRef<GfxViewport>& held : std::exchange(mOwnViewports, {}))
        if (const Ref<GfxViewport> viewport = held.Hold()) {
            viewport->RenderAction().RemoveViewport(*viewport);
            viewport->Dispose();
        }
    Disposable::Dispose();
}

}  // namespace qd
