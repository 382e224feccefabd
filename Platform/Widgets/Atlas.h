// The pictures of the interface, side by side on a few textures, so that many widgets are drawn at once.
#pragma once
#include "Platform/Graphics/Texture.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

struct AtlasPicture {
    Ref<Texture> Page;
    Rect Uv;
    Vector2 Size;                                       // in units of the interface, as it was made
    // The parts at its edges that keep their size, and how far it reaches beyond the widget that shows it.
    float Left = 0, Right = 0, Bottom = 0, Top = 0, Outset = 0;
    bool IsSliced() const { return Left + Right + Bottom + Top > 0; }
};

// Makes pictures when they are first asked for: from a file in "UIAssets/Sprites", a frame or an icon of the theme, or for an
// unknown name a coloured tile with its first letters. Main thread.
class Atlas {
public:
    static constexpr int SIDE = 2048, KEPT = 3;
    // Stays until the generation changes. `pixels` is how high an icon will be seen.
    static const AtlasPicture& Find(std::string_view name, int pixels = 0);
    static const AtlasPicture& White();
    static uint32_t Generation();                       // another one: all pictures are void

    static void SetPixelsPerUnit(float value);          // frames are made for it, so that they are sharp
    static void Upload();                               // what was made since, to the textures
    static void EndFrame();                             // begins anew when too much has gathered
    static void Forget();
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
