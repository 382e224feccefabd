#pragma once
#include "Platform/Graphics/Renderer.h"

namespace qd {

class Camera;
class World;

// Draws the scene through its cameras, once in each frame of the world. `main` makes one, and so do tests that draw.
class SceneRenderer : public ZelObject {
public:
    explicit SceneRenderer(World& world);
    void DrawFrame();

private:
    struct Place {
        uint64_t Order;   // by queue number, then by distance
        uint32_t Number;  // of the renderer, by creation
        DrawItem Item;
        Renderer* Shown;  // null: `Item` is complete without it
    };
    void Draw(Camera& camera);
    void Gather(Camera& camera);

    std::vector<Camera*> mCameras;
    std::vector<Place> mPlaces;
    std::vector<DrawItem> mItems;
};

}  // namespace qd
