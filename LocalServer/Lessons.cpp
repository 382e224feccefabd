#include "LocalServer/Lessons.h"
#include "LocalServer/Base/Ships.h"
#include "LocalServer/GatewaySession.h"
#include "LocalServer/LocalServer.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {

// ---- The book ----

bool LessonBook::Load(const std::string& file, std::string& problem) {
    std::string text;
    Json json;
    if (!ReadFile(file, text, &problem) || !ParseJson(text, json, &problem)) return false;
    for (const Json& row : json) {
        Lesson& lesson = mLessons.emplace_back(row.value("id", ""), row.value("when", ""), row.value("asked", false),
            row.value("sees", ""), row.value("gate", false), row.value("apart", 0.0), row.value("unless", ""));
        for (const Json& step : row.value("steps", Json::array()))
            lesson.Steps.push_back({step.value("person", ""), step.value("text", ""), step.value("mood", "portrait"),
                step.value("point", ""), step.value("way", "Down"), step.value("until", ""), step.value("where", ""),
                step.value("side", "right")});
        for (const Lesson::Step& step : lesson.Steps)
            if (const std::string unknown = FindUnknownCheck(lesson.When + "&" + step.Until); !unknown.empty()) {
                problem = fmt::format("{}: nobody knows \"{}\"", lesson.Id, unknown);
                return false;
            }
    }
    return true;
}

// ---- What is asked of a base ----

static std::string_view MissionState(const BaseChange& base, std::string_view id) {
    const BaseObject* missions = base.Base.Find("Missions");
    return missions ? TextIn(missions->Values, std::string(id) + ".state") : std::string_view();
}

// Also counts buildings that aren't finished yet.
static int CountPlaced(const BaseChange& base, std::string_view type) {
    return static_cast<int>(std::ranges::count_if(base.Base.Objects,
        [&](const BaseObject& object) { return object.Type == type && !object.IsToPlace && !object.DraftOf; }));
}

static const BaseObject* FindFleet(const BaseChange& base, std::string_view state) {
    const auto found = std::ranges::find_if(base.Base.Objects,
        [&](const BaseObject& object) { return object.Type == "Fleet" && TextIn(object.Values, "state") == state; });
    return found == base.Base.Objects.end() ? nullptr : &*found;
}

static const struct {
    std::string_view Word;
    bool (*Holds)(const BaseChange& base, const Words& words);
} LESSON_CHECKS[] = {
    // clang-format off
    {"start", [](const BaseChange&, const Words&) { return true; }},
    {"open", [](const BaseChange& base, const Words& words) { const auto state = MissionState(base, words.at(1)); return state == "visible" || state == "read"; }},
    {"done", [](const BaseChange& base, const Words& words) { const auto state = MissionState(base, words.at(1)); return state == "complete" || state == "claim"; }},
    {"claimed", [](const BaseChange& base, const Words& words) { return MissionState(base, words.at(1)) == "claim"; }},
    // clang-format on
    {"own",
        [](const BaseChange& base, const Words& words) {
            int count = 1;
            return (words.size() < 3 || FromText(words[2], count)) && CountPlaced(base, words.at(1)) >= count;
        }},
    {"bridge",
        [](const BaseChange& base, const Words& words) {
            int level = 0;
            return FromText(words.at(1), level) && base.BridgeLevel() >= level;
        }},
    {"full",
        [](const BaseChange& base, const Words& words) {  // a mine has something to collect
            constexpr int LITTLE_ORE = 15;
            return std::ranges::any_of(base.Base.Objects, [&](const BaseObject& mine) {
                return mine.Type == words.at(1) && mine.Since && base.MineContent(mine) > LITTLE_ORE;
            });
        }},
    {"out",
        [](const BaseChange& base, const Words&) { return !base.Base.Voyages.empty() || !base.Base.Fights.empty(); }},
    {"hunting",
        [](const BaseChange& base, const Words&) {  // a fleet that has only left the base doesn't count
            return !base.Base.Fights.empty() || std::ranges::any_of(base.Base.Voyages, [](const Voyage& out) {
                return out.Order.starts_with("a,");
            });
        }},
    {"fighting",
        // One of the player's fleets is in a battle. If the condition names an enemy, the battle must be against this
        // enemy.
        [](const BaseChange& base, const Words& words) {
            return std::ranges::any_of(base.Base.Fights, [&](const Fight& fight) {
                return fight.Fleet != 0 && fight.BattleId != 0 && (words.size() < 2 || fight.Enemy == words[1]);
            });
        }},
    {"led", [](const BaseChange& base, const Words&) { return std::ranges::any_of(base.Base.Fights, &Fight::IsLed); }},
    {"raided",
        [](const BaseChange& base, const Words&) {
            return std::ranges::any_of(base.Base.Fights, [](const Fight& fight) { return fight.Fleet == 0; });
        }},
    {"robbed",
        [](const BaseChange& base, const Words&) {  // the last raiders have won
            const BaseObject* info = base.Base.Find("PlayerInfo");
            const auto fromNewest = std::views::reverse(base.Base.Objects);
            const auto raid = std::ranges::find_if(fromNewest, [&](const BaseObject& result) {
                return info && result.Type == "BattleResult"
                    && TextIn(result.Values, "attackerId") != TextIn(info->Values, "playerId");
            });
            return raid != fromNewest.end() && TextIn(raid->Values, "outcome") == "0";
        }},
    {"repelled",
        [](const BaseChange& base, const Words& words) {  // the player has beaten raiders of this name
            const BaseObject* info = base.Base.Find("PlayerInfo");
            return info && std::ranges::any_of(base.Base.Objects, [&](const BaseObject& result) {
                return result.Type == "BattleResult" && TextIn(result.Values, "outcome") != "0"
                    && TextIn(result.Values, "attackerId") != TextIn(info->Values, "playerId")
                    && TextIn(result.Values, "loser").find(words.at(1)) != std::string_view::npos;
            });
        }},
    {"armed",
        [](const BaseChange& base, const Words&) {  // the ship that the player designs has a gun
            return std::ranges::any_of(base.Base.Objects, [&](const BaseObject& design) {
                return design.DraftOf && std::ranges::any_of(design.Fitted, [&](int id) {
                    const BaseObject* part = base.Base.Find(id);
                    return part && part->Type.starts_with("WEA_");
                });
            });
        }},
    {"hurt", [](const BaseChange& base, const Words&) { return FindFleet(base, "damaged") != nullptr; }},
    {"free",
        [](const BaseChange& base, const Words& words) {  // a building of that kind is free to repair a fleet
            return std::ranges::none_of(base.Base.Objects, [&](const BaseObject& building) {
                return KindOf(base, building) == words.at(1) && !building.Work.Tag.empty()
                    && building.Work.Tag != "repairfleet";
            });
        }},
    {"mended",
        // No fleet needs a repair. A repair that has begun is enough, since the player then knows how it is done.
        [](const BaseChange& base, const Words&) {
            return base.IsBusyWith({"repairfleet"}) || !FindFleet(base, "damaged");
        }},
    {"spare",
        // There is a ship without a fleet, and a fleet at home with an empty place.
        [](const BaseChange& base, const Words&) {
            const BaseObject* nobody = base.Base.Find("EmptyHull");
            const auto isAlone = [&](const BaseObject& ship) {
                return &ship != nobody && KindOf(base, ship) == "Hull" && !ship.DraftOf && !FleetOf(base.Base, ship.Id)
                    && !IsExample(base.Base, ship.Id) && !IsBeingBuilt(base.Base, ship.Id);
            };
            const auto hasRoom = [&](const BaseObject& fleet) {
                return fleet.Type == "Fleet" && IsAtHome(fleet) && nobody
                    && std::ranges::find(fleet.Fitted, nobody->Id) != fleet.Fitted.end();
            };
            return std::ranges::any_of(base.Base.Objects, isAlone) && std::ranges::any_of(base.Base.Objects, hasRoom);
        }},
    {"busy", [](const BaseChange& base, const Words& words) { return base.IsBusyWith({words.at(1)}); }},
};

static auto FindCheck(std::string_view word) {
    return std::ranges::find(LESSON_CHECKS, word, [](const auto& row) { return row.Word; });
}

template <class Test> static void ForChecks(std::string_view condition, const Test& test) {
    for (std::string_view part : Split(condition, '&')) {
        Words words;
        for (const std::string_view word : Split(part, ' '))
            if (!word.empty()) words.push_back(word);
        if (words.empty()) continue;
        const bool isNot = words[0].starts_with('!');
        if (isNot) words[0].remove_prefix(1);
        test(words, isNot);
    }
}

std::string FindUnknownCheck(std::string_view condition) {
    std::string unknown;
    ForChecks(condition, [&](const Words& words, bool) {
        if (FindCheck(words[0]) == std::end(LESSON_CHECKS)) unknown = words[0];
    });
    return unknown;
}

bool Holds(const BaseChange& base, std::string_view condition) {
    bool holds = true;
    ForChecks(condition, [&](const Words& words, bool isNot) {
        const auto check = FindCheck(words[0]);
        holds = holds && check != std::end(LESSON_CHECKS) && check->Holds(base, words) != isNot;
    });
    return holds;
}

// ---- One lesson at a time ----

constexpr std::string_view HURT_FLEET = "HURT", CONVERSATION = "UIAssets/Templates/NUX/Common/Conversation.template";

static std::string StateKey(const std::string& id) { return "triggers." + id + ".state"; }

BaseObject* LessonRunner::System() const { return mSession.GetPlayer().Base.Find("ScriptTriggerSystem"); }

bool LessonRunner::IsDone(const std::string& id) const {
    const BaseObject* system = System();
    return !system || NumberIn(system->Values, StateKey(id)) == 1;
}

void LessonRunner::SetDone(const std::string& id) {
    BaseChange change(mSession.GetPlayer().Base, mSession.Server().GetDefinitions());
    change.Set(*System(), StateKey(id), 1);
    change.Tell('v', System()->Id, "stc", id);
    mSession.SendLines(change.Lines);
    mSession.Server().TellOtherDevices(mSession, change.Lines);
    mSession.Server().SaveSoon(mSession.GetPlayer());
}

void LessonRunner::Begin() {
    mLesson = nullptr;  // the client has just started, so it runs no lesson
    mIsAnswerDue = false;
    mOffered.clear();
    mWaiting.clear();
    mWaitTimer.Clear();
    if (mSession.Server().GetOptions().HasLessons && System()) Look();
}

bool LessonRunner::IsMomentFor(const Lesson& lesson, const BaseChange& base) const {
    return (!lesson.NeedsGate || mSession.GetMaps().SeesGate()) && Holds(base, lesson.When)
        && !mSession.GetPlayer().Social.StoryDates.contains(lesson.Unless);
}

bool LessonRunner::IsTutorial(const BaseChange& base) const {
    const std::vector<Lesson>& lessons = mSession.Server().GetLessons().Lessons();
    return mSession.Server().GetOptions().HasLessons && !lessons.empty() && !IsDone(lessons[0].Id)
        && Holds(base, lessons[0].When);
}

std::string LessonRunner::TutorialLine() {
    mIsTutorial = IsTutorial(BaseChange(mSession.GetPlayer().Base, mSession.Server().GetDefinitions()));
    if (mSession.Server().GetOptions().Unanswered == "ista") return "";
    return fmt::format("ista,{}\n", mIsTutorial ? 1 : 0);
}

// Whether the lesson must stop now and start again later, for example because the player leads a battle. Lessons about
// a part of the interface go on during battles.
static bool IsLessonBlocked(GatewaySession& session, const Lesson& lesson) {
    const auto isSeen = [&](const Fight& fight) {
        const RunningBattle* battle = session.Server().GetBattles().Find(ToText(fight.BattleId));
        return battle && battle->IsLedBy(session.GetPlayer().Id);
    };
    return (lesson.NeedsGate && !session.GetMaps().SeesGate())
        || (lesson.InterfacePart.empty() && std::ranges::any_of(session.GetPlayer().Base.Fights, isSeen));
}

void LessonRunner::Look() {
    constexpr double EACH = 0.25;  // seconds between two checks
    mLook.Set(EACH, [this] { Look(); });
    const BaseChange base(mSession.GetPlayer().Base, mSession.Server().GetDefinitions());
    if (mIsTutorial && !IsTutorial(base)) mSession.SendLines(TutorialLine());
    // Drops a lesson that the player hasn't seen yet if it is no longer needed.
    if (mLesson && mIsAnswerDue && !mIsOpen && !mLesson->IsBegunByClient
        && (IsDone(mLesson->Id) || !IsMomentFor(*mLesson, base)))
        End();
    const bool isLessonBlocked = mLesson && IsLessonBlocked(mSession, *mLesson);
    if (isLessonBlocked && mIsAnswerDue) End();
    if (mLesson) {
        if (!mWaiting.empty() || mIsAnswerDue) return;
        if (Holds(base, mLesson->Steps[mStep].Until)) {
            ++mStep;
            BeginStep();
        } else if (isLessonBlocked || !IsMomentFor(*mLesson, base)) End();
        return;
    }
    std::erase_if(mOffered, [&](const Lesson* offered) {
        if (IsDone(offered->Id) || IsMomentFor(*offered, base)) return false;
        mSession.SendLines(fmt::format("i,{},triggers.{}.state,1\n", System()->Id, offered->Id));
        return true;
    });
    for (const Lesson& lesson : mSession.Server().GetLessons().Lessons())
        if (std::ranges::find(mOffered, &lesson) == mOffered.end() && !IsDone(lesson.Id) && IsMomentFor(lesson, base)
            && !IsLessonBlocked(mSession, lesson) && Clock::Seconds() >= mSpokenAt + lesson.MinPause) {
            if (!lesson.IsBegunByClient) return Start(lesson);
            mOffered.push_back(&lesson);
            mSession.SendLines(fmt::format("i,{},triggers.{}.state,0\n", System()->Id, lesson.Id));
        }
}

void LessonRunner::Start(const Lesson& lesson) {
    mLesson = &lesson;
    mStep = 0;
    mIsAnswerDue = mIsOpen = false;
    const std::string active = fmt::format("i,{0},triggers.{1}.state,0\ns,{0},activeId,{1}\n", System()->Id, lesson.Id);
    mSession.SendLines((lesson.IsBegunByClient ? active : "") + fmt::format("nsc,L{}\n", ++mLessonNumber));
    Say("setTriggerCancelId", lesson.Id);
    Say("setCanBePaused", "true");
    // These values are set before the dialog opens, since the dialog doesn't notice new keys later.
    for (const char* side : {"left", "right"})
        for (const char* key : {"person", "text", "mood"})
            Say("setContextString", fmt::format("dialog.tut.{}.{}", side, key),
                key == std::string_view("text") ? " " : "");
    Say("setContextInt", "dialog.tut.enableBtn", 0);
    Say("setContextInt", "dialog.tut.isSmall", 0);
    if (!lesson.InterfacePart.empty()) Say("waitForScriptObjectActive", lesson.InterfacePart, "true");
    // Waits until no dialog is open, unless the client has requested this lesson for the open dialog.
    else if (!lesson.IsBegunByClient) Say("waitForQuiet");
    // `active` lets the player skip the lesson, so it is only sent when the first text can be shown.
    if (!lesson.IsBegunByClient) SayLine(active);
    BeginStep();
}

void LessonRunner::End() {
    if (!mLesson) return;
    mSession.SendLines(fmt::format("rasc,L{}\ns,{},activeId,\n", mLessonNumber, System()->Id));
    if (mIsOpen) mSpokenAt = Clock::Seconds();
    mLesson = nullptr;
    mIsAnswerDue = false;
    mWaiting.clear();
    mWaitTimer.Clear();
}

void LessonRunner::Finish() {
    const std::string id = mLesson->Id;
    End();
    SetDone(id);
}

// Steps whose task the player has done already are left out.
void LessonRunner::BeginStep() {
    const BaseChange base(mSession.GetPlayer().Base, mSession.Server().GetDefinitions());
    const std::vector<Lesson::Step>& steps = mLesson->Steps;
    const auto isDone = [&](const Lesson::Step& step) { return !step.Until.empty() && Holds(base, step.Until); };
    while (mStep < steps.size() && isDone(steps[mStep])) ++mStep;
    if (mStep == steps.size()) return Finish();
    const Lesson::Step& step = steps[mStep];
    static constexpr std::pair<std::string_view, int> VOICES[] = {
        {"sybil", 1}, {"burr", 7}, {"larus", 9}, {"algol", 10}, {"rhea", 11}};
    const auto* voice = std::ranges::find(
        VOICES, std::string_view(step.Person), &std::pair<std::string_view, int>::first);
    const bool isTask = !step.Until.empty();
    Say("setContextInt", "dialog.tut.isSmall", isTask ? 1 : 0);
    // A step that lasts until the end of a battle is hidden after a few seconds, since its text would cover ships.
    Say("setContextInt", "dialog.tut.isBrief", step.Until == "!fighting" ? 1 : 0);
    Say("setContextString", "dialog.tut.where", step.Where);
    const BaseObject *hurt = FindFleet(base, "damaged"), *ready = FindFleet(base, "ready");
    if (hurt) Say("setContextString", "dialog.tut.hurt", TextIn(hurt->Values, "name"));
    if (const BaseObject* fleet = ready ? ready : base.Base.Find("Fleet"))
        Say("setContextString", "dialog.tut.fleet", TextIn(fleet->Values, "name"));
    if (mStep > 0 && steps[mStep - 1].Side != step.Side)
        for (const char* key : {"person", "text"})
            Say("setContextString", fmt::format("dialog.tut.{}.{}", steps[mStep - 1].Side, key),
                key == std::string_view("text") ? " " : "");
    const std::string side = "dialog.tut." + step.Side;
    Say("setContextInt", side + ".character", voice != std::end(VOICES) ? voice->second : -1);
    Say("setContextString", side + ".mood", step.Mood);
    Say("setContextString", side + ".person", step.Person);
    Say("setContextString", side + ".text", "[/s." + step.Text + "]");
    if (!mIsOpen) {
        Say("loadDialogNoContext", "conversation", CONVERSATION);
        Say("loadSkipButton");
    }
    std::string point = step.Point;
    const size_t tab = point.find(HURT_FLEET);
    if (hurt && tab != point.npos) point.replace(tab, HURT_FLEET.size(), ToText(hurt->Id));
    Say("pointArrowAt", point, step.Way, "false");
    if (isTask) return;  // `Look` checks regularly whether the task is done
    Say("setContextInt", "dialog.tut.enableBtn", 1);
    Say("waitForInputOn", "conversation");
    Say("setContextInt", "dialog.tut.enableBtn", 0);
}

// ---- What goes to the client and comes back ----

template <class... Values> void LessonRunner::Say(Listed order, const Values&... values) {
    std::string arguments;
    ((arguments += arguments.empty() ? "`" : ",`", AppendText(arguments, values)), ...);
    mWaiting.push_back({order, arguments});
    if (!mIsAnswerDue) SendNext();
}

void LessonRunner::SayLine(const std::string& lines) {
    mWaiting.push_back({{}, lines});
    if (!mIsAnswerDue) SendNext();
}

void LessonRunner::SendNext() {
    while (!mWaiting.empty() && !mIsAnswerDue) {
        const Command command = std::move(mWaiting.front());
        mWaiting.pop_front();
        if (command.Order.Command.empty()) {
            mSession.SendLines(command.Arguments);
            continue;
        }
        mSession.SendLines(fmt::format("crs,L{},{},{},{},{},{}\n", mLessonNumber, ++mCommandNumber, mLesson->Id, mStep,
            command.Order.Command, command.Arguments));
        mIsAnswerDue = command.Order.IsAnswered;
        mIsOpening = command.Order.Command == "loadDialogNoContext";
        if (command.Order.Seconds > 0)
            mWaitTimer.Set(command.Order.Seconds, [this, name = std::string(command.Order.Command)] {
                mSession.Log("the client doesn't answer " + name);
                End();
            });
    }
}

void LessonRunner::Answer(std::string_view response) {
    int number = 0;
    // The answer may belong to an earlier lesson.
    if (!mLesson || !mIsAnswerDue || !FromText(response, number) || number != mCommandNumber) return;
    mIsAnswerDue = false;
    mIsOpen |= mIsOpening;  // if the command was to open the dialog, this answer means that it is open
    mWaitTimer.Clear();
    SendNext();
}

bool LessonRunner::Take(const Words& words) {
    if (words[0] == "getskip") {
        mSession.SendLines(fmt::format("v,-1,getskip,{}\n", mLesson ? 0 : -1));
        return true;
    }
    if (words[0] == "skp") return mLesson ? Finish() : void(), true;
    if (words[0] != "c" || words.size() != 3) return false;
    const Words order = Split(words[2], ',');
    if (words[1] == fmt::format("L{}", mLessonNumber)) {
        if (order.size() > 1 && (order[0] == "r" || order[0] == "ret")) Answer(order[1]);
        return true;
    }
    if (!System() || words[1] != ToText(System()->Id) || order.size() < 2) return words[1].starts_with('L');
    if (order[0] == "c" && mLesson && mLesson->Id == order[1]) Finish();
    if (order[0] == "prt") SetDone(std::string(order[1]));
    // The client requests a lesson. It replaces a lesson that hasn't been shown yet, which comes again later.
    if (order[0] == "t" && (!mLesson || (!mIsOpen && !mLesson->IsBegunByClient)))
        for (const Lesson& lesson : mSession.Server().GetLessons().Lessons())
            if (lesson.Id == order[1] && !IsDone(lesson.Id)) {
                End();
                return Start(lesson), true;
            }
    return true;
}

}  // namespace qd::server
