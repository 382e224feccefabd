#pragma once
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

// Draws a list, frame after frame. Neighbours in it that haven't changed for some frames are drawn once, to a picture
// that is shown in their place: the buildings of a large base, or an interface at rest, are then one draw. Main thread.
class StillDraws {
public:
    void Draw(std::span<const DrawItem> items);  // from back to front; only after `Painter::Begin`
private:
    struct Look {  // all that decides how one item looks
        const Shader* How = nullptr;
        uint32_t Keywords = 0;
        uint64_t Shape = 0, Values = 0, OwnValues = 0;  // revisions of the mesh and of the values
        size_t First = 0, Count = 0;
        Matrix4 World{1};
        Vector4 LightDirection{}, LightColor{};
        Vector2 Depth{};
        bool operator==(const Look&) const = default;
    };
    struct View {  // all that decides how every item looks, such as the camera
        const Framebuffer* Target = nullptr;
        Framebuffer::Format Format;
        Matrix4 ViewProjection{1};
        Vector4 Eye{};
        uint64_t Globals = 0;
        uint32_t Textures = 0, Keywords = 0;
        bool operator==(const View&) const = default;
    };
    struct Known {
        Look Is;
        int StillFrames = 0;
        float Cost = 0;
        bool FitsIntoPicture = false, TestsDepth = false, WritesDepth = false;
    };
    struct Part {
        size_t First = 0, Count = 0;
        float Cost = 0;
    };
    void FindChanges(std::span<const DrawItem> items);
    bool IsStill(const Known& item) const;
    bool IsApart(const Part& part) const;
    bool IsPictureGood() const;
    Part FindBest() const;
    void Keep(const Part& part, std::span<const DrawItem> items);
    void Forget();
    std::vector<Known> mKnown;  // the items of the last frame
    View mView;
    bool mIsDepthClear = false;  // whether the depth was clear before the first draw
    Part mKept;                  // the items that the picture shows
    Ref<RenderTexture> mPicture;
};

}  // namespace qd
