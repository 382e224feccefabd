#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/GameData/ConditionRule.h"

namespace qd {

class DynamicZelTableComponent;

// Lists all nodes at a place in the data tree, such as members, requests or prizes. For lists with thousands of rows,
// use a data view instead.
class SortedRows : public ContextKeysComponent {
    DESCRIBED(SortedRows, ContextKeysComponent)
public:
    // an absolute path such as "/instances.alliance", or one that is relative to this component's path
    FIELD(std::string, m_Place);
    // if set, only nodes that fulfil this condition are listed
    FIELD(std::shared_ptr<const ConditionRule>, m_If);
    // The keys by which rows are sorted, the most important key first. A minus, as in "-medals", sorts from the highest
    // number to the lowest.
    FIELD(std::vector<std::string>, m_By);
    // The list is first scrolled to the first row that fulfils this condition, such as "[isOwn] == 1".
    FIELD(std::shared_ptr<const ConditionRule>, m_StartsAt);
    // A key such as "rankLink.name". Rows with the same value are listed together below a heading.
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
