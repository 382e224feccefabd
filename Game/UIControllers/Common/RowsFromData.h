#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds a row, or a part of a row, as a child of `place`, and draws it in front of `place`.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Fills a list with rows. It uses the rows that the list already has, and adds missing ones. Its destructor hides the
// rows that are no longer needed.
class RowRecycler {
public:
    RowRecycler(SceneObject& place, const Template* row) : mPlace(place), mRow(row) {}
    ~RowRecycler();
    RowRecycler(const RowRecycler&) = delete;
    RowRecycler& operator=(const RowRecycler&) = delete;
    SceneObject& Next();  // may only be called if there is a template
private:
    SceneObject& mPlace;
    const Template* mRow;
    size_t mCount = 0;
};

// Shows a row for each container at a place of the data tree, such as the values of a ship. For short lists without
// scrolling. Use `Parts/LongList` for long ones.
class RowsFromData : public ContextKeysComponent {
    DESCRIBED(RowsFromData, ContextKeysComponent)
public:
    FIELD(std::string, m_Rows);  // the place of the containers; if empty, that of this component
    FIELD(TemplateRef, m_Row);
    FIELD(int, m_Most) = 50;
    // sorts the rows by the numbers in their keys, as servers send the rows in any order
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
