#pragma once
#include "Lib/Engine/Components/Binding/ContextKeysComponent.h"
#include "Lib/Engine/GameData/ConditionRule.h"

namespace qd {

class DynamicZelTableComponent;

// Lists all containers at a place of the data tree. Rows come, go and move when the data changes, so no code must
// update the list. For members, requests, relations and prizes. Use a data view for lists with thousands of rows.
class SortedRows : public ContextKeysComponent {
    DESCRIBED(SortedRows, ContextKeysComponent)
public:
    FIELD(std::string, m_Place);  // an absolute path such as "/instances.alliance", or one below the list's own place
    // a condition such as "[playerId]"; only containers that fulfil it are listed
    FIELD(std::shared_ptr<const ConditionRule>, m_If);
    // The keys by which rows are sorted, the most important first. With "-medals" the highest number comes first.
    FIELD(std::vector<std::string>, m_By);
    // The list is first scrolled to the first row for which this holds, such as "[isOwn] == 1". Without it the list
    // begins at its top.
    FIELD(std::shared_ptr<const ConditionRule>, m_StartsAt);
    // Rows with the same value of this key have a common heading, such as "rankLink.name".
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
