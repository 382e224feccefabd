#pragma once
#include "LocalServer/Base/Orders.h"
#include "Platform/Net/Network.h"
#include <deque>

namespace qd::server {

class GatewaySession;

// A short conversation that teaches the player something. Lessons.json has all lessons. Steps whose task the player has
// done already are left out, so an interrupted lesson continues where it was.
struct Lesson {
    struct Step {
        std::string Person, Text, Mood;
        // `Point` lists parts of the interface. An arrow points at the first of them that is visible, in the direction
        // `Way`.
        std::string Point, Way;
        std::string Until;  // the condition that ends the step; empty: the step ends when the player has read the text
        // The views and dialogs in which the player can do the step's task, such as "Base,Store". The lesson is hidden
        // elsewhere.
        std::string Where = {};
        // The side of the screen on which the speaker appears: "left" or "right".
        std::string Side = {};
    };
    std::string Id, When;
    bool IsBegunByClient = false;
    // The part of the interface that the lesson is about. Empty: the lesson waits until no dialog is open.
    std::string InterfacePart = {};
    bool NeedsGate = false;
    double MinPause = 0;  // the least time since the last lesson, in seconds
    std::string Unless;   // the lesson isn't needed after this event, which is one of those in Story.h
    std::vector<Step> Steps;
};
class LessonBook {
public:
    [[nodiscard]] bool Load(const std::string& file, std::string& problem);
    const std::vector<Lesson>& Lessons() const { return mLessons; }
private:
    std::vector<Lesson> mLessons;
};

// Whether a condition is true for a base. A condition consists of one or several checks, which are listed in
// `LESSON_CHECKS`.
bool Holds(const BaseChange& base, std::string_view condition);
// Returns the first unknown check of a condition; empty: all are known.
std::string FindUnknownCheck(std::string_view condition);

// A command that lessons send to clients. Clients confirm some commands, within `Seconds`. 0: there is no time limit,
// since the player has to do something first.
struct ScriptOrder {
    std::string_view Command;
    bool IsAnswered = false;
    double Seconds = 0;
};
inline constexpr ScriptOrder SCRIPT_ORDERS[] = {{"setTriggerCancelId"}, {"setCanBePaused"}, {"setContextString"},
    {"setContextInt"}, {"pointArrowAt"}, {"loadSkipButton", true, 20}, {"loadDialogNoContext", true, 20},
    {"waitForQuiet", true}, {"waitForScriptObjectActive", true}, {"waitForInputOn", true}};

// Runs lessons for one player. The client carries out one command at a time, and confirms some of them. The object
// "ScriptTriggerSystem" of the base stores which lessons are done. Used only on the network's thread.
class LessonRunner {
public:
    explicit LessonRunner(GatewaySession& session) : mSession(session) {}
    void Begin();                   // called when the client shows the base
    bool Take(const Words& words);  // handles a line from the client; returns false if the line isn't about lessons
    bool IsGoingOn() const { return mLesson != nullptr; }
    // Tells the client to treat the first lesson as a tutorial: notices and offers then wait until the lesson is over.
    std::string TutorialLine();
private:
#ifdef __clang__
    #define QD_AT_COMPILE_TIME constexpr  // clang 16 crashes at `consteval`
#else
    #define QD_AT_COMPILE_TIME consteval
#endif
    struct Listed : ScriptOrder {  // checks at compile time that the command is in the table
        QD_AT_COMPILE_TIME Listed(const char* name)
            : ScriptOrder(*std::ranges::find(SCRIPT_ORDERS, std::string_view(name), &ScriptOrder::Command)) {}
    };
    struct Command {
        ScriptOrder Order;
        // The values of the command. If `Order.Command` is empty, these are complete lines, which are sent as they are.
        std::string Arguments;
    };
    BaseObject* System() const;
    bool IsMomentFor(const Lesson& lesson, const BaseChange& base) const;
    void Look();  // checks several times a second whether a lesson must begin, continue or end
    void Start(const Lesson& lesson);
    void Finish();  // ends the lesson for good
    void End();     // stops the lesson, which may start again later
    void Answer(std::string_view response);
    void BeginStep();
    template <class... Values> void Say(Listed order, const Values&... values);
    void SayLine(const std::string& lines);  // sends lines that aren't commands, after all earlier commands
    void SendNext();
    void SetDone(const std::string& id);
    bool IsDone(const std::string& id) const;
    bool IsTutorial(const BaseChange& base) const;

    GatewaySession& mSession;
    const Lesson* mLesson = nullptr;      // null: no lesson is running
    std::vector<const Lesson*> mOffered;  // lessons that the client may request
    size_t mStep = 0;
    std::deque<Command> mWaiting;
    // `mLessonNumber` is the number by which the client knows the lesson. `mCommandNumber` is the number of the last
    // command that the client must confirm.
    int mLessonNumber = 0, mCommandNumber = 0;
    bool mIsAnswerDue = false, mIsOpening = false;
    bool mIsOpen = false;  // whether the client shows the dialog with the speakers
    bool mIsTutorial = false;
    double mSpokenAt = 0;
    NetworkTimer mLook, mWaitTimer;
};

}  // namespace qd::server
