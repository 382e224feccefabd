#pragma once
#include "Platform/Widgets/Widget.h"

namespace qd {

struct AtlasPicture;
class SpriteFolder;

enum class SpriteFill { RIGHTWARDS, LEFTWARDS, UPWARDS, DOWNWARDS, CLOCKWISE };

// Shows a picture by its name: a file, or a frame or icon of the theme. When a frame is stretched, its corners keep
// their size.
class Sprite : public Widget {
    DESCRIBED(Sprite, Widget)
    FIELD(std::string, m_Name);
    // names the folder that has the picture; null if the picture can be found by `m_Name` alone
    FIELD(WeakRef<SpriteFolder>, m_Folder);
    FIELD(float, m_FillAmount) = 1;
    FIELD(SpriteFill, m_Fill) = SpriteFill::RIGHTWARDS;
    FIELD(bool, m_IsMirrored) = false;
    FIELD(bool, m_IsGrey) = false;  // whether the picture is shown without colours; frames always have their colours
    DESCRIBED_END
public:
    const std::string& Name() const { return m_Name; }
    void SetName(std::string_view value);
    float FillAmount() const { return m_FillAmount; }
    void SetFillAmount(float value);  // from 0 to 1
    void SetGrey(bool value);
    int MinimumWidth() const override;
    int MinimumHeight() const override;

    void Draw(InterfaceWriter& writer) override;

private:
    Ref<AtlasPicture> Picture(int pixels) const;
    void DrawSector(InterfaceWriter& writer, AtlasPicture& picture, const Color& tint) const;

    // weak, so that the atlas can drop the picture when it isn't shown any more
    mutable WeakRef<AtlasPicture> mPicture;
    mutable uint32_t mGeneration = 0;
    mutable int mPixels = 0;
};

}  // namespace qd
