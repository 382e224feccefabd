#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Graphics/StaticDrawCache.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Camera;
class Panel;

// The root of the interface, on the object "UI Root". It defines the interface's units, and draws its panels after its
// own camera. It is 768 units high, or higher if the screen would otherwise be less than 1024 units wide. (0, 0) is the
// middle of the screen. Main thread.
class InterfaceRoot : public Component {
    DESCRIBED(InterfaceRoot, Component)
    FIELD(WeakRef<qd::Camera>, m_Camera);  // if content has none, the root makes one in its subtree
    // The width of the edges that a device may hide: at the left and right, and at the top and bottom.
    FIELD(Vector2, m_SafeInset);
    DESCRIBED_END
public:
    static constexpr int WIDTH = 1024, HEIGHT = 768;  // size of a full-screen dialog
    static const std::vector<InterfaceRoot*>& All() { return sRunning; }
    static InterfaceRoot* Of(const SceneObject& object);  // the root among the object's ancestors
    static InterfaceRoot& Open();  // makes a root from the template "UIAssets/UIRoot", or a plain one

    Vector2 Size() const { return {mHeight * mAspect, mHeight}; }
    float ActiveHeight() const { return mHeight; }                        // in units
    Vector2 ScreenSize() const { return {mScreenWidth, mScreenHeight}; }  // in pixels
    float UnitsPerPixel() const { return mUnitsPerPixel; }
    static float CurrentUnitsPerPixel() { return sRunning.empty() ? 1 : sRunning.front()->mUnitsPerPixel; }
    const Vector2& SafeInset() const { return m_SafeInset; }
    qd::Camera* GetCamera() const { return m_Camera.Get(); }

    static inline Event<> OnScreenResized;  // raised when all roots have their new size

    // The panels from back to front, for drawing and for finding what was hit.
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
    static bool UpdatePictures();  // returns true if all pictures are the same as in the last frame

    static inline std::vector<InterfaceRoot*> sRunning;
    static inline std::vector<Panel*> sPanels;  // the panels of all roots
    static inline uint32_t sPanelChanges = 1;
    uint32_t mPanelChangesSeen = 0;
    std::vector<Panel*> mPanels;
    StaticDrawCache mDrawCache;
    int mScreenWidth = 0, mScreenHeight = 0;
    float mHeight = HEIGHT, mAspect = static_cast<float>(WIDTH) / HEIGHT, mUnitsPerPixel = 1;
};

}  // namespace qd
