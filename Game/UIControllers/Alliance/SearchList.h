#pragma once
#include "Game/Controllers/Social/Alliance/AllianceSearch.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Lib/Engine/Components/Table/DynamicZelTableComponent.h"
#include "Lib/Engine/Components/Table/LeaderboardZelTableDataView.h"

namespace qd {

// A list of the alliances that the server has found. It may be long, so only the rows around those in view are
// requested.
class AllianceSearchList : public ZelBehaviour {
    DESCRIBED(AllianceSearchList, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<DynamicZelTableComponent>, m_Table);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    FIELD(std::string, m_Place);  // where its rows are in the data tree; each list has its own place
    DESCRIBED_END
public:
    void Search(AllianceSearch search);
    // selects an alliance, which stays selected when the same search is repeated
    void Pick(std::string_view allianceId);
    const std::string& Place() const { return m_Place; }
    void Refresh() const;  // updates what the player can do with the alliances, and their relations to the player's own
    // gets the id of the selected alliance, or an empty one: the first row is selected, or the one that was tapped
    Event<std::string_view> OnChosen;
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
    // of the requested part: its number, its first row, and how many rows have arrived
    int mPart = 0, mFirst = 1, mReceived = 0;
    Ref<LeaderboardZelTableDataView> mView;
};

}  // namespace qd
