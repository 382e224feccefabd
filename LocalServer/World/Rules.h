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
struct Rules {
    std::string LoginAnswer;       // a code, such as "CLOSED_BETA"
    bool IsLoginAccepted = false;  // in spite of that code
    std::string RedirectNode;      // where the next one who signs in is sent
    bool IsRedirectKept = false;   // and all after them
    std::string JoinLines;         // further lines when a client joins its base
    std::string Unanswered;        // what gets no answer: "sign-in", a command of the base, "vb", or a request
    // What account services say to a request in place of the usual: "get_accountlink". None: they refuse.
    std::map<std::string, std::optional<std::string>, std::less<>> Requests;
    bool IsSilent = false;                            // the gateway hears nothing any more
    bool RepeatsAnswers = false;                      // each comes twice
    std::function<void(std::string&)> Reorder;        // says the lines of a base as other servers do
    double Distance = 0;                              // seconds to the clients and back, for all that is said
    std::string Payment = "ok";                       // or "nostart", "noreceipt"
    int64_t MaintenanceAt = 0;                        // when the servers go down, in milliseconds; 0: they don't
    bool AreBattlesShort = false;                     // over as soon as they begin
    bool HasLessons = false;                          // new players are led through the first hours
    bool HasNeighbours = false;                       // captains speak, write and ask for things
    int MostRows = 0;                                 // in an answer to a search; 0: as many as were asked for
    int BoardRows = 0;                                // at least so many on the boards of maps, strangers if need be
    enum class Translations { NONE, BEFORE, AFTER };  // of lines in another language than the reader's
    Translations ChatTranslations = Translations::NONE;
    bool AreWaysShort = false;                          // fleets arrive at once
    double PlayMinutes = 0;                             // after which a session ends, with warnings before; 0: never
    std::map<std::string, WebAnswer, std::less<>> Web;  // by path, such as "/service/status"
};

}  // namespace qd::server
