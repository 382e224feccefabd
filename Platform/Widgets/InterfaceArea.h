#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Widgets/SideAnchors.h"

namespace qd {

class Panel;
class SideFollower;

// The common base of widgets and panels: a rectangle around its object's place, in units of the interface. It has a
// depth, fades together with its ancestors, and raises an event when its size has changed. Main thread.
class InterfaceArea : public Component {
    DESCRIBED(InterfaceArea, Component)
    // Areas with a larger depth are in front. With the same depth, the order of the hierarchy decides.
    FIELD(int, m_Depth) = 0;
    FIELD(float, m_Alpha) = 1;
    FIELD(SideAnchors, m_Anchors);
    DESCRIBED_END
public:
    virtual Rect LocalRect() const = 0;               // x and y are its left bottom corner, in its object's coordinates
    virtual void SetLocalRect(const Rect& rect) = 0;  // also moves its object if necessary
    virtual void Resize(const Vector2& size) = 0;     // doesn't move its object
    std::array<Vector3, 4> WorldCorners() const;      // in the order left bottom, left top, right top, right bottom
    Rect WorldRect() const;                           // the rectangle around these corners

    int Depth() const { return m_Depth; }
    void SetDepth(int value);
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float value);
    float FinalAlpha() const;                     // its alpha times those of all its parent areas
    SideAnchors& Anchors() { return m_Anchors; }  // call `UpdateAnchors` after changing them
    void UpdateAnchors();                         // moves the sides now, and later whenever their targets move

    InterfaceArea* ParentArea() const;  // the nearest running area on an ancestor
    virtual Panel* AsPanel() const { return nullptr; }
    virtual void MarkChanged() = 0;  // the area must be drawn again
    virtual void MarkReordered() = 0;

    Event<> OnDimensionsChanged;
    static uint32_t Changes() { return sChanges; }  // changes whenever an area was added, removed or resized

    InterfaceArea();
    ~InterfaceArea() override;
protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;
    // Compares two areas within one panel, or two panels within one layer.
    bool IsDrawnAfter(const InterfaceArea& other) const;
    void RaiseResized();

private:
    InterfaceArea* FindParentArea() const;
    void NoteChangedTree();

    // While the area is running, it keeps `mParentArea` and `mFinalAlpha` until one of these counters changes.
    static inline uint32_t sTreeChanges = 1, sAlphaChanges = 1, sChanges = 1;
    mutable uint32_t mTreeSeen = 0, mAlphaSeen = 0;
    mutable InterfaceArea* mParentArea = nullptr;
    mutable float mFinalAlpha = 1;
    std::unique_ptr<SideFollower> mFollower;  // set while the area's sides are anchored
};

}  // namespace qd
