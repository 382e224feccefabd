#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Graphics/StaticDrawCache.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Camera;
class Panel;

// The top object of the interface, called "UI Root". It draws its panels over the pictures of all cameras. It also
// defines the interface's units: 1024 × 768 of them always fit on the screen. (0, 0) is the middle of the screen. Main
// thread only.
class InterfaceRoot : public Component {
    DESCRIBED(InterfaceRoot, Component)
    FIELD(WeakRef<qd::Camera>, m_Camera);  // if content sets none, the root creates one
    // How far full-screen content stays away from the screen's edges, where some devices have a camera. x is for the
    // left and right edge, y for the top and bottom edge.
    FIELD(Vector2, m_SafeInset);
    DESCRIBED_END
public:
    static constexpr int WIDTH = 1024, HEIGHT = 768;                      // units; the size of a full-screen dialog
    static const std::vector<InterfaceRoot*>& All() { return sRunning; }  // without those that are switched off
    static InterfaceRoot& Main() { return *sMain; }       // the first one, also while it is switched off
    static InterfaceRoot* Of(const SceneObject& object);  // returns the root among the object's ancestors
    // creates a root from the template "UIAssets/UIRoot", or a simple one if there is no such template
    static InterfaceRoot& Open();

    Vector2 Size() const { return {mHeight * mAspect, mHeight}; }
    float ActiveHeight() const { return mHeight; }                        // in units of the interface
    Vector2 ScreenSize() const { return {mScreenWidth, mScreenHeight}; }  // in pixels
    float UnitsPerPixel() const { return mUnitsPerPixel; }
    static float CurrentUnitsPerPixel() { return sRunning.empty() ? 1 : sRunning.front()->mUnitsPerPixel; }
    const Vector2& SafeInset() const { return m_SafeInset; }
    qd::Camera* GetCamera() const { return m_Camera.Get(); }

    static inline Event<> OnScreenResized;

    // All panels, those at the back first.
    const std::vector<Panel*>& Panels();

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    friend class Panel;
    void FollowScreen();
    void LayOut();
    void LayOutNew();
    void Draw();
    static bool UpdatePictures();  // returns true if everything looks the same as in the last frame

    static inline std::vector<InterfaceRoot*> sRunning;
    static inline WeakRef<InterfaceRoot> sMain;
    static inline std::vector<Panel*> sPanels;
    static inline uint32_t sPanelChanges = 1;
    uint32_t mPanelChangesSeen = 0;
    std::vector<Panel*> mPanels;
    StaticDrawCache mDrawCache;
    int mScreenWidth = 0, mScreenHeight = 0;
    float mHeight = HEIGHT, mAspect = static_cast<float>(WIDTH) / HEIGHT, mUnitsPerPixel = 1;
};

}  // namespace qd
