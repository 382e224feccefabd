#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

enum class TableOrder { HIERARCHY, NAME };

class LayoutTable : public Component {
    DESCRIBED(LayoutTable, Component)
    FIELD(int, m_Columns) = 0;  // 0: all children are in one row
    FIELD(Vector2, m_Padding);  // free room around each child
    FIELD(Vector2, m_Gap);
    // Which point of the table lies at its object's position; (0, 1) is the top left.
    FIELD(Vector2, m_Pivot) = Vector2(0, 1);
    FIELD(Vector2, m_Alignment) = Vector2(0, 1);  // where a child lies inside of its cell
    FIELD(TableOrder, m_Order) = TableOrder::HIERARCHY;
    FIELD(bool, m_GoesUpwards) = false;
    // Whether only a child's own widget counts for its size, even if parts of the child lie outside of that widget.
    FIELD(bool, m_IgnoresOutside) = false;
    DESCRIBED_END
public:
    void Reposition();
    void RepositionLater();  // arranges the children later in this frame
    int Columns() const { return m_Columns; }
    void SetColumns(int value) { m_Columns = value; }
    const Vector2& Padding() const { return m_Padding; }
    const Vector2& Gap() const { return m_Gap; }
    void SetPivot(const Vector2& value) { m_Pivot = value; }
    void SetOrder(TableOrder value) { m_Order = value; }
    std::vector<SceneObject*> Children() const;  // those that it arranges, in order

    static bool AreWaiting() { return !sWaiting.empty(); }
    static bool RunWaiting();   // arranges all waiting tables; returns false if there were none
    static void FindChanged();  // finds all tables whose children have changed, and lets them wait for `RunWaiting`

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
    // Returns a number that changes when a child is added, removed or resized.
    size_t ChildrenHash() const;
    static std::vector<WeakRef<LayoutTable>> sWaiting;
    static std::vector<LayoutTable*> sRunning;
    // the result of `ChildrenHash` when the children were last arranged; empty if they never were
    std::optional<size_t> mArrangedHash;
    bool mIsWaiting = false;
};

// Arranges children in cells of equal size. The size and the pivot of a child's widget have no effect on the child's
// position.
class Grid : public LayoutTable {
    DESCRIBED(Grid, LayoutTable)
    FIELD(Vector2, m_Cell) = Vector2(100);
    FIELD(Vector2, m_Offset);
    DESCRIBED_END
public:
private:
    void Place(const std::vector<SceneObject*>& children) override;
};

}  // namespace qd
