// The pictures of the interface. They are together on a few textures, so that many widgets take a single draw call.
#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct AtlasPicture : ZelObject {
    Ref<Texture> Page;  // null while a worker reads the picture; nothing is shown then
    Rect Uv;
    Vector2 Size;  // the picture's original size, in units of the interface
    // The widths of the edges that keep their size, and how far the picture reaches beyond the widget that shows it.
    float Left = 0, Right = 0, Bottom = 0, Top = 0, Outset = 0;
    bool IsSliced() const { return Left + Right + Bottom + Top > 0; }
    uint32_t LastDrawing = 0;  // the number of the last drawing in which it was shown
};

// Makes pictures when they are first requested: from a file in "UIAssets/Sprites", or from a frame or an icon of the
// theme. For an unknown name, it makes a coloured tile with letters of the name. Workers read the files, so a picture
// is ready some frames later. Large pictures get their own texture. A picture is kept as long as there is a `Ref` to
// it. Of the others, those that weren't shown for longest are removed first. Main thread.
class Atlas {
public:
    // The side of a page, and the number of pages that are kept. There are more pages only while everything on them is
    // shown.
    static constexpr int SIDE = 2048, KEPT = 1;
    static constexpr int LARGEST = 512;  // the longest side of a picture that is put on a page
    // The memory for large pictures, in bytes; it is only exceeded while all of them are shown.
    static constexpr size_t KEPT_LARGE = 12 << 20;
    // `pixels` is the height in which an icon will be shown.
    static Ref<AtlasPicture> Find(std::string_view name, int pixels = 0);
    static Ref<AtlasPicture> White();
    static uint32_t Generation();  // changes when all pictures must be requested again
    static uint32_t Arrivals();    // changes when a worker has finished a picture

    static void SetPixelsPerUnit(float value);  // frames are drawn for this resolution, so that they are sharp
    // Adds pictures that workers have read to the textures, as many as there is time for in a frame.
    static void BeginFrame();
    static void Forget();
    // For tests, and for runs that save their pictures: from now on, each frame waits until all its pictures are read.
    static void ReadAtOnce(bool value);

    struct Memory {
        int Pages = 0, Pictures = 0;
        size_t LargeBytes = 0;
    };
    static Memory InUse();
};

// Looks for pictures in a folder of its own: with "Flags", the sprite "red" shows "Flags/red".
class SpriteAtlas : public Component {
    DESCRIBED(SpriteAtlas, Component)
    FIELD(std::string, m_Folder);
    DESCRIBED_END
public:
    std::string PathOf(std::string_view sprite) const { return m_Folder + "/" + std::string(sprite); }
};

}  // namespace qd
