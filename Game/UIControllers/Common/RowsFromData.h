#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds a row, or a part of a row, as a child of `place`, and in front of it.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Fills a list with rows. First uses the rows that the list already has, then adds new ones. The destructor hides rows
// that weren't used.
class RowRecycler {
public:
    RowRecycler(SceneObject& place, const Template* row) : mPlace(place), mRow(row) {}
    ~RowRecycler();
    RowRecycler(const RowRecycler&) = delete;
    RowRecycler& operator=(const RowRecycler&) = delete;
    SceneObject& Next();
private:
    SceneObject& mPlace;
    const Template* mRow;
    size_t mCount = 0;
};

// Shows a row for each node at a place in the data tree. For short lists that don't scroll. Use `Parts/LongList` for
// long ones.
class RowsFromData : public ContextKeysComponent {
    DESCRIBED(RowsFromData, ContextKeysComponent)
public:
    FIELD(std::string, m_Rows);  // the path of the nodes; if empty, the component's own path
    FIELD(TemplateRef, m_Row);
    FIELD(int, m_Most) = 50;
    // whether to sort the rows by the numbers in their keys, since servers send the nodes in any order
    FIELD(bool, m_IsNumbered) = false;
    DESCRIBED_END
protected:
    std::string_view GetBindString() override {
        return mBindString = m_Rows.empty() ? "[count]" : "[" + m_Rows + ".count]";
    }
    std::string_view KeysAt() const override { return m_Rows; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
