#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Random.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Motion.h"
#include "Platform/Widgets/ScrollView.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

// Dialogs with a list, a button that repeats while it is held down, and a note that lies in front of everything.
class DialogStageTest : public testing::Test {
protected:
    static constexpr std::string_view DIALOG =
        R"({"size": [400, 300], "components": [{"is": "DialogController"}], "children": [
        {"id": "Back", "anchor": "fill", "sprite": {"Name": "window"}, "components": [{"is": "EventTrigger"}]},
        {"id": "Add", "pos": [-150, 0], "size": [80, 60], "sprite": {"Name": "button"}, "components": [{"is": "MultiStateButton", "PressedUpdateInterval": 0.1}]},
        {"id": "View", "pos": [50, 0], "size": [200, 200], "panel": {"IsClipping": true}, "scroll": {}, "children": [{"id": "Rows", "table": {"Columns": 1}}]},
        {"id": "Note", "pos": [-150, 100], "size": [80, 30], "depth": 50, "components": [{"is": "EventTrigger"}]}]})";

    DialogStageTest() {
        mStage.Drawing = nullptr;  // the test needs no pictures
        Scheduler::RecreateSingleton();
        UIManager::RecreateSingleton();
        Context::Init();
        SceneObject& layer = *New<SceneObject>("Dialogs", mStage.Root.Get());
        layer.Add<Panel>().SetLayer(true);
        UI().AddQueue(New<DialogQueue>(
            40, layer, DialogQueue::UserSpawnedDialogLayer | DialogQueue::IsFullscreen | DialogQueue::CanBeDisabled));
        UI().Init(mStage.Root, New<DialogRegistration>());
        UI().OnGameReady();
        mLayer = &layer;
    }

    ~DialogStageTest() override {
        Motion::SetOn(false);
        UI().OnDisconnect();
        UIManager::RecreateSingleton();
        Template::ForgetAll();
    }

    static UIManager& UI() { return UIManager::Inst(); }

    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            TimeManager::Update();
            DataManager::Inst().Update();
            Workers::Finish();
            mStage.Frame();
        }
    }

    struct Asker : Disposable {
        void OnLoaded(SceneObject*) {}
    };

    void Queue(const std::string& tag, std::string_view path = "ui/list.template") {
        UI().QueueDialog(tag, path, DialogLoadCall::Make<&Asker::OnLoaded>(mAsker.Get()), 40, 0);
    }

    static SceneObject* Shown(const std::string& tag) {
        const DialogPackage* package = UI().GetDialogPackageWithTag(tag);
        return package && package->Dialog() ? &package->Dialog()->Object() : nullptr;
    }

    SceneObject* Open() {
        const std::string tag = "D" + std::to_string(++mCount);
        Queue(tag);
        Frames(3);
        return Shown(tag);
    }

    static void Fill(SceneObject& dialog, int height) {
        SceneObject& row = *New<SceneObject>("row", dialog.FindChild("View/Rows"));
        row.Add<Widget>().SetSize(200, height);
    }

    const BuiltInContent mFiles{{{"ui/list.template", std::string(DIALOG)}, {"ui/late.template", std::string(DIALOG)}}};
    CapturedLog mLog;
    InterfaceStage mStage;
    SceneObject* mLayer;
    Ref<Asker> mAsker = New<Asker>();
    int mCount = 0;
};

TEST_F(DialogStageTest, LaterDialogsAreCompletelyInFront) {
    SceneObject *first = Open(), *second = Open();
    ASSERT_TRUE(first && second);
    Fill(*first, 300);
    Frames(2);
    for (const char* part : {"Back", "Add", "View", "Note"}) {
        const Vector3 place = second->FindChild(part)->Position();
        const HitArea* hit = HitArea::FindAt(place);
        ASSERT_TRUE(hit) << part;
        EXPECT_TRUE(hit->Object().IsInSubtreeOf(*second)) << part;
    }
    second->Get<DialogController>()->Close();
    Frames(1);
    EXPECT_EQ(HitArea::FindAt(first->FindChild("Note")->Position())->Object().Name(), "Note");
}

// A dialog loads slowly, and the next one is already open. The first one must appear behind it.
TEST_F(DialogStageTest, SlowlyLoadedDialogsKeepTheirPlaceInTheOrder) {
    const Ref<ZelObject> kept = DataManager::Inst().LoadFromResourcesImmediately("ui/list.template");
    Queue("late", "ui/late.template");
    Queue("next");
    ASSERT_TRUE(Shown("next"));
    ASSERT_FALSE(Shown("late"));
    Frames(3);
    ASSERT_TRUE(Shown("late"));
    const auto* front = &HitArea::FindAt(Shown("next")->FindChild("Note")->Position())->Object();
    EXPECT_TRUE(front->IsInSubtreeOf(*Shown("next")));
    Shown("next")->Get<DialogController>()->Close();
    Frames(1);
    EXPECT_TRUE(HitArea::FindAt(Shown("late")->FindChild("Note")->Position())->Object().IsInSubtreeOf(*Shown("late")));
}

// A dialog that closes is still visible for a moment, but can't be touched any more.
TEST_F(DialogStageTest, DialogsAreAnimatedWhenTheyOpenAndClose) {
    Motion::SetOn(true);
    SceneObject* dialog = Open();
    ASSERT_TRUE(dialog);
    const Vector3 button = dialog->FindChild("Add")->Position();
    EXPECT_TRUE(Motion::LookOf(*dialog).IsMoved);
    EXPECT_LT(Motion::LookOf(*dialog).Alpha, 1);
    EXPECT_EQ(HitArea::FindAt(button)->Object().Name(), "Add") << "it can be used at once";
    Frames(20);
    EXPECT_FALSE(Motion::LookOf(*dialog).IsMoved);
    mStage.Press(Vector2(button));
    Frames(8);
    EXPECT_LT(Motion::LookOf(*dialog->FindChild("Add")).Light, 0.85f);
    mStage.Release(Vector2(button));
    Frames(20);
    EXPECT_FALSE(Motion::LookOf(*dialog->FindChild("Add")).IsMoved);
    dialog->Get<DialogController>()->Close();
    Frames(2);
    EXPECT_FALSE(HitArea::FindAt(button));
    EXPECT_EQ(mLayer->Children().size(), 1u) << "its picture";
    Frames(12);
    EXPECT_TRUE(mLayer->Children().empty());
}

// Opens, hides, fills, resizes and closes dialogs at random while several fingers touch the screen. In the end, nothing
// may be pressed or in the wrong place.
TEST_F(DialogStageTest, DialogsSurviveRandomInput) {
    Random random(4711);
    for (int round = 0; round < 40; ++round) {
        SCOPED_TRACE(round);
        Motion::SetOn(round % 2);
        for (int step = 0; step < 40; ++step) {
            std::vector<DialogController*> dialogs = mLayer->GetAllInSubtree<DialogController>(Inactive::INCLUDE);
            std::erase_if(dialogs, [](const DialogController* dialog) { return dialog->IsDisposed(); });
            DialogController* dialog = dialogs.empty()
                ? nullptr
                : dialogs[static_cast<size_t>(random.Range(0, static_cast<int>(dialogs.size())))];
            const Vector2 place = mStage.Pixel({random.Range(-200.0f, 200.0f), random.Range(-150.0f, 150.0f)});
            SceneObject* rows = dialog ? dialog->Object().FindChild("View/Rows") : nullptr;
            const int choice = random.Range(0, 12);
            if (!dialog || (choice == 0 && dialogs.size() < 5)) Open();
            else if (choice == 1) dialog->Close();
            else if (choice == 2) dialog->Hide();
            else if (choice == 3) dialog->Show();
            else if (choice == 4) Fill(dialog->Object(), 2 * random.Range(5, 75));
            else if (choice == 5 && !rows->Children().empty())
                rows->Children()[static_cast<size_t>(random.Range(0, static_cast<int>(rows->Children().size())))]
                    ->Destroy();
            else if (choice == 6 && !rows->Children().empty())
                rows->Children()[0]->SetActive(!rows->Children()[0]->IsActive());
            else if (choice == 7)
                dialog->Object().Get<Widget>()->SetSize(random.Range(300, 600), random.Range(250, 500));
            else if (choice == 8) mStage.UserInput.TurnWheel(random.Range(-5.0f, 5.0f));
            else if (choice == 9) mStage.UserInput.MoveFinger(0, place);
            else if (choice == 10) mStage.UserInput.PressFinger(0, place);
            else mStage.UserInput.ReleaseFinger(0, place);
            Frames(random.Range(0, 4));
        }
        mStage.UserInput.ReleaseFinger(0, mStage.Pixel({0, 300}));
        Frames(150);

        const std::vector<DialogController*> dialogs = mLayer->GetAllInSubtree<DialogController>();
        for (const MultiStateButton* button : mLayer->GetAllInSubtree<MultiStateButton>()) {
            EXPECT_EQ(button->GetButtonState(), MultiStateButton::ButtonState::NORMAL);
            EXPECT_FALSE(Motion::LookOf(button->Object()).IsMoved);
        }
        for (DialogController* dialog : dialogs) {
            const SceneObject& object = dialog->Object();
            EXPECT_EQ(object.FindChild("Back")->Get<Widget>()->WorldRect(), object.Get<Widget>()->WorldRect());
            EXPECT_FALSE(object.FindChild("View")->Get<ScrollView>()->RestrictWithinBounds(ScrollView::Speed::INSTANT))
                << "the list shows nothing";
            float top = 0;
            for (const Ref<SceneObject>& row : object.FindChild("View/Rows")->Children()) {
                if (!row->IsActive()) continue;
                EXPECT_EQ(row->Get<Widget>()->LocalRect().Max().y + row->LocalPosition().y, top)
                    << "a gap between rows";
                top -= static_cast<float>(row->Get<Widget>()->Height());
            }
        }
        if (!dialogs.empty()) {
            const HitArea* hit = HitArea::FindAt(dialogs.back()->Object().Position());
            EXPECT_TRUE(hit && hit->Object().IsInSubtreeOf(dialogs.back()->Object())) << "the front one is behind";
        }
        if (HasFailure()) return;
    }
}

}  // namespace qd
