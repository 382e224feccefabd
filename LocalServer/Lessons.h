#pragma once
#include "LocalServer/Base/Orders.h"
#include "Platform/Net/Network.h"
#include <deque>

namespace qd::server {

class GatewaySession;

// A short talk with something to do, see Lessons.json. Steps that the player has done already are left out, so a lesson
// that was interrupted goes on where it was.
struct Lesson {
    struct Step {
        std::string Person, Text, Mood;  // who says which text
        // The arrow stands at the first of these parts that can be seen, and points that way.
        std::string Point, Way;
        std::string Until;  // what the player is to do; empty: only to read it
        // For a task: the views and dialogs in which it can be done, "Base,Store". It is hidden elsewhere.
        std::string Where = {};
        std::string Side = {};  // where the speaker stands: "left" if the arrow points to the right
    };
    std::string Id, When;
    bool IsAsked = false;  // the client begins it, by what its definition says
    // a part of the interface that it speaks of; none: it waits for a quiet moment
    std::string Sees = {};
    bool IsOfGates = false;  // it comes while the player looks at a map with a gate
    double Apart = 0;        // seconds that must have passed since another lesson
    std::string Unless;      // an event of Story.h: once it has happened, the lesson comes too late
    std::vector<Step> Steps;
};
class LessonBook {
public:
    [[nodiscard]] bool Load(const std::string& file, std::string& problem);
    const std::vector<Lesson>& Lessons() const { return mLessons; }
private:
    std::vector<Lesson> mLessons;
};

// Whether something holds in a base: "own OreMineA 2 & !fighting". Only the checks of `LESSON_CHECKS` are known.
bool Holds(const BaseChange& base, std::string_view condition);
std::string FindUnknownCheck(std::string_view condition);  // empty: all of it can be read

// The commands that lessons send. The client answers some of them once they are done, within `Seconds`; 0: the player
// may take as long as they like.
struct ScriptOrder {
    std::string_view Command;
    bool IsAnswered = false;
    double Seconds = 0;
};
inline constexpr ScriptOrder SCRIPT_ORDERS[] = {{"setTriggerCancelId"}, {"setCanBePaused"}, {"setContextString"},
    {"setContextInt"}, {"pointArrowAt"}, {"loadSkipButton", true, 20}, {"loadDialogNoContext", true, 20},
    {"waitForQuiet", true}, {"waitForScriptObjectActive", true}, {"waitForInputOn", true}};

// Leads one player by scripts: the client does what they say, one command at a time, and answers some of them. Which
// lessons are done is told by the base's "ScriptTriggerSystem". Network's thread.
class LessonScript {
public:
    explicit LessonScript(GatewaySession& session) : mSession(session) {}
    void Begin();                   // the client sees the base
    bool Take(const Words& words);  // a line of the client that is for lessons
    bool IsGoingOn() const { return mLesson != nullptr; }
    // The client takes the first lesson for a tutorial, and holds back notices and offers until it is over.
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
    };  // without an order, `Arguments` are lines
    BaseObject* System() const;
    bool IsMomentFor(const Lesson& lesson, const BaseChange& base) const;
    void Look();  // several times a second
    void Start(const Lesson& lesson);
    void Finish();  // the player has seen it, or wants no more
    void End();     // it may come again
    void Answer(std::string_view response);
    void BeginStep();
    template <class... Values> void Say(Listed order, const Values&... values);
    void SayLine(const std::string& lines);  // lines that are no command, sent in their turn
    void SendNext();
    void SetDone(const std::string& id);
    bool IsDone(const std::string& id) const;
    bool IsTutorial(const BaseChange& base) const;

    GatewaySession& mSession;
    const Lesson* mLesson = nullptr;      // the one that goes on, or null
    std::vector<const Lesson*> mOffered;  // those that the client may begin
    size_t mStep = 0;
    std::deque<Command> mWaiting;
    int mScript = 0, mResponse = 0;  // numbers of the last script, and of the last answer asked for
    bool mIsAnswerDue = false, mIsOpening = false;
    bool mIsOpen = false;      // the client shows the speakers
    bool mIsTutorial = false;  // whether the client takes the lesson for a tutorial
    double mSpokenAt = 0;
    Deadline mLook, mWaitTimer;
};

}  // namespace qd::server
