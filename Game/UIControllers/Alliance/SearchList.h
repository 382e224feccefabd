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
    FIELD(std::string, m_Place);  // where the rows are in the data tree; no two lists may use the same place
    DESCRIBED_END
public:
    void Search(AllianceSearch search);
    // Selects an alliance. It stays selected when the same search is repeated.
    void Pick(std::string_view allianceId);
    const std::string& Place() const { return m_Place; }
    void Refresh() const;
    // A row was selected, by the player or by the list itself. The value is the alliance's id, or empty if there is
    // none.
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
    // The rows that are being requested: `mFirst` is the number of the first one, and `mReceived` of them have arrived.
    // `mPart` is the number of the request; answers to earlier requests are ignored.
    int mPart = 0, mFirst = 1, mReceived = 0;
    Ref<LeaderboardZelTableDataView> mView;
};

}  // namespace qd
