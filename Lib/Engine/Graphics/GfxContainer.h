#pragma once
#include "Lib/Engine/Graphics/GfxDisplay.h"

namespace qd {

struct ContainerParams;

// Several sprites that are laid out together.
class GfxContainer : public GfxDisplay {
public:
    // The atlases of the sprites must have loaded. `viewport` is only used if the record names none.
    GfxContainer(const ContainerParams& params, std::string_view viewport);
    void Dispose() override;  // also disposes its sprites

    const std::vector<Ref<GfxDisplay>>& Elements() const { return mElements; }
    void ResizeToChildren();  // gives all sprites the size of the largest one

    bool IsLoaded() const override;  // whether all sprites have loaded
    void SetSize(const Vector2& size) override;
    void SetScale(float scale) override;
    void SetColor(Color32 color) override;
    void SetVisible(bool visible) override;
    Rect SeenArea() const override;
    bool IsSeenAt(const Vector2& point) const override;
    int Layer() const override { return mElements.empty() ? 0 : mElements[0]->Layer(); }
    float Depth() const override;  // the depth of the first sprite
    void SetDepth(float depth) override;
    void OnStoredInCache() override;
    void OnLoadedFromCache() override;
    void ForceRefresh() override;
    void SetParentEntityType(std::string_view type) override;
    void SetText(std::string_view text) override;
    void SetContext(Context* context) override;

protected:
    void UpdateVisualPos() override;

private:
    std::vector<Ref<GfxDisplay>> mElements;
};

}  // namespace qd
