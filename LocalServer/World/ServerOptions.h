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
    std::string RedirectNode;      // the server to which the next one who signs in is sent
    bool IsRedirectKept = false;   // all later ones are sent there, too
    std::string JoinLines;         // further lines when a client joins its base
    std::string Unanswered;        // what gets no answer: "sign-in", a command of the base, "vb", or a request
    // What account services say to a request in place of the usual: "get_accountlink". None: they refuse.
    std::map<std::string, std::optional<std::string>, std::less<>> Requests;
    bool IsSilent = false;                      // the gateway hears nothing any more
    bool RepeatsAnswers = false;                // each answer comes twice
    std::function<void(std::string&)> Reorder;  // says the lines of a base as other servers do
    double Latency = 0;                         // seconds that a message takes to a client and back
    std::string Payment = "ok";                 // how payments end: also "nostart", "noreceipt"
    int64_t MaintenanceAt = 0;                  // when the servers go down, in milliseconds; 0: they don't
    bool AreBattlesShort = false;               // over as soon as they begin
    bool HasLessons = false;                    // new players are led through the first hours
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
