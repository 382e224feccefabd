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
    FIELD(std::string, m_Place);  // the node that its rows read; each list has its own
    DESCRIBED_END
public:
    void Search(AllianceSearch search);
    void Pick(std::string_view allianceId);  // the player's choice, also when the same search is done again
    const std::string& Place() const { return m_Place; }
    void Refresh() const;              // what the player can do with them, and how their alliance stands to them
    Event<std::string_view> OnChosen;  // an alliance's id: the first one, or one that was tapped; empty for none
protected:
    void OnCreated() override;
    void OnZelDestroy() override;
private:
    void ResponseOnInfo(std::string_view allianceId, const AllianceInfoBasic& info) const;
    void ResponseOnFullInfo(std::string_view allianceId, const AllianceInfoFull& info) const;
    void RequestRows(int first);
    void RequestMore();
    void ResponseOnRows(const AllianceSearchResponse* response, int part);
    AllianceSearch mSearch;
    std::string mPicked;
    bool mIsFirstChosen = false;
    int mPart = 0, mFirst = 1, mReceived = 0;  // of the part asked for: number, first row, and rows that have come
    Ref<LeaderboardZelTableDataView> mView;
};

}  // namespace qd
