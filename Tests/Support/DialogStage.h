// Shows a dialog as players see it, with the game's own templates and texts. It is filled with sample data, and can be
// tapped.
//
//     DialogStage stage(1280, 800);
//     stage.Show("Samples/Research");                  // with Research.sample.json; or stage.Open(record)
//     stage.Press("Tabs/Mortars");
//     EXPECT_EQ(stage.TextOf("Details/Title"), "Light Mortar");
//     stage.ExpectPicture("research");
#pragma once
#include "Game/Doors/RootView.h"
#include "Game/Test/SampleData.h"
#include "Game/UIControllers/Dialogs/DialogLayers.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Event/Scheduler.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Graphics/Camera.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Graphics/Screen.h"
#include "Platform/Widgets/Label.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/InterfaceStage.h"
#include <gtest/gtest.h>

namespace qd {

class DialogStage {
public:
    enum class Texts { LOADED, NONE };  // whether the game's texts and definitions are loaded
    explicit DialogStage(int width = 1024, int height = 768, Texts texts = Texts::LOADED) : Stage(width, height) {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Scheduler::RecreateSingleton();
        UIManager::RecreateSingleton();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        ReadPicturesWhenDrawn(true);
        // `Frames` does the work of worker threads, so that the result is the same on a busy machine
        Workers::SetPaused(true);
        Assets::SetFolder(Paths::Program() + "/Content");
        DataManager::Inst().Init("Content");
        Context::Init();
        for (int i = 0; i < 2; ++i) TimeManager::Update();
        if (texts == Texts::LOADED) {
            EXPECT_EQ(SampleData::LoadDefinitions(), "");
        }
        Stage.Root->Get<InterfaceRoot>()->GetCamera()->SetClearing(Clearing::COLOR_AND_DEPTH);
        Stage.Drawing = nullptr;  // only needed for pictures, and takes most of a test's time
        InitUIManager(*Stage.Root);
    }
    ~DialogStage() {
        // ends orders that wait for an answer, since they keep themselves alive
        doors::RootView::OnFullBaseDataLoaded.Raise();
        UIManager::Inst().OnDisconnect();
        UIManager::RecreateSingleton();
        Template::ForgetAll();
        ReadPicturesWhenDrawn(false);
        Workers::SetPaused(false);
        Context::Init();
        Assets::SetFolder("");
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
    }

    // ---- Showing dialogs ----

    void Fill(std::string_view json) {  // writes values to the data tree
        Json data;
        std::string problem;
        ASSERT_TRUE(ParseJson(json, data, &problem)) << problem;
        SampleData::Fill(Context::Root(), data);
    }
    SceneObject& Show(std::string_view path) {
        std::vector<std::string> problems;
        SceneObject* shown = SampleData::Show(path, *Stage.Root, problems);
        for (const std::string& problem : problems) ADD_FAILURE() << problem;
        if (!shown) throw std::runtime_error("There is no template " + std::string(path));
        Frames();
        return *shown;
    }
    void Open(Ref<DialogInitProperties> record) {
        EXPECT_TRUE(UIManager::Inst().QueueDialog(std::move(record)));
        Frames();
    }
    void Frames(int count = 6) {
        for (int i = 0; i < count; ++i) {
            DataManager::Inst().Update();
            Workers::Finish();
            Stage.Frame();
        }
    }

    // ---- By the names that templates give: "Details/Title" is the first "Title" below the first "Details" that are
    // seen ----

    static SceneObject* Find(std::string_view path) { return InterfaceStage::Find(path); }
    void Press(std::string_view what) {  // a path as for `Find`, or a visible text
        SceneObject* object = Find(what);
        auto* element = object ? object->Get<InterfaceElement>() : InterfaceStage::FindText(what);
        ASSERT_TRUE(element) << "Nobody can press " << what;
        const Rect place = element->WorldRect();
        Stage.Tap(place.Min() + place.Size() * 0.5f);
        Frames();
    }
    std::string TextOf(std::string_view path) {
        SceneObject* object = Find(path);
        auto* label = object ? object->GetInSubtree<Label>() : nullptr;
        return label ? label->Text() : "nothing is there";
    }
    void ExpectPicture(const std::string& name) {
        Draw();
        qd::ExpectPicture(name);
    }
    // saves a picture in build/pictures if the environment variable LOOK is set
    void SavePicture(const std::string& name) {
        if (!std::getenv("LOOK")) return;
        Draw();
        EXPECT_TRUE(Screen::SavePng("build/pictures/" + name + ".png"));
    }
    void Draw() {
        Stage.Drawing = New<SceneRenderer>(Stage.Scene);
        Frames();
        Stage.Drawing = nullptr;
    }

    CapturedLog Log;
    InterfaceStage Stage;
};

}  // namespace qd
