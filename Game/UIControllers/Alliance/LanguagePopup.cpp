#include "Game/UIControllers/Alliance/LanguagePopup.h"
#include "Game/Controllers/Social/Alliance/AllianceSearch.h"
#include "Game/UIControllers/Common/Radio/RadioButtonList.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

class AllianceLanguagePopup : public DialogController {
    DESCRIBED(AllianceLanguagePopup, DialogController)
    REQUIRED_FIELD(WeakRef<RadioButtonList>, m_Languages);
    DESCRIBED_END
public:
    void InitDialog(AllianceLanguageInitData& record) {
        mOnChosen = record.OnChosen;
        if (record.Any == AllianceLanguageInitData::AnyLanguage::OFFERED)
            m_Languages->AddButton("[/s.alliance_language_any]", AllianceSearch::ALLIANCE_LANGUAGE_NOT_SET);
        for (const Config::Language& language : Config::AllLanguageList())
            m_Languages->AddButton(language.DisplayName, language.Code);
        m_Languages->SelectButtonByIdentifier(record.Selected);
        m_Languages->OnItemSelected.Add<&AllianceLanguagePopup::ResponseOnChoice>(this);
    }
protected:
    void OnFrame() override {
        if (mOnChosen && mOnChosen->IsCallbackTargetDisposed()) Close();
    }
private:
    void ResponseOnChoice(std::string_view code) {
        if (mOnChosen) mOnChosen->Process(code);
        Close();
    }
    Ref<CallWith<std::string_view>> mOnChosen;
};
DESCRIBE(AllianceLanguagePopup)

static const RegisteredDialog LANGUAGE_DIALOGS[] = {
    {"Language Settings Popup", 40, 0, "GameAssets/UI/Desktop/Alliance/AllianceLanguagePopup.template",
        &RegisteredDialogs::Add<AllianceLanguagePopup, AllianceLanguageInitData>},
};
static const RegisteredDialogs LANGUAGES(LANGUAGE_DIALOGS);

}  // namespace qd
