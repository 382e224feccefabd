/*
 * Parses a JSON text and copies it into a described record, and reports a failure of either step
 * to the local and the remote log. The local log gets the text only after `WithoutValues` has
 * masked it, while the remote log gets the type and the first problem.
 */
#include "Lib/Core/Utils/JSONUtils.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"

namespace qd {

// Prepares a JSON text for the log: removes all values, which may be secret. Also accepts invalid JSON.
static std::string WithoutValues(std::string_view json) {
    // `{"id": 5, "name": "x"}` becomes `{"id": #, "name": "..."}`.
    std::string shown;
    for (size_t i = 0, end = 0; i < json.size(); i = end) {
        end = i + 1;
        if (json[i] == '"') {
            while (end < json.size() && json[end] != '"') end += json[end] == '\\' ? 2 : 1;
            // An escape or a missing closing quote can move `end` past the text.
            end = std::min(end + 1, json.size());
            const size_t next = json.find_first_not_of(" \t\r\n", end);
            // A string before a colon is a field name and stays readable.
            const bool isName = next != json.npos && json[next] == ':';
            shown += isName ? json.substr(i, end - i) : "\"...\"";
        } else if (std::string_view("{}[]:, \t\r\n").find(json[i]) != std::string_view::npos) {
            shown += json[i];
        } else {
            // Numbers, `true`, `null` and stray text up to the next delimiter become one mark.
            end = std::min(json.find_first_of("{}[]:,\" \t\r\n", i), json.size());
            shown += '#';
        }
    }
    return shown;
}

bool JSONUtils::Deserialise(std::string_view text, void* record, const TypeInfo& type, std::string_view errorMsg) {
    static constexpr Logger log{"JSONUtils"};
    Json json;
    Reading reading;
    reading.From = Reading::Source::SERVICE;
    std::string problem;
    // `ReadRecord` runs only if the text could be parsed. Both kinds of failure share the reports
    // below, which need at least one entry in `Problems`.
    if (!ParseJson(text, json, &problem)) reading.Report(": " + problem.substr(0, problem.find("; last read")));
    else if (ReadRecord(record, type, json, reading)) return true;

    if (!errorMsg.empty()) log.Error("Failed parsing json data. Debug Message: ", errorMsg);
    log.Error("Failed parsing json string: ", WithoutValues(text), "\n\nCallstack: \n", CallStack());
    log.Remote("CRITICAL.JSONUtils.Deserialise", "Failed parsing json data (see log for more info). Type: ", type.Name,
        ". Exception: ", type.Name, reading.Problems.front());
    return false;
}

}  // namespace qd
