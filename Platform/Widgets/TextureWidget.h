#pragma once
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Widgets/Widget.h"

namespace qd {

// A texture or material of its own, which costs a draw of its own. Shows nothing while it has neither. A large picture
// from a file is in memory only while it is seen: workers read it again, and it is there some frames later.
class TextureWidget : public Widget {
    DESCRIBED(TextureWidget, Widget)
    FIELD(Ref<Texture>, m_Texture);
    FIELD(Ref<Material>, m_Material);
    FIELD(Rect, m_Part) = Rect { 0, 0, 1, 1 };  // the part of the texture that is shown
    FIELD(bool, m_Covers) = false;              // true: keeps the picture's shape and cuts off what doesn't fit
    // Over which share of its size the picture fades out: at the left and right edge, and at the lower one.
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
    std::string mFile;  // the file of a texture that isn't held while it is hidden
    bool mIsAsked = false;
};

}  // namespace qd
