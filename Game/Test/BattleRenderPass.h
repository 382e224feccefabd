#pragma once
#include <string_view>

namespace qd {

class GfxRenderAction;
class SceneObject;

// Creates a camera with the light and the layers of a battle, for scenes that show ships and effects.
GfxRenderAction& AddBattleRenderPass(SceneObject& below, std::string_view name);
void AddBattleLayers(GfxRenderAction& pass);  // call it after the layers of the background were created
void RemovePass(GfxRenderAction& pass);

}  // namespace qd
