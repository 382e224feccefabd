#pragma once
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

// Draws the same list of items in each frame. Neighbours in the list that haven't changed for some frames are drawn
// once to a picture, which then replaces them: so all buildings of a large base take a single draw. Main thread.
class StaticDrawCache {
public:
    void Draw(std::span<const DrawItem> items);  // from back to front; only after `Painter::Begin`
private:
    struct Appearance {  // all that decides how one item looks
        const Shader* How = nullptr;
        uint32_t Keywords = 0;
        uint64_t Shape = 0, Values = 0, OwnValues = 0;  // revisions of the mesh and of the values
        size_t First = 0, Count = 0;
        Matrix4 World{1};
        Vector4 LightDirection{}, LightColor{};
        Vector2 Depth{};
        bool operator==(const Appearance&) const = default;
    };
    struct View {  // what all items depend on: if it changes, all of them are drawn anew
        const Framebuffer* Target = nullptr;
        Framebuffer::Format Format;
        Matrix4 ViewProjection{1};
        Vector4 Eye{};
        uint64_t Globals = 0;
        uint32_t Textures = 0, Keywords = 0;
        bool operator==(const View&) const = default;
    };
    struct ItemState {  // an item of the last frame
        Appearance Look;
        int UnchangedFrames = 0;
        float Cost = 0;
        bool FitsIntoPicture = false, TestsDepth = false, WritesDepth = false;
    };
    struct Part {  // neighbours in the list
        size_t First = 0, Count = 0;
        float Cost = 0;
    };
    void FindChanges(std::span<const DrawItem> items);
    bool IsStatic(const ItemState& item) const;
    bool CanBeCached(const Part& part) const;
    bool IsPictureCurrent() const;
    Part FindBestPart() const;
    void Cache(const Part& part, std::span<const DrawItem> items);
    void Clear();
    std::vector<ItemState> mItems;
    View mView;
    bool mIsDepthClear = false;  // whether the depth was clear before the first draw
    Part mCached;                // the items that the picture shows
    Ref<RenderTexture> mPicture;
};

}  // namespace qd
