#pragma once
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows a texture or a material of its own, which takes a separate draw call. Without either, it shows nothing. A large
// picture from a file is only in memory while it is visible. When it is shown again, a worker reads it again, so it
// appears some frames later.
class TextureWidget : public Widget {
    DESCRIBED(TextureWidget, Widget)
    FIELD(Ref<Texture>, m_Texture);
    FIELD(Ref<Material>, m_Material);
    FIELD(Rect, m_Part) = Rect { 0, 0, 1, 1 };  // the part of the texture that is shown
    // True: the picture keeps its proportions, and the parts that don't fit are cut off.
    FIELD(bool, m_Covers) = false;
    // The share of its size over which the picture fades out: at the left and right edge, and at the lower edge.
    FIELD(Vector2, m_Fade);
    DESCRIBED_END
public:
    const Ref<Texture>& GetTexture();
    void SetTexture(Ref<Texture> value);
    const Ref<Material>& GetMaterial() const { return m_Material; }
    void SetMaterial(Ref<Material> value);
    const Rect& Part() const { return m_Part; }
    void SetFade(const Vector2& value);

    void Draw(InterfaceWriter& writer) override;
protected:
    void OnDisabled() override;
private:
    void ResponseOnRead(Ref<ZelObject> read, std::string_view file);
    Rect ShownPart() const;
    std::string mFile;  // the file of a texture that is released while it is hidden
    bool mIsAsked = false;
};

}  // namespace qd
