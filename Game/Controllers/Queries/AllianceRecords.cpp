#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Lib/Core/Config.h"

namespace qd {

static constexpr std::string_view UNKNOWN_LANGUAGE = "[/s.unavailable]";

std::string_view ShownLanguage(std::string_view code) {
    const auto languages = Config::AllLanguageList();
    const auto found = std::ranges::find(languages, code, &Config::Language::Code);
    return found == languages.end() ? UNKNOWN_LANGUAGE : found->DisplayName;
}

void WriteAllianceLanguage(Context& context, std::string_view code) {
    const std::string_view shown = ShownLanguage(code);
    const bool isKnown = shown != UNKNOWN_LANGUAGE;
    context.SetItem("lang", shown);
    context.SetItem("speaks", isKnown ? " · " + std::string(shown) : "");
}

void AllianceInfoBasic::WriteToContext(Context& context) const {
    context.SetPlainText("name", Name);
    context.SetPlainText("tag", Tag);
    context.SetItem("public", IsPublic ? 1 : 0);
    context.SetItem("members", Members);
    context.SetItem("medals", Medals);
    context.SetItem("rank", Rank);
    context.SetPlainText("language", Language);
    WriteAllianceLanguage(context, Language);
}

void AllianceInfoBasic::WriteDefaultsToContext(Context& context) {
    AllianceInfoBasic().WriteToContext(context);
    context.SetItem("lang", "");
    context.SetItem("stance", "");
    context.SetItem("ui.stance", 0);
    context.SetItem("valid", 0);
}

std::vector<std::string_view> AlliancePieces(std::string_view text, char separator, size_t most) {
    std::vector<std::string_view> pieces;
    while (pieces.size() + 1 < most && text.find(separator) != text.npos) {
        const size_t end = text.find(separator);
        pieces.push_back(text.substr(0, end));
        text.remove_prefix(end + 1);
    }
    pieces.push_back(text);
    return pieces;
}

AllianceInfoFull AllianceInfoFull::Read(std::string_view text, Description description) {
    constexpr size_t LANGUAGE = 6;
    const size_t more = description == Description::INCLUDED ? 1 : 0;
    const std::vector<std::string_view> fields = AlliancePieces(text, '|', LANGUAGE + 1 + more);
    TokenReader reader(fields, 0);
    AllianceInfoFull info;
    std::string_view isPublic;
    reader.Read(info.Basic.Name);
    reader.Read(info.Basic.Tag);
    reader.Read(isPublic);
    reader.Read(info.Basic.Members);
    reader.Read(info.Basic.Medals);
    reader.Read(info.Basic.Rank);
    info.Basic.IsPublic = isPublic != "0";
    const size_t texts = fields.size() - LANGUAGE;
    if (texts < more) throw BadLine("an alliance lacks its description");
    if (more > 0) info.Extra.Description = fields.back();
    if (texts > more) info.Basic.Language = fields[LANGUAGE];
    return info;
}

void AllianceSearchResult::Load(std::string_view boardId, std::string_view, Tokens fields) {
    MapId = boardId;
    std::string_view isPublic;
    std::optional<std::string> language;
    TokenReader reader(fields, 0);
    reader.Read(Id);
    reader.Read(Info.Name);
    reader.Read(Info.Tag);
    reader.Read(isPublic);
    reader.Read(Info.Members);
    reader.Read(Info.Medals);
    reader.Read(Info.Rank);
    reader.Read(language);
    Info.IsPublic = isPublic != "0";
    Info.Language = language.value_or("");
    Rank = Info.Rank;
    Index = Rank;
}

void AllianceSearchResult::WriteToContext(Context& context) const {
    context.SetItem("rowType", ALLIANCE);
    context.SetPlainText("allianceId", Id);
    Info.WriteToContext(context);
    const bool isOwn = !Id.empty() && Id == Context::Root().GetValueOrElse("instances.alliance.allianceId", "0");
    context.SetItem("isPlayer", isOwn ? 1 : 0);
    context.SetItem("valid", 1);
}

void AllianceSearchResult::WriteEmpty(Context& context) {
    AllianceSearchResult empty;
    empty.Info.IsPublic = false;
    empty.WriteToContext(context);
    context.SetItem("lang", "");
    context.SetItem("valid", 0);
}

std::vector<Ref<AllianceSearchResult>> AllianceSearchResult::GenerateSearchResults(std::string_view results) {
    if (results.size() < 2) throw BadLine("a list of alliances lacks its brackets");
    results = results.substr(1, results.size() - 2);
    std::vector<Ref<AllianceSearchResult>> rows;
    if (results.empty()) return rows;
    for (const std::string_view row : Split(results, ':')) {
        rows.push_back(New<AllianceSearchResult>());
        rows.back()->Load("", "", Split(row, '|'));
    }
    return rows;
}

}  // namespace qd
