// The pictures of the interface, side by side on a few textures, so that many widgets are drawn at once.
#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct AtlasPicture : ZelObject {
    Ref<Texture> Page;  // none while it is being read: then nothing is shown
    Rect Uv;
    Vector2 Size;  // the picture's own size, in units of the interface
    // The widths of the edges that keep their size, and how far the picture reaches beyond the widget that shows it.
    float Left = 0, Right = 0, Bottom = 0, Top = 0, Outset = 0;
    bool IsSliced() const { return Left + Right + Bottom + Top > 0; }
    uint32_t LastDrawing = 0;  // the last drawing that showed it
};

// Makes pictures when they are first asked for: from a file in "UIAssets/Sprites", a frame or an icon of the theme, or
// for an unknown name a coloured tile with its first letters. Workers read the files, and a picture is there some
// frames later. Large ones get a texture of their own. Who shows a picture holds it; of the others, those that weren't
// shown for longest make room. Main thread.
class Atlas {
public:
    // The side of a page, and how many stay: there are more only while all that is on them is shown.
    static constexpr int SIDE = 2048, KEPT = 1;
    static constexpr int LARGEST = 512;             // the longest side of a picture that lies on a page
    static constexpr size_t KEPT_LARGE = 12 << 20;  // bytes that large pictures may take; more only while all are shown
    // `pixels` is how high an icon will be seen.
    static Ref<AtlasPicture> Find(std::string_view name, int pixels = 0);
    static Ref<AtlasPicture> White();
    static uint32_t Generation();  // changes when all pictures must be asked for anew
    static uint32_t Arrivals();    // changes when a picture that was being read has come

    static void SetPixelsPerUnit(float value);  // frames are drawn for this size, so that they are sharp
    // Takes in pictures that the workers have read, as many as a frame has time for.
    static void BeginFrame();
    static void Forget();
    // For tests, and runs that save what they show: from now on, each frame waits for all its pictures.
    static void ReadAtOnce(bool value);

    struct Memory {
        int Pages = 0, Pictures = 0;
        size_t LargeBytes = 0;
    };
    static Memory InUse();
};

// Names pictures in a folder of their own: "Flags" finds "Flags/red" for the sprite "red".
class SpriteAtlas : public Component {
    DESCRIBED(SpriteAtlas, Component)
    FIELD(std::string, m_Folder);
    DESCRIBED_END
public:
    std::string PathOf(std::string_view sprite) const { return m_Folder + "/" + std::string(sprite); }
};

}  // namespace qd
