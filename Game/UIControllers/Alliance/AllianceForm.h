#pragma once
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/CheckedName.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// What an alliance is called and says of itself, as the player types it. It asks the service whether name and tag are
// free. The limits are those of the game's data.
class AllianceForm : public ZelBehaviour {
    DESCRIBED(AllianceForm, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<CheckedName>, m_Name);
    REQUIRED_FIELD(WeakRef<CheckedName>, m_Tag);
    REQUIRED_FIELD(WeakRef<InputField>, m_Description);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);  // to the description
    REQUIRED_FIELD(WeakRef<CheckBox>, m_Public);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Language);
    METHOD(OnLanguageClick);
    DESCRIBED_END
    std::string Description() const;  // without bad words
    bool SaysEnough() const;          // some servers want a description
    const std::string& Language() const { return mLanguage; }
    void SetLanguage(std::string_view code);
    void CheckAgain();  // asks once more whether name and tag are free
    void OnLanguageClick();
    Event<> OnChanged;
protected:
    void OnCreated() override;
private:
    void ResponseOnNameChecked(bool isFree, std::string_view name) { m_Name->ResponseOnChecked(name, isFree); }
    void ResponseOnTagChecked(bool isFree, std::string_view tag) { m_Tag->ResponseOnChecked(tag, isFree); }
    void ResponseOnLanguage(std::string_view code);
    void NoteChange();
    std::string mLanguage;
};

}  // namespace qd
