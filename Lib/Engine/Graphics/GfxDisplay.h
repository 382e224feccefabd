#pragma once
#include "Platform/Base/Disposable.h"
#include "Platform/Math/Color.h"
#include "Platform/Math/Shapes.h"

namespace qd {

class Context;

// The smallest rectangle that holds both.
inline Rect Around(const Rect& a, const Rect& b) { return Rect::Between(min(a.Min(), b.Min()), max(a.Max(), b.Max())); }

// Something flat that an entity or another object shows in a viewport: a sprite, several sprites, or a text. It knows
// where and how it is drawn; a batch does the drawing. Positions are in units of its viewport. Methods that make no
// sense for a class do nothing.
class GfxDisplay : public Disposable {
public:
    virtual void SetPosition(const Vector2& position);  // of its hot spot
    const Vector2& Position() const { return mPosition; }
    // An offset that is added to each position set from then on.
    void SetPosAdjustment(const Vector2& value) { mPosAdjustment = value; }
    virtual Vector2 HotSpot() const { return mHotSpot; }
    virtual void SetIndent(const Rect& indent);            // its place inside its container
    const Rect& Area() const { return mArea; }             // what it covers
    virtual Vector2 Size() const { return mArea.Size(); }  // 0: it takes the size of its entity
    virtual void SetSize(const Vector2& size);
    virtual Rect SeenArea() const { return mArea; }  // with all that belongs to it
    // Whether it shows something at that point. Transparent parts of its picture don't count.
    virtual bool IsSeenAt(const Vector2& point) const { return mIsVisible && mArea.Contains(point); }
    virtual void SetScale(float) {}

    Color32 GetColor() const { return mColor; }
    virtual void SetColor(Color32 color) { mColor = color; }
    bool IsVisible() const { return mIsVisible; }
    virtual void SetVisible(bool visible) { mIsVisible = visible; }
    virtual int Layer() const { return 0; }  // its place in the order of its pass; greater numbers lie in front
    virtual float Depth() const { return NO_DEPTH; }
    virtual void SetDepth(float) {}        // larger ones lie in front, where the viewport sorts
    virtual void SetParentDepth(float) {}  // the depth of its container
    virtual bool IsLoaded() const { return true; }

    // Its owner may hide it and show it again later; animations then begin anew.
    virtual void OnStoredInCache() { SetVisible(false); }
    virtual void OnLoadedFromCache() { SetVisible(true); }
    virtual void ForceRefresh() {}  // is updated in the next frame, even if its viewport skips that
    virtual void SetStartingFrame(int) {}
    virtual void SetFrameProgress(float) {}  // which part of its frames it shows, from 0 to 1

    virtual void SetParentEntityType(std::string_view) {}  // may move it, see `ModuleDisplayOffset`
    virtual void SetText(std::string_view) {}
    virtual void SetContext(Context*) {}  // the container whose values it shows

    static constexpr float NO_DEPTH = -1;

protected:
    virtual void UpdateVisualPos();  // called when its position has changed

    Vector2 mPosition{}, mPosAdjustment{}, mHotSpot{}, mIndent{};
    Rect mArea;
    Color32 mColor{255, 255, 255};
    bool mIsVisible = true;
};

}  // namespace qd
