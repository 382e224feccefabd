#pragma once
#include "Game/UIControllers/Common/CheckBox.h"
#include "Game/UIControllers/Common/NameValidator.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

// The name, tag, description and other properties of an alliance, as the player types them. Asks the server whether the
// name and the tag are free.
class AllianceForm : public ZelBehaviour {
    DESCRIBED(AllianceForm, ZelBehaviour)
public:
    REQUIRED_FIELD(WeakRef<NameValidator>, m_Name);
    REQUIRED_FIELD(WeakRef<NameValidator>, m_Tag);
    REQUIRED_FIELD(WeakRef<InputField>, m_Description);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    REQUIRED_FIELD(WeakRef<CheckBox>, m_Public);
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Language);
    METHOD(OnLanguageClick);
    DESCRIBED_END
    std::string Description() const;  // without bad words
    bool IsDescriptionLongEnough() const;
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
