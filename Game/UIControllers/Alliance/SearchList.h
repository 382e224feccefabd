#pragma once
#include "Game/Controllers/Social/Alliance/AllianceSearch.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"

namespace qd {

// Alliances that the server has found, however many. They come a part at a time, around what the player looks at.
class AllianceSearchList : public ZelBehaviour {
    DESCRIBED(AllianceSearchList, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    FIELD(std::string, m_Place);  // where its rows read; each list has its own
    DESCRIBED_END
public:
    void Search(AllianceSearch search);
    const std::string& Place() const { return m_Place; }
    void Refresh() const;  // what the player can do with them
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void RequestRows(int first);
    void ResponseOnRows(const AllianceSearchResponse* response, int first, int search);
    AllianceSearch mSearch;
    int mSearches = 0;  // an answer to an earlier one comes too late
    Ref<LeaderboardZelTableDataView> mView;
};

}  // namespace qd
