#pragma once
#include "Platform/Graphics/Painter.h"
#include "Platform/Graphics/RenderTexture.h"

namespace qd {

// Speeds up drawing lists of items that hardly change. Neighbours in the list that have stayed the same for some frames
// are drawn to a picture. From then on, the picture is drawn in their place. Main thread only.
class StaticDrawCache {
public:
    // `items` are sorted from back to front. Must be called after `Painter::Begin`.
    void Draw(std::span<const DrawItem> items);
private:
    struct Appearance {  // everything that can change how an item looks
        const Shader* UsedShader = nullptr;
        uint32_t Keywords = 0;
        // the numbers from `Revision` of the mesh, of the material's values and of the item's own values
        uint64_t Shape = 0, Values = 0, OwnValues = 0;
        size_t First = 0, Count = 0;
        Matrix4 World{1};
        Vector4 LightDirection{}, LightColor{};
        Vector2 Depth{};
        bool operator==(const Appearance&) const = default;
    };
    struct View {  // values that concern all items: if one changes, all items are drawn again
        const Framebuffer* Target = nullptr;
        Framebuffer::Format Format;
        Matrix4 ViewProjection{1};
        Vector4 Eye{};
        uint64_t Globals = 0;
        uint32_t Textures = 0, Keywords = 0;
        bool operator==(const View&) const = default;
    };
    struct ItemState {  // an item in the last frame
        Appearance Look;
        int UnchangedFrames = 0;
        float Cost = 0;
        bool FitsIntoPicture = false, TestsDepth = false, WritesDepth = false;
    };
    struct Part {  // neighbouring items of the list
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
    bool mIsDepthClear = false;  // whether the depth buffer was empty before the first item
    Part mCached;
    Ref<RenderTexture> mPicture;
};

}  // namespace qd
