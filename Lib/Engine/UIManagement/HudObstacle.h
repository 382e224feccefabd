#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Marks a widget that covers a part of the game, such as a notice. Names, menus and markers avoid this area.
class HudObstacle : public Component {
    DESCRIBED(HudObstacle, Component)
    DESCRIBED_END
public:
    // The areas of all obstacles, in units of the interface from the middle of the screen. Valid until the next call.
    static const std::vector<Rect>& VisibleAreas();
    // Adds the areas of all obstacles and pressable widgets, except for `except` and its descendants. This searches the
    // whole interface, so don't call it in each frame.
    static void AddAllVisible(std::vector<Rect>& areas, const SceneObject* except = nullptr);
protected:
    void OnEnabled() override { sRunning.push_back(this); }
    void OnDisabled() override { std::erase(sRunning, this); }
private:
    Rect VisibleArea() const;
    static inline std::vector<HudObstacle*> sRunning;
};

}  // namespace qd
