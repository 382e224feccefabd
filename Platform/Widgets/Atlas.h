// The pictures of the interface. Many of them share a texture ("page"), so that many widgets can be drawn together.
#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct AtlasPicture : ZelObject {
    Ref<Texture> Page;  // null while a worker thread reads the picture; nothing is shown until then
    Rect Uv;
    Vector2 Size;  // the original size, in units of the interface
    // `Left` to `Top`: the widths of the edges that keep their size when the picture is stretched. `Outset`: how far
    // the picture is drawn beyond its widget, as for a glow.
    float Left = 0, Right = 0, Bottom = 0, Top = 0, Outset = 0;
    bool IsSliced() const { return Left + Right + Bottom + Top > 0; }
    uint32_t LastDrawing = 0;  // the higher the number, the later the picture was last shown
};

// Finds pictures by name: files in "UIAssets/Sprites", and frames and icons that the theme describes. An unknown name
// gives a coloured tile with letters of the name. Worker threads read the files, so a picture appears some frames
// later. A picture stays in memory at least as long as there is a `Ref` to it. Main thread only.
class Atlas {
public:
    // The width and height of a page, and the number of pages to keep. There are more pages only while the pictures in
    // use need them.
    static constexpr int SIDE = 2048, KEPT = 1;
    static constexpr int LARGEST = 512;  // larger pictures have their own texture
    // How many bytes all large pictures together may take. They take more only if all of them are shown.
    static constexpr size_t KEPT_LARGE = 12 << 20;
    // `pixels` is the height in which an icon will be shown. It has no effect on other pictures.
    static Ref<AtlasPicture> Find(std::string_view name, int pixels = 0);
    static Ref<AtlasPicture> White();
    static uint32_t CountResets();    // if it has changed, all pictures must be requested again
    static uint32_t CountFinished();  // changes when pictures were copied into the textures

    // the frames that the theme describes are drawn at this resolution, so that they look sharp
    static void SetPixelsPerUnit(float value);
    // Copies pictures into the textures once worker threads have read them. Each call copies only some of them, so that
    // no frame takes long.
    static void BeginFrame();
    static void Forget();
    // For tests and for runs that save their pictures: with true, each frame waits until all of its pictures are read.
    static void SetWaitsForPictures(bool value);

    struct Memory {
        int Pages = 0, Pictures = 0;
        size_t LargeBytes = 0;
    };
    static Memory InUse();
};

// Names a folder for the pictures of widgets. With "Flags", the name "red" means "Flags/red".
class SpriteFolder : public Component {
    DESCRIBED(SpriteFolder, Component)
    FIELD(std::string, m_Folder);
    DESCRIBED_END
public:
    std::string PathOf(std::string_view sprite) const { return m_Folder + "/" + std::string(sprite); }
};

}  // namespace qd
