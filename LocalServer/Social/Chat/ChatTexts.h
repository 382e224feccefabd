#pragma once
#include "LocalServer/Social/Chat/Facts.h"
#include "LocalServer/Social/People.h"
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

class Community;

// Lines by voice, a manner of speaking that several captains share: "warm", "dry".
using Voiced = std::map<std::string, std::vector<std::string>, std::less<>>;

// What captains can say: the documents "Chat", "Talks" and "Answers", and the replies in "Letters", read once they are
// first needed.
struct ChatTexts {
    struct Rules {
        int LinesAnHour = 24, KeptForAnswers = 8;
        std::vector<double> QuietMinutes, PauseSeconds;
        // How many days must pass before a line is repeated. If no line is left by the first number, the next one is
        // tried.
        std::vector<double> SameAgainAfterDays;
        double SecondsALetter = 0.06;
        std::map<std::string, double, std::less<>> SameOccasionAfterDays;
        struct {
            // The time until the first answer, and from there to the second, each as a range.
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
    // By voice: another voice that fills in where it has no lines.
    std::map<std::string, std::string, std::less<>> Voices;
    // By captain and alliance: the voice that the captain has after moving there.
    std::map<std::pair<int, int>, std::string> Moved;
    std::map<std::string, Voiced, std::less<>> Lines;  // by occasion, such as "hello"

    // Says in which channel and when a conversation or a tale can come. Its lines are "NAME: TEXT".
    struct Setting {
        std::string In;    // "planet", "sector" or an alliance's tag; "own": an alliance that a player leads
        std::string When;  // an event that must be on, or something that must have happened to the player
        std::map<std::string, std::string> Where;  // by person: the tag of the alliance in which they must be
        bool IsForMembers() const { return In != "planet" && In != "sector"; }
        void Fields(auto& use) { use("in", In), use("when", When), use("where", Where); }
    };
    struct Talk : Setting {
        int IsNight = 0;
        std::vector<std::string> Say;
        void Fields(auto& use) { Setting::Fields(use), use("night", IsNight), use("say", Say); }
    };
    struct Tale : Setting {
        // Each part's earliest day, counted from the player's first day, or with `Where` from the month's first day.
        std::vector<int> Days;
        int Again = 0;  // the tale begins anew this many days after its end
        std::vector<std::vector<std::string>> Parts;
        void Fields(auto& use) { Setting::Fields(use), use("days", Days), use("again", Again), use("parts", Parts); }
    };
    std::map<std::string, Tale, std::less<>> Tales;
    std::vector<Talk> Talks;

    struct Intent {
        std::string Id;
        std::vector<std::vector<std::string>> Groups;  // the message must have a phrase of each group
        std::vector<std::string> Signs;                // or one of these characters anywhere in it
        size_t MostWords = 12;
        // `Begins`: the message must begin with the phrase; `IsAlways`: it is a cry for help
        bool Begins = false, IsAlways = false;
        bool IsSmall = false;     // small talk, which is answered only now and then
        bool IsPersonal = false;  // a question about one captain, which no other captain answers
        // Answers, by voice: for any captain, for the captain who was asked about, and for others if that captain isn't
        // online.
        Voiced Says, Self, Absent;
        Voiced Knows;  // answers with facts, preferred if all facts in them are known
        // The occasion whose lines are the answers; "where": the answers are in the three lists below.
        std::string Occasion;
        std::vector<std::string> Here, Elsewhere, Away;
    };
    std::vector<Intent> Intents;
    std::vector<std::string> Plain;    // phrases that only sound like a cry for help
    Voiced Absent;                     // said if the captain who was asked about isn't online
    std::vector<std::string> Missing;  // said if that person is away for days
    Voiced Lost;                       // answers to letters that captains don't understand
    Voiced Read;     // answers to the player's reply if the captain's letter has no answers of its own
    Voiced Replies;  // phrases that mean "yes", and phrases that mean "no"
    std::map<std::string, Facts, std::less<>> Letters;  // by letter: the answers to "yes", "no" and "any" other reply
    Facts Events;                                       // the names of events that players may ask about

    void Load(const Community& community);
    // Returns the lines for this voice. If it has none, returns those of the voice that replaces it (see `Voices`), and
    // so on. Null: there are none.
    const std::vector<std::string>* Of(const Voiced& lines, std::string_view voice) const;
    // Returns what a message asks for, or null if no captain answers it. `about` is set to the captain whom it names.
    const Intent* Understand(std::string_view text, const People& people, const Person*& about) const;
    std::string_view ReplyIn(std::string_view text) const;  // what a reply means: "yes", "no" or "any"
};

}  // namespace qd::server
