#pragma once
#include "Platform/Widgets/Widget.h"

namespace qd {

struct AtlasPicture;
class SpriteAtlas;

enum class SpriteFill { RIGHTWARDS, LEFTWARDS, UPWARDS, DOWNWARDS, CLOCKWISE };

// Shows a picture of the interface's atlas by its name: a file, or a frame or icon of the theme. Corners of frames have
// the same size in any frame.
class Sprite : public Widget {
    DESCRIBED(Sprite, Widget)
    FIELD(std::string, m_Name);
    FIELD(WeakRef<SpriteAtlas>, m_Atlas);  // the atlas that has the picture; null: all pictures are searched
    FIELD(float, m_FillAmount) = 1;        // the share of the picture that is shown
    FIELD(SpriteFill, m_Fill) = SpriteFill::RIGHTWARDS;
    FIELD(bool, m_IsMirrored) = false;
    FIELD(bool, m_IsGrey) = false;  // without colours; not for frames
    DESCRIBED_END
public:
    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view value);
    float FillAmount() const { return m_FillAmount; }
    void SetFillAmount(float value);  // from 0 to 1
    void SetGrey(bool value);
    int MinimumWidth() const override;  // the sum of the widths of a frame's left and right edge
    int MinimumHeight() const override;

    void Draw(InterfaceWriter& writer) override;

private:
    Ref<AtlasPicture> Picture(int pixels) const;
    void DrawSector(InterfaceWriter& writer, AtlasPicture& picture, const Color& tint) const;

    mutable WeakRef<AtlasPicture> mPicture;  // the panel has the `Ref` while the picture is shown
    mutable uint32_t mGeneration = 0;
    mutable int mPixels = 0;
};

}  // namespace qd
