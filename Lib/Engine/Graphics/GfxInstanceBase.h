#pragma once
#include "Lib/Engine/Graphics/GfxPrimitive.h"

namespace qd {

class GfxRenderAction;
class GfxViewport;
struct GfxViewFrustum;

// Information for batches, which changes in each frame.
struct GfxFrameInfo {
    GfxRenderAction& Action;
    const GfxViewFrustum& Frustum;
    float Dt;  // seconds since the last frame; 0 while a replay is paused
    // False if sprites needn't be updated in this frame, since some viewports update them only every few frames.
    bool IsRefreshed;
    int Order;  // batches with higher numbers are drawn later
};

// Base class of batches. A batch draws everything in a viewport that is of the same kind and uses the same atlas, with
// one mesh and one material. `Update` changes the mesh before it is drawn. Main thread.
class GfxInstanceBase : public Disposable {
public:
    GfxInstanceBase(
        GfxViewport& viewport, std::string_view name, Ref<Material> look, RendererType type = RendererType::Mesh);
    void Dispose() override;

    void Render(const GfxFrameInfo& frame);
    virtual bool IsFull() const { return false; }  // if true, the viewport creates another batch with the same key
    bool Active() const { return mActive; }
    bool IsShown() const { return mPrimitive->IsVisible(); }
    void SetActive(bool value);

protected:
    virtual void Update(const GfxFrameInfo& frame) = 0;
    GfxPrimitive& Primitive() const { return *mPrimitive; }
    Mesh& GetMesh() const { return *mPrimitive->GetMesh(); }
    Material& Look() const { return *mPrimitive->GetMaterial(); }
    // Sets a texture of the batch's material. False if `texture` is null because it is still being loaded.
    bool ShowTexture(Property name, const Ref<Texture>& texture);

private:
    void UpdateVisibility();
    Ref<GfxPrimitive> mPrimitive;
    bool mActive = true;
};

}  // namespace qd
