#pragma once
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Queries/QueryQueue.h"

namespace qd {

struct AllianceSearch {
    static constexpr std::string_view ALLIANCE_LANGUAGE_NOT_SET = "unset";
    enum class Filter { NONE, PLANET, SECTOR, NAME, TAG };
    Filter By = Filter::NONE;
    std::string Text = {};  // a part of the alliance's name or tag
    std::string Language{ALLIANCE_LANGUAGE_NOT_SET};
    int MostMembers = -1;  // -1: no limit
    bool operator==(const AllianceSearch&) const = default;
    bool IsPossible() const { return By != Filter::NONE && (By < Filter::NAME || !Text.empty()); }
};

struct AllianceSearchResponse {
    int Index = 0, TotalNumRows = 0;
    std::vector<Ref<AllianceSearchResult>> Rows;
};

// Sends one search at a time. Equal searches are sent only once. `callback` gets the results, or null if the server
// doesn't answer. Main thread.
class AllianceSearchRequestManager : public Disposable {
    using Text = std::string_view;
public:
    using Query = ServerQuery<AllianceSearchResponse>;
    void Request(const AllianceSearch& search, int index, int count, Ref<Query::Callback> callback);
    // `reply` contains the key of the search, the index of the first row, the number of all results, and the rows.
    void ResponseOnSearchData(Text reply);
    void Dispose() override;
private:
    const Ref<QueryQueue<AllianceSearchResponse>> mQueries = New<QueryQueue<AllianceSearchResponse>>();
};

}  // namespace qd
