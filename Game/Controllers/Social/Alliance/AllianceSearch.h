#pragma once
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/Controllers/Queries/QuestionQueue.h"

namespace qd {

// What the player searches alliances by.
struct AllianceSearch {
    static constexpr std::string_view ALLIANCE_LANGUAGE_NOT_SET = "unset";
    enum class Filter { NONE, PLANET, SECTOR, NAME, TAG };
    Filter By = Filter::NONE;
    std::string Text = {};  // of a name or tag
    std::string Language{ALLIANCE_LANGUAGE_NOT_SET};
    int MostMembers = -1;  // -1: any
    bool operator==(const AllianceSearch&) const = default;
    bool IsPossible() const { return By != Filter::NONE && (By < Filter::NAME || !Text.empty()); }
};

// A page of the results, and how many there are in all.
struct AllianceSearchResponse {
    int Index = 0, TotalNumRows = 0;
    std::vector<Ref<AllianceSearchResult>> Rows;
};

// Sends one search at a time, and once for all who want the same. Each asker hears one end: what was found, or null
// when nobody has answered. Main thread.
class AllianceSearchRequestManager : public Disposable {
    using Text = std::string_view;
public:
    using Query = Question<AllianceSearchResponse>;
    void Request(const AllianceSearch& search, int index, int count, Ref<Query::Asker> asker);
    void ResponseOnSearchData(Text reply);  // "KEY:INDEX:TOTAL:[ROWS]"
    void Dispose() override;
private:
    // each question has a key, which the answer repeats
    const Ref<QuestionQueue<AllianceSearchResponse>> mQuestions = New<QuestionQueue<AllianceSearchResponse>>();
};

}  // namespace qd
