#include "Game/UIControllers/Common/GenericPopupDialogController.h"
#include "Lib/Core/Logger.h"
#include "Lib/Engine/Components/Binding/ContextComponent.h"
#include "Lib/Engine/Event/InputManager.h"
#include "Lib/Engine/Script/ScriptIds.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

// A popup with which a script asks the player something. The script writes the popup's texts to the data tree, and
// waits for a press on one of the buttons. The buttons are in one text, with commas between them. Each button has up to
// four parts, with colons between them:
// - its label
// - its name; the script finds the button by the popup's "scriptId" and this name
// - the type of the button, such as "Red"
// - the path of the values for the placeholders in the label
class ScriptedPopupDialog : public GenericPopupDialogController {
    DESCRIBED(ScriptedPopupDialog, GenericPopupDialogController)
    FIELD(WeakRef<ContextPathComponent>, Path);
    FIELD(WeakRef<ScriptIDRoot>, ScriptId);
    DESCRIBED_END
public:
    void InitScriptDialog() override;
protected:
    bool CanPauseTutorial() const override { return false; }

    void OnButtonMade(SimpleButton& button, const ButtonSetup& setup) override;
private:
    static constexpr Logger log = Log::GetLoggerForClass<ScriptedPopupDialog>();

    void OnClicked(std::string_view button) {
        log.Info("Scripted popup button clicked: ", button.empty() ? "null" : button);
    }
};
DESCRIBE(ScriptedPopupDialog)

static ButtonSetup ReadButton(std::string_view text, size_t index) {
    std::array<std::string_view, 4> parts{};
    const size_t count = Split(text, ':', parts);
    ButtonSetup button{.Label = std::string(parts[0]),
        .Id = fmt::format("{:02}_{}", index, count > 1 ? parts[1] : parts[0]),
        .ContextPath = std::string(parts[3])};
    if (!parts[2].empty() && !EnumValue(parts[2], button.Type))
        Logger("ScriptedPopupDialog").Error("There is no button of type ", parts[2]);
    return button;
}

void ScriptedPopupDialog::InitScriptDialog() {
    GenericPopupDialogController::InitScriptDialog();
    const Context* node = Path ? Context::Root().Exists(Path->FullContextPath()) : nullptr;
    std::map<std::string_view, std::string> texts;
    for (const std::string_view key : {"title", "desc", "buttons", "scriptId"}) {
        texts[key] = node ? node->GetValueOrElse(key, "") : std::string();
        if (!texts[key].empty()) continue;
        log.Fatal("Failed to find context: ", key);
        return Close();  // without its buttons the popup couldn't be closed, and would block everything behind it
    }
    const std::string usual = node->GetValueOrElse("defaultBtn", "");
    if (usual.empty()) log.Fatal("Failed to find context: defaultBtn");
    if (ScriptId) ScriptId->SetRootName(texts["scriptId"]);

    PopupMessage message{.Tag = "script",
        .Title = texts["title"],
        .Message = texts["desc"],
        .Buttons = {},
        .Callback = PopupCall::Make<&ScriptedPopupDialog::OnClicked>(this)};
    for (const std::string_view button : Split(texts["buttons"], ',')) {
        message.Buttons.push_back(ReadButton(button, message.Buttons.size()));
        if (!usual.empty() && std::string_view(message.Buttons.back().Id).substr(3) == usual)
            message.Buttons.back().IsBackButtonDefault = true;
    }
    const auto record = New<GenericPopupInitData>(std::move(message));
    InitDialog(*record);
    InputManager::Inst().SetLocked(nullptr);
}

void ScriptedPopupDialog::OnButtonMade(SimpleButton& button, const ButtonSetup& setup) {
    SetScriptId(button.Button ? button.Button->Object() : button.Object(), std::string_view(setup.Id).substr(3));
}

}  // namespace qd
