#pragma once
#include "Platform/Base/Event.h"
#include "Platform/Math/Vector.h"
#include "Platform/Scene/Component.h"
#include <optional>

namespace qd {

enum class TableOrder { HIERARCHY, NAME };

// Places the active children of its object in lines, to the right and downwards: after its first frame, and whenever
// one of them comes, goes or gets another size. Main thread.
class LayoutTable : public Component {
    DESCRIBED(LayoutTable, Component)
    FIELD(int, m_Columns) = 0;  // 0: all in one line
    FIELD(Vector2, m_Padding);  // around each child
    FIELD(Vector2, m_Gap);      // between them
    // the part of the whole that stands at its object: (0, 1) is the left top
    FIELD(Vector2, m_Pivot) = Vector2(0, 1);
    FIELD(Vector2, m_Alignment) = Vector2(0, 1);  // of a child in its cell
    FIELD(TableOrder, m_Order) = TableOrder::HIERARCHY;
    FIELD(bool, m_GoesUpwards) = false;
    FIELD(bool, m_IgnoresOutside) = false;  // only a child's own widget counts, not what sticks out of it
    DESCRIBED_END
public:
    void Reposition();       // now
    void RepositionLater();  // in this frame still, however often it is asked for
    int Columns() const { return m_Columns; }
    void SetColumns(int value) { m_Columns = value; }
    const Vector2& Padding() const { return m_Padding; }
    const Vector2& Gap() const { return m_Gap; }
    void SetPivot(const Vector2& value) { m_Pivot = value; }
    void SetOrder(TableOrder value) { m_Order = value; }
    std::vector<SceneObject*> Children() const;  // those that it places, in order

    static bool AreWaiting() { return !sWaiting.empty(); }
    static bool RunWaiting();   // for `Follower::UpdateAll`; false when none waited
    static void FindChanged();  // has tables wait whose children have changed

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
    // Sums up its children: another number says that one has come, gone or grown.
    size_t Look() const;
    static std::vector<WeakRef<LayoutTable>> sWaiting;
    static std::vector<LayoutTable*> sRunning;
    std::optional<size_t> mLookPlaced;  // `Look` as it last placed them; none: never
    bool mIsWaiting = false;
};

// The same with cells of one size; each child's object stands at its cell's place, whatever it shows.
class Grid : public LayoutTable {
    DESCRIBED(Grid, LayoutTable)
    FIELD(Vector2, m_Cell) = Vector2(100);
    FIELD(Vector2, m_Offset);  // of the first child
    DESCRIBED_END
public:
private:
    void Place(const std::vector<SceneObject*>& children) override;
};

}  // namespace qd
