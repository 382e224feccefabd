#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Widgets/SideAnchors.h"

namespace qd {

class Panel;
class SideFollower;

// The base class of widgets and panels: a rectangle at its object's position, in the units that `InterfaceRoot`
// defines. It has a depth, which decides what is in front. It fades together with its ancestors. Main thread only.
class InterfaceElement : public Component {
    DESCRIBED(InterfaceElement, Component)
    // Elements with a larger depth are in front. If it is the same, the later one in the object tree is in front.
    FIELD(int, m_Depth) = 0;
    FIELD(float, m_Alpha) = 1;
    FIELD(SideAnchors, m_Anchors);
    DESCRIBED_END
public:
    virtual Rect LocalRect() const = 0;  // x and y are the bottom left corner, in the object's coordinates
    virtual void SetLocalRect(const Rect& rect) = 0;
    virtual void Resize(const Vector2& size) = 0;  // never moves the object
    std::array<Vector3, 4> WorldCorners() const;   // bottom left, top left, top right, bottom right
    Rect WorldRect() const;

    int Depth() const { return m_Depth; }
    void SetDepth(int value);
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float value);
    float FinalAlpha() const;                     // its own opacity times that of all elements to which it belongs
    SideAnchors& Anchors() { return m_Anchors; }  // call `UpdateAnchors` after changing them
    // moves the sides to the objects to which they are anchored; from then on, they follow these objects
    void UpdateAnchors();

    InterfaceElement* ParentElement() const;  // the nearest enabled element on an ancestor
    virtual Panel* AsPanel() const { return nullptr; }
    virtual void MarkChanged() = 0;  // called when the element must be drawn again
    virtual void MarkReordered() = 0;

    Event<> OnDimensionsChanged;
    static uint32_t Changes() { return sChanges; }  // changes whenever any element is added, removed or resized

    InterfaceElement();
    ~InterfaceElement() override;
protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;
    // Whether it is in front of `other`. Both must be widgets of one panel, or panels of one layer.
    bool IsDrawnAfter(const InterfaceElement& other) const;
    void RaiseResized();

private:
    InterfaceElement* FindParentElement() const;
    void NoteChangedTree();

    static inline uint32_t sTreeChanges = 1, sAlphaChanges = 1, sChanges = 1;
    mutable uint32_t mTreeSeen = 0, mAlphaSeen = 0;
    mutable InterfaceElement* mParentElement = nullptr;
    mutable float mFinalAlpha = 1;
    std::unique_ptr<SideFollower> mFollower;  // null unless its sides are anchored to other objects
};

}  // namespace qd
