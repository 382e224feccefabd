#include "Game/Doors/CharacterBio.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Engine/Audio/VoiceActor.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/Components/Values/Textures.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/ThemeColor.h"

namespace qd {

struct CharacterInfo {
    DESCRIBED_RECORD(CharacterInfo)
    FIELD(std::string, CharacterId);
    FIELD(std::string, Title);  // the character's name
    FIELD(std::string, CharacterText);
    FIELD(std::string, CharacterImagePath);
    FIELD(std::string, CharacterImageFile) = "icon.png";
    FIELD(std::string, CharacterAudio);  // a sound in which the character speaks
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
    void InitDialog(CharacterBioInitData& record) {
        const auto found = std::ranges::find(m_CharacterInfo, std::string_view(record.Character),
            [](const CharacterInfo& info) { return std::string_view(info.CharacterId); });
        if (found == m_CharacterInfo.end()) return Close();
        m_DialogTitleLabel->SetText(Context::Filled("[/s.bio_meet_title]", {Context::Root().Process(found->Title)}));
        m_CharacterTextLabel->SetText(found->CharacterText);
        if (m_CharacterTexture)
            m_CharacterTexture->SetImageAndPath(found->CharacterImagePath, found->CharacterImageFile);
        m_CharacterLogoSprite->Object().SetActive(!std::string_view(found->CharacterLogo).empty());
        m_CharacterLogoSprite->SetName(found->CharacterLogo);
        m_CharacterLogoSprite->SetColor(found->CharacterLogoTint);
        if (!std::string_view(found->CharacterAudio).empty()) CharacterVoiceManager::Inst().Play(found->CharacterAudio);
    }
protected:
    void OnZelDestroy() override {
        DialogController::OnZelDestroy();
        CharacterVoiceManager::Inst().FadeOutCurrentVoice();
    }
};
DESCRIBE(CharacterBioPopupDialog)

static const RegisteredDialog CHARACTER_DIALOGS[] = {
    {"Character Bio", 40, 0, "UIAssets/UI/Popups/CharacterBioPopupDialog.template",
        &RegisteredDialogs::Add<CharacterBioPopupDialog, CharacterBioInitData>},
};
static const RegisteredDialogs CHARACTERS(CHARACTER_DIALOGS);

}  // namespace qd
