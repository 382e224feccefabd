#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/GameData/ConditionRule.h"

namespace qd {

class DynamicZelTableComponent;

// Lists all containers at a place of the data tree, in their order: they come, go and move by themselves, so no code
// keeps the list. For members, requests, relations, prizes; what has thousands of rows takes a data view.
class SortedRows : public ContextKeysComponent {
    DESCRIBED(SortedRows, ContextKeysComponent)
public:
    FIELD(std::string, m_Place);                        // "/instances.alliance", or below the place of the list
    FIELD(std::shared_ptr<const ConditionRule>, m_If);  // which of them, "[playerId]"
    // Keys to sort by, the most important first; "-medals" puts the most in front.
    FIELD(std::vector<std::string>, m_By);
    // The list begins at the first row for which this holds, once there is one: "[isOwn] == 1". Else it begins at its
    // top.
    FIELD(std::shared_ptr<const ConditionRule>, m_StartsAt);
    // The key of a heading above rows that have it in common, "rankLink.name".
    FIELD(std::string, m_Heading);
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_List);
    DESCRIBED_END
    SortedRows() { UpdateBeforeLayout = true; }
protected:
    std::string_view KeysAt() const override { return m_Place; }
    std::string_view GetBindString() override;
    void UpdateValue(Context& context) override;
private:
    std::string mBindString;
    bool mHasStarted = false;
};

}  // namespace qd
