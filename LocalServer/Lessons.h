#pragma once
#include "LocalServer/Base/Orders.h"
#include "Platform/Net/Network.h"
#include <deque>

namespace qd::server {

class GatewaySession;

// A short conversation that teaches the player something, see Lessons.json. Steps that the player has done already are
// left out, so an interrupted lesson continues where it was.
struct Lesson {
    struct Step {
        std::string Person, Text, Mood;  // who speaks, with which text and mood
        // `Point` lists parts of the interface. The arrow is shown at the first of them that is visible, and points in
        // the direction `Way`.
        std::string Point, Way;
        std::string Until;  // the condition that ends the step; empty: the player only reads the text
        // For a task: the views and dialogs in which it can be done, such as "Base,Store". The lesson is hidden
        // elsewhere.
        std::string Where = {};
        std::string Side = {};  // the side on which the speaker is shown: "left" if the arrow points to the right
    };
    std::string Id, When;
    bool IsAsked = false;  // the client begins this lesson, as the lesson's definition says
    // The part of the interface that the lesson is about. Empty: the lesson waits until no dialog is open.
    std::string Sees = {};
    bool IsOfGates = false;  // comes only while the player looks at a map with a gate
    double Apart = 0;        // seconds that must have passed since another lesson
    std::string Unless;      // an event of Story.h after which the lesson isn't needed any more
    std::vector<Step> Steps;
};
class LessonBook {
public:
    [[nodiscard]] bool Load(const std::string& file, std::string& problem);
    const std::vector<Lesson>& Lessons() const { return mLessons; }
private:
    std::vector<Lesson> mLessons;
};

// Whether a condition such as "own OreMineA 2 & !fighting" is true for a base. `LESSON_CHECKS` lists all checks that it
// may use.
bool Holds(const BaseChange& base, std::string_view condition);
std::string FindUnknownCheck(std::string_view condition);  // returns the first unknown check; empty: all are known

// A command that lessons send. The client answers some commands when they are done, within `Seconds`. 0: there is no
// time limit, as the player has to act.
struct ScriptOrder {
    std::string_view Command;
    bool IsAnswered = false;
    double Seconds = 0;
};
inline constexpr ScriptOrder SCRIPT_ORDERS[] = {{"setTriggerCancelId"}, {"setCanBePaused"}, {"setContextString"},
    {"setContextInt"}, {"pointArrowAt"}, {"loadSkipButton", true, 20}, {"loadDialogNoContext", true, 20},
    {"waitForQuiet", true}, {"waitForScriptObjectActive", true}, {"waitForInputOn", true}};

// Runs lessons for one player. The client carries out one command at a time, and answers some of them. The base's
// object "ScriptTriggerSystem" says which lessons are done. Network's thread.
class LessonScript {
public:
    explicit LessonScript(GatewaySession& session) : mSession(session) {}
    void Begin();                   // called when the client shows the base
    bool Take(const Words& words);  // handles a line of the client; returns false if it isn't about lessons
    bool IsGoingOn() const { return mLesson != nullptr; }
    // The client takes the first lesson for a tutorial, and shows no notices and offers until it is over.
    std::string TutorialLine();
private:
#ifdef __clang__
    #define QD_AT_COMPILE_TIME constexpr  // version 16 crashes at `consteval`
#else
    #define QD_AT_COMPILE_TIME consteval
#endif
    struct Listed : ScriptOrder {  // a command that isn't in the table doesn't compile
        QD_AT_COMPILE_TIME Listed(const char* name)
            : ScriptOrder(*std::ranges::find(SCRIPT_ORDERS, std::string_view(name), &ScriptOrder::Command)) {}
    };
    struct Command {
        ScriptOrder Order;
        std::string Arguments;
    };  // if `Command` is empty, `Arguments` are whole lines
    BaseObject* System() const;
    bool IsMomentFor(const Lesson& lesson, const BaseChange& base) const;
    void Look();  // runs several times a second
    void Start(const Lesson& lesson);
    void Finish();  // the player has seen the lesson, or has skipped it
    void End();     // stops the lesson, which may come again
    void Answer(std::string_view response);
    void BeginStep();
    template <class... Values> void Say(Listed order, const Values&... values);
    void SayLine(const std::string& lines);  // sends lines that aren't commands, after the commands before them
    void SendNext();
    void SetDone(const std::string& id);
    bool IsDone(const std::string& id) const;
    bool IsTutorial(const BaseChange& base) const;

    GatewaySession& mSession;
    const Lesson* mLesson = nullptr;      // the present lesson, or null
    std::vector<const Lesson*> mOffered;  // lessons that the client may begin
    size_t mStep = 0;
    std::deque<Command> mWaiting;
    int mScript = 0, mResponse = 0;  // number of the last script, and number of the last answer that was asked for
    bool mIsAnswerDue = false, mIsOpening = false;
    bool mIsOpen = false;      // whether the client shows the speakers
    bool mIsTutorial = false;  // whether the client takes the lesson for a tutorial
    double mSpokenAt = 0;
    Deadline mLook, mWaitTimer;
};

}  // namespace qd::server
