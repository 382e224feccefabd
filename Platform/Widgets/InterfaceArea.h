#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Shapes.h"
#include "Platform/Widgets/SideAnchors.h"

namespace qd {

class Panel;
class SideFollower;

// What widgets and panels have in common: a rectangle around its object's place, in units of the interface, that has a
// depth, fades with everything above it and says when its size changed. Main thread.
class InterfaceArea : public Component {
    DESCRIBED(InterfaceArea, Component)
    // Areas with a larger depth are in front, equal ones in the order of the hierarchy.
    FIELD(int, m_Depth) = 0;
    FIELD(float, m_Alpha) = 1;
    FIELD(SideAnchors, m_Anchors);
    DESCRIBED_END
public:
    virtual Rect LocalRect() const = 0;               // x and y are its left bottom corner, seen from its object
    virtual void SetLocalRect(const Rect& rect) = 0;  // moves its object, too, where that is needed
    virtual void Resize(const Vector2& size) = 0;     // its object stays where it is
    std::array<Vector3, 4> WorldCorners() const;      // in the order left bottom, left top, right top, right bottom
    Rect WorldRect() const;                           // the rectangle around these corners

    int Depth() const { return m_Depth; }
    void SetDepth(int value);
    float Alpha() const { return m_Alpha; }
    void SetAlpha(float value);
    float FinalAlpha() const;                     // its alpha times those of all its parent areas
    SideAnchors& Anchors() { return m_Anchors; }  // call `UpdateAnchors` when they have changed
    void UpdateAnchors();                         // moves the sides now, and from then on whenever their targets move

    InterfaceArea* ParentArea() const;  // the nearest running area among its ancestors
    virtual Panel* AsPanel() const { return nullptr; }
    virtual void MarkChanged() = 0;  // it must be drawn anew
    virtual void MarkReordered() = 0;

    Event<> OnDimensionsChanged;
    static uint32_t Changes() { return sChanges; }  // changes whenever an area has come, gone or got another size

    InterfaceArea();
    ~InterfaceArea() override;
protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnPlaceInTreeChanged() override;
    bool IsDrawnAfter(const InterfaceArea& other) const;  // compares areas within one panel, or panels within one layer
    void TellDimensions();

private:
    InterfaceArea* FindParentArea() const;
    void NoteChangedTree();

    // While it runs, `mParentArea` and `mFinalAlpha` are kept until one of these counters changes.
    static inline uint32_t sTreeChanges = 1, sAlphaChanges = 1, sChanges = 1;
    mutable uint32_t mTreeSeen = 0, mAlphaSeen = 0;
    mutable InterfaceArea* mParentArea = nullptr;
    mutable float mFinalAlpha = 1;
    std::unique_ptr<SideFollower> mFollower;  // set while the area keeps its place beside others
};

}  // namespace qd
