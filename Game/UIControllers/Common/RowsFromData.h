#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds a row, or a part of a line, below that object. It is drawn in front of what is behind it.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Fills a list with rows. It uses the rows that the list already has, adds missing ones, and hides at its end those
// that are no longer needed.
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
    // sorts the rows by the numbers in their keys, in whatever order the server has sent them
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
