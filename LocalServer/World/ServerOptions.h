#pragma once
#include <cstdint>
#include <functional>
#include <map>
#include <optional>
#include <string>

namespace qd::server {

struct WebAnswer {
    int Status = 200;
    std::string Type = "text/html; charset=utf-8", Body = {};
    double DelaySeconds = 0;
};

// Changes how the server answers, for tests and for flags such as `+gateway.lag`.
struct ServerOptions {
    std::string LoginAnswer;  // the code with which the server refuses sign-ins, such as "CLOSED_BETA"; empty: none
    bool IsLoginAccepted = false;  // the server sends `LoginAnswer`, but accepts the sign-in nevertheless
    std::string RedirectNode;      // the server to which the next client is sent when it signs in
    bool IsRedirectKept = false;   // whether all later clients are sent there, too
    std::string JoinLines;         // additional lines for clients that join their base
    // The name of the request that the server doesn't answer, or "sign-in".
    std::string Unanswered;
    // Answers to requests for account services, by the request's name. A request whose answer has no value is refused.
    std::map<std::string, std::optional<std::string>, std::less<>> Requests;
    bool IsSilent = false;
    bool RepeatsAnswers = false;
    std::function<void(std::string&)> Reorder;  // for tests: changes the lines for a client's base
    double Latency = 0;                         // seconds from a message of a client to its answer
    std::string Payment = "ok";    // "nostart": no payment can begin; "noreceipt": the server refuses all receipts
    int64_t MaintenanceAt = 0;     // when maintenance begins, in milliseconds; 0: there is none
    bool AreBattlesShort = false;  // battles end as soon as they begin
    bool HasLessons = false;
    bool HasNeighbours = false;  // whether computer players speak, write letters and ask for help
    int MaxSearchRows = 0;       // the most rows in the answer to a search; 0: no limit
    int MinBoardRows = 0;        // leaderboards of maps get invented players until they have this many rows
    // Whether the translation of a chat line stands before or after the original text.
    enum class Translations { NONE, BEFORE, AFTER };
    Translations ChatTranslations = Translations::NONE;
    bool AreFlightsInstant = false;
    double PlayMinutes = 0;  // minutes until a session ends, with warnings before; 0: no limit
    std::map<std::string, WebAnswer, std::less<>> Web;  // answers to web requests, by path, such as "/service/status"
};

}  // namespace qd::server
