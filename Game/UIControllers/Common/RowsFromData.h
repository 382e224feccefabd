#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A new row or part of a line below that object, in front of what it lies on.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Fills an object with rows anew: those that it has are used again, those left over hide at the end.
class RowsAgain {
public:
    RowsAgain(SceneObject& place, const Template* row) : mPlace(place), mRow(row) {}
    ~RowsAgain();
    RowsAgain(const RowsAgain&) = delete;
    RowsAgain& operator=(const RowsAgain&) = delete;
    SceneObject& Next();  // only with a template
private:
    SceneObject& mPlace;
    const Template* mRow;
    size_t mCount = 0;
};

// A row for each container below a place of the data tree, such as the values of a ship. For a few rows that are all
// seen; long lists take `Parts/LongList`.
class RowsFromData : public ContextKeysComponent {
    DESCRIBED(RowsFromData, ContextKeysComponent)
public:
    FIELD(std::string, m_Rows);  // the place; none: that of the part itself
    FIELD(TemplateRef, m_Row);
    FIELD(int, m_Most) = 50;
    FIELD(bool, m_IsNumbered) = false;  // their keys say in which order they stand, in whatever order they came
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
