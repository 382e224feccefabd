/*
 * Exercises references, events, stored calls and the access to fields and methods by name, using
 * small classes that imitate game content. Objects come from New and are held by Ref or watched by
 * WeakRef; EndFrame gives released objects the point at which they may end. The event tests write
 * what each listener hears into one string, so its letters show the order of handlers. The content
 * tests go from JSON through ReadFields to CopyFields and CallMethod, and compare a summary of the
 * result.
 */
#include "Platform/Base/Call.h"
#include "Platform/Base/Disposable.h"
#include "Platform/Base/Event.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Reading.h"
#include "Platform/Base/TypeInfo.h"
#include "Tests/Support/Allocations.h"
#include <functional>
#include <gtest/gtest.h>
#include <thread>

namespace qd {

// Imitates a part of a scene that content creates.
class Part : public ZelObject {
    DESCRIBED(Part, ZelObject)
    DESCRIBED_END
public:
    // Tracked below has the same switch, and its destructor expects the main thread when the
    // switch is true.
    static constexpr bool ENDS_WITH_FRAME = true;

    // Only marks the object: while references remain its memory stays valid, but those references
    // test false.
    void Destroy() { GetObjectHeader()->MarkDestroyed(); }
};

class Caption : public Part {
    DESCRIBED(Caption, Part)
    FIELD(std::string, m_Text);
    DESCRIBED_END
public:
    const std::string& Text() const { return m_Text; }

    void SetText(std::string_view text) { m_Text = text; }
};
DESCRIBE(Part)
DESCRIBE(Caption)

// ---- Events ----

struct Stage;

// Adds its letter to the text of the stage when the event is raised. It keeps a plain reference to
// the stage, so it must not be raised after the stage is gone.
struct Listener : Disposable {
    Listener(Stage& stage, char name) : mStage(stage), mName(name) {}

    void OnRaised();
    Stage& mStage;
    char mName;
};

// Owns an event and three listeners named A, B and C. A test sets what B does while it hears the
// event, then compares the letters heard in that raise and in the next one.
struct Stage {
    Stage() {
        for (char name : {'A', 'B', 'C'}) Enter(name);
    }

    // The order of entry fixes the positions that the rows below rely on: Listeners[0] is A, [1]
    // is B and [2] is C. The event doesn't keep a listener alive, so Listeners has to hold the
    // reference.
    void Enter(char name) {
        Listeners.push_back(New<Listener>(*this, name));
        OnRaised.Add<&Listener::OnRaised>(Listeners.back().Get());
    }

    // Starts with an empty text. A runtime error from a handler ends the raise and leaves a mark,
    // so "AB!" means that B threw and C was not reached.
    std::string Raise() {
        Heard.clear();
        try {
            OnRaised.Raise();
        } catch (const std::runtime_error&) {
            Heard += '!';
        }
        return Heard;
    }

    Event<> OnRaised;
    std::vector<Ref<Listener>> Listeners;
    // Runs once, the next time that B hears the event.
    std::function<void(Stage&)> WhenBHears;
    std::string Heard;
};

// The action is taken out before it runs. Otherwise an action that raises the event again would
// reach B with the same action still set and never come to an end.
void Listener::OnRaised() {
    mStage.Heard += mName;
    if (mName == 'B')
        if (auto act = std::exchange(mStage.WhenBHears, nullptr)) act(mStage);
}

// Each row acts from within B, in the middle of a raise. Now is what that raise hears in total,
// and Next is what a later raise hears, which shows the lasting effect.
TEST(Event, HandlersCanBeAddedAndRemovedDuringARaise) {
    const struct {
        const char* Name;
        std::function<void(Stage&)> Act;
        const char* Now;
        const char* Next;
    } ROWS[] = {
        {"adds many",
            [](Stage& s) {
                // Handlers added during a raise wait for the next one, so the nine new ones are
                // missing from Now.
                for (int i = 0; i < 9; ++i) s.Enter('D');
            },
            "ABC", "ABCDDDDDDDDD"},
        {"removes itself", [](Stage& s) { s.OnRaised.Remove<&Listener::OnRaised>(s.Listeners[1].Get()); }, "ABC", "AC"},
        {"removes an earlier one", [](Stage& s) { s.OnRaised.Remove<&Listener::OnRaised>(s.Listeners[0].Get()); },
            "ABC", "BC"},
        {"removes a later one and adds it again",
            [](Stage& s) {
                // Removing C takes effect at once, and adding it again counts as a new handler.
                // The running raise therefore hears "AB" and the next one "ABC".
                s.OnRaised.Remove<&Listener::OnRaised>(s.Listeners[2].Get());
                s.OnRaised.Add<&Listener::OnRaised>(s.Listeners[2].Get());
            },
            "AB", "ABC"},
        {"disposes a later one", [](Stage& s) { s.Listeners[2]->Dispose(); }, "AB", "AB"},
        {"drops all, itself too",
            [](Stage& s) {
                // This drops the references to all three, including B, whose handler is still
                // running. C is still heard in this raise, and after the end of the frame nobody
                // is left to hear the next.
                s.Listeners.clear();
                EXPECT_EQ(s.Heard, "AB");
            },
            "ABC", ""},
        {"raises again", [](Stage& s) { s.OnRaised.Raise(); }, "ABABCC", "ABC"},
        {"removes one within an inner raise",
            [](Stage& s) {
                // B acts twice here: the outer call sets a second action and raises again, and the
                // inner call removes A. The text grows as AB, then AB and C from the inner raise,
                // then C from the outer one, which gives "ABABCC".
                s.WhenBHears = [](Stage& inner) {
                    inner.OnRaised.Remove<&Listener::OnRaised>(inner.Listeners[0].Get());
                };
                s.OnRaised.Raise();
            },
            "ABABCC", "BC"},
        {"throws", [](Stage&) { throw std::runtime_error("no"); }, "AB!", "ABC"},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        Stage stage;
        stage.WhenBHears = row.Act;
        EXPECT_EQ(stage.Raise(), row.Now);
        // Released listeners may still be heard until the frame ends, so the second raise has to
        // come after it.
        EndFrame();
        EXPECT_EQ(stage.Raise(), row.Next);
    }
    // The last stage released its listeners after the last EndFrame in the loop, so one more frame
    // has to end.
    EndFrame();
}

// ---- Creating and deleting objects ----

template <bool WITH_FRAME> struct Tracked : ZelObject {
    // Chooses between objects that may end on any thread and objects that wait for EndFrame on the
    // main thread.
    static constexpr bool ENDS_WITH_FRAME = WITH_FRAME;

    explicit Tracked(std::atomic<int>& ended) : mEnded(ended) {}

    ~Tracked() override {
        // Passes on any thread if WITH_FRAME is false, since only the other kind promises a
        // thread.
        EXPECT_TRUE(!WITH_FRAME || std::this_thread::get_id() == MAIN);
        ++mEnded;
    }

    // Set along with the static variables of the program, so it holds the id of the thread that
    // starts it.
    inline static const std::thread::id MAIN = std::this_thread::get_id();
    std::atomic<int>& mEnded;
    // Read through references taken in other threads, to notice an object that has already been
    // torn down.
    std::string mText = "whole";
};

// Lets three threads race to take up an object through weak references while its last strong
// references vanish. Each round must end exactly one object, so the count goes from round to round
// + 1 and reaches 200 after all rounds.
template <bool WITH_FRAME> void EndWhileOthersTakeItUp() {
    constexpr int ROUNDS = 200;
    std::atomic<int> ended = 0;
    for (int round = 0; round < ROUNDS; ++round) {
        auto object = New<Tracked<WITH_FRAME>>(ended);
        std::vector<std::jthread> threads;
        for (int i = 0; i < 3; ++i)
            threads.emplace_back([weak = WeakRef(object.Get()), mine = object]() mutable {
                // Drops this thread's own reference, so that the weak one alone no longer keeps
                // the object alive.
                mine = nullptr;
                for (int times = 0; times < 100; ++times) {
                    // Hold gives either nothing or a reference that keeps the object whole until
                    // the end of this pass. That reference can be the last one, in which case this
                    // thread releases the object.
                    auto taken = weak.Hold();
                    EXPECT_TRUE(!taken || taken->mText == "whole");
                }
            });
        // The main thread lets go as well and then ends frames until the destructor has run. The
        // threads are joined at the end of the round, before the next object is made.
        object = nullptr;
        while (ended == round) EndFrame();
    }
    EXPECT_EQ(ended, ROUNDS);
}

TEST(Object, EndsOnceWhileOtherThreadsHoldReferences) { EndWhileOthersTakeItUp<false>(); }

TEST(Object, EndsOnTheMainThreadWhicheverThreadReleasesIt) { EndWhileOthersTakeItUp<true>(); }

// Is owned by a variable that it clears itself, so its own method goes on running after the last
// reference is gone.
struct Closing : Disposable {
    explicit Closing(Ref<Closing>& owner) : mOwner(owner) {}

    Ref<Call> Close() {
        SafeDispose(mOwner);  // releases the last reference
        mText += " closed";
        // The call refers to this object again after its count has dropped to nothing, so the
        // object must outlive the coming end of the frame.
        return Call::Make<&Closing::Dispose>(this);
    }

    Ref<Closing>& mOwner;
    std::string mText = "panel";
};

TEST(Object, CanReleaseItselfAndBeReferencedAgain) {
    Ref<Closing> panel;
    // The constructor gets the variable while it is still empty and keeps a reference to it, so
    // the variable must outlive the object.
    panel = New<Closing>(panel);
    WeakRef<Closing> weak = panel;
    Ref<Call> call = panel->Close();
    EXPECT_FALSE(panel);
    EndFrame();
    // The new call alone keeps the memory valid here. The object counts as disposed, yet its text
    // can still be read.
    EXPECT_EQ(weak->mText, "panel closed");
    EXPECT_TRUE(call->IsCallbackTargetDisposed());
    call = nullptr;
    EndFrame();
    // With the call released and the frame ended, the object is gone and the weak reference throws
    // instead of reaching it.
    EXPECT_THROW(weak->Close(), EmptyReference);
}

// Registers itself with an event and then fails, which leaves the event with a handler whose
// object was never completed.
struct Unfinished : Disposable {
    explicit Unfinished(Event<>& event) {
        event.Add<&Unfinished::Dispose>(this);
        throw std::runtime_error("no");
    }
};

TEST(Object, ConstructorsMayThrow) {
    Event<> event;
    EXPECT_THROW(New<Unfinished>(event), std::runtime_error);
    // Raising must pass over the handler of the failed object, and afterwards the event counts as
    // empty.
    event.Raise();
    EXPECT_TRUE(event.IsEmpty());
    EXPECT_THROW(Disposable(), std::logic_error);  // not created with `New`
}

// Both constructors create a Caption while New<Holding> is itself under way, one through a default
// argument and one while delegating, so creations have to nest.
struct Holding : ZelObject {
    explicit Holding(Ref<Caption> label = New<Caption>()) : mLabel(label) {}

    explicit Holding(int) : Holding(New<Caption>()) {}

    Ref<Caption> mLabel;
};

TEST(Object, ConstructorsMayCreateOtherObjects) {
    EXPECT_TRUE(New<Holding>()->mLabel);
    EXPECT_TRUE(New<Holding>(1)->mLabel);
    // The nested creations must not leave New looking as if it were still under way, which would
    // let this object be made without it.
    EXPECT_THROW(Disposable(), std::logic_error);
}

#ifndef QD_RELEASE
// The list has a line with the class name and the number of living objects. Two objects give
// "Forgotten: 2", and releasing both removes the line without waiting for the end of a frame.
TEST(Object, LiveObjectsAreListed) {
    struct Forgotten : ZelObject {};

    auto first = New<Forgotten>(), second = New<Forgotten>();
    EXPECT_NE(ListLiveObjects().find("Forgotten: 2\n"), std::string::npos) << ListLiveObjects();
    first = second = nullptr;
    EXPECT_EQ(ListLiveObjects().find("Forgotten"), std::string::npos);
}
#endif

class OnlyDeclared;

// The class is never defined, so this compiles only if copying, moving, testing and destroying an
// empty reference need no complete type.
TEST(Object, ReferencesWorkWithForwardDeclaredClasses) {
    struct Holder {
        Ref<OnlyDeclared> Held;
        WeakRef<OnlyDeclared> LooksBack;
    } holder, other = holder;

    holder = std::move(other);
    EXPECT_FALSE(holder.Held || holder.LooksBack);
    EXPECT_THROW(*holder.Held, EmptyReference);
}

TEST(Object, ReferencesToDestroyedObjectsTestFalse) {
    auto label = New<Caption>();
    WeakRef<Caption> weak = label;
    auto call = Call::Make<&Caption::SetText>(label.Get(), "called");
    label->Destroy();
    // The target is marked as destroyed, so processing the call must not set the text; the last
    // check finds it still empty.
    call->Process();
    EXPECT_FALSE(label || weak || label.Get() || weak.Get());
    EXPECT_EQ(label->Text(), "");  // the memory is still valid, and the object returns an empty text
}

// ---- Calls ----

struct IScores {
    // Has no link to ZelObject, so a call made through this interface has to find the object
    // behind it by itself.
    virtual void Load(int, Ref<Caption>) = 0;
protected:
    ~IScores() = default;
};

struct Scores : IScores, Disposable {
    void Add(int points) { mText += ToText(points); }

    void Add(std::string_view text) { mText += text; }

    void Load(int points, Ref<Caption> label) override { mText += ToText(points) + label->Text(); }

    // Releases the very call that is running it and then reads the text, which is a view into the
    // argument stored in that call.
    void Finish(std::string_view text, float, bool) {
        mOnDone = nullptr;
        mText += text;
    }

    std::string mText;
    Ref<Call> mOnDone;
};

void Reload(int) {}

// The text form is the class of the target, the method and the arguments. A question mark stands
// for the argument that is supplied only when the call is processed, an object is shown by its
// class, and a null reference leaves its place blank.
TEST(Call, TextFormNamesMethodAndArguments) {
    auto scores = New<Scores>();
    IScores* interface = scores.Get();
    // Add is overloaded, so the cast has to pick the version that takes text.
    constexpr auto ADD_TEXT = static_cast<void (Scores::*)(std::string_view)>(&Scores::Add);
    EXPECT_EQ(Call::Make<ADD_TEXT>(scores.Get(), "a long text that is kept")->TextForm(),
        "Scores:Add(a long text that is kept)");
    EXPECT_EQ(Call::Make<&Scores::Finish>(scores.Get(), "", 0.5f, true)->TextForm(), "Scores:Finish(,0.5,True)");
    EXPECT_EQ(CallWith<int>::Make<&IScores::Load>(interface, New<Caption>())->TextForm(), "Scores:Load(?,Caption)");
    EXPECT_EQ(CallWith<int>::Make<&IScores::Load>(interface, nullptr)->TextForm(), "Scores:Load(?,)");
    EXPECT_EQ(Call::Make<&Reload>(nullptr, 3)->TextForm(), "null:Reload(3)");
    EXPECT_EQ(CallWith<Value>::EmptyCall()->TextForm(), "null:DoNothing(?)");
    // A free function can do without a target, as Reload shows above, but a method can't.
    EXPECT_THROW(Call::Make<&Scores::Dispose>(nullptr), EmptyReference);
}

TEST(Call, KeepsItsArgumentsWhenItIsReleasedWhileRunning) {
    auto scores = New<Scores>();
    // Forty characters exceed what common std::string implementations store in place, so the
    // argument has memory of its own that an early release would free.
    scores->mOnDone = Call::Make<&Scores::Finish>(scores.Get(), std::string(40, 'x'), 1.0f, false);
    scores->mOnDone->Process();
    EXPECT_EQ(scores->mText, std::string(40, 'x'));
}

TEST(Event, RaisingAndProcessingCallsAllocateNothing) {
    Stage stage;
    // A hundred raises add three letters each, 300 in all, so the text never has to grow while
    // allocations are counted.
    stage.Heard.reserve(1000);
    auto label = New<Caption>();
    auto call = Call::Make<&Caption::SetText>(label.Get(), "short");
    // The listeners and the call with its argument already exist, so the count covers just the
    // raising, the processing and the end of frames.
    const size_t before = CountAllocations();
    for (int i = 0; i < 100; ++i) {
        stage.OnRaised.Raise();
        call->Process();
        EndFrame();
    }
    EXPECT_EQ(CountAllocations(), before);
}

// ---- Content ----

struct Row {
    DESCRIBED_RECORD(Row)
    FIELD(float, m_Width) = 1;
    FIELD(Ref<Caption>, m_Label);
    DESCRIBED_END
};

// Has described fields, among them a list of records that refer to objects, and a method that can
// be called by name. mText is not described, so reading fields by name can't reach it.
class Table : public Part {
    DESCRIBED(Table, Part)
    FIELD(std::vector<Row>, m_Rows);
    FIELD(int, m_Count) = 3;
    METHOD(Resize);
    DESCRIBED_END
public:
    void Resize(int count, const std::string& text) {
        m_Count = count;
        mText = text;
    }

    std::string Summary() const { return ToText(m_Rows.size()) + " rows, " + ToText(m_Count) + mText; }

    const Row& First() const { return m_Rows.at(0); }
private:
    std::string mText;
};

class WideTable : public Table {
    DESCRIBED(WideTable, Table)
    FIELD(bool, m_IsWide) = true;
    DESCRIBED_END
};
DESCRIBE_RECORD(Row)
DESCRIBE(Table)
DESCRIBE(WideTable)

TEST(TypeInfo, InvalidFieldsAreReportedWithTheirPath) {
    // Each row gives one wrong input and the single problem expected for it. The path starts at
    // the class and adds fields and list positions, counted from 0.
    const struct {
        const char* Json;
        const char* Problem;
    } ROWS[] = {
        // clang-format off
        {R"({"m_Count": "4"})", R"(WideTable.m_Count: expected a whole number, got "4")"},
        {R"({"m_Count": 18446744073709551615})", "WideTable.m_Count: expected a whole number, got 18446744073709551615"},
        {R"({"m_Cuont": 4})", "WideTable.m_Cuont: expected a field of WideTable, got 4"},
        {R"({"Resize": 4})", "WideTable.Resize: expected a field of WideTable, got 4"},
        {R"({"m_Rows": [{}, {"m_Width": null}]})", "WideTable.m_Rows[1].m_Width: expected a number, got null"},
        {R"({"m_Rows": [{"m_Label": "#table"}]})", R"(WideTable.m_Rows[0].m_Label: expected Caption, got "#table")"},
        {R"({"m_Rows": [{"m_Label": "#gone"}]})", R"(WideTable.m_Rows[0].m_Label: expected the name of an object, got "#gone")"},
        {"[1]", "WideTable: expected a record, got [1]"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        auto table = New<WideTable>();
        // Knows one name, "#table", which stands for a table. Used as a label it has the wrong
        // class, whereas "#gone" is no known name at all, and the two are reported differently.
        Reading reading{{{"#table", table}}, {}};
        EXPECT_FALSE(ReadFields(*table, Json::parse(row.Json), reading));
        EXPECT_EQ(reading.Problems, std::vector<std::string>{row.Problem});
        // A refused value leaves m_Count at its default of 3. The number of rows isn't compared,
        // since some inputs do contain rows.
        EXPECT_TRUE(table->Summary().ends_with(" rows, 3"));
    }
}

TEST(TypeInfo, CreatesFillsCopiesAndCallsByName) {
    auto make = [](std::string_view name) { return TypeInfo::FindByName(name)->Make(); };
    Ref<ZelObject> table = make("WideTable"), tableCopy = make("WideTable"), label = make("Caption"),
                   labelCopy = make("Caption");
    Reading reading{{{"#label", label}}, {}};
    EXPECT_TRUE(ReadFields(*table, Json::parse(R"({"m_Rows": [{"m_Label": "#label"}], "m_IsWide": false})"), reading));
    // The map replaces references on the way: a field that pointed to label points to labelCopy in
    // the copy.
    CopyFields(*tableCopy, *table, {{label.Get(), labelCopy}});
    auto& copy = dynamic_cast<Table&>(*tableCopy);
    EXPECT_EQ(copy.First().m_Label, labelCopy);
    // Text converts to a number only if all of it is one: "12" becomes 12, while "12 " with its
    // space is refused and leaves the table as it was.
    EXPECT_TRUE(CallMethod(copy, "Resize", std::array<Value, 2>{"12", " wide"}));
    EXPECT_FALSE(CallMethod(copy, "Resize", std::array<Value, 2>{"12 ", " wide"}));
    EXPECT_EQ(copy.Summary(), "1 rows, 12 wide");
}

}  // namespace qd
