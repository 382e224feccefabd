#include "Game/UIControllers/Settings/ChatLanguages.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/UIControllers/Common/Controls/SmallControls.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/RowsFromData.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Device/Preferences.h"
#include "Platform/Widgets/LayoutTable.h"

namespace qd {

static constexpr std::string_view OTHER_LANGUAGES = "unknown";  // means all languages that aren't in the list

void ChatLanguages::Show() {
    Config& config = Config::Inst();
    const auto languages = Config::AllLanguageList();
    const auto written = std::ranges::find(languages, std::string_view(config.ChatLanguage()), &Config::Language::Code);
    const int count = config.NumberOfLanguagesToTranslate();
    std::string_view translated = "[/s.settings_trans_lang_some]";
    if (count == 0) translated = "[/s.settings_trans_lang_none]";
    else if (count == config.TotalNumberOfLanguagesToTranslate() - 1) translated = "[/s.settings_trans_lang_all]";
    const Ref<Context> node = Context::Root().Get("dialog.chatLanguages");
    node->SetPlainText(
        "written", written == languages.end() ? config.ChatLanguage() : std::string(written->DisplayName));
    node->SetItem("translated", translated);
}

// The dialog for the languages of the chat. Changes take effect at once.
class ChatLanguagesDialog : public DialogController {
    DESCRIBED(ChatLanguagesDialog, DialogController)
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Written);
    REQUIRED_FIELD(WeakRef<LayoutTable>, m_Translated);
    FIELD(TemplateRef, m_RowTemplate);
    DESCRIBED_END
public:
    void InitDialog(ChatLanguagesInitData&) {
        for (const Config::Language& language : Config::AllLanguageList()) {
            m_Written->AddButton(language.DisplayName, language.Code);
            AddSwitch(language.DisplayName, language.Code);
        }
        AddSwitch("[/s.settings_other_language]", OTHER_LANGUAGES);
        m_Written->SelectButtonByIdentifier(Config::Inst().ChatLanguage());
        m_Written->OnItemSelected.Add<&ChatLanguagesDialog::OnWrittenSelected>(this);
        ShowOthers();
    }
protected:
    void OnFrame() override {  // the player may have changed the setting on another device
        const std::string& written = Config::Inst().ChatLanguage();
        if (mShown == written) return;
        mShown = written;
        m_Written->SelectButtonByIdentifier(written);
        ShowOthers();
    }
    void OnZelDestroy() override {
        Preferences::Save();
        DialogController::OnZelDestroy();
    }
private:
    void AddSwitch(std::string_view name, std::string_view code) {
        const Template* row = m_RowTemplate.Get();
        auto* button = row ? AddRowTo(m_Translated->Object(), *row).Get<ToggleSwitch>() : nullptr;
        if (!button) return;
        button->Init(name, code, CallWith<ToggleSwitch&>::Make<&ChatLanguagesDialog::OnSwitched>(this));
    }

    // Hides the switch for the player's own language, which needs no translation.
    void ShowOthers() {
        for (ToggleSwitch* button : Object().GetAllInSubtree<ToggleSwitch>(Inactive::INCLUDE)) {
            const bool isOther = button->Key() != Config::Inst().ChatLanguage();
            button->Object().SetActive(isOther);
            if (isOther) button->Set(Config::Inst().ShouldTranslateLanguage(button->Key()));
        }
        m_Translated->RepositionLater();
        ChatLanguages::Show();
    }

    void OnWrittenSelected(std::string_view code) {
        Config& config = Config::Inst();
        if (code == config.ChatLanguage()) return;
        config.SetChatLanguage(code);
        config.OnSendChatLanguage.Raise();
        ShowOthers();
    }

    void OnSwitched(ToggleSwitch& button) {
        Config::Inst().SetShouldTranslateLanguage(button.Key(), button.State());
        ChatLanguages::Show();
    }

    std::string mShown;
};
DESCRIBE(ChatLanguagesDialog)

static const RegisteredDialog LANGUAGE_DIALOGS[] = {
    {"Chat Language Settings Popup", 40, 0, "UIAssets/Settings/ChatLanguagesDialog.template",
        &RegisteredDialogs::Add<ChatLanguagesDialog, ChatLanguagesInitData>},
};
static const RegisteredDialogs LANGUAGES(LANGUAGE_DIALOGS);

}  // namespace qd
