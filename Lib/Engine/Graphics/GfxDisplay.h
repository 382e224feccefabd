#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Context;

// The smallest rectangle that contains both rectangles.
inline Rect Union(const Rect& a, const Rect& b) { return Rect::Between(min(a.Min(), b.Min()), max(a.Max(), b.Max())); }

// Base class for everything flat that is shown in a viewport: a sprite, several sprites, or a text. Positions are in
// units of the viewport. Functions that a derived class doesn't need do nothing.
class GfxDisplay : public Disposable {
public:
    virtual void SetPosition(const Vector2& position);
    const Vector2& Position() const { return mPosition; }
    // This offset is added in all later calls of `SetPosition`.
    void SetPosAdjustment(const Vector2& value) { mPosAdjustment = value; }
    virtual Vector2 HotSpot() const { return mHotSpot; }
    virtual void SetIndent(const Rect& indent);  // x and y: the offset within its container
    const Rect& Area() const { return mArea; }
    virtual Vector2 Size() const { return mArea.Size(); }  // if zero, the display gets the size of its entity
    virtual void SetSize(const Vector2& size);
    virtual Rect SeenArea() const { return mArea; }  // what is visible can be larger than `Area`
    // Whether something is visible at this point. False for transparent parts of a picture.
    virtual bool IsSeenAt(const Vector2& point) const { return mIsVisible && mArea.Contains(point); }
    virtual void SetScale(float) {}

    Color32 GetColor() const { return mColor; }
    virtual void SetColor(Color32 color) { mColor = color; }
    bool IsVisible() const { return mIsVisible; }
    virtual void SetVisible(bool visible) { mIsVisible = visible; }
    virtual int Layer() const { return 0; }  // higher numbers are drawn in front
    virtual float Depth() const { return NO_DEPTH; }
    virtual void SetDepth(float) {}        // if the viewport sorts by depth, higher numbers are drawn in front
    virtual void SetParentDepth(float) {}  // receives the depth of the `GfxContainer` to which it belongs
    virtual bool IsLoaded() const { return true; }

    // Called when the owner hides the display and shows it again. Animations then start from the beginning.
    virtual void OnStoredInCache() { SetVisible(false); }
    virtual void OnLoadedFromCache() { SetVisible(true); }
    // Updates it in the next frame, even if its viewport would skip that frame.
    virtual void ForceRefresh() {}
    virtual void SetStartingFrame(int) {}
    // Chooses a frame of an animation that repeats: 0 and 1 are both the first frame.
    virtual void SetFrameProgress(float) {}

    // On entities of some types, pictures are shown at another position, see `ModuleDisplayOffset`.
    virtual void SetParentEntityType(std::string_view) {}
    virtual void SetText(std::string_view) {}
    virtual void SetContext(Context*) {}  // where texts find the values of their placeholders

    static constexpr float NO_DEPTH = -1;

protected:
    virtual void UpdateVisualPos();

    Vector2 mPosition{}, mPosAdjustment{}, mHotSpot{}, mIndent{};
    Rect mArea;
    Color32 mColor{255, 255, 255};
    bool mIsVisible = true;
};

}  // namespace qd
