#pragma once
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

// Stands beside a widget that hides the game behind it, such as the purse or a notice: names and menus in the game keep
// clear of all of them.
class DisplayPart : public Component {
    DESCRIBED(DisplayPart, Component)
    DESCRIBED_END
public:
    // The areas that all parts cover, in units of the interface from the middle of the screen. Valid until the next
    // call.
    static const std::vector<Rect>& Seen();
    // Adds the areas of all parts and of all that takes the pointer, but for what lies below `except`. It searches the
    // whole interface, so don't call it in each frame.
    static void FindAllSeen(std::vector<Rect>& areas, const SceneObject* except = nullptr);
protected:
    void OnEnabled() override { sRunning.push_back(this); }
    void OnDisabled() override { std::erase(sRunning, this); }
private:
    Rect SeenArea() const;
    static inline std::vector<DisplayPart*> sRunning;
};

}  // namespace qd
