#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Context;

// The smallest rectangle that contains both.
inline Rect Union(const Rect& a, const Rect& b) { return Rect::Between(min(a.Min(), b.Min()), max(a.Max(), b.Max())); }

// Something flat that an entity or another object shows in a viewport: a sprite, several sprites, or a text. It knows
// where and how it is drawn; a batch does the drawing. Positions are in units of its viewport. Methods that make no
// sense for a class do nothing.
class GfxDisplay : public Disposable {
public:
    virtual void SetPosition(const Vector2& position);  // sets the position of the hot spot
    const Vector2& Position() const { return mPosition; }
    // An offset that is added to all positions that are set after this call.
    void SetPosAdjustment(const Vector2& value) { mPosAdjustment = value; }
    virtual Vector2 HotSpot() const { return mHotSpot; }
    virtual void SetIndent(const Rect& indent);            // sets the place inside its container
    const Rect& Area() const { return mArea; }             // the area that it covers
    virtual Vector2 Size() const { return mArea.Size(); }  // 0: it gets the size of its entity
    virtual void SetSize(const Vector2& size);
    virtual Rect SeenArea() const { return mArea; }  // the visible area, which may be larger than `Area`
    // Whether something is visible at this point. Transparent parts of a picture don't count.
    virtual bool IsSeenAt(const Vector2& point) const { return mIsVisible && mArea.Contains(point); }
    virtual void SetScale(float) {}

    Color32 GetColor() const { return mColor; }
    virtual void SetColor(Color32 color) { mColor = color; }
    bool IsVisible() const { return mIsVisible; }
    virtual void SetVisible(bool visible) { mIsVisible = visible; }
    virtual int Layer() const { return 0; }  // its place in the order of its pass; greater numbers lie in front
    virtual float Depth() const { return NO_DEPTH; }
    virtual void SetDepth(float) {}        // if the viewport sorts by depth, displays with larger depths lie in front
    virtual void SetParentDepth(float) {}  // sets the depth of its container
    virtual bool IsLoaded() const { return true; }

    // The owner may hide the display and show it again later. Animations then begin anew.
    virtual void OnStoredInCache() { SetVisible(false); }
    virtual void OnLoadedFromCache() { SetVisible(true); }
    // updates the display in the next frame, even if its viewport would skip this frame
    virtual void ForceRefresh() {}
    virtual void SetStartingFrame(int) {}
    virtual void SetFrameProgress(float) {}  // chooses a frame: 0 is the first one, 1 the last one

    // the type may change its position, see `ModuleDisplayOffset`
    virtual void SetParentEntityType(std::string_view) {}
    virtual void SetText(std::string_view) {}
    virtual void SetContext(Context*) {}  // sets the container whose values it shows

    static constexpr float NO_DEPTH = -1;

protected:
    virtual void UpdateVisualPos();  // called when its position has changed

    Vector2 mPosition{}, mPosAdjustment{}, mHotSpot{}, mIndent{};
    Rect mArea;
    Color32 mColor{255, 255, 255};
    bool mIsVisible = true;
};

}  // namespace qd
