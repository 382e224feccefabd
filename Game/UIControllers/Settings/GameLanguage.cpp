#include "Game/UIControllers/Settings/GameLanguage.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Popups.h"
#include "Game/Doors/Session.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Engine/GameData/Context.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/Json.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

static void ShowLanguageName(std::string_view key, std::string_view code) {
    const auto languages = Config::AllLanguageList();
    const auto language = std::ranges::find(languages, code, &Config::Language::Code);
    Context::Root().SetPlainText(
        "dialog.gameLanguage." + std::string(key), language == languages.end() ? code : language->DisplayName);
}

void GameLanguageInitData::Show() { ShowLanguageName("name", Config::Inst().DEFAULT_LANGUAGE); }

// Lets the player choose the language of the game. It is stored with the player's account, and the server then makes
// the session reload.
class GameLanguageDialog : public DialogController {
    DESCRIBED(GameLanguageDialog, DialogController)
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Languages);
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    DESCRIBED_END
public:
    void InitDialog(GameLanguageInitData&) {
        for (const Config::Language& language : Config::AllLanguageList())
            if (DataManager::Inst().HasLanguage(language.Code))
                m_Languages->AddButton(language.DisplayName, language.Code);
        m_Languages->SelectButtonByIdentifier(Config::Inst().DEFAULT_LANGUAGE);
        m_Languages->OnItemSelected.Add<&GameLanguageDialog::ResponseOnChoice>(this);
    }
private:
    void ResponseOnChoice(std::string_view code) {
        const std::string& present = Config::Inst().DEFAULT_LANGUAGE;
        // the present language stays selected until the game has reloaded
        m_Languages->SelectButtonByIdentifier(present);
        if (code == present) return;
        ShowLanguageName("asked", code);
        doors::Popups::Ask({.Tag = "LOCALE_CONFIRMATION",
                               .Title = "[/s.settings_choose_language]",
                               .Message = "[/s.settings_langauge_confirmation]",
                               .Buttons = {{"[/dialog.gameLanguage.asked]", "yes"}, popups::CANCEL}},
            Call::Make<&GameLanguageDialog::Ask>(this, std::string(code)));
    }

    void Ask(std::string_view code) { m_Wait->Ask(Call::Make<&GameLanguageDialog::Send>(this, std::string(code))); }

    void Send(std::string_view code) {
        if (FrameworkGatewayConnection* comms = doors::Session::FrameworkComms())
            comms->SetLanguage(WriteJson({{"language", code}}),
                FrameworkCall::Make<&GameLanguageDialog::ResponseOnSent>(nullptr, this));
    }

    // Tells the player if the server has refused the change, even if the dialog is closed.
    static void ResponseOnSent(const FrameworkResponse& response, const Ref<GameLanguageDialog>& dialog) {
        if (response.Successful) return;
        if (dialog) dialog->m_Wait->Finish();
        ShowRefusal();
    }

    static void ShowRefusal() {
        doors::Popups::ShowOutcome({.Tag = "LOCALE_REFUSED",
            .Title = "[/s.settings_choose_language]",
            .Message = "[/s.settings_language_refused]"});
    }
};
DESCRIBE(GameLanguageDialog)

static const RegisteredDialog GAME_LANGUAGE_DIALOGS[] = {
    {"Game Language Settings Popup", 40, 0, "UIAssets/Settings/GameLanguageDialog.template",
        &RegisteredDialogs::Add<GameLanguageDialog, GameLanguageInitData>},
};
static const RegisteredDialogs GAME_LANGUAGES(GAME_LANGUAGE_DIALOGS);

}  // namespace qd
