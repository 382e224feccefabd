#pragma once
#include "LocalServer/Social/Chat/Facts.h"
#include "LocalServer/Social/ComputerPlayers.h"
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

class Community;

// Lines for each voice. A voice is a manner of speaking that several computer players share, such as "warm" or "dry".
using Voiced = std::map<std::string, std::vector<std::string>, std::less<>>;

// All that computer players can say: the documents "Chat", "Talks" and "Answers", and the replies in "Letters". They
// are read when they are first needed.
struct ChatTexts {
    struct Rules {
        int LinesAnHour = 24, KeptForAnswers = 8;
        std::vector<double> QuietMinutes, PauseSeconds;
        // Computer players repeat a line only after this many days. If they have said all lines more recently, the
        // next, smaller number counts.
        std::vector<double> SameAgainAfterDays;
        double SecondsALetter = 0.06;
        std::map<std::string, double, std::less<>> SameOccasionAfterDays;
        struct {
            // `Seconds`: how long a computer player waits before answering. `SecondAfter`: how long another one then
            // waits before answering, too. Each has a shortest and a longest time.
            std::vector<double> Seconds, SecondAfter;
            double SecondVoice = 0, InTenMinutes = 8;
            void Fields(auto& use) {
                use("seconds", Seconds), use("secondVoice", SecondVoice), use("secondAfter", SecondAfter);
                use("inTenMinutes", InTenMinutes);
            }
        } Answers;
        void Fields(auto& use) {
            use("linesAnHour", LinesAnHour), use("keptForAnswers", KeptForAnswers), use("quietMinutes", QuietMinutes);
            use("pauseSeconds", PauseSeconds), use("sameAgainAfterDays", SameAgainAfterDays);
            use("secondsALetter", SecondsALetter);
            use("sameOccasionAfterDays", SameOccasionAfterDays), use("answers", Answers);
        }
    } Rules;
    Voiced Fill;
    // For a voice without lines of its own, the voice whose lines it uses.
    std::map<std::string, std::string, std::less<>> Voices;
    // For a computer player and an alliance: the voice that the computer player has after moving to that alliance.
    std::map<std::pair<int, int>, std::string> Moved;
    std::map<std::string, Voiced, std::less<>> Lines;  // for each occasion, such as "hello"

    // When and in which channel a conversation or a tale can take place. Its lines have the form "NAME: TEXT".
    struct Setting {
        std::string In;    // "planet", "sector" or the tag of an alliance; "own": an alliance that a player leads
        std::string When;  // an event that must be on now, or something that must have happened to the player
        // names of computer players, with the tags of the alliances to which they must belong
        std::map<std::string, std::string> Where;
        bool IsForMembers() const { return In != "planet" && In != "sector"; }
        std::string_view Channel() const { return IsForMembers() ? "alliance" : std::string_view(In); }
        void Fields(auto& use) { use("in", In), use("when", When), use("where", Where); }
    };
    struct Talk : Setting {
        int IsNight = 0;
        std::vector<std::string> Say;
        void Fields(auto& use) { Setting::Fields(use), use("night", IsNight), use("say", Say); }
    };
    struct Tale : Setting {
        // The earliest day of each part. Days count from the player's first day or, if `Where` isn't empty, from the
        // start of the month.
        std::vector<int> Days;
        int Again = 0;  // how many days after its end the tale starts again
        std::vector<std::vector<std::string>> Parts;
        void Fields(auto& use) { Setting::Fields(use), use("days", Days), use("again", Again), use("parts", Parts); }
    };
    std::map<std::string, Tale, std::less<>> Tales;
    std::vector<Talk> Talks;

    struct Intent {
        std::string Id;
        std::vector<std::vector<std::string>> Groups;  // the message must contain a phrase of each group
        std::vector<std::string> Signs;                // or it must contain one of these characters
        size_t MostWords = 12;
        // `Begins`: the message must begin with the phrase. `IsCallForHelp`: it is a call for help, which is always
        // answered.
        bool Begins = false, IsCallForHelp = false;
        bool IsSmallTalk = false;  // computer players answer small talk only sometimes
        bool IsPersonal = false;   // a question to one computer player, which no other computer player answers
        // For each voice, answers of computer players:
        // - `Says`: any of them can answer this.
        // - `Self`: the message names a computer player, who answers.
        // - `Absent`: the message names one who isn't in this channel, and another one answers.
        Voiced Says, Self, Absent;
        Voiced Knows;  // answers that contain facts; preferred if all their facts are known
        // If this isn't empty, the lines for this occasion are the answers. "where" is different: the message asks
        // where a person is. The answers are then `Here` if the person is in this channel, `Elsewhere` if the person is
        // online elsewhere, and `Away` if the person isn't online.
        std::string Occasion;
        std::vector<std::string> Here, Elsewhere, Away;
    };
    std::vector<Intent> Intents;
    std::vector<std::string> Plain;    // phrases that only sound like a call for help
    Voiced Absent;                     // said if the computer player whom the message names isn't online
    std::vector<std::string> Missing;  // said if that computer player is away for days
    Voiced Lost;                       // answers to letters that computer players don't understand
    Voiced Read;                       // said if a player has replied to a letter for which `Letters` has no answers
    Voiced Replies;                    // phrases that mean "yes" or "no"
    // For each letter, the answers to "yes", to "no" and to "any" other reply.
    std::map<std::string, Facts, std::less<>> Letters;
    Facts Events;  // the names of events about which players can ask

    void Load(const Community& community);
    // Returns the lines for a voice. If it has none, returns those of the voice that replaces it in `Voices`. Null:
    // there are none.
    const std::vector<std::string>* Of(const Voiced& lines, std::string_view voice) const;
    // Returns the kind of question that a message asks, or null if computer players don't answer it. `about` gets the
    // computer player whom the message names.
    const Intent* Understand(std::string_view text, const ComputerPlayers& people, const ComputerPlayer*& about) const;
    // Returns what a reply means: "yes", "no" or "any" for everything else.
    std::string_view ReplyIn(std::string_view text) const;
};

}  // namespace qd::server
