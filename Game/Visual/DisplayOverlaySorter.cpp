/*
 * Draws debug shapes over the texts that were added since the last Update: a grey box around each,
 * and a yellow line that is longer the nearer the text is to the middle of the camera. Update then
 * empties the lists.
 */
#include "Game/Visual/DisplayOverlaySorter.h"
#include "Lib/Engine/Graphics/Gfx.h"
#include "Lib/Engine/Graphics/GfxContainer.h"
#include "Lib/Engine/Graphics/GfxRenderAction.h"
#include "Lib/Engine/Graphics/GfxRenderActionDebug.h"
#include "Lib/Engine/Graphics/GfxText.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Scene/SceneObject.h"

namespace qd {

static const GfxText* TextOf(const GfxDisplay* display) {
    const auto* container = dynamic_cast<const GfxContainer*>(display);
    // A container counts by its first element only. A null display gives null, so displays that no
    // longer exist are skipped.
    if (container) display = container->Elements().empty() ? nullptr : container->Elements()[0].Get();
    return dynamic_cast<const GfxText*>(display);
}

void DisplayOverlaySorter::Update(const Camera& gameCamera, float cameraMovement) {
    constexpr Color32 GREEN(0, 255, 0), GREY(64, 64, 64), YELLOW(255, 235, 4);
    constexpr float REACH = 300, LENGTH = 80, TOO_LITTLE = 0.1f;
    GfxRenderAction* pass = Gfx::Inst().GetRenderAction("Game");
    const Vector2 middle(gameCamera.Object().LocalPosition());
    if (pass) pass->Debug().AddCircle(middle, 10, 4, GREEN);
    for (auto& displays : mDisplays) {
        for (const WeakRef<GfxDisplay>& display : displays) {
            const GfxText* text = pass && 1 - cameraMovement > TOO_LITTLE ? TextOf(display.Get()) : nullptr;
            if (!text) continue;
            const Rect area = text->AlignedArea();
            pass->Debug().AddBox2D(area, GREY);
            const float nearness = 1
                - glm::smoothstep(0.0f, 1.0f, std::min(distance(area.Center(), middle) / REACH, 1.0f));
            // At rest, a text 150 units from the middle has a nearness of 0.5 and gets a line of
            // 40.
            const float size = (1 - cameraMovement) * nearness * LENGTH;
            if (size > TOO_LITTLE) pass->Debug().AddLine2D(area.Center(), area.Center() + Vector2(size, 0), YELLOW);
        }
        // Done even without a pass, or the lists would grow with each frame.
        displays.clear();
    }
}

}  // namespace qd
