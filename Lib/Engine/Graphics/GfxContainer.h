#pragma once
#include "Lib/Engine/Graphics/GfxDisplay.h"

namespace qd {

struct ContainerParams;

// Some sprites that are laid out together.
class GfxContainer : public GfxDisplay {
public:
    // Their atlases must have loaded. The given viewport counts only if the record names none.
    GfxContainer(const ContainerParams& params, std::string_view viewport);
    void Dispose() override;  // its sprites, too

    const std::vector<Ref<GfxDisplay>>& Elements() const { return mElements; }
    void ResizeToChildren();  // all get the size of the largest

    bool IsLoaded() const override;  // whether all sprites have loaded
    void SetSize(const Vector2& size) override;
    void SetScale(float scale) override;
    void SetColor(Color32 color) override;
    void SetVisible(bool visible) override;
    Rect SeenArea() const override;
    bool IsSeenAt(const Vector2& point) const override;
    int Layer() const override { return mElements.empty() ? 0 : mElements[0]->Layer(); }
    float Depth() const override;  // of the first sprite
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
