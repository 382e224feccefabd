#include "Game/Session/InterfaceLanguage.h"
#include "Game/Comms/Framework/FrameworkGatewayConnection.h"
#include "Game/Doors/Session.h"
#include "Game/Session/BootTexts.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Data/DataManager.h"
#include "Lib/Core/Logger.h"
#include "Platform/Base/Json.h"
#include "Platform/Device/Device.h"
#include "Platform/Device/Preferences.h"

namespace qd {

static constexpr Logger languageLog("InterfaceLanguage");
constexpr std::string_view LOCALE_PREFERENCE = "game.locale";

static void Use(std::string_view code) {
    Config::Inst().DEFAULT_LANGUAGE = code;
    Config::Inst().CURRENT_CULTURE = &FindCulture(code);
    BootTexts::Load(code);
}

static void KeepLanguage(std::string_view code) {
    Preferences::SetText(LOCALE_PREFERENCE, code);
    Preferences::Save();
}

void InterfaceLanguage::Choose() {
    const Config& config = Config::Inst();
    if (config.ENFORCE_SINGLE_LANGUAGE) return Use(std::string(config.FALLBACK_LANGUAGE));
    if (const std::string chosen = Preferences::GetText(LOCALE_PREFERENCE); IsLanguageValid(chosen)) {
        Use(chosen);
        return languageLog.Info("LOCALE : Loading PlayerPrefs Locale: ", chosen);
    }
    const auto languages = Config::AllLanguageList();
    const auto device = std::ranges::find(
        languages, std::string_view(Device::Language()), &Config::Language::DeviceName);
    if (device == languages.end() || !IsLanguageValid(device->Code)) return Use(std::string(config.DEFAULT_LANGUAGE));
    Use(device->Code);
    KeepLanguage(device->Code);
    languageLog.Info("LOCALE : Loading System Locale: ", device->Code);
}

bool InterfaceLanguage::IsLanguageValid(std::string_view code) {
    const Config& config = Config::Inst();
    if (config.ENFORCE_SINGLE_LANGUAGE) return code == config.FALLBACK_LANGUAGE;
    const auto languages = Config::AllLanguageList();
    return std::ranges::find(languages, code, &Config::Language::Code) != languages.end()
        && DataManager::Inst().HasLanguage(code);
}

bool InterfaceLanguage::IsChoice() {
    return std::ranges::count_if(Config::AllLanguageList(), &IsLanguageValid, &Config::Language::Code) > 1;
}

void InterfaceLanguage::ResponseOnSetLanguage(std::string_view code, FrameworkGatewayConnection& comms) {
    const std::string& present = Config::Inst().DEFAULT_LANGUAGE;
    languageLog.Info("LOCALE : ResponseOnSetLanguage: ", code);
    if (code == present) return;
    if (IsLanguageValid(code)) {
        KeepLanguage(code);
        Use(code);
        languageLog.Info("LOCALE : Language changed.  Now set to ", code, ".");
        doors::Session::ReloadGame("New Language");
    } else if (code == "unset") {
        languageLog.Info("LOCALE : Language unset, saving ", present, " to server.");
        SaveLanguageToServer(present, comms);
    }
}

void InterfaceLanguage::SaveLanguageToServer(std::string_view code, FrameworkGatewayConnection& comms) {
    languageLog.Info("LOCALE : Sending ", code, " to framework");
    comms.SetLanguage(WriteJson({{"language", code}}), nullptr);
}

}  // namespace qd
