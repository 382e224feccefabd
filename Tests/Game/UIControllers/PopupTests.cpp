#include "Game/Controllers/PendingOrder.h"
#include "Game/Doors/Hud.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/RootView.h"
#include "Game/Doors/Session.h"
#include "Game/Doors/SystemMessage.h"
#include "Game/UIControllers/System/LoadingScreen.h"
#include "Game/UIControllers/System/UserFacingErrorMessage.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Button/SimpleButton.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/WidgetDepths.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/Pictures.h"
#include <gtest/gtest.h>

namespace qd {

// Tests popups with the game's own templates, by taps.
struct PopupTest : testing::Test {
    struct Asker : Disposable {
        void OnAnswer(std::string_view button) { Heard += "<" + std::string(button) + ">"; }

        void Quit() { Heard += "quits"; }

        void AskToQuit() { Heard += "asks"; }

        std::string Heard;
    };

    PopupTest() {
        UserFacingErrorMessage::RecreateSingleton();
        Context::Root().SetItem("s.ok", "Ok");
        Context::Root().SetItem("s.yes", "Yes");
        Context::Root().SetItem("s.no", "No");
        Context::Root().SetItem("s.contextbutton_cancel", "Cancel");
        doors::Session::DelayedGameQuit.Set<&Asker::Quit>(Heard.Get());
        doors::Session::SpawnQuitGamePopup.Set<&Asker::AskToQuit>(Heard.Get());
    }

    ~PopupTest() override { UserFacingErrorMessage::Inst().RemoveAllMessages(); }

    void Frames(int count = 6) { Dialogs.Frames(count); }

    Ref<PopupCall> Callback() { return PopupCall::Make<&Asker::OnAnswer>(Heard.Get()); }

    void Press(std::string_view id) {
        for (SimpleButton* button : Stage.Root->GetAllInSubtree<SimpleButton>())
            if (button->Object().Name() == id) {
                const Vector3 place = button->Object().Position();
                Stage.Tap(Vector2(place));
                return Frames(2);
            }
        ADD_FAILURE() << "there is no button " << id;
    }

    DialogStage Dialogs{1024, 768, DialogStage::Texts::NONE};
    CapturedLog& Log = Dialogs.Log;
    InterfaceStage& Stage = Dialogs.Stage;
    Ref<Asker> Heard = New<Asker>();
};

TEST_F(PopupTest, CallsBackOnceHoweverItCloses) {
    const PopupMessage question{.Tag = "q",
        .Title = "Scrap",
        .Message = "Really?",
        .Buttons = {popups::YES, popups::NO},
        .Callback = Callback()};
    const auto add = [&](auto change) {
        PopupMessage message = question;
        change(message);
        Heard->Heard.clear();
        EXPECT_TRUE(doors::Popups::Add(message));
        Frames();
    };
    add([](auto&) {});
    Press("yes");
    EXPECT_EQ(Heard->Heard, "<yes>");
    EXPECT_FALSE(UIManager::Inst().IsFullScreenDialogOpen());

    add([](auto& message) { message.CanCloseOnButtonInput = false; });
    Press("no");
    Press("no");
    EXPECT_EQ(Heard->Heard, "<no><no>");
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Frames();
    EXPECT_EQ(Heard->Heard, "<no><no><>") << "a popup that is closed must report that there is no answer";

    add([](auto& message) { message.Dismissable = true, message.BackButtonCallback = "no"; });
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    Frames();
    EXPECT_EQ(Heard->Heard, "<no>");

    add([](auto&) {});
    EXPECT_FALSE(doors::Popups::Add(question)) << "a question that is already open must not be added again";
    EXPECT_EQ(Heard->Heard, "<>");
    Press("yes");

    add([](auto& message) { message.Buttons.clear(), message.Dismissable = true, message.QuitGameOnClose = true; });
    UIManager::Inst().CloseCurrentVisibleFullscreenDialog();
    Frames();
    EXPECT_EQ(Heard->Heard, "quits<>");
}

// An order ends when it is answered or refused, or after some time without an answer. Then the next one can be sent.
// Only the missing answer is reported to the player.
TEST_F(PopupTest, AnOrderEndsWithItsAnswerOrAfterATime) {
    doors::RootView::BaseComms.Clear();  // without a server, there is no acknowledgement to wait for
    const Ref<PendingOrder> order = New<PendingOrder>();
    const auto begin = [&] { return order->Begin("30", Call::Make<&Asker::AskToQuit>(Heard.Get())); };
    const auto wait = [&](double seconds) {
        for (double passed = 0; passed < seconds; passed += 0.5) {
            Stage.Time.Advance(0.5);
            TimeManager::Update();
            Scheduler::Inst().Update();
            Frames(1);
        }
    };
    EXPECT_TRUE(begin());
    EXPECT_FALSE(begin()) << "a second tap must not begin the order again";
    order->End();
    EXPECT_TRUE(begin());
    doors::RootView::OnActionDenied.Raise("31", "busy");
    EXPECT_TRUE(order->IsWaiting()) << "an order must go on if another one is refused";
    doors::RootView::OnActionDenied.Raise("30", "busy");
    EXPECT_TRUE(begin());
    wait(PendingOrder::TIMEOUT - 1);
    EXPECT_TRUE(order->IsWaiting());
    EXPECT_FALSE(UIManager::Inst().IsFullScreenDialogOpen());
    wait(2);
    EXPECT_TRUE(UIManager::Inst().IsFullScreenDialogOpen())
        << "a message must tell the player that there was no answer";
    EXPECT_EQ(Heard->Heard, "asksasksasks");
    order->End();  // the answer comes late
    EXPECT_EQ(Heard->Heard, "asksasksasks");
    EXPECT_TRUE(begin());
}

TEST_F(PopupTest, BackAndEnterKeysPressTheExpectedButtons) {
    const ButtonSetup later{"Later", "later"}, scrap{"Scrap", "yes", ButtonType::Red};

    const struct {
        const char* Name;
        std::vector<ButtonSetup> Buttons;
        const char *Back, *Enter, *Beside;
    } ROWS[] = {{"a message", {popups::OK}, "<ok>", "<ok>", "<ok>"},
        {"a question", {popups::YES, popups::NO}, "<no>", "<yes>", ""},
        {"a question before something is destroyed", {scrap, popups::CANCEL}, "<cancel>", "", ""},
        {"a choice", {popups::YES, later}, "", "<yes>", ""}};

    for (const auto& row : ROWS) {
        const auto isHeardAfter = [&](auto act) {
            Heard->Heard.clear();
            doors::Popups::Add({.Tag = "keys",
                .Title = "Scrap",
                .Message = "Really?",
                .Buttons = row.Buttons,
                .Callback = Callback()});
            Frames(60);
            act();
            Frames();
            const std::string heard = Heard->Heard;
            UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
            Frames();
            return heard;
        };
        EXPECT_EQ(isHeardAfter([] { UIManager::Inst().CloseCurrentVisibleFullscreenDialog(); }), row.Back) << row.Name;
        EXPECT_EQ(isHeardAfter([] { UIManager::Inst().ProcessInput(ACTION_TYPE::AcceptDialog); }), row.Enter)
            << row.Name;
        EXPECT_EQ(isHeardAfter([&] { Stage.Tap({-480, 340}); }), row.Beside) << row.Name;
        const auto beginOnIt = [&] {
            Stage.Drag({0, 0}, {-480, 340});
            Stage.Release({-480, 340});
        };
        EXPECT_EQ(isHeardAfter(beginOnIt), "") << row.Name;
    }
}

// A popup shows the person to whom it belongs, who mustn't smile if something can be lost. The highlighted button must
// be on the right.
TEST_F(PopupTest, ShowsTheRightPersonAndOrderOfButtons) {
    Context::Root().SetItem("dialog.speakers.retreat.person", "larus");
    const ButtonSetup stay{"Stay", "no"}, leave{"Leave", "yes", ButtonType::Red};
    const struct {
        const char* Tag;
        std::vector<ButtonSetup> Buttons;
        const char *Face, *Order;
    } ROWS[] = {{"retreat", {stay, leave}, "characters/larus/strong.png", "yes no "},
        {"rename", {popups::YES, popups::CANCEL}, "characters/sybil/portrait.png", "cancel yes "}};
    for (const auto& row : ROWS) {
        doors::Popups::Add({.Tag = row.Tag, .Title = "Title", .Message = "Message", .Buttons = row.Buttons});
        Frames(10);
        std::string face, order;
        for (const auto* picture : Stage.Root->GetAllInSubtree<UITextureComponent>())
            if (picture->Object().Name() == "Person") face = picture->ImagePath + "/" + picture->ImageName;
        for (const SimpleButton* button : Stage.Root->GetAllInSubtree<SimpleButton>())
            if (button->Object().Name() != "Leave") order += button->Object().Name() + " ";
        EXPECT_EQ(face, row.Face) << row.Tag;
        EXPECT_EQ(order, row.Order) << row.Tag;
        UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
        Frames();
    }
}

TEST_F(PopupTest, LeavesNoObjectsInMemory) {
    const auto openAndClose = [&](int times) {
        for (int i = 0; i < times; ++i) {
            doors::Popups::Add({.Tag = "again",
                .Title = "Again",
                .Message = "and again",
                .Buttons = {popups::YES, popups::NO},
                .Callback = Callback()});
            Frames(3);
            EXPECT_TRUE(UIManager::Inst().IsFullScreenDialogOpen());
            UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
            Frames(3);
        }
        EndFrame();
    };
    openAndClose(3);
    const std::string before = ListLiveObjects();
    openAndClose(100);
    EXPECT_EQ(ListLiveObjects(), before);
}

TEST_F(PopupTest, LongTextsFit) {
    std::string text;
    for (int i = 0; i < 12; ++i) text += "All ships of this fleet, their crews and their cargo will be lost for good. ";
    doors::Popups::Add({.Tag = "long",
        .Title = "Donaudampfschifffahrtsgesellschaft wirklich endgültig auflösen?",
        .Message = text,
        .Buttons = {{"Unwiderruflich auflösen", "yes", ButtonType::Red}, {"Später noch einmal fragen", "later"},
            {"Nein", "no"}}});
    Frames(30);
    Dialogs.ExpectPicture("popup");
    UIManager::Inst().CloseAll(UIManager::IncludingHUD::NO);
    Frames();
    const auto input = New<GenericInputStringPopupInitData>();
    input->TitleTextContext = "Name your fleet";
    input->BodyTextContext =
        "Other players see this name on the map and in battle reports. It may have 3 to 20 letters.";
    input->InputDefault = "The long way home";
    input->CanCancel = true;
    UIManager::Inst().QueueDialog(input);
    Frames(30);
    Dialogs.ExpectPicture("text-input");
}

TEST_F(PopupTest, ReadsItsTextsFromTheDataTree) {
    Context::Root().SetItem("dialog.messagebox.dc.title", "[/s.ok]");
    Context::Root().SetItem("dialog.messagebox.dc.message", "lost");
    Context::Root().SetItem("dialog.messagebox.dc.ok", 1);
    Context::Root().SetItem("dialog.messagebox.dc.cancel", 0);
    EXPECT_TRUE(doors::Popups::Add({.Tag = "dc", .Callback = Callback(), .ContextString = "/dialog.messagebox.dc"}));
    Frames();
    EXPECT_EQ(Stage.Root->GetAllInSubtree<SimpleButton>().size(), 1u);
    Press("ok");
    EXPECT_EQ(Heard->Heard, "<ok>");
}

TEST_F(PopupTest, LimitsTheLengthOfAnEnteredText) {
    const auto record = New<GenericInputStringPopupInitData>();
    record->CompleteCallback = Callback();
    record->MinChars = 3;
    record->MaxChars = 5;
    record->CanCancel = true;
    UIManager::Inst().QueueDialog(record);
    Frames();
    auto* input = Stage.Root->GetInSubtree<InputField>();
    ASSERT_TRUE(input);
    Stage.Tap(Vector2(input->Object().Position()));
    Stage.Type(0, "ab");
    Frames();
    Press("Confirm");
    EXPECT_EQ(Heard->Heard, "") << "a text that is too short must not be confirmed";
    Stage.Tap(Vector2(input->Object().Position()));  // the button has taken the keyboard's focus
    Stage.Type(0, "cdefg");
    Frames();
    Press("Confirm");
    EXPECT_EQ(Heard->Heard, "<abcde>");
}

TEST_F(PopupTest, SystemMessagesAreShownOneAfterAnother) {
    auto& messages = UserFacingErrorMessage::Inst();
    messages.OpenDoor();
    EXPECT_TRUE(doors::SystemMessages::Show(
        {.Text = "first", .Button = "exit", .OnButton = Call::Make<&Asker::Quit>(Heard.Get())}));
    EXPECT_FALSE(doors::SystemMessages::Show({.Text = "second", .BackKey = SystemMessage::Back::QUITS}));
    Frames();
    Press("Button");
    EXPECT_EQ(Heard->Heard, "quits");
    EXPECT_TRUE(messages.OnBackButtonPress());
    EXPECT_EQ(Heard->Heard, "quitsasks");
    doors::SystemMessages::Remove();
    EXPECT_EQ(messages.Text(), "second");
    EXPECT_TRUE(messages.OnBackButtonPress());
    EXPECT_EQ(Heard->Heard, "quitsasksquits");
    doors::SystemMessages::Remove();
    EXPECT_FALSE(messages.IsActive());
    EXPECT_FALSE(messages.OnBackButtonPress());
}

TEST_F(PopupTest, TheLoadingScreenStaysForScriptsAndTimesOut) {
    const Template* screen = Template::Find("UIAssets/System/LoadingScreen");
    ASSERT_TRUE(screen);
    auto& loading = *AddChild(*Stage.Root, *screen).Get<LoadingScreen>();
    for (const float steps : {1.0f, 0.5f, -2.0f}) doors::Hud::ItemFinishedLoading(steps);
    Frames(1);
    EXPECT_FLOAT_EQ(loading.LoadedPart(), 1.5f / 14);
    loading.LockToScriptControl(true);
    loading.Disable();
    EXPECT_TRUE(loading.IsActive());
    loading.LockToScriptControl(false);
    EXPECT_FALSE(loading.IsActive());
    loading.Enable(ViewType::Base);
    const auto wait = [&](int seconds) {
        for (int i = 0; i < seconds; ++i) {
            Stage.Time.Advance(1);
            TimeManager::Update();
            Stage.Scene.RunFrame();
        }
    };
    wait(58);
    EXPECT_TRUE(loading.IsActive());
    wait(3);
    EXPECT_FALSE(loading.IsActive());
    EXPECT_NE(Log.Reports().find("ERROR.LoadingScreen.Timeout"), std::string::npos);
}

}  // namespace qd
