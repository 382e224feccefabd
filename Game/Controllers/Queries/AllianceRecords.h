#pragma once
#include "Game/Controllers/Queries/LeaderboardRow.h"

namespace qd {

// What the social service has sent about an alliance, for the rows and panels that show it.
struct AllianceInfoBasic {
    std::string Name, Tag;
    bool IsPublic = true;  // true: players can join without asking
    int Members = 0, Medals = 0, Rank = 0;
    std::string Language;  // such as "en_US"; may be empty

    void WriteToContext(Context& context) const;
    static void WriteDefaultsToContext(Context& context);
};

struct AllianceInfoExtra {
    std::string Description;

    void WriteToContext(Context& context) const { context.SetPlainText("description", Description); }
    static void WriteDefaultsToContext(Context& context) { AllianceInfoExtra().WriteToContext(context); }
};

struct AllianceInfoFull {
    AllianceInfoBasic Basic;
    AllianceInfoExtra Extra;

    enum class Description { LEFT_OUT, INCLUDED };
    // Reads "NAME|TAG|PUBLIC|MEMBERS|MEDALS|RANK|LANGUAGE". The language may be missing. If the text includes a
    // description, it is at the end. Throws `BadLine`.
    static AllianceInfoFull Read(std::string_view text, Description description);

    void WriteToContext(Context& context) const {
        Basic.WriteToContext(context);
        Extra.WriteToContext(context);
    }
    static void WriteDefaultsToContext(Context& context) {
        AllianceInfoBasic::WriteDefaultsToContext(context);
        AllianceInfoExtra::WriteDefaultsToContext(context);
    }
};

// An alliance in the results of a search, or in the ranking of all alliances.
class AllianceSearchResult : public ILeaderboardRow {
public:
    AllianceInfoBasic Info;

    // Reads "ID|NAME|TAG|PUBLIC|MEMBERS|MEDALS|RANK|LANGUAGE". The language may be missing.
    void Load(std::string_view boardId, std::string_view ownRowId, Tokens fields) override;
    void WriteToContext(Context& context) const override;
    void WriteDefaultsToContext(Context& context) const override { WriteEmpty(context); }
    static void WriteEmpty(Context& context);

    // Reads the rows in `results`: "[ROW:ROW]". Throws `BadLine` if a row can't be read.
    static std::vector<Ref<AllianceSearchResult>> GenerateSearchResults(std::string_view results);
};

// Splits the text, but into no more than `most` pieces. The last piece has the rest of the text, with its separators.
std::vector<std::string_view> AlliancePieces(std::string_view text, char separator, size_t most);

// The name of a language in this language itself. For an unknown language, returns a placeholder for "unavailable".
std::string_view ShownLanguage(std::string_view code);
// Writes the language's name as "lang". Also writes "speaks", the same name with a dot in front, for the end of a line
// about the alliance. For an unknown language, "speaks" is empty.
void WriteAllianceLanguage(Context& context, std::string_view code);

}  // namespace qd
