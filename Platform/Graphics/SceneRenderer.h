#pragma once
#include "Platform/Graphics/Renderer.h"

namespace qd {

class Camera;
class World;

// Draws the scene through all its cameras, once a frame. The program creates one, and so do tests that draw.
class SceneRenderer : public ZelObject {
public:
    explicit SceneRenderer(World& world);
    void DrawFrame();

private:
    struct Place {
        uint64_t Order;
        uint32_t Number;  // sorts renderers with the same `Order` by their age
        DrawItem Item;
        Renderer* Shown;  // null for a mesh that `Camera::DrawOnce` was given
    };
    void Draw(Camera& camera);
    void Gather(Camera& camera);

    std::vector<Camera*> mCameras;
    std::vector<Place> mPlaces;
    std::vector<DrawItem> mItems;
};

}  // namespace qd
