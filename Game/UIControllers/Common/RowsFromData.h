#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// Adds a row, or a part of a line, below that object. It is drawn in front of what is behind it.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Fills an object with rows again. Rows that it has already are reused, and those that are no longer needed are hidden
// at the end.
class RowsAgain {
public:
    RowsAgain(SceneObject& place, const Template* row) : mPlace(place), mRow(row) {}
    ~RowsAgain();
    RowsAgain(const RowsAgain&) = delete;
    RowsAgain& operator=(const RowsAgain&) = delete;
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
