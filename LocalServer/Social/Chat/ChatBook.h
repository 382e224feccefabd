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
struct ChatBook {
    struct Rules {
        int LinesAnHour = 24, KeptForAnswers = 8;
        std::vector<double> QuietMinutes, PauseSeconds;
        std::vector<double> SameAgainAfterDays;  // until a line may be repeated; the next one if nothing else is left
        double SecondsALetter = 0.06;
        std::map<std::string, double, std::less<>> SameOccasionAfterDays;
        struct {
            std::vector<double> Seconds, SecondAfter;  // until somebody answers, and from then until another one does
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
    std::map<std::string, std::string, std::less<>> Voices;  // by voice: the one from which it borrows missing lines
    std::map<std::pair<int, int>, std::string> Moved;        // a captain's voice once they are in that alliance
    std::map<std::string, Voiced, std::less<>> Lines;        // by occasion

    // What people tell each other, "NAME: TEXT" line after line, and where and when they can.
    struct Setting {
        std::string In;    // "planet", "sector" or an alliance's tag; "own": one that players lead
        std::string When;  // only while that event is on, or once that has happened to the player
        std::map<std::string, std::string> Where;  // only while that person is in that alliance
        bool IsForMembers() const { return In != "planet" && In != "sector"; }
        void Fields(auto& use) { use("in", In), use("when", When), use("where", Where); }
    };
    struct Talk : Setting {
        int IsNight = 0;
        std::vector<std::string> Say;
        void Fields(auto& use) { Setting::Fields(use), use("night", IsNight), use("say", Say); }
    };
    struct Tale : Setting {
        std::vector<int> Days;  // the earliest day of each part: the player's, or with `Where` the month's
        int Again = 0;          // it begins anew so many days after its end
        std::vector<std::vector<std::string>> Parts;
        void Fields(auto& use) { Setting::Fields(use), use("days", Days), use("again", Again), use("parts", Parts); }
    };
    std::map<std::string, Tale, std::less<>> Tales;
    std::vector<Talk> Talks;

    struct Intent {
        std::string Id;
        std::vector<std::vector<std::string>> Groups;  // one phrase of each has to be there
        std::vector<std::string> Signs;                // or one of these, whatever is round it
        size_t MostWords = 12;
        bool Begins = false, IsAlways = false;  // the phrase has to come first; a cry for help
        bool IsSmall = false;                   // small talk, which is answered only now and then
        bool IsPersonal = false;                // a question about one captain, which nobody else answers
        Voiced Says, Self, Absent;              // by anybody; by who is asked about; about who isn't there
        Voiced Knows;                           // said instead, if all facts in it are known
        std::string Occasion;                   // whose lines are said instead; "where": those of the next lists
        std::vector<std::string> Here, Elsewhere, Away;
    };
    std::vector<Intent> Intents;
    std::vector<std::string> Plain;                     // what only sounds like a cry for help
    Voiced Absent;                                      // what others say if who was asked about isn't there
    std::vector<std::string> Missing;                   // about who is away for days
    Voiced Lost;                                        // what is said to a letter that nobody understands
    Voiced Read;                                        // what is said to any other reply to a letter of theirs
    Voiced Replies;                                     // the phrases by which one knows "yes" and "no"
    std::map<std::string, Facts, std::less<>> Letters;  // by letter: the answers to "yes", "no" and "any" other reply
    Facts Events;                                       // the names of events that players may ask about

    void Load(const Community& community);
    // The lines of this voice, or else of the first that it borrows from and that has some; null: there are none.
    const std::vector<std::string>* Of(const Voiced& lines, std::string_view voice) const;
    // What a message asks for; null: nobody answers. `about` is who was named in it.
    const Intent* Understand(std::string_view text, const People& people, const Person*& about) const;
    std::string_view ReplyIn(std::string_view text) const;  // "yes", "no" or "any"
};

}  // namespace qd::server
