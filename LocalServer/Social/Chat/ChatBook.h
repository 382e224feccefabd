#pragma once
#include "LocalServer/Social/Chat/Facts.h"
#include "LocalServer/Social/People.h"
#include <cstdint>
#include <map>
#include <string>
#include <vector>

namespace qd::server {

class Community;

using Voiced = std::map<std::string, std::vector<std::string>, std::less<>>;  // lines by voice

// What the people of the ring can say: the documents "Chat", "Talks" and "Answers", and the replies in "Letters", read
// once they are first needed.
struct ChatBook {
    struct Rules {
        int LinesAnHour = 24, KeptForAnswers = 8;
        std::vector<double> QuietMinutes, PauseSeconds;
        std::vector<double> SameAgainAfterDays;  // the later ones if nothing else is left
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
    std::map<std::string, std::string, std::less<>> Voices;  // who has no lines of their own borrows those of another
    std::map<std::pair<int, int>, std::string> Moved;        // how somebody speaks once they are in that alliance
    std::map<std::string, Voiced, std::less<>> Lines;        // by occasion

    // What people tell each other, "NAME: TEXT" line after line, and where and when they can.
    struct Setting {
        std::string In;                            // "planet", "sector"; for members the tag, or "own": players lead it
        std::string When;                          // only while that is on, or once it has happened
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
        std::vector<int> Days;  // none of its parts before its day: of the player; with `Where` of the ring's month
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
        bool Begins = false, IsAlways = false;
        bool IsSmall = false;       // small talk: of that only so much
        bool IsPersonal = false;    // asked about themselves: nobody answers in their place
        Voiced Says, Self, Absent;  // anybody; who is asked about themselves; for somebody who isn't there
        Voiced Knows;               // instead, as far as the facts in it are known
        std::string Occasion;       // whose lines are said instead; "where": those of the next lists
        std::vector<std::string> Here, Elsewhere, Away;
    };
    std::vector<Intent> Intents;
    std::vector<std::string> Plain;                     // what only sounds like a cry for help
    Voiced Absent;                                      // what others say instead of who was asked about themselves
    std::vector<std::string> Missing;                   // of who is away for days
    Voiced Lost;                                        // what is said to a letter that nobody understands
    Voiced Read;                                        // to one that answers a letter of theirs
    Voiced Replies;                                     // the phrases by which one knows "yes" and "no"
    std::map<std::string, Facts, std::less<>> Letters;  // what they say to "yes", "no" and "any" other answer to each
    Facts Events;                                       // what those are called that one may ask about

    void Load(const Community& community);
    // Those of the nearest voice that has some; null: it has nothing to say about it.
    const std::vector<std::string>* Of(const Voiced& lines, std::string_view voice) const;
    // What a message asks for; null: nobody answers. `about` is who was named in it.
    const Intent* Understand(std::string_view text, const People& people, const Person*& about) const;
    std::string_view ReplyIn(std::string_view text) const;  // "yes", "no" or "any"
};

}  // namespace qd::server
