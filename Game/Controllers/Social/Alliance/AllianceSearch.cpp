#include "Game/Controllers/Social/Alliance/AllianceSearch.h"
#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Doors/Maps.h"
#include "Game/Doors/RootView.h"

namespace qd {

using Filter = AllianceSearch::Filter;
static constexpr Logger searchLog = Log::GetLoggerForClass<AllianceSearchRequestManager>();

// Removes colons from a text to search for. The server's answer repeats this text, and uses colons to separate its
// parts.
static std::string WithoutColons(std::string_view text) {
    std::string plain(text);
    std::erase_if(plain, [](char letter) { return letter == ':' || static_cast<unsigned char>(letter) < ' '; });
    return plain;
}

static std::string KeyOf(const AllianceSearch& search, int index, int count) {
    constexpr std::string_view LETTERS = " PSNT";
    std::string target = WithoutColons(search.Text);
    if (search.By == Filter::PLANET) target = ToText(doors::Maps::HomePlanet());
    if (search.By == Filter::SECTOR) target = ToText(doors::Maps::HomeSector());
    std::string key = fmt::format("{}{}-{}-{}", LETTERS[static_cast<size_t>(search.By)], index, count, target);
    if (search.MostMembers >= 0) key += fmt::format("-0-{}", search.MostMembers);
    if (search.Language != AllianceSearch::ALLIANCE_LANGUAGE_NOT_SET) key += "-" + search.Language;
    return key;
}

static std::string CommandOf(const AllianceSearch& search, int index, int count) {
    using Message = AllianceMessage;
    const int most = search.MostMembers;
    const std::string &language = search.Language, text = WithoutColons(search.Text);
    switch (search.By) {
        case Filter::PLANET: return Message::AllianceClient2BaseFindByPlanet(index, count, 0, most, language);
        case Filter::SECTOR: return Message::AllianceClient2BaseFindBySector(index, count, 0, most, language);
        case Filter::TAG: return Message::AllianceClient2BaseFindByTag(index, count, 0, most, language, text);
        default: return Message::AllianceClient2BaseFindByName(index, count, 0, most, language, text);
    }
}

void AllianceSearchRequestManager::Request(
    const AllianceSearch& search, int index, int count, Ref<Query::Callback> callback) {
    const std::string key = KeyOf(search, index, count);
    const auto send = [key, command = CommandOf(search, index, count)] {
        searchLog.Info("Looks for ", key);
        if (const Ref<BaseGatewayConnection> comms = doors::RootView::BaseComms()) comms->SendAllianceCommand(command);
    };
    mQueries->Ask(key, send, std::move(callback));
}

void AllianceSearchRequestManager::ResponseOnSearchData(Text reply) {
    Text parts[3];
    for (Text& part : parts) {
        const size_t colon = reply.find(':');
        if (colon == reply.npos) throw BadLine("what was found can't be read");
        part = reply.substr(0, colon);
        reply.remove_prefix(colon + 1);
    }
    AllianceSearchResponse response;
    if (!FromText(parts[1], response.Index) || !FromText(parts[2], response.TotalNumRows))
        throw BadLine("how much was found can't be read");
    const Ref<Query> query = mQueries->Find(parts[0]);
    if (!query) return;  // the search has already ended
    response.Rows = AllianceSearchResult::GenerateSearchResults(reply);
    query->End(&response);
}

void AllianceSearchRequestManager::Dispose() {
    mQueries->Dispose();
    Disposable::Dispose();
}

}  // namespace qd
