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

// What tests and flags such as `+gateway.lag` change in how the server answers.
struct ServerOptions {
    std::string LoginAnswer;       // the code with which signing in is refused, such as "CLOSED_BETA"
    bool IsLoginAccepted = false;  // signing in works in spite of that code
    std::string RedirectNode;      // the server to which the next client that signs in is sent
    bool IsRedirectKept = false;   // all later clients are sent there, too
    std::string JoinLines;         // further lines when a client joins its base
    // The request that gets no answer: "sign-in", a command of the base such as "vb", or another request.
    std::string Unanswered;
    // Answers to requests for account services that replace the usual ones, by the request's name, such as
    // "get_accountlink". No value: the request is refused.
    std::map<std::string, std::optional<std::string>, std::less<>> Requests;
    bool IsSilent = false;                      // the gateway ignores all messages
    bool RepeatsAnswers = false;                // each answer is sent twice
    std::function<void(std::string&)> Reorder;  // changes a base's lines to the form that other servers use
    double Latency = 0;                         // seconds that a message takes to a client and back
    std::string Payment = "ok";                 // the result of payments: "ok", "nostart" or "noreceipt"
    int64_t MaintenanceAt = 0;                  // the date of a maintenance in milliseconds; 0: none
    bool AreBattlesShort = false;               // battles are over as soon as they begin
    bool HasLessons = false;                    // lessons guide new players through the first hours
    bool HasNeighbours = false;                 // captains speak, write and ask for things
    int MaxSearchRows = 0;                      // the most rows in an answer to a search; 0: as many as were asked for
    int MinBoardRows = 0;                       // the least rows on the boards of maps, filled up with invented players
    // Whether translations come before or after lines in another language than the reader's.
    enum class Translations { NONE, BEFORE, AFTER };
    Translations ChatTranslations = Translations::NONE;
    bool AreFlightsInstant = false;  // fleets arrive at once
    double PlayMinutes = 0;          // minutes after which a session ends, with warnings before; 0: it never does
    std::map<std::string, WebAnswer, std::less<>> Web;  // answers to web requests by path, such as "/service/status"
};

}  // namespace qd::server
