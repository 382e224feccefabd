#pragma once
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// Shows a texture or a material of its own, which takes a separate draw call. A large picture from a file is only in
// memory while it is visible. When it is shown again, it appears some frames later.
class TextureWidget : public Widget {
    DESCRIBED(TextureWidget, Widget)
    FIELD(Ref<Texture>, m_Texture);
    FIELD(Ref<Material>, m_Material);
    FIELD(Rect, m_Part) = Rect { 0, 0, 1, 1 };  // which part of the texture is shown
    // Whether the picture keeps its proportions. Parts that don't fit are then cut off.
    FIELD(bool, m_Covers) = false;
    // The parts of the picture that fade out towards its edges, as shares of its size. x is for the left and right
    // edge, y for the lower one.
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
    std::string mFile;  // the file from which the texture is read again if it was released
    bool mIsAsked = false;
};

}  // namespace qd
