#include "Lib/Core/Data/BinaryDescriptorPack.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Tests/Support/BuiltInContent.h"
#include "Tests/Support/CapturedLog.h"
#include <clocale>

namespace qd {

constexpr std::string_view SCHEMA = R"({
    "interface": {
        "sound": {"type": "BOOL", "default": false, "settingsDisplayValue": "Sound", "hideBehindFlag": "audio"},
        "volume": {"type": "float", "default": "0.05", "min": "0", "max": "1"},
        "scroll": {"type": "bool", "default": "true", "settingsDisplayValue": "Scroll", "settingsDisplayPlatforms": "Desktop"}},
    "dialog": {"sector": {"tab": {"type": "string", "default": "map", "limit": "5"}}, "row": {"type": "int", "default": "2", "min": "0", "max": "10"}},
    "odd": {"type": "colour", "default": "red"}, "comment": "no setting"})";

struct SettingsServer : IClientSettingsComms {
    void ChangeClientSetting(std::string_view key, std::string_view value) override {
        (((Sent += key) += "=") += value) += " ";
    }

    std::string Sent;
};

struct SettingsListener : Disposable {
    void OnValue(std::string_view key) { (Heard += key) += " "; }

    void OnAudio(std::string_view key) { ((Heard += "audio:") += key) += " "; }

    void OnLoaded() { Heard += "loaded "; }

    void OnStage() { Heard += "stage "; }

    std::string Heard;
};

static bool IsOn(std::string_view flag) { return flag == "on"; }

struct ClientSettingsTest : testing::Test {
    ClientSettingsTest() {
        ClientSettingsManager::RecreateSingleton();
        Context::Init();
        Settings().OnValueChanged.Add<&SettingsListener::OnValue>(Listener.Get());
        Settings().OnAudioSettingChanged.Add<&SettingsListener::OnAudio>(Listener.Get());
        Settings().OnClientSettingsLoadedCallback.Add<&SettingsListener::OnLoaded>(Listener.Get());
    }

    ~ClientSettingsTest() override { ClientSettingsManager::RecreateSingleton(); }

    static ClientSettingsManager& Settings() { return ClientSettingsManager::Inst(); }

    void LoadSchema() {
        Settings().Init(Server, "config/load/S.txt",
            MultiStageCallback::Create("settings", Call::Make<&SettingsListener::OnStage>(Listener.Get())));
        Content.Load();
    }

    CapturedLog Log;
    BuiltInContent Content{{{"descriptors/config/config_.bytes",
        BinaryDescriptorPack::Write({{"config/load/S.txt", std::string(SCHEMA)}})}}};
    SettingsServer Server;
    Ref<SettingsListener> Listener = New<SettingsListener>();
};

TEST_F(ClientSettingsTest, SchemaAndServersValuesCanArriveInAnyOrder) {
    for (bool serverFirst : {false, true}) {
        ClientSettingsManager::RecreateSingleton();
        Settings().OnClientSettingsLoadedCallback.Add<&SettingsListener::OnLoaded>(Listener.Get());
        Listener->Heard.clear();
        constexpr std::string_view DOCUMENT =
            R"({"interface": {"sound": true, "volume": 0.5, "none": 1}, "dialog": {"sector": {"tab": "too long"}, "row": null}})";
        if (serverFirst) Settings().LoadServerSettingsFromJSON(DOCUMENT);
        LoadSchema();
        if (!serverFirst) {
            int row = 7;
            // defaults don't count as the player's settings
            EXPECT_FALSE(Settings().TryGetSetting("dialog.row", row));
            EXPECT_EQ(row, 0);
            Settings().LoadServerSettingsFromJSON(DOCUMENT);
        }
        EXPECT_EQ(Listener->Heard, "stage loaded ");
        EXPECT_TRUE(Settings().GetSettingOrElse("interface.sound", false));
        EXPECT_EQ(Settings().GetSettingOrElse("interface.volume", 0.0f), 0.5f);
        EXPECT_EQ(Settings().GetSettingOrElse("dialog.sector.tab", ""), "map");
        EXPECT_EQ(Settings().GetSettingOrElse("dialog.row", 0), 2);
        EXPECT_EQ(Settings().GetSettingOrElse("dialog.row", true), true);  // the stored value has another type
    }
    EXPECT_EQ(Server.Sent, "");
    EXPECT_NE(Log.Lines().find("Unable to find setting validator: interface.none"), std::string::npos);
    EXPECT_NE(Log.Lines().find("Unknown type: colour"), std::string::npos);
}

TEST_F(ClientSettingsTest, ChangesReachDataTreeServerAndListeners) {
    LoadSchema();
    Settings().SetSetting("dialog.row", 3);  // has no effect, since the server's values haven't arrived yet
    Settings().LoadServerSettingsFromJSON("no JSON");
    EXPECT_FALSE(Settings().HasDataLoaded());
    Settings().LoadServerSettingsFromJSON("{}");
    Settings().InitialiseContext();
    const Context& root = Context::Root();
    EXPECT_EQ(root.GetValueOrElse("clientSettings.interface.sound", 5), 0);
    EXPECT_EQ(root.GetValueOrElse("clientSettings.interface.volume", 5.0f), 0.05f);
    Listener->Heard.clear();

    Settings().SetSetting("interface.volume", 0.25f);
    Settings().SetSetting("interface.volume", 0.25f);
    Settings().SetSetting("interface.volume", 1.5f);
    Settings().SetSetting("interface.sound", 1);  // has no effect, since the setting has another type
    Settings().SetSetting("interface.sound", true);
    Settings().SetSetting("dialog.sector.tab", "[x]");
    Settings().SetSetting("nothing", true);
    Settings().LoadServerSetting("dialog.row", "9");
    Settings().LoadServerSetting("dialog.row", "9");
    Settings().LoadServerSetting("interface.volume", "0.75");
    EXPECT_EQ(Server.Sent, "interface.volume=0.25 interface.sound=True dialog.sector.tab=[x] ");
    EXPECT_EQ(Listener->Heard,
        "audio:interface.volume interface.volume audio:interface.sound interface.sound dialog.sector.tab dialog.row "
        "audio:interface.volume interface.volume ");
    EXPECT_EQ(root.GetValueOrElse("clientSettings.interface.sound", 5), 1);
    EXPECT_EQ(root.GetValueOrElse("clientSettings.dialog.sector.tab", ""), "[x]");
    EXPECT_NE(
        Log.Reports().find("Invalid client setting type for key: interface.sound, with value: 1"), std::string::npos);
}

TEST_F(ClientSettingsTest, ListsTheSettingsForTheDialog) {
    LoadSchema();
    ASSERT_EQ(Settings().ValuesVisibleInSettingsDialog().size(), 1u);  // the other setting is only for desktops
    const SettingsDialogDetails& sound = Settings().ValuesVisibleInSettingsDialog()[0];
    EXPECT_EQ(sound.Description + " " + sound.Key + " " + sound.HideBehindFlag, "Sound interface.sound audio");
    EXPECT_EQ(sound.ValueType, Value::Kind::BOOL);
    ClientSettingsManager::IsFeatureEnabled.SetFunction<&IsOn>();

    const struct {
        const char* Expression;
        bool IsHidden;
    } ROWS[] = {{"", false}, {"on", false}, {"off", true}, {"!on", true}, {"!off", false}, {"on,,!off", false},
        {"on,!on", true}};

    for (const auto& row : ROWS)
        EXPECT_EQ(ClientSettingsManager::IsSettingHiddenBehindFlag(row.Expression), row.IsHidden) << row.Expression;
    ClientSettingsManager::IsFeatureEnabled.Clear();
}

TEST_F(ClientSettingsTest, ReadsNumbersFromTextInAnyLanguage) {
    const char* const before = std::setlocale(LC_ALL, nullptr);
    const std::string old = before ? before : "C";
    std::setlocale(LC_ALL, "de_DE.UTF-8");  // in this language, "0.05" would be read as 5
    LoadSchema();
    Settings().LoadServerSettingsFromJSON("{}");
    EXPECT_EQ(Settings().GetSettingOrElse("interface.volume", 0.0f), 0.05f);

    const struct {
        const char* Key;
        const char* Text;
        bool Changes;
    } ROWS[] = {{"interface.volume", "1", true}, {"interface.volume", "0,25", true}, {"interface.volume", "NaN", false},
        {"interface.volume", "1.1", false}, {"interface.volume", " +0.5e0 ", true}, {"dialog.row", "0", true},
        {"dialog.row", "10", true}, {"dialog.row", "11", false}, {"dialog.row", "-1", false},
        {"dialog.row", "x", false}, {"interface.sound", "TRUE", true}, {"interface.sound", "1", false},
        {"interface.sound", "", false}, {"dialog.sector.tab", "fünf!", true}, {"dialog.sector.tab", "sechs!", false},
        {"dialog.sector.tab", "", false}};

    for (const auto& row : ROWS) {
        Listener->Heard.clear();
        Settings().LoadServerSetting(row.Key, row.Text);
        EXPECT_EQ(!Listener->Heard.empty(), row.Changes) << row.Key << " " << row.Text;
    }
    std::setlocale(LC_ALL, old.c_str());
}

TEST_F(ClientSettingsTest, KeepsSessionValuesAndRecentHulls) {
    Settings().SetSessionValue("popup", true);
    int number = 0;
    EXPECT_FALSE(Settings().TryGetSessionValue("popup", number));
    EXPECT_TRUE(Settings().GetSessionValueOrElse("popup", false));
    Settings().RemoveSessionValue("popup");
    EXPECT_FALSE(Settings().GetSessionValueOrElse("popup", false));
    for (int i = 0; i < 11; ++i) Settings().AddHull("hull" + std::to_string(i));
    Settings().AddHull("hull5");
    EXPECT_EQ(Settings().GetRecentHulls().size(), 10u);
    EXPECT_EQ(Settings().GetRecentHulls().front() + Settings().GetRecentHulls().back(), "hull1hull5");
}

}  // namespace qd
