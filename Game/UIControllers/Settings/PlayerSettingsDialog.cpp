#include "Game/Accounts/FrameworkPlayerSettings.h"
#include "Game/Comms/AnalyticsService.h"
#include "Game/Controllers/Base/WhatsNewManagerController.h"
#include "Game/Doors/Accounts.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/UIControllers/Settings/ChatLanguages.h"
#include "Game/UIControllers/Settings/GameLanguage.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/ClientSettings/ClientSettingsManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Event/InputMap.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Graphics/Window.h"
#include "Platform/Widgets/HitArea.h"
#include "Platform/Widgets/InputField.h"
#include "Platform/Widgets/Label.h"
#include "Platform/Widgets/LayoutTable.h"
#include "Platform/Widgets/Slider.h"

namespace qd {

// ---- One setting ----

// Connects a switch or slider with a setting. Shows the setting's value, and changes it.
class PlayerSettingsButton : public ZelBehaviour {
    DESCRIBED(PlayerSettingsButton, ZelBehaviour)
public:
    FIELD(std::string, m_Key);  // the setting's name, such as "interface.music"; if empty, `SetUpSettings` sets it
    // If true, the switch is on while the setting is off. The music's switch needs this, since the setting
    // "interface.music" is on when the music is muted.
    FIELD(bool, m_IsInverted) = false;
    FIELD(WeakRef<ToggleSwitch>, m_SettingSwitch);
    FIELD(WeakRef<Slider>, m_Slider);
    FIELD(WeakRef<Label>, m_ValueLabel);

    DESCRIBED_END
    const std::string& Key() const { return m_Key; }

    void SetUpSettings(std::string_view key, std::string_view description) {
        m_Key = key;
        m_SettingSwitch->Init(
            description, key, CallWith<ToggleSwitch&>::Make<&PlayerSettingsButton::ResponseOnSwitch>(this));
        Follow();
    }

    void Refresh() {
        const ClientSettingsManager& settings = ClientSettingsManager::Inst();
        bool isOn = false;
        float value = 0;
        mIsShowing = true;
        if (m_SettingSwitch && settings.TryGetSetting(m_Key, isOn)) m_SettingSwitch->Set(isOn != m_IsInverted);
        if (m_Slider && settings.TryGetSetting(m_Key, value)) m_Slider->SetValue(value);
        mIsShowing = false;
        ShowPercentage();
    }
protected:
    void OnCreated() override {
        if (m_Slider) m_Slider->OnDragFinished.Add<&PlayerSettingsButton::ResponseOnSlider>(this);
        if (m_Slider) m_Slider->OnValueChanged.Add<&PlayerSettingsButton::ShowPercentage>(this);
        if (m_Key.empty()) return;
        if (m_SettingSwitch)
            m_SettingSwitch->Init(m_SettingSwitch->m_Label ? std::string(m_SettingSwitch->m_Label->SourceText) : "",
                m_Key, CallWith<ToggleSwitch&>::Make<&PlayerSettingsButton::ResponseOnSwitch>(this));
        Follow();
    }
private:
    // The player may also change the setting on another device.
    void Follow() {
        ClientSettingsManager::Inst().OnValueChanged.Add<&PlayerSettingsButton::ResponseOnValue>(this);
        ClientSettingsManager::Inst().OnClientSettingsLoadedCallback.Add<&PlayerSettingsButton::Refresh>(this);
        Refresh();
    }

    void ResponseOnValue(std::string_view key) {
        if (key == m_Key) Refresh();
    }

    void ResponseOnSwitch(ToggleSwitch& button) {
        if (mIsShowing) return;
        ClientSettingsManager::Inst().SetSetting(m_Key, button.State() != m_IsInverted);
        if (m_Key != "base.enablecoinspendwarning") return;
        const Ref<ValueMap> about = New<ValueMap>();
        about->Set("show_warning", button.State());
        about->Set("uielement", Object().Path());
        AnalyticsService::Inst().LogUI("enable_coin_spend_warning", about);
    }

    void ShowPercentage() {
        if (m_ValueLabel) m_ValueLabel->SetText(fmt::format("{:.0f}%", m_Slider->GetValue() * 100));
    }

    void ResponseOnSlider() {
        ClientSettingsManager::Inst().SetSetting(m_Key, m_Slider->GetValue());
        AudioEngine::PlayBank("uiselect");  // this sound lets the player hear the new volume
    }

    // true while `Refresh` sets the switch; the switch then raises an event, although the player hasn't pressed it
    bool mIsShowing = false;
};
DESCRIBE(PlayerSettingsButton)

// The list of control schemes. A scheme says with which gestures the player gives orders to ships and fleets. The
// explanation of the selected scheme is in "dialog.controls.help".
class ControlSchemeList : public ZelBehaviour {
    DESCRIBED(ControlSchemeList, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_List);
    DESCRIBED_END
protected:
    void OnCreated() override {
        ShowHelp();
        ClientSettingsManager::Inst().OnValueChanged.Add<&ControlSchemeList::ShowHelp>(this);
    }

    void OnFirstFrame() override {
        for (const ControlScheme& scheme : InputMap::ControlSchemes())
            if (scheme.Id != Scheme::Web_Mobile)
                m_List->AddButton(TextOf("[/s.common_combat_keybinds_categories_", scheme.Id),
                    GameInputMap::SchemeToSettingName(scheme.Id));
        ShowChosen();
        InputMap::OnSchemeChanged.Add<&ControlSchemeList::ShowChosen>(this);
        m_List->OnItemSelected.Add<&ControlSchemeList::OnChosen>(this);
    }
private:
    static std::string TextOf(std::string_view key, Scheme scheme) {
        std::string name(GameInputMap::SchemeToSettingName(scheme));
        std::ranges::transform(name, name.begin(), [](unsigned char c) { return static_cast<char>(std::tolower(c)); });
        return std::string(key) + name + "]";
    }

    void ShowChosen() {
        m_List->SelectButtonByIdentifier(GameInputMap::SchemeToSettingName(InputMap::GetCurrentScheme().Id));
    }

    void ShowHelp() {
        const bool isOnce = ClientSettingsManager::Inst().GetSettingOrElse("interface.swaptargetcontrols", true);
        Context::Root().SetItem("dialog.controls.taps", isOnce ? 1 : 2);
        Context::Root().SetItem(
            "dialog.controls.help", TextOf("[/s.settings_controls_", InputMap::GetCurrentScheme().Id));
    }

    void OnChosen(std::string_view name) {
        InputMap::SetSchemeFromId(GameInputMap::SettingStringToScheme(name));
        ClientSettingsManager::Inst().SetSetting("interface.keybind", std::string(name));
        ShowHelp();
    }
};
DESCRIBE(ControlSchemeList)

// ---- The pages ----

// The page with the general settings. It lists all settings that are marked as visible.
class DynamicControlPage : public TabContent {
    DESCRIBED(DynamicControlPage, TabContent)
    FIELD(TemplateRef, m_GenericBoolRowTemplate);
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Table);
    REQUIRED_FIELD(WeakRef<ToggleSwitch>, m_FullScreen);
    METHOD(OnCommunityUpdatesClick);
    METHOD(OnGraphicsClick);
    METHOD(OnLanguagesClick);
    METHOD(OnGameLanguageClick);
    DESCRIBED_END
public:
    void OnLanguagesClick() { OpenDialog<ChatLanguagesInitData>(); }
    void OnGameLanguageClick() { OpenDialog<GameLanguageInitData>(); }

    void OnGraphicsClick() {
        constexpr std::string_view KEY = "interface.graphics";
        ClientSettingsManager& settings = ClientSettingsManager::Inst();
        settings.SetSetting(KEY, settings.GetSettingOrElse(KEY, "auto") == "fine" ? "auto" : "fine");
    }

    void OnCommunityUpdatesClick() {
        if (auto* notes = WhatsNewManagerController::Current())
            notes->RequestWhatsNew("0", 0, WhatsNewManagerController::AskedBy::PLAYER);
    }
protected:
    void OnCreated() override {
        ChatLanguages::Show();
        GameLanguageInitData::Show();
        const Template* row = m_GenericBoolRowTemplate.Get();
        for (const SettingsDialogDetails& entry : ClientSettingsManager::Inst().ValuesVisibleInSettingsDialog()) {
            if (!row || entry.ValueType != Value::Kind::BOOL
                || entry.Key == "interface.scroll"  // the client doesn't use this setting
                || ClientSettingsManager::IsSettingHiddenBehindFlag(entry.HideBehindFlag))
                continue;
            if (auto* button = AddRowTo(m_Table->Object(), *row).Get<PlayerSettingsButton>())
                button->SetUpSettings(entry.Key, entry.Description);
        }
        const Window* window = Window::Current();
        m_FullScreen->Object().SetActive(window);
        m_FullScreen->Set(window && window->IsFullScreen());
        m_FullScreen->Init("[/s.settings_full_screen]", "fullscreen",
            CallWith<ToggleSwitch&>::Make<&DynamicControlPage::OnFullScreenButtonPress>(this));
        m_Table->RepositionLater();
    }

    void OnFrame() override {
        const int width = m_Table->Object().Parent()->Parent()->Get<Widget>()->Width();
        if (std::exchange(mWidth, width) != width)
            for (SceneObject* row : m_Table->Children()) row->Get<Widget>()->SetWidth(width);
        // the player may also switch to full screen with F11
        const Window* window = Window::Current();
        if (window && window->IsFullScreen() != m_FullScreen->State()) m_FullScreen->Set(window->IsFullScreen());
    }
private:
    int mWidth = 0;
    void OnFullScreenButtonPress(ToggleSwitch& button) {
        Window* window = Window::Current();
        if (!window || window->IsFullScreen() == button.State()) return;
        window->SetFullScreen(button.State());
        AudioEngine::PlayBank(button.State() ? "uibuttonmaximise" : "uibuttonminimise");
    }
};
DESCRIBE(DynamicControlPage)

// The page on which the player chooses the notifications that they get while the game is closed. Each change is
// immediately stored with the player's account.
class OfflineNotifControlPage : public TabContent {
    DESCRIBED(OfflineNotifControlPage, TabContent)
    // each switch's object is named after its setting, such as "combat"
    FIELD(std::vector<WeakRef<ToggleSwitch>>, m_Settings);
    REQUIRED_FIELD(WeakRef<ToggleSwitch>, m_OnDevice);  // one of `m_Settings`
    REQUIRED_FIELD(WeakRef<ToggleSwitch>, m_All);       // is on while all other switches are on
    // is switched on when the player enters an address, and off when they remove it
    REQUIRED_FIELD(WeakRef<ToggleSwitch>, m_ByEmail);
    REQUIRED_FIELD(WeakRef<InputField>, m_Email);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_InvalidEmail);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    METHOD(OnEmailChanged);
    METHOD(SaveSettings);
    DESCRIBED_END
public:
    void OnEmailChanged() {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        const bool hasAddress = !TypedEmail().empty() && IsValidEmail();
        m_InvalidEmail->SetActive(!IsValidEmail());
        m_ByEmail->Object().Get<MultiStateButton>()->SetButtonEnabled(
            mIsFresh && kept && kept->IsLoaded() && (hasAddress || m_ByEmail->State()));
    }

    // Requests the settings again, since the player may have changed them on another device.
    void OnTabContentEnabled() override {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        if (kept && !mIsFresh)
            m_Wait->Ask(Call::Make<&FrameworkPlayerSettings::SendFrameworkPlayerSettingsRequest>(kept.Get()));
    }
    void OnTabContentDisabled() override { SaveSettings(); }
protected:
    void OnCreated() override {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        if (kept) kept->OnLoaded.Add<&OfflineNotifControlPage::ResponseOnLoaded>(this);
        m_Email->OnSelected.Add<&OfflineNotifControlPage::SaveSettings>(this);
        for (const auto& button : m_Settings) button->OnClicked.Add<&OfflineNotifControlPage::ResponseOnSwitch>(this);
        m_ByEmail->OnClicked.Add<&OfflineNotifControlPage::ResponseOnByEmail>(this);
        m_All->OnClicked.Add<&OfflineNotifControlPage::SwitchAllNotifications>(this);
        ShowSettings();
    }

    void OnZelDestroy() override {
        SaveSettings();
        TabContent::OnZelDestroy();
    }
private:
    std::vector<WeakRef<ToggleSwitch>> Switches() const {
        std::vector<WeakRef<ToggleSwitch>> all = m_Settings;
        all.push_back(m_ByEmail);
        return all;
    }

    // If the player wants to be told of something, they must also be told somewhere.
    void ResponseOnSwitch() {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        const bool wantsMore = kept && std::ranges::any_of(m_Settings, [&](const auto& button) {
            return button->State() && !kept->GetBoolSetting(button->Key());
        });
        if (wantsMore && !m_ByEmail->State()) m_OnDevice->Set(true);
        ShowAll();
        SaveSettings();
    }

    void ResponseOnByEmail() {
        OnEmailChanged();
        SaveSettings();
    }

    void SwitchAllNotifications() {
        for (const auto& button : m_Settings) button->Set(m_All->State());
        SaveSettings();
    }

    void ShowAll() {
        m_All->Set(std::ranges::all_of(m_Settings, [](const auto& button) { return button->State(); }));
    }

    void ResponseOnLoaded() {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        mIsFresh = kept && kept->IsLoaded();
        if (!mIsFresh) m_Wait->GiveUp();
        ShowSettings();
    }

    void ShowSettings() {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        const bool isThere = mIsFresh && kept && kept->IsLoaded();
        if (isThere) m_Wait->Finish();
        if (isThere) m_Email->SetValue(kept->Email());
        m_Email->Object().GetOrAdd<HitArea>().SetEnabled(isThere);
        for (const auto& button : Switches()) {
            if (isThere) button->Set(kept->GetBoolSetting(button->Key()));
            button->Object().Get<MultiStateButton>()->SetButtonEnabled(isThere);
        }
        m_All->Object().Get<MultiStateButton>()->SetButtonEnabled(isThere);
        ShowAll();
        OnEmailChanged();
    }

    std::string TypedEmail() const { return std::string(Trimmed(m_Email->GetValue())); }

    bool IsValidEmail() const {
        const std::string typed = TypedEmail();
        static const Regex EMAIL = StringUtil::CreateEmailValidationRegex();
        return typed.empty() || EMAIL.IsMatch(typed);
    }

    void SaveSettings() {
        const Ref<FrameworkPlayerSettings> kept = doors::Accounts::PlayerSettings();
        if (!mIsFresh || !kept || !kept->IsLoaded() || !m_Email) return;
        bool hasChanged = false;
        if (const std::string typed = TypedEmail(); typed != kept->Email() && IsValidEmail()) {
            if (typed.empty() != kept->Email().empty()) m_ByEmail->Set(!typed.empty());
            kept->SetEmail(typed);
            OnEmailChanged();
            hasChanged = true;
        }
        for (const auto& button : Switches()) {
            if (!button || button->State() == kept->GetBoolSetting(button->Key())) continue;
            kept->SetBoolSetting(button->Key(), button->State());
            hasChanged = true;
        }
        if (hasChanged) kept->SaveFrameworkPlayerSettings();
    }
    bool mIsFresh = false;  // whether the server has sent the settings since the page was opened
};
DESCRIBE(OfflineNotifControlPage)

// ---- The dialog ----

class PlayerSettingsDialog : public DialogController {
    DESCRIBED(PlayerSettingsDialog, DialogController)
    REQUIRED_FIELD(WeakRef<TabGroupManager>, mTabGroup);
    METHOD(OnInviteClick);
    DESCRIBED_END
public:
    void OnInviteClick() { OpenDialog<InviteFriendsInitData>(); }

    void InitDialog(PlayerSettingsInitData& record) {
        Context::Root().SetItem(
            // some servers have no notes about new features
            "dialog.hasNews", WhatsNewManagerController::Current() ? 1 : 0);
        mTabGroup->SetStartTab(record.StartTab);
    }

    bool GoTo(PlayerSettingsInitData& record) {
        return record.StartTab.empty() || (mTabGroup->SelectTabByString(record.StartTab), true);
    }
};
DESCRIBE(PlayerSettingsDialog)

static const RegisteredDialog SETTINGS_DIALOGS[] = {
    {"PlayerSettings", 50, 10, "UIAssets/Settings/PlayerSettingsDialog.template",
        &RegisteredDialogs::Add<PlayerSettingsDialog, PlayerSettingsInitData>},
};
static const RegisteredDialogs SETTINGS(SETTINGS_DIALOGS);

}  // namespace qd
