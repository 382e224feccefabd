#include "Game/UIControllers/Missions/CharacterBio.h"
#include "Lib/Engine/Audio/AudioEngine.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

struct CharacterInfo {
    DESCRIBED_RECORD(CharacterInfo)
    FIELD(std::string, CharacterId);
    FIELD(std::string, Title);                          // their name
    FIELD(std::string, CharacterText);
    FIELD(std::string, CharacterImagePath);
    FIELD(std::string, CharacterImageFile) = "icon.png";
    FIELD(std::string, CharacterAudio);                 // what they say
    FIELD(std::string, CharacterLogo);
    FIELD(ThemeColor, CharacterLogoTint) = Color::WHITE;
    DESCRIBED_END
};
DESCRIBE(CharacterInfo)

class CharacterBioPopupDialog : public DialogController {
    DESCRIBED(CharacterBioPopupDialog, DialogController)
    FIELD(std::vector<CharacterInfo>, m_CharacterInfo);
    REQUIRED_FIELD(WeakRef<Label>, m_DialogTitleLabel);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_CharacterTextLabel);
    REQUIRED_FIELD(WeakRef<Sprite>, m_CharacterLogoSprite);
    FIELD(WeakRef<UITextureComponent>, m_CharacterTexture);
    DESCRIBED_END
public:
    void Init(std::string_view character) {
        const auto found = std::ranges::find(m_CharacterInfo, character, [](const CharacterInfo& info) { return std::string_view(info.CharacterId); });
        if (found == m_CharacterInfo.end()) return Close();
        Context::Scratch().SetItem("s0", found->Title);
        m_DialogTitleLabel->SetText(Context::Scratch().Process("[/s.bio_meet_title]"));
        m_CharacterTextLabel->SetText(found->CharacterText);
        if (m_CharacterTexture) m_CharacterTexture->SetImageAndPath(found->CharacterImagePath, found->CharacterImageFile);
        m_CharacterLogoSprite->Object().SetActive(!std::string_view(found->CharacterLogo).empty());
        m_CharacterLogoSprite->SetName(found->CharacterLogo);
        m_CharacterLogoSprite->SetColor(found->CharacterLogoTint);
        if (!std::string_view(found->CharacterAudio).empty()) AudioEngine::PlayBank(found->CharacterAudio);
    }
};
DESCRIBE(CharacterBioPopupDialog)

static constexpr std::string_view BIO_TAG = "Character Bio";
static void OnCharacterBioPopupLoaded(SceneObject* dialog, std::string_view character) {
    if (auto* bio = dialog ? dialog->Get<CharacterBioPopupDialog>() : nullptr) bio->Init(character);
}
void OpenCharacterBioPopup(std::string_view character) {
    if (!character.empty()) UIManager::Inst().QueueDialog(BIO_TAG, "UIAssets/Templates/UI/Popups/CharacterBioPopupDialog.template", DialogLoadCall::Make<&OnCharacterBioPopupLoaded>(nullptr, std::string(character)), 40, 0);
}
void CloseCharacterBioPopup() { UIManager::Inst().CloseDialogWithTag(BIO_TAG); }

std::string_view CharacterOfMission(int characterIdx) {
    static constexpr std::string_view GIVERS[] = {"", "sybil", "sybil", "sybil", "sybil", "sybil", "burr", "burr", "", "larus", "algol", "rhea"};
    return characterIdx >= 0 && characterIdx < static_cast<int>(std::size(GIVERS)) ? GIVERS[characterIdx] : "";
}

}  // namespace qd
