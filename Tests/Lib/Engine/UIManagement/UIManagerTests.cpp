#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Base/Workers.h"
#include "Platform/Scene/World.h"
#include "Platform/Widgets/ClickScope.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include <filesystem>
#include <gtest/gtest.h>
#include <random>

namespace qd {

// What a dialog does in each of its hooks, by the hook's name.
static std::map<std::string, std::function<void(class StepDialog&)>> sHooks;

class StepDialog : public DialogController {
    DESCRIBED(StepDialog, DialogController)
    DESCRIBED_END
public:
    void OnGainFocus() override {
        Focused = true;
        Run("focus");
    }

    void OnLoseFocus() override {
        Focused = false;
        Run("unfocus");
    }

    void OnShow() override { Run("show"); }

    void OnClosed() { Run("closed"); }

    void Run(const std::string& hook) {
        if (const auto found = sHooks.find(hook); found != sHooks.end()) found->second(*this);
    }

    bool Focused = false;
protected:
    void OnCreated() override {
        DialogController::OnCreated();
        OnDialogClosed.Add<&StepDialog::OnClosed>(this);
        Run("created");
    }
};
DESCRIBE(StepDialog)

class StepToast : public ZelBehaviour, public IToastDialog {
    DESCRIBED(StepToast, ZelBehaviour)
    DESCRIBED_END
public:
    void SetToastTime(float) override {}

    void SetAlphaDecayRate(float) override {}

    void PlayToast(std::string_view) override {}

    bool WasSeen() const override { return true; }

    void Close() override { Object().Destroy(); }
protected:
    void OnZelDestroy() override {
        ZelBehaviour::OnZelDestroy();
        UIManager::Inst().OnToastClose(*this);
    }
};
DESCRIBE(StepToast)

struct ShopInitData : DialogInitProperties {
    std::string Category;
    bool Continues = true;
    std::string Heard;

    bool TemplateReadyShouldContinueLoad() override { return Continues; }

    void OnDialogLoaded(DialogController* dialog) override { Heard += dialog ? "open " : "none "; }
};

struct SaleInitData : ShopInitData {};

class ShopDialog : public DialogController, public IPropertyInitialisableDialog<ShopInitData> {
    DESCRIBED(ShopDialog, DialogController)
    DESCRIBED_END
public:
    static bool CanOpen(ShopInitData& record) { return record.Category != "closed"; }

    void InitDialog(ShopInitData& record) override {
        if (record.Category == "broken") throw std::runtime_error("no such category");
        Category = record.Category;
    }

    bool GoTo(ShopInitData& record) { return record.Category != "anew" && (Category = record.Category, true); }

    std::string Category;
};
DESCRIBE(ShopDialog)

struct Asker : Disposable {
    void OnLoaded(SceneObject* dialog, int request) {
        ++Answers[request];
        if (dialog) Dialogs[request] = dialog->Get<DialogController>();
        if (dialog && Throws) throw std::runtime_error("no such ship");
        if (dialog && ClosesAtOnce) dialog->Get<DialogController>()->Close();
    }

    void OnTag(std::string_view tag) { Current = tag; }

    std::string ViewName() { return "Base"; }

    std::map<int, int> Answers;
    std::map<int, Ref<DialogController>> Dialogs;
    std::string Current;
    bool Throws = false, ClosesAtOnce = false;
};

enum class Arrival { LATER, AT_ONCE };

class UIManagerTest : public testing::TestWithParam<Arrival> {
protected:
    UIManagerTest() {
        MainThread::SetHere();
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
        UIManager::RecreateSingleton();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Context::Init();
        TimeManager::Update();
        Put("ui/dialog", R"({"components": [{"is": "StepDialog", "IsDismissable": true}]})");
        Put("ui/stays", R"({"components": [{"is": "StepDialog"}]})");
        Put("ui/small", R"({"components": [{"is": "StepDialog", "IsDismissable": true, "ShowsScene": true}]})");
        Put("ui/shop", R"({"components": [{"is": "ShopDialog"}]})");
        Put("ui/toast", R"({"components": [{"is": "StepToast"}]})");
        Put("ui/plain", R"({"id": "Plain"})");
        Assets::SetFolder(mFolder);
        DataManager::Inst().Init("Content");
        if (GetParam() == Arrival::AT_ONCE)
            for (const char* name : {"dialog", "stays", "small", "shop", "toast", "plain"})
                mKept.push_back(
                    DataManager::Inst().LoadFromResourcesImmediately("ui/" + std::string(name) + ".template"));

        constexpr int PLAYERS = DialogQueue::UserSpawnedDialogLayer | DialogQueue::IsFullscreen
            | DialogQueue::CanBeDisabled;
        for (const auto& [priority, settings] :
            std::initializer_list<std::pair<int, int>>{{50, PLAYERS | DialogQueue::DialogsHideLowerPriorityDialogs},
                {0, DialogQueue::IsDebugLayer | DialogQueue::CanBeDisabled},
                {1,
                    DialogQueue::IsFullscreen | DialogQueue::DialogsHideLowerPriorityDialogs
                        | DialogQueue::ImmuneToViewSwitchClosure},
                {40, PLAYERS}, {45, PLAYERS | DialogQueue::DialogsHideLowerPriorityDialogs},
                {90,
                    DialogQueue::HUDLayer | DialogQueue::CanBeDisabled
                        | DialogQueue::HideLowerPriorityOnlyWithinSameQueue},
                {100, DialogQueue::HUDLayer | DialogQueue::CanBeDisabled | DialogQueue::IsHideableHUDLayer},
                {130, DialogQueue::HUDLayer}}) {
            mSettings[priority] = settings;
            UI().AddQueue(New<DialogQueue>(priority, *New<SceneObject>("Layer", mRoot.Get()), settings));
        }
        const auto registration = New<DialogRegistration>();
        registration->Register<ShopDialog, ShopInitData>("ui/shop.template", "Shop", 50, 3);
        UI().Init(mRoot, registration);
        UI().SetToastRoot(mRoot);
        UI().OnDialogTagChanged.Add<&Asker::OnTag>(mAsker.Get());
        UIManager::ViewName.Set<&Asker::ViewName>(mAsker.Get());
    }

    ~UIManagerTest() override {
        sHooks.clear();
        UI().OnDisconnect();
        UIManager::RecreateSingleton();
        Assets::SetFolder("");
        std::filesystem::remove_all(mFolder);
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
    }

    void Put(const std::string& name, const std::string& text) {
        EXPECT_TRUE(WriteFile(mFolder + "/" + name + ".template", text));
    }

    static UIManager& UI() { return UIManager::Inst(); }

    void RunFrames(int count = 4) {
        for (int i = 0; i < count; ++i) {
            DataManager::Inst().Update();
            Workers::Finish();
            mWorld.RunFrame();
        }
    }

    bool Open(std::string_view tag, int queue, int subPriority = 0, const char* path = "ui/dialog.template") {
        ++mRequests;
        return UI().QueueDialog(
            tag, path, DialogLoadCall::Make<&Asker::OnLoaded>(mAsker.Get(), mRequests), queue, subPriority);
    }

    DialogController* Dialog(std::string_view tag) {
        const DialogPackage* package = UI().GetDialogPackageWithTag(tag);
        return package ? package->Dialog() : nullptr;
    }

    const DialogController* LargeOneBehindASmallOne() {
        const DialogController* front = nullptr;
        for (const auto& [priority, settings] : mSettings)
            for (const Ref<DialogPackage>& package : UI().FindQueueWithPriority(priority)->Packages()) {
                const DialogController* dialog = package->Dialog();
                if (settings & (DialogQueue::HUDLayer | DialogQueue::IsDebugLayer)) continue;
                if (!dialog || dialog->HiddenExternally()) continue;
                if (!dialog->ShowsScene) return front ? dialog : nullptr;
                front = dialog;
            }
        return nullptr;
    }

    // Checks rules that hold whenever no dialog is being loaded.
    void Check() {
        int focused = 0;
        bool isAnythingSeen = false, isWaiting = false;
        for (const auto& [priority, settings] : mSettings)
            for (const Ref<DialogPackage>& package : UI().FindQueueWithPriority(priority)->Packages()) {
                EXPECT_FALSE(package->IsLoading()) << package->Tag();
                isWaiting |= !(settings & DialogQueue::HUDLayer);
                if (!package->Dialog()) continue;
                const auto* dialog = dynamic_cast<const StepDialog*>(package->Dialog());
                const bool isSeen = package->Dialog()->Object().IsActiveInHierarchy();
                if (dialog && dialog->Focused) {
                    ++focused;
                    EXPECT_TRUE(isSeen || package->Dialog()->HiddenExternally()) << package->Tag();
                }
                if (!(settings & DialogQueue::HUDLayer))
                    isAnythingSeen |= isSeen || package->Dialog()->HiddenExternally();
            }
        EXPECT_LE(focused, 1);
        EXPECT_EQ(isAnythingSeen, isWaiting) << "the screen is empty";
        const DialogController* behind = LargeOneBehindASmallOne();
        EXPECT_TRUE(!behind || behind->Object().IsActiveInHierarchy()) << "a small dialog stands on nothing\n"
                                                                       << UI().DebugUIManagerStatus();
        int open = 0;
        for (const Ref<SceneObject>& layer : mRoot->Children()) open += static_cast<int>(layer->Children().size());
        int packages = 0;
        for (const auto& [priority, settings] : mSettings)
            for (const Ref<DialogPackage>& package : UI().FindQueueWithPriority(priority)->Packages())
                packages += package->Dialog() != nullptr;
        EXPECT_EQ(open, packages) << "dialogs were left in the scene";
    }

    const std::string mFolder = testing::TempDir() + "dialogs" + std::to_string(getpid());
    Clock::Manual mTime;
    World mWorld;
    CapturedLog mLog;
    CapturedConsole mConsole;
    Ref<SceneObject> mRoot = New<SceneObject>("UI Root");
    Ref<Asker> mAsker = New<Asker>();
    std::vector<Ref<ZelObject>> mKept;
    std::map<int, int> mSettings;
    int mRequests = 0;
};

INSTANTIATE_TEST_SUITE_P(Dialogs, UIManagerTest, testing::Values(Arrival::LATER, Arrival::AT_ONCE),
    [](const auto& info) { return info.param == Arrival::LATER ? "LoadedLater" : "FromTheCache"; });

// Plays steps, and checks what each queue then contains. The steps are "open TAG QUEUE [SUB]", "small TAG QUEUE [SUB]",
// "close TAG", "back", "leave" (another view), "hide TAG", "show TAG", "fail TAG QUEUE" and "plain TAG QUEUE".
TEST_P(UIManagerTest, ShowsHidesAndQueuesDialogsByPriority) {
    UI().OnGameReady();

    const struct {
        const char* Name;
        std::vector<const char*> Steps;
        const char* Expected;
    } ROWS[] = {
        // clang-format off
        {"the more urgent one hides the other", {"open A 50", "open B 45"}, "45: B[0]\n50: A[0 hidden]\n"},
        {"and gives the screen back", {"open A 50", "open B 45", "close B"}, "50: A[0]\n"},
        {"one that is less urgent waits", {"open A 45", "open B 50"}, "45: A[0]\n50: B[0 waiting]\n"},
        {"and opens once it may", {"open A 45", "open B 50", "close A"}, "50: B[0]\n"},
        {"one that waits can be closed", {"open A 45", "open B 50", "close B"}, "45: A[0]\n"},
        {"the newer of two hides the older", {"open A 50 5", "open B 50 5"}, "50: B[5] A[5 hidden]\n"},
        {"a small one leaves it to be seen", {"open A 50 5", "small B 50 5"}, "50: B[5] A[5]\n"},
        {"also from a queue before it", {"open A 50", "small B 45"}, "45: B[0]\n50: A[0]\n"},
        {"but not another small one", {"open A 50 5", "small B 50 5", "small C 50 5"}, "50: C[5] B[5 hidden] A[5]\n"},
        {"what lies behind two small ones is seen, too", {"open A 50 5", "small B 50 5", "small C 45"}, "45: C[0]\n50: B[5] A[5]\n"},
        {"and again after a large one", {"open A 50 5", "small B 50 5", "open C 45", "close C"}, "50: B[5] A[5]\n"},
        {"one that is covered stays hidden", {"open A 50", "open B 45", "small C 45"}, "45: C[0] B[0]\n50: A[0 hidden]\n"},
        {"the one behind may close first", {"open A 50 5", "small B 50 5", "close A"}, "50: B[5]\n"},
        {"Back takes the small one", {"open A 50 5", "small B 50 5", "back"}, "50: A[5]\n"},
        {"a larger sub-priority waits", {"open A 50 5", "open B 50 6"}, "50: A[5] B[6 waiting]\n"},
        {"a tag can't be open twice", {"open A 50", "open A 50"}, "50: A[0]\n"},
        {"an unknown queue", {"open A 51"}, ""},
        {"dialogs hide the display", {"open H 100", "open T 130", "open A 50"}, "50: A[0]\n100: H[0 hidden]\n130: T[0]\n"},
        {"and show it again", {"open H 100", "open A 50", "close A"}, "100: H[0]\n"},
        {"the display opens hidden below a dialog", {"open A 50", "open H 100"}, "50: A[0]\n100: H[0 hidden]\n"},
        {"one at a time in some layers", {"open H 90 5", "open I 90 1"}, "90: I[1] H[5 hidden]\n"},
        {"and then the next", {"open H 90 5", "open I 90 1", "close I"}, "90: H[5]\n"},
        {"Back closes the one in front", {"open A 50", "open B 45", "back"}, "50: A[0]\n"},
        {"Back stops at one that stays", {"open A 50", "stays B 45", "back"}, "45: B[0]\n50: A[0 hidden]\n"},
        {"a change of view closes dialogs", {"open H 100", "open A 50", "open D 0", "leave"}, "0: D[0]\n100: H[0]\n"},
        {"but none that must be answered", {"open H 100", "open S 1", "open A 50", "leave"}, "1: S[0]\n100: H[0 hidden]\n"},
        {"what the game hides stays hidden", {"open H 100", "hide H", "open A 50", "close A"}, "100: H[0]\n"},
        {"a missing template frees its queue", {"open A 50", "fail B 45"}, "50: A[0]\n"},
        {"a template without a dialog, too", {"open A 50", "plain B 45"}, "50: A[0]\n"},
        {"and the next one opens", {"fail A 45", "open B 45 3", "open C 50"}, "45: B[3]\n50: C[0 waiting]\n"},
        {"what a click asks for doesn't wait", {"open A 45 2", "click B 50 8"}, "45: B[2] A[2 hidden]\n"},
        {"nor behind what is as urgent", {"open A 50 3", "click B 50 8", "close B"}, "50: A[3]\n"},
        {"but for what the system asks", {"open S 1", "click B 50"}, "1: S[0]\n50: B[0 waiting]\n"},
        {"one that may open stays where it belongs", {"open A 50", "click B 45 2"}, "45: B[2]\n50: A[0 hidden]\n"},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        std::vector<Ref<ShopInitData>> asked;
        for (const char* step : row.Steps) {
            SCOPED_TRACE(step);
            std::istringstream words(step);
            std::string what, tag;
            int queue = 0, subPriority = 0;
            words >> what >> tag >> queue >> subPriority;
            if (what == "open") Open(tag, queue, subPriority);
            else if (what == "stays") Open(tag, queue, subPriority, "ui/stays.template");
            else if (what == "small") Open(tag, queue, subPriority, "ui/small.template");
            else if (what == "fail") Open(tag, queue, subPriority, "ui/gone.template");
            else if (what == "plain") Open(tag, queue, subPriority, "ui/plain.template");
            else if (what == "click") {
                const ClickScope click;
                const auto record = New<ShopInitData>();
                record->DialogTagOverride = tag;
                record->DialogLayerOverride = {queue, subPriority};
                UI().QueueDialog(record);
                asked.push_back(record);
            } else if (what == "close") UI().CloseDialogWithTag(tag);
            else if (what == "back") EXPECT_TRUE(UI().CloseCurrentVisibleFullscreenDialog());
            else if (what == "leave") UI().LockView();
            else if (what == "hide") Dialog(tag)->Hide();
            RunFrames();
            Check();
        }
        EXPECT_EQ(UI().DebugUIManagerStatus(), row.Expected);
        EXPECT_EQ(UI().CurrentOpenDialog(), Context::Root().Item(UIManager::OPEN_DIALOG_PATH).Text());
        UI().OnDisconnect();
        if (Dialog("D")) Dialog("D")->Close();
        RunFrames();
        EXPECT_EQ(UI().DebugUIManagerStatus(), "");
        for (int request = 1; request <= mRequests; ++request) EXPECT_EQ(mAsker->Answers[request], 1) << request;
        for (const Ref<ShopInitData>& record : asked) EXPECT_EQ(std::ranges::count(record->Heard, ' '), 1) << "once";
    }
}

// The Back key closes a dialog, which opens another one. The new dialog must be loaded at once, as after a click.
TEST_P(UIManagerTest, DialogsOpenedByTheBackKeyLoadAtOnce) {
    UI().OnGameReady();
    for (const char* tag : {"behind", "front"}) Open(tag, 45, 2), RunFrames();
    const auto record = New<ShopInitData>();
    sHooks["closed"] = [&](StepDialog&) { UI().QueueDialog(record); };
    EXPECT_TRUE(UI().CloseCurrentVisibleFullscreenDialog());
    sHooks.clear();
    RunFrames();
    EXPECT_EQ(UI().DebugUIManagerStatus(), "45: Shop[2] behind[2 hidden]\n");
}

TEST_P(UIManagerTest, ReportsTheCurrentDialog) {
    Open("early", 50);
    EXPECT_FALSE(Dialog("early"));
    UI().OnGameReady();
    RunFrames();
    EXPECT_EQ(mAsker->Current, "early");
    EXPECT_EQ(Context::Root().Item(UIManager::OPEN_DIALOG_PATH).Text(), "early");
    Dialog("early")->Close();
    EXPECT_EQ(mAsker->Current, "Base");
    EXPECT_EQ(Context::Root().Item(UIManager::OPEN_DIALOG_PATH).Text(), "");
}

TEST_P(UIManagerTest, DialogsMayCloseOthersOrThrowInTheirCallbacks) {
    UI().OnGameReady();
    Open("H", 100);
    RunFrames();

    const struct {
        const char* Name;
        std::function<void()> Prepare;
    } ROWS[] = {
        // clang-format off
        {"it closes itself while it is made", [&] { sHooks["created"] = [&](StepDialog& dialog) { dialog.CloseAll(); }; }},
        {"it closes itself while it opens", [&] { mAsker->ClosesAtOnce = true; }},
        {"its asker can't use it", [&] { mAsker->Throws = true; }},
        {"it closes all others when it gets the focus", [&] { sHooks["focus"] = [&](StepDialog&) { UI().CloseAll(UIManager::IncludingHUD::NO); }; }},
        {"it opens itself again when it closes", [&] { sHooks["closed"] = [&, left = 3](StepDialog&) mutable { if (left-- > 0) Open("A", 45); }; }},
        {"it destroys its layer's dialog", [&] { sHooks["unfocus"] = [&](StepDialog& dialog) { dialog.Object().DestroyNow(); }; }},
        {"it ends the session", [&] { sHooks["focus"] = [&](StepDialog&) { UI().OnDisconnect(); Open("H", 100); }; }},
        // clang-format on
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Name);
        row.Prepare();
        Open("B", 50);
        RunFrames();
        Open("A", 45);
        RunFrames();
        Check();
        UI().CloseDialogWithTag("A");
        RunFrames();
        Check();
        mAsker->ClosesAtOnce = mAsker->Throws = false;
        sHooks.clear();
        UI().CloseAll(UIManager::IncludingHUD::NO);
        RunFrames();
        EXPECT_EQ(UI().DebugUIManagerStatus(), "100: H[0]\n");
        for (int request = 1; request <= mRequests; ++request) EXPECT_EQ(mAsker->Answers[request], 1) << request;
    }
}

TEST_P(UIManagerTest, QueuesStayValidUnderRandomActions) {
    UI().OnGameReady();
    for (unsigned seed = 1; seed <= 40; ++seed) {
        SCOPED_TRACE(seed);
        std::mt19937 random(seed);
        const auto any = [&](size_t count) { return static_cast<int>(random() % count); };
        const auto tag = [&] { return std::string(1, static_cast<char>('A' + any(6))); };
        const int queues[] = {1, 40, 45, 50, 90, 100, 130};
        const char* const templates[] = {"ui/dialog.template", "ui/dialog.template", "ui/dialog.template",
            "ui/dialog.template", "ui/small.template", "ui/small.template", "ui/gone.template"};
        int depth = 0;
        const auto act = [&] {
            if (depth > 3) return;
            ++depth;
            switch (any(8)) {
                case 0:
                case 1:
                case 2: Open(tag(), queues[any(7)], any(3), templates[any(7)]); break;
                case 3:
                case 4: UI().CloseDialogWithTag(tag()); break;
                case 5: UI().CloseCurrentVisibleFullscreenDialog(); break;
                case 6:
                    if (any(4) == 0) UI().LockView();
                    break;
                case 7: RunFrames(depth == 1 ? 1 : 0); break;
            }
            --depth;
        };
        for (const char* hook : {"focus", "unfocus", "closed", "show"})
            sHooks[hook] = [&](StepDialog&) {
                if (any(12) == 0) act();
            };
        for (int step = 0; step < 30; ++step) act();
        sHooks.clear();
        RunFrames();
        Check();
        UI().OnDisconnect();
        RunFrames();
        EXPECT_EQ(UI().DebugUIManagerStatus(), "");
        for (int request = 1; request <= mRequests; ++request) EXPECT_EQ(mAsker->Answers[request], 1) << request;
        if (HasFailure()) break;
    }
}

TEST_P(UIManagerTest, OpensDialogsByTheirInitData) {
    UI().OnGameReady();
    const auto shop = New<ShopInitData>();
    shop->Category = "hulls";
    EXPECT_TRUE(UI().QueueDialog(shop));
    RunFrames();
    EXPECT_EQ(UI().DebugUIManagerStatus(), "50: Shop[3]\n");
    EXPECT_EQ(UI().GetOpenDialogOfType<ShopDialog>()->Category, "hulls");

    const auto sale = New<SaleInitData>();  // a record of another class, which this dialog accepts, too
    sale->DialogTagOverride = "Sale";
    sale->DialogLayerOverride = {45, 7};
    EXPECT_TRUE(UI().QueueDialog(sale, 40));
    RunFrames();
    EXPECT_EQ(UI().DebugUIManagerStatus(), "45: Sale[7]\n50: Shop[3 hidden]\n");

    const auto refused = New<ShopInitData>();
    refused->Continues = false;
    refused->DialogTagOverride = "Late";
    EXPECT_TRUE(UI().QueueDialog(refused, 40));
    RunFrames();
    UI().CloseDialogWithInitData<ShopInitData>();
    EXPECT_EQ(UI().DebugUIManagerStatus(), "45: Sale[7]\n");
    EXPECT_EQ(shop->Heard + sale->Heard + refused->Heard, "open open none ");
}

// Whatever happens to a request, its caller must be told exactly once, and the queue must be free for the next one.
TEST_P(UIManagerTest, ReportsTheResultOfEachRequestOnce) {
    UI().OnGameReady();

    struct LostInitData : ShopInitData {};

    const auto registration = New<DialogRegistration>();
    registration->Register<ShopDialog, ShopInitData>("ui/shop.template", "Shop", 50, 3);
    registration->Register<ShopDialog, LostInitData>("ui/gone.template", "Lost", 50, 3);
    registration->Register<ShopDialog, SaleInitData>("ui/dialog.template", "Other", 50, 3);
    UI().Init(mRoot, registration);

    struct OtherInitData : DialogInitProperties {
        std::string Heard;

        void OnDialogLoaded(DialogController* dialog) override { Heard += dialog ? "open " : "none "; }
    };

    const CapturedLog log;
    const auto ask = [&](Ref<ShopInitData> record, std::string_view category, auto meanwhile) {
        record->Category = category;
        const bool isTaken = UI().QueueDialog(record);
        meanwhile();
        RunFrames();
        return (isTaken ? "taken, " : "refused, ") + record->Heard;
    };
    const auto nothing = [] {};
    EXPECT_EQ(ask(New<ShopInitData>(), "closed", nothing), "refused, none ");
    EXPECT_EQ(ask(New<LostInitData>(), "", nothing), "taken, none ");
    EXPECT_EQ(ask(New<SaleInitData>(), "", nothing), "taken, none ") << "the template has another dialog";
    EXPECT_EQ(ask(New<ShopInitData>(), "broken", nothing), "taken, none ");
    const auto other = New<OtherInitData>();
    EXPECT_FALSE(UI().QueueDialog(other));
    EXPECT_EQ(other->Heard, "none ");
    if (GetParam() == Arrival::LATER) {
        EXPECT_EQ(ask(New<ShopInitData>(), "", [] { UI().CloseDialogWithTag("Shop"); }), "taken, none ");
    }
    EXPECT_EQ(UI().DebugUIManagerStatus(), "");

    EXPECT_EQ(ask(New<ShopInitData>(), "hulls", nothing), "taken, open ");
    const Ref<ShopDialog> shop = UI().GetOpenDialogOfType<ShopDialog>();
    EXPECT_EQ(ask(New<ShopInitData>(), "guns", nothing), "taken, open ");
    EXPECT_EQ(shop->Category, "guns") << "it is open already, and goes there";
    EXPECT_EQ(ask(New<ShopInitData>(), "anew", nothing), "taken, open ");
    EXPECT_TRUE(shop->IsDisposed());
    EXPECT_EQ(UI().DebugUIManagerStatus(), "50: Shop[3]\n");

    const size_t lines = log.Lines().size();
    ask(New<LostInitData>(), "", nothing);
    UI().QueueDialog(New<OtherInitData>());
    EXPECT_EQ(log.Lines().find("failed to load", lines), std::string::npos) << "the log says it once";
    EXPECT_EQ(log.Lines().find("unregistered", lines), std::string::npos);
}

TEST_P(UIManagerTest, ShowsToastsOneAfterAnother) {
    UI().OnGameReady();
    UI().QueueToast({.Tag = "gone", .Path = "ui/gone.template"});
    UI().QueueToast({.Tag = "one", .Path = "ui/toast.template"});
    UI().QueueToast({.Tag = "two", .Path = "ui/toast.template"});
    const auto wait = [&](int seconds) {  // returns the notice that is visible then
        for (int i = 0; i < seconds * 2 && !UI().CurrentToast(); ++i) {
            mTime.Advance(0.55);
            TimeManager::Update();
            Scheduler::Inst().Update();
            RunFrames(2);
        }
        return UI().CurrentToast() ? UI().CurrentToast()->DialogTag : "none";
    };
    EXPECT_EQ(wait(20), "one");
    Open("A", 50);  // the dialog replaces "one", and "two" waits
    EXPECT_EQ(wait(5), "none");
    UI().CloseAll(UIManager::IncludingHUD::NO);
    Open("B", 50);  // "two" is being loaded, so the player hasn't seen it yet
    EXPECT_EQ(wait(5), "none");
    UI().CloseAll(UIManager::IncludingHUD::NO);
    EXPECT_EQ(wait(20), "two");
}

}  // namespace qd
