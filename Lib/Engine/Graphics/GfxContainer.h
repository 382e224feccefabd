#pragma once
#include "Lib/Engine/Graphics/GfxDisplay.h"

namespace qd {

struct ContainerParams;

// Several sprites that are shown together.
class GfxContainer : public GfxDisplay {
public:
    // The atlases of all sprites must have been loaded. `viewport` is used if the parameters don't name one.
    GfxContainer(const ContainerParams& params, std::string_view viewport);
    void Dispose() override;  // also disposes the sprites

    const std::vector<Ref<GfxDisplay>>& Elements() const { return mElements; }
    void ResizeToChildren();  // gives all sprites the size of the largest one

    bool IsLoaded() const override;
    void SetSize(const Vector2& size) override;
    void SetScale(float scale) override;
    void SetColor(Color32 color) override;
    void SetVisible(bool visible) override;
    Rect SeenArea() const override;
    bool IsSeenAt(const Vector2& point) const override;
    int Layer() const override { return mElements.empty() ? 0 : mElements[0]->Layer(); }
    float Depth() const override;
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
