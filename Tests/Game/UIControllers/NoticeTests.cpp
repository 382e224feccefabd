#include "Game/Doors/Hud.h"
#include "Game/UIControllers/Notices/NotificationDisplayController.h"
#include "Game/UIControllers/Notices/NotificationItem.h"
#include "Platform/Widgets/MisclickGuard.h"
#include "Platform/Widgets/TextureWidget.h"
#include "Tests/Support/DialogStage.h"
#include <random>

namespace qd {
namespace {

// Uses the game's real queue of notices, and the real bar that shows them.
struct Notices : testing::Test, DialogStage {
    Notices() : DialogStage(1280, 800) { Queue->SetGameMode(ViewType::Base); }

    ~Notices() override { Queue->Dispose(); }

    void OpenBar() {
        UIManager::Inst().QueueDialog("NotificationHUD",
            "GameAssets/UI/Desktop/Notifications/NotificationPanel.template", DialogLoadCall::EmptyCall(), 100, 0);
        Frames();
    }

    void Wait(double seconds) {  // uses short frames, so that every animation is complete
        for (; seconds > 0; seconds -= 0.05) {
            Stage.Time.Advance(0.05);
            TimeManager::Update();
            DataManager::Inst().Update();
            Workers::Finish();
            Stage.Frame(0);
        }
        TimeManager::Update();  // no time passes in the other frames
    }

    // Returns the visible messages from top to bottom.
    std::string Rows() {
        std::vector<NotificationItem*> rows = Stage.Root->GetAllInSubtree<NotificationItem>();
        std::erase_if(rows, [](const NotificationItem* row) { return row->Object().IsBeingDestroyed(); });
        std::ranges::sort(
            rows, std::greater(), [](const NotificationItem* row) { return row->Object().LocalPosition().y; });
        std::string text;
        for (const NotificationItem* row : rows)
            text += (text.empty() ? "" : " ") + row->HudNotification()->Notice().Message;
        return text;
    }

    NotificationItem& Row(std::string_view message) {
        for (NotificationItem* row : Stage.Root->GetAllInSubtree<NotificationItem>())
            if (row->HudNotification()->Notice().Message == message && !row->Object().IsBeingDestroyed()) return *row;
        throw std::runtime_error("There is no row " + std::string(message));
    }

    const Ref<HUDNotificationManager> Queue = New<HUDNotificationManager>();
};

struct Counter : ZelObject {
    void Count() { ++Clicks; }

    int Clicks = 0;
};

TEST_F(Notices, WaitForTheBarAndMoveUpWhenOthersEnd) {
    for (const char* message : {"a", "b", "c", "d", "e"})
        Queue->AddNotification({.NoteType = "Ship", .Message = message, .AutoDismiss = false});
    EXPECT_EQ(Rows(), "");
    OpenBar();
    EXPECT_EQ(Rows(), "a b c");
    EXPECT_NE(MisclickGuard::NameOf(&Row("a").Object()), MisclickGuard::NameOf(&Row("b").Object()))
        << "the two notices must have different names, so that a press counts for one only";
    EXPECT_TRUE(InterfaceStage::FindText("+2"));
    Press("Others");
    Wait(0.5);
    EXPECT_EQ(Rows(), "d e a") << "the notices that had no place must come first";
    Press("Others");
    Wait(0.5);
    Queue->AddNotification({.NoteType = "Battle", .Message = "first", .Priority = 0, .AutoDismiss = false});
    Wait(0.5);
    EXPECT_EQ(Rows(), "first a b");
    EXPECT_FLOAT_EQ(Row("a").Object().LocalPosition().y, -166);
    Row("a").HudNotification()->End();
    Wait(0.5);
    EXPECT_EQ(Rows(), "first b c");
    EXPECT_FALSE(Queue->AddNotification({.NoteType = "Ship", .Message = "b"}))
        << "a notice that is already shown must not be added again";
}

TEST_F(Notices, EachNoticeIsOnOneOfThePages) {
    OpenBar();
    for (const char* message : {"a", "b", "c", "news"})
        Queue->AddNotification(
            {.NoteType = "Ship", .Message = message, .AutoDismiss = std::string_view(message) == "news"});
    for (const char* page : {"a b news", "c a b", "a b news"}) {
        Wait(0.5);
        EXPECT_EQ(Rows(), page);
        Press("Others");
    }
}

TEST_F(Notices, EndAfterATimeOrATap) {
    OpenBar();
    const auto clicks = New<Counter>();
    const auto tell = [&](std::string_view message, bool goesAfterClick, bool autoDismiss) {
        Queue->AddNotification({.NoteType = "Ship",
            .Message = std::string(message),
            .OnClick = Call::Make<&Counter::Count>(clicks.Get()),
            .DismissAfterInteraction = goesAfterClick,
            .AutoDismiss = autoDismiss});
        Frames();
    };
    const auto tap = [&](std::string_view message) {
        const Rect place = Row(message).Object().Get<InterfaceElement>()->WorldRect();
        Stage.Tap(place.Min() + place.Size() * 0.5f);
    };
    tell("short", true, true);
    Wait(5.8);
    EXPECT_EQ(Rows(), "short");
    Wait(2.6);
    EXPECT_EQ(Rows(), "");

    tell("news", true, false);
    tap("news");
    EXPECT_EQ(Rows(), "news") << "a tap must be ignored while the notice has just appeared";
    Wait(0.6);
    tap("news");
    Wait(0.4);
    EXPECT_EQ(Rows(), "");
    EXPECT_EQ(clicks->Clicks, 1);

    tell("stays", false, true);
    Wait(0.6);
    tap("stays");
    EXPECT_EQ(clicks->Clicks, 2);
    Wait(10);
    EXPECT_EQ(Rows(), "stays") << "a notice that was read must stay";
}

static bool IsOnTheWay() { return true; }

// While a dialog or the loading screen covers notices, the player can't read them. They must be shown again in the next
// view.
TEST_F(Notices, AreShownAgainUntilThePlayerCouldReadThem) {
    OpenBar();
    auto& bar = *Stage.Root->GetInSubtree<NotificationDisplayController>();
    for (const bool isInDialog : {true, false}) {
        Queue->SetGameMode(ViewType::Base);
        Queue->AddNotification({.NoteType = "Ship", .Message = "news"});
        Frames();
        if (isInDialog) bar.Hide();
        else doors::Hud::IsLoadingScreenActive.SetFunction<&IsOnTheWay>();
        Wait(9);
        Queue->SetGameMode(ViewType::Planet);
        if (isInDialog) bar.Show();
        doors::Hud::IsLoadingScreenActive.Clear();
        Wait(4);
        EXPECT_EQ(Rows(), "news") << isInDialog;
        Queue->SetGameMode(ViewType::Base);
        EXPECT_EQ(Rows(), "") << "a notice that the player could read must not be shown again";
    }
    Queue->AddNotification({.NoteType = "AllianceHelp", .Message = "help"});
    Frames();
    bar.Hide();
    Wait(3);
    Queue->SetGameMode(ViewType::Planet);
    bar.Show();
    Wait(1);
    EXPECT_EQ(Rows(), "help") << "a notice with a short duration must be shown again, too";
}

TEST_F(Notices, AreShownAlsoWithoutTheirOwnTemplate) {
    OpenBar();
    Queue->AddNotification(
        {.NoteType = "Ship", .Message = "plain", .AutoDismiss = false, .Template = "GameAssets/UI/NoSuchRow.template"});
    Frames();
    EXPECT_EQ(Rows(), "plain");
}

// Each notice has its own place in the data tree, even if it is shown again. When the notices have gone, none of these
// places may remain.
TEST_F(Notices, ShowThePictureOfThePersonTheyConcern) {
    Fill(R"({"people.1002.icon": "characters/sybil/face.png"})");
    OpenBar();
    const auto letter = Queue->AddNotification(
        {.NoteType = "Message", .Message = "letter", .GameModes = "Base", .AutoDismiss = false, .Person = "1002"});
    const auto stranger = Queue->AddNotification({.NoteType = "Message", .Message = "stranger", .Person = "1999"});
    Queue->AddNotification({.NoteType = "Ship", .Message = "ship", .AutoDismiss = false});
    constexpr int EMPTY = 8;  // pixels; the width of the picture that is used if there is none
    const auto shows = [&](std::string_view message, std::string_view part) {
        const SceneObject* found = nullptr;
        Row(message).Object().VisitSubtree(Inactive::SKIP, [&](SceneObject& object) {
            auto* picture = object.Get<TextureWidget>();
            if (object.Name() == part && picture && picture->IsEnabled() && picture->GetTexture()
                && picture->GetTexture()->Width() > EMPTY)
                found = &object;
            return found != nullptr;
        });
        return found != nullptr;
    };
    Wait(0.5);
    SavePicture("notices");
    EXPECT_TRUE(shows("letter", "Known"));
    EXPECT_TRUE(shows("stranger", "Unknown"));
    EXPECT_FALSE(shows("stranger", "Known"));
    EXPECT_FALSE(shows("ship", "Unknown"));
    Queue->SetGameMode(ViewType::Sector);
    Queue->SetGameMode(ViewType::Base);
    Wait(0.5);
    EXPECT_TRUE(shows("letter", "Known"));
    for (const auto& item : {letter, stranger}) item->End();
    Wait(0.5);
    for (const std::string_view row : Context::Root().Get("dialog.notificationItem")->Keys())
        ADD_FAILURE() << row << " was left in the data tree";
}

// In each language, the text must fit with a name of ten letters.
TEST_F(Notices, TextsWithANameOfTenLettersFit) {
    OpenBar();
    const Context& texts = *Context::Root().Exists("s");
    for (const std::string_view key : texts.Keys()) {
        const bool isUpper = key.ends_with("_upper"), isLower = key.ends_with("_lower");
        if (!key.starts_with("notification_") || (!isUpper && !isLower && !key.starts_with("notification_friendship")))
            continue;
        std::string text = texts.GetValueOrElse(std::string(key), "");
        for (size_t at = text.find('['); at != text.npos; at = text.find('['))
            text.replace(at, text.find(']', at) + 1 - at, "Mina Tolla");
        const auto notice = Queue->AddNotification({.NoteType = "Ship",
            .Message = isUpper ? text : "Ship",
            .MessageTarget = isUpper ? "" : text,
            .AutoDismiss = false});
        Frames();
        for (Label* label : Row(notice->Notice().Message).Object().GetAllInSubtree<Label>())
            EXPECT_FALSE(label->IsCut()) << key << " is cut: " << text;
        notice->End();
        Frames();
    }
}

// Adds and removes notices at random. In the end, the first notices by their order must be visible: three of them, or
// two on maps. Each may be closed only once. If all visible notices wait for the player, the last one must make room
// for a short one.
TEST_F(Notices, ShowTheFirstNoticesInOrderAfterRandomChanges) {
    struct Listener : ZelObject {
        HUDNotificationManager& Queue;
        std::mt19937& Random;
        std::map<int, int> Closed;

        Listener(HUDNotificationManager& queue, std::mt19937& random) : Queue(queue), Random(random) {}

        void OnClosed(HUDNotificationItem& item) {
            ++Closed[item.ID()];
            if (Random() % 4 == 0) HUDNotificationManager::EndNotices("Type" + ToText(static_cast<int>(Random() % 3)));
            if (Random() % 4 == 0) Add(static_cast<int>(Random() % 3));
        }

        void Add(int type) {
            static constexpr const char* MODES[] = {"Base", "Base,Planet,Sector", "Sector"};
            const auto item = Queue.AddNotification({.NoteType = "Type" + ToText(type),
                .Message = ToText(static_cast<int>(Random() % 1000)),
                .Priority = static_cast<int>(Random() % 4),
                .GameModes = MODES[Random() % 3],
                .DismissAfterInteraction = Random() % 2 == 0,
                .AutoDismiss = Random() % 2 == 0,
                .Template = Random() % 5 == 0 ? "GameAssets/UI/NoSuchRow.template" : ""});
            if (!item) return;
            Items.push_back(item);
            item->OnClose.Add<&Listener::OnClosed>(this);
        }

        std::vector<Ref<HUDNotificationItem>> Items;
    };

    for (unsigned seed = 0; seed < 6; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto listener = New<Listener>(*Queue, random);
        ViewType view = ViewType::Base;
        Queue->SetGameMode(view);
        for (int step = 0; step < 120; ++step) {
            if (step == 20 && seed == 0) OpenBar();
            switch (random() % 6) {
                case 0:
                case 1:
                case 2: listener->Add(static_cast<int>(random() % 3)); break;
                case 3: Wait(static_cast<double>(random() % 4)); break;
                case 4:
                    if (!listener->Items.empty()) listener->Items[random() % listener->Items.size()]->End();
                    break;
                default: Queue->SetGameMode(view = random() % 2 == 0 ? ViewType::Base : ViewType::Sector);
            }
        }
        Wait(0.5);
        std::vector<Ref<HUDNotificationItem>> expected;
        for (const auto& item : listener->Items) {
            const int closed = listener->Closed[item->ID()];
            EXPECT_LE(closed, 1);
            if (closed == 0 && item->IsValidGameMode(view)) expected.push_back(item);
        }
        std::ranges::sort(
            expected, {}, [](const auto& item) { return std::pair(item->Notice().Priority, item->ID()); });
        const auto goes = [](const auto& item) { return item->Notice().AutoDismiss; };
        const size_t rows = view == ViewType::Base ? HUDNotificationManager::SLOTS
                                                   : HUDNotificationManager::SLOTS_ON_MAPS;
        const auto passing = expected.size() > rows ? std::find_if(expected.begin() + rows, expected.end(), goes)
                                                    : expected.end();
        if (passing != expected.end() && std::none_of(expected.begin(), expected.begin() + rows, goes))
            std::iter_swap(expected.begin() + rows - 1, passing);
        if (expected.size() > rows) expected.resize(rows);
        std::string messages;
        for (const auto& item : expected) messages += (messages.empty() ? "" : " ") + item->Notice().Message;
        EXPECT_EQ(Rows(), messages);
        for (const auto& item : listener->Items) item->OnClose.RemoveAll(listener.Get());
        for (int type = 0; type < 3; ++type) HUDNotificationManager::EndNotices("Type" + ToText(type));
        Frames();
        EXPECT_EQ(Rows(), "");
    }
}

}  // namespace
}  // namespace qd
