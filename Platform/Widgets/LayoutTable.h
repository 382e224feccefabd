#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

enum class TableOrder { HIERARCHY, NAME };

// Arranges the active children of its object in lines, to the right and downwards. It does so after its first frame,
// and whenever a child was added, removed or resized. Main thread.
class LayoutTable : public Component {
    DESCRIBED(LayoutTable, Component)
    FIELD(int, m_Columns) = 0;  // 0: all children are in one line
    FIELD(Vector2, m_Padding);  // around each child
    FIELD(Vector2, m_Gap);      // between the children
    // The point of the whole table that is at its object's place: (0, 1) is the left top.
    FIELD(Vector2, m_Pivot) = Vector2(0, 1);
    FIELD(Vector2, m_Alignment) = Vector2(0, 1);  // the place of a child in its cell
    FIELD(TableOrder, m_Order) = TableOrder::HIERARCHY;
    FIELD(bool, m_GoesUpwards) = false;
    // The size of a child is that of its own widget, without parts that reach beyond it.
    FIELD(bool, m_IgnoresOutside) = false;
    DESCRIBED_END
public:
    void Reposition();       // places the children now
    void RepositionLater();  // arranges the children later in this frame, once for all calls
    int Columns() const { return m_Columns; }
    void SetColumns(int value) { m_Columns = value; }
    const Vector2& Padding() const { return m_Padding; }
    const Vector2& Gap() const { return m_Gap; }
    void SetPivot(const Vector2& value) { m_Pivot = value; }
    void SetOrder(TableOrder value) { m_Order = value; }
    std::vector<SceneObject*> Children() const;  // the children that it arranges, in order

    static bool AreWaiting() { return !sWaiting.empty(); }
    static bool RunWaiting();   // for `Follower::UpdateAll`; returns false if no table was waiting
    static void FindChanged();  // adds all tables whose children have changed to those that are waiting

protected:
    void OnEnabled() override;
    void OnDisabled() override;
    void OnFirstFrame() override { RepositionLater(); }
    virtual void Place(const std::vector<SceneObject*>& children);

    size_t ColumnsFor(size_t count) const {
        return m_Columns > 0 ? static_cast<size_t>(m_Columns) : std::max<size_t>(count, 1);
    }
    float LineSign() const { return m_GoesUpwards ? 1.0f : -1.0f; }
private:
    // Returns a number that depends on its children and their sizes. It changes when one was added, removed or resized.
    size_t Look() const;
    static std::vector<WeakRef<LayoutTable>> sWaiting;
    static std::vector<LayoutTable*> sRunning;
    std::optional<size_t> mLookPlaced;  // the result of `Look` when the children were last arranged; empty: never
    bool mIsWaiting = false;
};

// The same with cells of equal size. The object of each child is at its cell's place, whatever the child shows.
class Grid : public LayoutTable {
    DESCRIBED(Grid, LayoutTable)
    FIELD(Vector2, m_Cell) = Vector2(100);
    FIELD(Vector2, m_Offset);  // from the object to the first child
    DESCRIBED_END
public:
private:
    void Place(const std::vector<SceneObject*>& children) override;
};

}  // namespace qd
