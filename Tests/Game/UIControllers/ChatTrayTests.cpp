#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Chat.h"
#include "Game/Doors/Maps.h"
#include "Game/UIControllers/Chat/ChatColumn.h"
#include "Game/UIControllers/Chat/ChatRow.h"
#include "Game/UIControllers/Conditions/Conditions.h"
#include "Lib/Core/Data/RealtimeParameters.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/Allocations.h"
#include "Tests/Support/DialogStage.h"
#include "Tests/Support/Pictures.h"
#include <random>

namespace qd {
namespace {

bool IsAnyMap(int) { return true; }

// Shows the chat. The test takes the place of its server.
struct ChatStage {
    explicit ChatStage(int width = 1280, int height = 800) : Dialogs(width, height) {
        Config::Inst().USER_ID = "7";
        doors::Maps::IsValidMetaMapId.SetFunction<&IsAnyMap>();
        Chat = New<ChatChannels>();
        Chat->SelectTab(ChatChannelType::Alliance);
        Say("aln_5 join ok");
        Dialogs.Show("UIAssets/Chat/ChatTray");
    }

    ~ChatStage() {
        Chat->Dispose();
        Provider->Dispose();
        doors::Maps::IsValidMetaMapId.Clear();
    }

    void Say(std::string_view line) const { Social->On("chat client ")(line); }

    void Write(const std::string& player, const std::string& text, const std::string& attributes = "0:1@en@@") {
        Say("aln_5 say " + std::to_string(++Messages) + "@" + player + "@" + attributes + text);
    }

    DialogStage Dialogs;
    const Ref<GameServiceProvider> Provider = New<GameServiceProvider>();
    const Ref<BaseGatewayConnection> Comms = New<BaseGatewayConnection>(*Provider);
    const Ref<PelorixGatewayConnection> Social = New<PelorixGatewayConnection>(*Provider);
    Ref<ChatChannels> Chat;
    int Messages = 0;
};

}  // namespace

TEST(ChatTray, ShowsAllKindsOfMessages) {
    ChatStage stage;
    stage.Write("11:Oren_Vask", "Gate to Orrin is open again.");
    stage.Write("11:Oren_Vask", "Who wants to come?");
    stage.Write("1:System", "The war for Orrin begins in one hour.", "2:1@en@@");
    stage.Write("12:Juno_Marsh", "The ore field is empty. I move on to Hela.");
    stage.Write("13:Ilse_Varga", "Raiders at the gate again. Who is near?");
    stage.Write("13:Ilse_Varga", "Meet at 1204,412,87");
    stage.Write("14:Tobin_Reyk", "Two minutes away.");
    stage.Write("15:Sanna_Quill", "I can bring six frigates.", "0:1@fr@en@");
    stage.Write("16:Kael_Dorn", JsonMessages::WriteReplay("Thornback pack", "a-1"));
    stage.Say("aln_5 mjoin 17:Wren_Hollis");
    stage.Write("7:Maren_Oduya", "On my way with Vanguard.");
    stage.Write("13:Ilse_Varga", "Keep two ships at Tomber, please.", "1:1@en@@");
    doors::Chat::Write("1204,418,92");
    stage.Dialogs.Frames(30);
    stage.Dialogs.ExpectPicture("chat");

    stage.Dialogs.Press("Bottom/Pin");
    stage.Dialogs.Press("View");
    EXPECT_NE(InterfaceStage::Find("Input")->Get<InputField>()->GetValue(), "")
        << "a press beside the menu must not send the text";
    stage.Dialogs.Press("Bottom/Send");
    EXPECT_EQ(InterfaceStage::Find("Input")->Get<InputField>()->GetValue(), "");
    stage.Dialogs.Stage.Frame(1);
    stage.Dialogs.Press("Bottom/Pin");
    EXPECT_TRUE(InterfaceStage::FindText("Hello, everybody."));
    stage.Dialogs.Press("View");
    EXPECT_FALSE(InterfaceStage::FindText("Hello, everybody.")) << "a press beside the menu must close it";
    stage.Dialogs.Press("ChatHandle");
    stage.Dialogs.Frames(30);
    EXPECT_FALSE(doors::Chat::IsOpen());
    EXPECT_FALSE(InterfaceStage::Find("Tray"));
    EXPECT_FALSE(HitArea::FindAt({100, 0, 0})) << "the game behind the closed chat must receive presses again";
    stage.Say("aln_5 mleave 17:Wren_Hollis x");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.chat.alert", 0), 0)
        << "a member who leaves must not count as a new message";
    stage.Write("11:Tova_Lind", "Ahead by 25.");
    EXPECT_EQ(Context::Root().GetValueOrElse("dialog.chat.alert", 0), 1);
    stage.Write("7:Maren_Oduya", "Not enough to sleep on.");
    stage.Dialogs.Frames(2);
    EXPECT_TRUE(InterfaceStage::FindText("Ahead by 25."));
    EXPECT_FALSE(InterfaceStage::FindText("Not enough to sleep on."))
        << "the player's own message must not be announced";
    stage.Dialogs.Stage.Frame(10);
    stage.Dialogs.Frames(2);
    EXPECT_FALSE(InterfaceStage::FindText("Ahead by 25."));
}

// A pin is shown beside the name of a place. It mustn't cover any word, even if the line runs from right to left.
TEST(ChatTray, APinBesideCoordinatesCoversNoWord) {
    ChatStage stage;
    for (const char* text : {"Meet at 1204,4,8 now", "مرحبا 1204,4,8 شكرا"}) stage.Write("11:Oren_Vask", text);
    doors::Chat::Write("");
    stage.Dialogs.Frames(30);
    int pins = 0;
    for (const ChatRow* row : stage.Dialogs.Stage.Root->GetAllInSubtree<ChatRow>()) {
        const SceneObject* pin = row->Object().FindChild("Pin");
        if (!pin || !pin->IsActive()) continue;
        ++pins;
        Label& body = *row->Object().FindChild("Body")->Get<Label>();
        const int at = body.CharacterAt({pin->Get<Widget>()->WorldRect().Center(), 0});
        ASSERT_GE(at, 0);
        EXPECT_EQ(body.ProcessedText().substr(static_cast<size_t>(at), 2), "\u00A0") << body.ProcessedText();
    }
    EXPECT_EQ(pins, 2);
}

TEST(ChatTray, TypingEndsWhenItsChannelCloses) {
    const ChatStage stage;
    doors::Chat::Write("Our plan is");
    auto* input = InterfaceStage::Find("Input")->Get<InputField>();
    input->SetSelected(true);
    stage.Say("aln_5 leave x");
    EXPECT_EQ(stage.Chat->CurrentTab().Channel(), ChatChannelType::Sector);
    EXPECT_FALSE(input->IsSelected());
}

TEST(ChatTray, PrewrittenMessagesHaveTextsAndKnownConditions) {
    const DialogStage stage;
    RegisterExpressions();
    const RealtimeParameters<ChatHyperlinkContextDataParams> lines(ChatHyperlinkContextDataParams::URL);
    std::set<std::string> ids;
    const auto expectKnown = [](const NamedCondition& condition) {
        const std::string& name = condition.Name();
        EXPECT_TRUE(name.empty() || ExpressionManager::Inst().IsRegistered(name)) << name;
    };
    lines.Data()->WalkMessageArrays([&](const auto& list) {
        for (const auto& line : list) {
            EXPECT_TRUE(line.Id.size() <= 3 && ids.insert(line.Id).second) << line.Id;
            expectKnown(line.Condition);
            bool hasError = false;
            const std::string key = line.Msg.substr(0, line.Msg.find(']') + 1);
            for (const char* value : {"s0", "s1"}) Context::Scratch().SetPlainText(value, "x");
            Context::Scratch().Process(key, hasError);
            EXPECT_FALSE(hasError) << key;
        }
    });
    for (const auto& group : lines.Data()->Messages)
        for (const auto& condition : group.Data) expectKnown(condition.Condition);
    EXPECT_GT(ids.size(), 40u);
}

// The chat must always show the last 100 messages in the right order, one below the other, each below the name of its
// sender.
TEST(ChatTray, ShowsTheLast100MessagesInOrder) {
    ChatStage stage;
    doors::Chat::Write("x");
    std::mt19937 random(3);
    const auto any = [&](int count) { return static_cast<int>(random() % static_cast<unsigned>(count)); };
    auto& column = *InterfaceStage::Find("Tray")->Get<ChatColumn>();
    struct SaidLine {
        std::string Who, What;
    };
    std::vector<SaidLine> said;
    for (int frame = 0; frame < 150; ++frame) {
        for (int i = any(6); i > 0; --i) {
            const std::string name = "P" + std::to_string(any(3)), player = "1" + name.substr(1) + ":" + name;
            const std::string what = std::to_string(stage.Messages + 1)
                + std::string(static_cast<size_t>(any(200)), 'w');
            stage.Write(player, what);
            said.push_back({name, what});
            if (any(4) != 0) continue;
            said.back().What = "short " + std::to_string(stage.Messages);
            stage.Say("aln_5 say " + std::to_string(stage.Messages) + "@" + player + "@0:1@fr@en@" + said.back().What);
        }
        if (any(15) == 0) stage.Chat->SelectTab(any(2) ? ChatChannelType::Alliance : ChatChannelType::Group);
        if (any(60) == 0) stage.Say(fmt::format("aln_{} join ok", 100 + frame)), said.clear();
        stage.Dialogs.Stage.Frame();

        const auto& lines = stage.Chat->CurrentTab().Lines();
        ASSERT_EQ(column.Rows().size(), lines.size());
        float end = std::numeric_limits<float>::max();
        for (size_t i = 0; i < lines.size(); ++i) {
            const ChatRow& row = *column.Rows()[i];
            ASSERT_EQ(row.Line(), lines[i].Get());
            const float top = row.Object().LocalPosition().y;
            ASSERT_LE(top, end);
            end = top - row.Height();
        }
        if (stage.Chat->CurrentTab().Channel() != ChatChannelType::Alliance) continue;
        ASSERT_LE(lines.size(), 100u);
        std::string heading;
        const size_t count = std::min(lines.size(), said.size());
        for (size_t i = 0; i < count; ++i) {
            const SceneObject& row = column.Rows()[lines.size() - count + i]->Object();
            const SaidLine& expected = said[said.size() - count + i];
            if (const SceneObject* name = row.FindChild("Name"); name->IsActive())
                heading = name->Get<Label>()->ProcessedText();
            ASSERT_NE(heading.find("]" + expected.Who + "["), heading.npos) << heading;
            ASSERT_EQ(row.FindChild("Body")->Get<Label>()->ProcessedText(), expected.What);
        }
    }
}

TEST(ChatTray, KeepsItsPlaceWhileThePlayerReadsOlderMessages) {
    ChatStage stage;
    doors::Chat::Write("x");
    for (int i = 0; i < 150; ++i) stage.Write(std::to_string(10 + i % 7) + ":P", "line " + std::to_string(i));
    stage.Dialogs.Frames(30);
    auto& view = *InterfaceStage::Find("View")->Get<ScrollView>();
    EXPECT_NEAR(view.Position().y, 1, 0.01) << "the newest line must be visible";
    view.SetPosition({0, 0.5f});
    stage.Dialogs.Frames(2);
    const auto placeOf = [](std::string_view text) { return InterfaceStage::FindText(text)->WorldRect().Min().y; };
    const float before = placeOf("line 100");
    for (int i = 0; i < 20; ++i) stage.Write("9:P", "more " + std::to_string(i));
    stage.Dialogs.Frames(2);
    EXPECT_NEAR(placeOf("line 100"), before, 1);

    const auto countFrames = [&](float way) {
        const size_t memory = CountAllocations();
        for (int i = 0; i < 60; ++i) {
            view.MoveRelative({0, i % 20 < 10 ? way : -way});
            stage.Dialogs.Stage.Frame();
        }
        return CountAllocations() - memory;
    };
    // Compares with a movement that is too small to see, since nothing is drawn without any movement.
    EXPECT_LE(countFrames(3), countFrames(0.01f)) << "scrolling must not allocate memory";
}

}  // namespace qd
