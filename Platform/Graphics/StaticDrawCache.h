#pragma once
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

// Draws the same list of items in each frame. Items next to each other in the list that haven't changed for some frames
// are drawn to a picture, which then replaces them. So all buildings of a large base take a single draw call. Main
// thread.
class StaticDrawCache {
public:
    // The list is sorted from back to front; call it only after `Painter::Begin`.
    void Draw(std::span<const DrawItem> items);
private:
    struct Appearance {  // everything that decides how one item looks
        const Shader* How = nullptr;
        uint32_t Keywords = 0;
        uint64_t Shape = 0, Values = 0, OwnValues = 0;  // revisions of the mesh and of the values
        size_t First = 0, Count = 0;
        Matrix4 World{1};
        Vector4 LightDirection{}, LightColor{};
        Vector2 Depth{};
        bool operator==(const Appearance&) const = default;
    };
    struct View {  // values on which all items depend: if one changes, all items are drawn again
        const Framebuffer* Target = nullptr;
        Framebuffer::Format Format;
        Matrix4 ViewProjection{1};
        Vector4 Eye{};
        uint64_t Globals = 0;
        uint32_t Textures = 0, Keywords = 0;
        bool operator==(const View&) const = default;
    };
    struct ItemState {  // an item as it was in the last frame
        Appearance Look;
        int UnchangedFrames = 0;
        float Cost = 0;
        bool FitsIntoPicture = false, TestsDepth = false, WritesDepth = false;
    };
    struct Part {  // items next to each other in the list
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
