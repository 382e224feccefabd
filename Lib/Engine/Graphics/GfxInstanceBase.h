#pragma once
#include "Lib/Engine/Graphics/GfxPrimitive.h"

namespace qd {

class GfxRenderAction;
class GfxViewport;
struct GfxViewFrustum;

// What a batch gets in each frame.
struct GfxFrame {
    GfxRenderAction& Action;
    const GfxViewFrustum& Frustum;
    float Dt;          // seconds of the game's time
    bool IsRefreshed;  // whether sprites are updated in this frame, which some viewports only do every few frames
    int Order;         // its number in the queue of the renderer
};

// Base of the batches. Each draws everything that a viewport shows of one atlas and one kind, with one mesh and one
// material. `Update` fills the mesh; parts that it doesn't write stay as they are. Main thread.
class GfxInstanceBase : public Disposable {
public:
    GfxInstanceBase(
        GfxViewport& viewport, std::string_view name, Ref<Material> look, RendererType type = RendererType::Mesh);
    void Dispose() override;

    void Render(const GfxFrame& frame);            // called by the viewport
    virtual bool IsFull() const { return false; }  // true: the viewport makes another batch with the same key
    bool Active() const { return mActive; }
    bool IsShown() const { return mPrimitive->IsVisible(); }  // whether it has something to draw
    void SetActive(bool value);                               // a batch that is switched off isn't drawn

protected:
    virtual void Update(const GfxFrame& frame) = 0;
    GfxPrimitive& Primitive() const { return *mPrimitive; }
    Mesh& GetMesh() const { return *mPrimitive->GetMesh(); }
    Material& Look() const { return *mPrimitive->GetMaterial(); }
    // Draws with this texture from now on. False if the texture is null because it is still loading.
    bool ShowTexture(Property name, const Ref<Texture>& texture);

private:
    void UpdateVisibility();
    Ref<GfxPrimitive> mPrimitive;
    bool mActive = true;
};

}  // namespace qd
