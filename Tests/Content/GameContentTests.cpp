#include "Content/Tool/ContentBuilder.h"
#include "Game/Data/GameState.h"
#include "Game/Data/GateKinds.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Audio/IAudioPropertyProvider.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Button/MultiStateButton.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Workers.h"
#include "Platform/Device/Paths.h"
#include "Platform/Graphics/Graphics.h"
#include "Platform/Graphics/GraphicsAssets.h"
#include "Platform/Http/Transfer.h"
#include "Platform/Scene/World.h"
#include "Platform/Sound/AudioClip.h"
#include "Platform/Templates/Template.h"
#include "Platform/Widgets/InterfaceRoot.h"
#include "Platform/Widgets/Panel.h"
#include "Platform/Widgets/Theme.h"
#include "Platform/Widgets/WidgetDepths.h"
#include "Tests/Content/ContentTest.h"
#include "Tests/Support/CapturedConsole.h"
#include "Tests/Support/CapturedLog.h"
#include "Tests/Support/ContentUser.h"
#include "Tests/Support/HttpsServer.h"
#include "Tests/Support/InterfaceStage.h"
#include "Tests/Support/PictureScene.h"
#include <regex>
#include <set>

namespace qd {

static const std::string CONTENT_FOLDER = Paths::Program() + "/Content";

struct GameContentTest : ContentTest {
    GameContentTest() {
        Config::RecreateSingleton();
        DataManager::RecreateSingleton();
        Config::Inst().WAIT_FOR_CDN_PATH = false;
        Assets::SetFolder(CONTENT_FOLDER);
        Theme::Forget();  // removes the theme that another test has read
        DataManager::Inst().Init("Content");
    }

    ~GameContentTest() override {
        Assets::SetFolder("");
        DataManager::RecreateSingleton();
        Config::RecreateSingleton();
    }

    static Ref<GameState> ReadDefinitions() {
        const auto load = [](const char* file) {
            const Ref<ZelObject> asset = DataManager::Inst().LoadFromResourcesImmediately(file);
            const auto* bytes = dynamic_cast<BytesAsset*>(asset.Get());
            return bytes ? bytes->Bytes : std::string();
        };
        auto state = New<GameState>();
        EXPECT_TRUE(state->ReadPack(load("descriptors/gamestate_en_US/gamestate_en_US_.bytes"),
            load("descriptors/gamestate_en_US/schemas.bytes")));
        return state;
    }

    struct NoServer : IClientSettingsComms {
        void ChangeClientSetting(std::string_view, std::string_view) override {}
    };

    CapturedLog Log;
    CapturedConsole mConsole;
};

static std::string AskedFor(const std::string& path) {
    return path.ends_with(".jpg") ? path.substr(0, path.size() - 4) + ".png" : path;
}

TEST_F(GameContentTest, AllFilesCanBeLoaded) {
    World world;  // models become scene objects, which need a world
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        if (!entry.is_regular_file() || path == ".built" || ContentAddress::GetResourceType(path) == ResourceType::Text)
            continue;
        if (path.ends_with(".template")) EXPECT_TRUE(Template::Find(path)) << path;
        else EXPECT_TRUE(DataManager::Inst().LoadFromResourcesImmediately(AskedFor(path))) << path;
    }
    EXPECT_EQ(mConsole.Lines(), "");
    Template::ForgetAll();
}

// A widget behind a list is invisible. It needs its own panel, or must be inside the list.
TEST_F(GameContentTest, NoWidgetIsHiddenBehindAList) {
    {
        InterfaceStage stage;
        const SceneObject& top = stage.Load(R"({"size": [100, 100], "panel": {}, "children": [
            {"size": [50, 50], "panel": {}, "depth": 1}, {"size": [50, 50], "sprite": {"Name": "white"}, "depth": 9}]})");
        stage.Frame();
        EXPECT_EQ(FindHiddenWidgets(top).size(), 1u) << "what the others are looked at for";
    }
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        if (!path.ends_with(".template") || path.ends_with("UIRoot.template")) continue;
        InterfaceStage stage;
        const SceneObject& top = Template::Find(path)->Instantiate(stage.Root.Get());
        for (int i = 0; i < 2; ++i) stage.Frame();
        for (const std::string& hidden : FindHiddenWidgets(top)) ADD_FAILURE() << path << ": " << hidden;
    }
    Template::ForgetAll();
}

TEST_F(GameContentTest, TextsAndTheirPlaceholdersAreValid) {
    const Ref<GameState> state = ReadDefinitions();
    EXPECT_EQ(Context::Root().Process("[/s.ok:U] [/s.hull_category_carrier]"), "OK Carrier");
    for (std::string_view key : Context::Root().Get("s")->Keys()) {
        const std::string text = Context::Root().GetValueOrElse("s." + std::string(key), "");
        EXPECT_EQ(std::ranges::count(text, '['), std::ranges::count(text, ']')) << key;
        EXPECT_NO_THROW(Context::Root().Process(text)) << key;
        // There mustn't be two minus signs, as in "--10%".
        Context::Scratch().SetItem("loss", -0.1f);
        const std::string loss = Context::Scratch().Process(
            std::regex_replace(text, std::regex(R"(\[[\w.]+:(p|s\([^!)]*\))\])"), "[loss:$1]"));
        EXPECT_EQ(std::min(loss.find("--"), loss.find("+-")), loss.npos) << key << ": " << loss;
    }
    Context::Init();
}

// Checks that everything exists which dialogs show for an object: its pictures, and a description of each prize. Fleets
// and places are left out, since maps show them.
TEST_F(GameContentTest, DefinedObjectsHavePicturesAndDescriptions) {
    const Ref<GameState> state = ReadDefinitions();
    std::set<std::string> missing;
    int count = 0;
    for (const std::string_view id : Context::Root().Get("objects")->Keys()) {
        const Context* object = Context::Root().Exists("objects." + std::string(id));
        if (!object) continue;
        const auto look = [&](const std::string& file) {
            if (++count && !Assets::Has(file, TEXTURE_KIND)) missing.insert(std::string(id) + ": " + file);
        };
        for (const char* key : {"iconSprite", "blueprinticonSprite", "miniIconSprite"})
            if (const std::string sprite = object->GetValueOrElse(key, ""); !sprite.empty())
                look("UIAssets/Sprites/" + sprite + ".png");
        const std::string tag = object->GetValueOrElse("tag", "");
        const bool isPlan = tag == "Blueprint";
        if ((tag == "Resource" || tag == "Coins") && object->GetValueOrElse("description", "").empty())
            missing.insert(std::string(id) + ": what it is");
        const std::string folder = object->GetValueOrElse(isPlan ? "completedItem.rootPath" : "rootPath", "");
        if (!folder.empty() && !folder.starts_with("Fleet/") && !folder.starts_with("meta/"))
            look("GameAssets/UIComponents/" + folder + (isPlan ? "/iconbp.png" : "/icon.png"));
    }
    EXPECT_GT(count, 300);
    EXPECT_EQ(fmt::format("{}", fmt::join(missing, "\n")), "");
    Context::Init();
}

// Without a picture, a gate couldn't be tapped on the map.
TEST_F(GameContentTest, HasAPictureForEachKindOfGate) {
    for (const GateKind& kind : GateKinds()) {
        const std::string look = fmt::format("GameAssets/MetaObjects/{}/params.template", kind.Look);
        EXPECT_TRUE(kind.Look.empty() || DataManager::Inst().FileExists(look)) << kind.Tag;
    }
}

// Puts links to a part of the game's content into `folder`: no large pictures, and only few pictures of each kind.
// Packing everything would take a minute.
static void LinkSomeContent(const fs::path& folder) {
    constexpr int PICTURES = 10;
    constexpr uintmax_t LARGE = 300'000;
    std::map<std::string, int> pictures;  // how many pictures each folder has
    for (const auto& entry : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        const std::string path = entry.path().lexically_relative(CONTENT_FOLDER).generic_string();
        const auto isMore = [&] {
            return entry.file_size() > LARGE
                || ++pictures[path.substr(0, path.find('/', path.find('/') + 1))] > PICTURES;
        };
        if (!entry.is_regular_file() || (path.ends_with(".png") && isMore())) continue;
        fs::create_directories((folder / path).parent_path());
        fs::create_symlink(fs::absolute(entry.path()), folder / path);
    }
}

TEST_F(GameContentTest, CanBeDownloaded) {
    LinkSomeContent(In("some"));
    ASSERT_EQ(PublishContent(In("some"), In("network")), "");
    HttpsServer server;
    HttpTransfer::SetRootCertificates(TlsServer::RootCertificate());
    for (const auto& entry : fs::recursive_directory_iterator(In("network")))
        if (entry.is_regular_file())
            server.Serve("/" + entry.path().lexically_relative(In("network")).generic_string(),
                Got(entry.path().lexically_relative(mFolder).generic_string()));
    Assets::SetFolder("");
    Paths::Cache = In("cache");
    DataManager::RecreateSingleton();
    DataManager::Inst().Init(server.Url("/assets/bundles/apk_etc/"));

    auto user = New<ContentUser>();
    std::map<std::string, int> asked;  // how many files of each bundle were requested; a few are enough
    for (const auto& entry : fs::recursive_directory_iterator(In("some"))) {
        const std::string path = entry.path().lexically_relative(In("some")).generic_string();
        if (!entry.is_regular_file() || path == ".built" || path.ends_with("_.bytes") || path.starts_with("Drawn/"))
            continue;
        if (++asked[path.substr(0, path.find('/', path.find('/') + 1))] <= 8) user->Ask(AskedFor(path));
    }
    user->Ask("config/load/ProfanityChineseCfg.txt");  // this file is inside of a pack
    EXPECT_TRUE(RunFramesUntil(
        [&] {
            DataManager::Inst().Update();
            return !DataManager::Inst().PendingCount();
        },
        90))
        << "all pictures are read";
    EXPECT_EQ(user->Errors, 0) << Log.Lines();
    EXPECT_GT(asked.size(), 10u);
    Paths::Cache.clear();
}

TEST_F(GameContentTest, FiltersProfanityInNames) {
    ProfanityFilter::RecreateSingleton();
    const ProfanityFilter& filter = ProfanityFilter::Inst();
    Config::Inst().CHINESE_FILTERING = true;
    ProfanityFilter::Inst().Init();
    EXPECT_TRUE(RunFramesUntil([&] {
        DataManager::Inst().Update();
        return !DataManager::Inst().PendingCount();
    }));
    for (const char* name : {"Captain Nemo", "Dr. Scunthorpe", "Éowyn 2", "老船长"})
        EXPECT_TRUE(filter.IsAcceptableBaseName(name)) << name;
    for (const char* name : {"Game Master", "two  blanks", "a bastard", "一个混蛋"})
        EXPECT_FALSE(filter.IsAcceptableBaseName(name)) << name;
    EXPECT_EQ(filter.ValidateNameCharacter("Nem", 'o'), U'o');
    EXPECT_TRUE(filter.IsBadAllianceTagInput("A", '!'));
    EXPECT_FALSE(filter.IsBadAllianceTagInput("A", U'Ж'));
    Config::Inst().CHINESE_FILTERING = false;
    EXPECT_EQ(filter.FilterMessage("What a bastard!", '*'), "What a *******!");
    EXPECT_EQ(Log.Lines().find("[ERROR]"), std::string::npos) << Log.Lines();
    ProfanityFilter::RecreateSingleton();
}

TEST_F(GameContentTest, DefinesAllSettingsThatTheGameUses) {
    ClientSettingsManager::RecreateSingleton();
    ClientSettingsManager& settings = ClientSettingsManager::Inst();
    NoServer server;
    settings.Init(
        server, "config/load/SavedSettingsCfg.txt", MultiStageCallback::Create("settings", Call::EmptyCall()));
    for (int frame = 0; frame < 5; ++frame) {
        DataManager::Inst().Update();
        Workers::Finish();
        MainThread::RunPosted();
    }
    settings.LoadServerSettingsFromJSON("{}");
    for (const char* key : {"interface.volume", "dialog.sfhullselec.hullScrPos", "dialog.itemselector.s_weap.catScrPos",
             "camera.baseZoom"}) {
        float value;
        EXPECT_TRUE(settings.TryGetSetting(key, value)) << key;
    }
    EXPECT_EQ(settings.GetSettingOrElse("dialog.missionHub.tab", ""), "tlc");
    EXPECT_TRUE(settings.GetSettingOrElse("base.enablecoinspendwarning", false));
    EXPECT_EQ(Log.Reports(), "");
    ClientSettingsManager::RecreateSingleton();
}

// Checks all dialogs: everything that a template names must exist.
TEST_F(GameContentTest, AllTemplatesCanBeShownWithoutProblems) {
    const Ref<Window> window = OpenTestWindow(1024, 768);
    CapturedConsole console;
    World world;
    const auto renderer = New<SceneRenderer>(world);
    InterfaceRoot& root = InterfaceRoot::Open();
    int count = 0;
    for (const auto& file : fs::recursive_directory_iterator(CONTENT_FOLDER)) {
        if (file.path().extension() != ".template") continue;
        const std::string path = fs::relative(file.path(), CONTENT_FOLDER).string();
        SCOPED_TRACE(path);
        const Template* found = Template::Find(path);
        ASSERT_TRUE(found) << console.Lines();
        if (path == "UIAssets/UIRoot.template") continue;
        SceneObject& shown = AddChild(root.Object(), *found);
        world.RunFrame();
        shown.DestroyNow();
        EXPECT_EQ(console.Lines(), "");
        ++count;
    }
    EXPECT_GT(count, 10);
    Template::ForgetAll();
}

TEST_F(GameContentTest, ButtonsUseTheThemesPictures) {
    World world;
    SceneObject& object = Template::Find("UIAssets/GenericComponents/RedButton")->Instantiate();
    auto& button = *object.Get<MultiStateButton>();
    const std::string& look = object.Get<Sprite>()->Name();
    EXPECT_EQ(look, "button.danger");
    button.OnPress(true);
    EXPECT_EQ(look, "button.danger.down");
    button.OnPress(false);
    EXPECT_EQ(look, "button.danger");
    button.SetButtonEnabled(false);
    EXPECT_EQ(look, "button.danger.disabled");
    Template::ForgetAll();
}

TEST_F(GameContentTest, SamplesMatchTheirReferencePictures) {
    const struct {
        const char* Template;
        const char* Picture;
        int Width, Height;
    } ROWS[] = {
        {"Samples/Languages", "texts", 1280, 800},
    };

    for (const auto& row : ROWS) {
        SCOPED_TRACE(row.Picture);
        Clock::Manual time;
        PictureScene scene(row.Width, row.Height);
        InterfaceRoot& root = InterfaceRoot::Open();
        root.GetCamera()->SetClearing(Clearing::COLOR_AND_DEPTH);
        const Template* found = Template::Find(row.Template);
        ASSERT_TRUE(found);
        AddChild(root.Object(), *found);
        scene.Draw();
        scene.Draw();
        ExpectPicture(row.Picture);
        EXPECT_LE(Graphics::LastFrame().Calls, 10);

        const int updates = Panel::CountUpdates();
        scene.Draw();
        EXPECT_EQ(Panel::CountUpdates(), updates);  // if nothing has changed, no panel is drawn again
    }
    Template::ForgetAll();
}

TEST_F(GameContentTest, AllSoundBanksCanBePlayed) {
    AudioEngine& engine = AudioEngine::Inst();
    World world;
    engine.Init();
    std::set<std::string> banks{"uiselect"};
    static const std::regex NAMED(R"re((?:PlayBank|GetSoundFromBankName|PlayMusicStinger)\("([^"]+)")re");
    for (const char* room : {"Game", "Lib"})
        for (const auto& file : fs::recursive_directory_iterator(room)) {
            std::string text;
            if (!file.is_regular_file() || !ReadFile(file.path().string(), text)) continue;
            for (std::sregex_iterator found(text.begin(), text.end(), NAMED), end; found != end; ++found)
                banks.insert((*found)[1]);
        }
    for (const auto& file : fs::directory_iterator(std::string(CONTENT_FOLDER) + "/GameAssets/Audio/Banks"))
        banks.insert(file.path().stem().string());
    EXPECT_GE(banks.size(), 199u);

    const struct Rocket : IAudioPropertyProvider {
        bool HasAudioProperty(std::string_view key, std::string_view value) const override {
            return key == "category" && value == "rocket";
        }
    } rocket;

    for (const char* bank : {"weaponfire", "weaponfly", "weaponhit"})
        EXPECT_NE(engine.GetSoundFromBankName(bank, &rocket)->EventName, engine.GetSoundFromBankName(bank)->EventName)
            << "each kind of weapon has its own voice";
    for (const std::string& bank : banks) {
        const Ref<SoundInitParams> request = engine.GetSoundFromBankName(bank);
        ASSERT_TRUE(request->IsValid) << bank;
        EXPECT_TRUE(request->BankObject->PoolObject && request->BankObject->CategoryObject) << bank;
        for (const AudioLookupParams& lookup : request->BankObject->Lookups) {
            if (lookup.Event == AudioEventParams::SILENT) continue;
            ASSERT_TRUE(lookup.EventObject && !lookup.EventObject->AssetURLS.empty()) << bank << ": " << lookup.Event;
            for (const std::string& clip : lookup.EventObject->AssetURLS)
                EXPECT_TRUE(Assets::Has("GameAssets/" + clip + ".wav", SOUND_KIND)) << bank << ": " << clip;
        }
    }
    AudioEngine::RecreateSingleton();
}

}  // namespace qd
