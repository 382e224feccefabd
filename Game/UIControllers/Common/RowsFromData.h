#pragma once
#include "Lib/Engine/Components/Binding/ContextBindComponent.h"
#include "Platform/Templates/Template.h"

namespace qd {

// A new row or part of a line below that object, in front of what it lies on.
SceneObject& AddRowTo(SceneObject& place, const Template& row);

// Also notices keys that come later, to which nobody could be bound.
class ContextKeysComponent : public ContextBindComponent {
    DESCRIBED(ContextKeysComponent, ContextBindComponent)
    DESCRIBED_END
protected:
    virtual const std::string& KeysAt() const = 0;      // whose keys, from its own place
    void RefreshContext() override;
    void OnFrame() override;
private:
    int CountKeys();
    int mKeyCount = 0;
};

// A row for each container below a place of the data tree, such as the values of a ship. For a few rows that are all seen; long
// lists take `Parts/LongList`.
class RowsFromData : public ContextKeysComponent {
    DESCRIBED(RowsFromData, ContextKeysComponent)
public:
    FIELD(std::string, m_Rows);                         // the place; none: that of the part itself
    FIELD(TemplateRef, m_Row);
    FIELD(int, m_Most) = 50;
    DESCRIBED_END
protected:
    std::string_view GetBindString() override { return mBindString = m_Rows.empty() ? "[count]" : "[" + m_Rows + ".count]"; }
    const std::string& KeysAt() const override { return m_Rows; }
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
};

}  // namespace qd
