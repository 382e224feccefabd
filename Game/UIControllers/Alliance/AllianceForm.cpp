#include "Game/UIControllers/Alliance/AllianceForm.h"
#include "Game/Comms/Pelorix/AllianceMessage.h"
#include "Game/Controllers/Base/BaseController.h"
#include "Game/Controllers/Base/Player/BaseAllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceController.h"
#include "Game/Controllers/Social/Alliance/AllianceJoining.h"
#include "Game/Controllers/Social/Drafts.h"
#include "Game/Doors/PlayerDialogs.h"
#include "Game/Doors/RootView.h"
#include "Game/UIControllers/Alliance/AllianceOrders.h"
#include "Game/UIControllers/Alliance/LanguagePopup.h"
#include "Game/UIControllers/Common/DraftField.h"
#include "Game/UIControllers/Common/SpendConfirmation.h"
#include "Game/UIControllers/Common/TabGroupManager.h"
#include "Game/UIControllers/Dialogs/RegisteredDialogs.h"
#include "Game/Utils/ProfanityFilter.h"
#include "Lib/Core/Config.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Lib/Engine/UIManagement/DialogController.h"
#include "Lib/Engine/UIManagement/UIManager.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

DESCRIBE(AllianceForm)

static int Limit(std::string_view name, int otherwise) {
    return Context::Root().GetValueOrElse("objects.BaseAlliance." + std::string(name), otherwise);
}

// ---- Characters that may be typed ----

static std::string_view Before(std::string_view text, int place) {
    return text.substr(0, static_cast<size_t>(std::max(place, 0)));
}
static char32_t ValidateNameLetter(std::string_view text, int place, char32_t typed) {
    return ProfanityFilter::Inst().IsBadAllianceNameInput(Before(text, place), typed) ? 0 : typed;
}
static char32_t ValidateTagLetter(std::string_view text, int place, char32_t typed) {
    return ProfanityFilter::Inst().IsBadAllianceTagInput(Before(text, place), typed) ? 0 : typed;
}
static char32_t ValidateTextLetter(std::string_view, int, char32_t typed) {
    return ProfanityFilter::Inst().IsBadAllianceDescriptionInput(typed) ? 0 : typed;
}

static bool IsNameAllowed(std::string_view name) { return !ProfanityFilter::Inst().IsBadAllianceName(name); }
static bool IsTagAllowed(std::string_view tag) { return !ProfanityFilter::Inst().IsBadAllianceTag(tag); }

static void AskForName(std::string_view name) {
    AllianceController::SendToManager(&AllianceMessage::AllianceClient2ManagerCheckName, name);
}
static void AskForTag(std::string_view tag) {
    AllianceController::SendToManager(&AllianceMessage::AllianceClient2ManagerCheckTag, tag);
}

// ---- The form ----

void AllianceForm::OnCreated() {
    using Ask = CallWith<std::string_view>;
    m_Name->m_Field->Validate.SetFunction<&ValidateNameLetter>();
    m_Tag->m_Field->Validate.SetFunction<&ValidateTagLetter>();
    m_Description->Validate.SetFunction<&ValidateTextLetter>();
    m_Name->m_Field->SetCharacterLimit(Limit("nameLengthMax", 100));
    m_Tag->m_Field->SetCharacterLimit(Limit("tagLengthMax", 50));
    m_Description->SetCharacterLimit(Limit("descLengthMax", 1000));
    m_Name->Begin(
        {Limit("nameLengthMin", 1), Limit("nameLengthMax", 100), &IsNameAllowed}, Ask::Make<&AskForName>(nullptr));
    m_Tag->Begin({Limit("tagLengthMin", 1), Limit("tagLengthMax", 50), &IsTagAllowed}, Ask::Make<&AskForTag>(nullptr));
    if (const Ref<AllianceController> alliance = doors::RootView::Alliance()) {
        alliance->OnNameChecked.Add<&AllianceForm::ResponseOnNameChecked>(this);
        alliance->OnTagChecked.Add<&AllianceForm::ResponseOnTagChecked>(this);
    }
    m_Name->OnChecked.Add<&AllianceForm::NoteChange>(this);
    m_Tag->OnChecked.Add<&AllianceForm::NoteChange>(this);
    m_Description->OnValueChanged.Add<&AllianceForm::NoteChange>(this);
    m_Public->OnChanged.Add<&AllianceForm::NoteChange>(this);
    if (mLanguage.empty()) SetLanguage(Config::Inst().DEFAULT_LANGUAGE);
    CheckAgain();  // for texts that were restored from the draft
    NoteChange();
}

std::string AllianceForm::Description() const {
    return ProfanityFilter::Inst().FilterMessage(Trimmed(m_Description->GetValue()), '*');
}

bool AllianceForm::IsDescriptionLongEnough() const {
    return static_cast<int>(Utf16Length(Description())) >= Limit("descLengthMin", 0);
}

void AllianceForm::NoteChange() {
    m_Feedback->SetText(
        IsDescriptionLongEnough() ? "" : Context::Filled("[/s.too_short]", {Limit("descLengthMin", 0)}));
    OnChanged.Raise();
}

void AllianceForm::SetLanguage(std::string_view code) {
    mLanguage = code;
    m_Language->SetText(Context::Root().Process(ShownLanguage(mLanguage)));
}

void AllianceForm::OnLanguageClick() {
    using Chosen = CallWith<std::string_view>;
    OpenDialog<AllianceLanguageInitData>(mLanguage, AllianceLanguageInitData::AnyLanguage::NOT_OFFERED,
        Chosen::Make<&AllianceForm::ResponseOnLanguage>(this));
}

void AllianceForm::ResponseOnLanguage(std::string_view code) {
    SetLanguage(code);
    OnChanged.Raise();
}

void AllianceForm::CheckAgain() {
    for (NameValidator* name : {m_Name.Get(), m_Tag.Get()})
        if (!name->Name().empty()) name->CheckAgain();
}

// ---- Founding an alliance ----

class AllianceCreatePage : public TabContent {
    DESCRIBED(AllianceCreatePage, TabContent)
    REQUIRED_FIELD(WeakRef<AllianceForm>, m_Form);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    REQUIRED_FIELD(WeakRef<SceneObject>, m_LevelLow);
    METHOD(OnCreateClick);
    DESCRIBED_END
public:
    void OnCreateClick() {
        if (!m_Accept->ButtonEnabled()) return;
        alliance_orders::Found(AllianceMessage::AllianceDetails(m_Form->m_Name->Name(), m_Form->m_Tag->Name(),
            m_Form->m_Public->IsChecked(), m_Form->Language(), m_Form->Description()));
        Refresh();
    }
    void OnTabContentEnabled() override { Refresh(); }
protected:
    void OnCreated() override {
        m_Form->OnChanged.Add<&AllianceCreatePage::Refresh>(this);
        const std::pair<DraftField*, InputField*> drafts[] = {{mDescription.Get(), m_Form->m_Description.Get()},
            {mName.Get(), m_Form->m_Name->m_Field.Get()}, {mTag.Get(), m_Form->m_Tag->m_Field.Get()}};
        for (const auto& [draft, field] : drafts) draft->Begin(*field);
        mDescription->Show("founding");
        mName->Show("founding name");
        mTag->Show("founding tag");
        TakeUpChoices();
        m_Form->OnChanged.Add<&AllianceCreatePage::KeepChoices>(this);
        if (const Ref<AllianceController> alliance = doors::RootView::Alliance())
            alliance->OnAllianceUIRefresh.Add<&AllianceCreatePage::ResponseOnAlliance>(this);
        doors::RootView::OnBaseChanged.Add<&AllianceCreatePage::Refresh>(this);
        if (auto* own = FindInBase<BaseAllianceController>())
            own->OnFailedCreate.Add<&AllianceForm::CheckAgain>(m_Form.Get());
        Refresh();
    }
    void OnZelDestroy() override {
        Context::Root().ClearData(CREST);
        TabContent::OnZelDestroy();
    }
private:
    static constexpr std::string_view CREST = "dialog.newAlliance", PUBLIC = "founding public",
                                      LANGUAGE = "founding language";
    void ResponseOnAlliance(bool isFounded, std::string_view /*page*/) const {
        if (!isFounded) return;
        for (const auto& draft : {mDescription, mName, mTag}) draft->Forget();
        for (const std::string_view choice : {PUBLIC, LANGUAGE}) Drafts::Of(choice).clear();
    }

    // Keeps the choices for the new alliance as drafts, like the texts.
    void KeepChoices() const {
        Drafts::Of(PUBLIC) = m_Form->m_Public->IsChecked() ? "1" : "0";
        Drafts::Of(LANGUAGE) = m_Form->Language();
    }
    void TakeUpChoices() const {
        if (const std::string& isPublic = Drafts::Of(PUBLIC); !isPublic.empty())
            m_Form->m_Public->SetChecked(isPublic == "1");
        if (const std::string& language = Drafts::Of(LANGUAGE); !language.empty()) m_Form->SetLanguage(language);
    }
    void Refresh() const {
        const int level = Context::Root().GetValueOrElse("instances.base.PlayerInfo.playerLevel", 0);
        const bool isHighEnough = level >= Limit("createLevelMin", 0);
        const bool isComplete = m_Form->m_Name->IsFree() && m_Form->m_Tag->IsFree()
            && m_Form->IsDescriptionLongEnough();
        m_LevelLow->SetActive(!isHighEnough);
        m_Accept->SetButtonEnabled(
            isHighEnough && isComplete && !alliance_joining::IsChanging() && !alliance_joining::IsLocked());
        Context::Root().Get(CREST)->SetPlainText("tag", m_Form->m_Tag->Name());
    }
    const Ref<DraftField> mDescription = New<DraftField>(), mName = New<DraftField>(), mTag = New<DraftField>();
};
DESCRIBE(AllianceCreatePage)

// ---- Changing the player's own alliance ----

// Changes the player's alliance. A new name costs coins, everything else is free. Fields that are empty change nothing.
class AllianceEditDialog : public DialogController {
    DESCRIBED(AllianceEditDialog, DialogController)
    REQUIRED_FIELD(WeakRef<AllianceForm>, m_Form);
    REQUIRED_FIELD(WeakRef<MultiStateButton>, m_Accept);
    METHOD(OnAcceptClick);
    METHOD(OnCancelClick);
    DESCRIBED_END
public:
    void InitDialog(AllianceEditInitData&) {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        mDescription->Begin(*m_Form->m_Description);
        mDraft = alliance ? alliance->DraftId("description") : "";
        mDescription->Show(mDraft, Own("description"));
        m_Form->m_Public->SetChecked(IsPublic());
        m_Form->SetLanguage(Own("language"));
        mSeen = Present();
        m_Form->OnChanged.Add<&AllianceEditDialog::Refresh>(this);
        if (alliance) {
            alliance->OnAllianceUIRefresh.Add<&AllianceEditDialog::ResponseOnMembership>(this);
            alliance->OnRefreshed.Add<&AllianceEditDialog::ResponseOnAlliance>(this);
        }
        if (auto* own = FindInBase<BaseAllianceController>()) {
            own->OnChangeEnded.Add<&AllianceEditDialog::Refresh>(this);
            own->OnFailedEditName.Add<&AllianceEditDialog::ResponseOnRefused>(this);
            own->OnNameEdited.Add<&AllianceEditDialog::Close>(this);
        }
        Refresh();
    }

    void OnCancelClick() {
        mDescription->Forget();
        Close();
    }

    void OnAcceptClick() {
        if (!m_Accept->ButtonEnabled()) return;
        const auto send = Call::Make<&AllianceEditDialog::SendAll>(this);
        constexpr std::string_view PRICE = "objects.BaseAlliance.nameChangeCost";
        const int cost = HasNewName() ? Context::Root().GetValueOrElse(PRICE, 0) : 0;
        if (cost <= 0) return send->Process();
        const auto question = New<SpendConfirmInitData>(cost, send, &Object(), "editalliance");
        const auto wanted = New<ContextMap>();
        const NameValidator& changed = IsNew(*m_Form->m_Name, "name") ? *m_Form->m_Name : *m_Form->m_Tag;
        wanted->SetPlainText("name", changed.Name());
        question->For(*wanted).At(PRICE);
        UIManager::Inst().QueueDialog(question);
    }
private:
    static std::string Own(std::string_view name) {
        return Context::Root().GetValueOrElse("instances.alliance.info." + std::string(name), "");
    }
    static bool IsPublic() { return Context::Root().GetValueOrElse("instances.alliance.info.public", 0) == 1; }
    static std::string TypedOr(const NameValidator& field, std::string_view own) {
        return field.Name().empty() ? Own(own) : field.Name();
    }
    // Whether the name in the field differs from the alliance's present name. Only then does the player pay for it.
    static bool IsNew(const NameValidator& field, std::string_view own) { return TypedOr(field, own) != Own(own); }
    bool HasNewName() const { return IsNew(*m_Form->m_Name, "name") || IsNew(*m_Form->m_Tag, "tag"); }
    static bool IsFine(const NameValidator& field, std::string_view own) {
        return !IsNew(field, own) || field.IsFree();
    }

    void Refresh() {
        const bool hasOtherText = m_Form->Description() != Own("description");
        const bool hasOther = hasOtherText || m_Form->Language() != Own("language")
            || m_Form->m_Public->IsChecked() != IsPublic();
        const bool isFine = IsFine(*m_Form->m_Name, "name") && IsFine(*m_Form->m_Tag, "tag")
            && (!hasOtherText || m_Form->IsDescriptionLongEnough());
        for (const auto& [field, own] : {std::pair(m_Form->m_Name.Get(), "name"), {m_Form->m_Tag.Get(), "tag"}})
            if (!field->Name().empty() && !IsNew(*field, own)) field->m_Feedback->SetText("[/s.alliance_own_name]");
        m_Accept->SetButtonEnabled(!alliance_joining::IsChanging() && isFine && (HasNewName() || hasOther));
    }

    static std::string FullName() { return Own("tag") + ":" + Own("name"); }
    void ResponseOnRefused() {
        mFormerName.clear();
        m_Form->CheckAgain();
    }

    struct Properties {
        std::string Description, Language;
        bool IsPublic = false;
    };
    static Properties Present() { return {Own("description"), Own("language"), IsPublic()}; }

    void ResponseOnMembership(bool isMember, std::string_view /*page*/) {
        if (!isMember || doors::RootView::Alliance()->DraftId("description") != mDraft) Close();
    }

    // Fields that the player hasn't changed are updated. Otherwise "Save" would send their old values.
    void ResponseOnAlliance() {
        if (!alliance_orders::MayChange("description")) return Close();
        // The server has accepted the new name.
        if (!mFormerName.empty() && mFormerName != FullName()) {
            if (BaseAllianceController* own = alliance_joining::Membership()) own->EndChange();
            return Close();
        }
        const Properties seen = std::exchange(mSeen, Present());
        if (seen.Description != mSeen.Description && m_Form->m_Description->GetValue() == seen.Description) {
            mDescription->Forget();
            mDescription->Show(doors::RootView::Alliance()->DraftId("description"), mSeen.Description);
        }
        if (seen.Language != mSeen.Language && m_Form->Language() == seen.Language) m_Form->SetLanguage(mSeen.Language);
        if (seen.IsPublic != mSeen.IsPublic && m_Form->m_Public->IsChecked() == seen.IsPublic)
            m_Form->m_Public->SetChecked(mSeen.IsPublic);
        Refresh();
    }

    // The dialog stays open, since the server may refuse the new name.
    void SendAll() {
        const Ref<AllianceController> alliance = doors::RootView::Alliance();
        const AllianceInfoController* info = alliance ? alliance->FindAllianceInfo() : nullptr;
        if (!info) return Close();
        if (!alliance_orders::MayChange("description")) return;
        const auto change = [&](std::string_view command, std::string_view property) {
            alliance_orders::Send(command, {info->Id(), std::string(property)});
        };
        const std::string text = m_Form->Description();
        const bool isPublic = m_Form->m_Public->IsChecked();
        mDescription->Forget();
        if (text != Own("description"))
            alliance_orders::Write(AllianceMessage::AllianceClient2BaseDescription(text), "description", text);
        if (isPublic != IsPublic()) change(AllianceMessage::AllianceClient2BasePublic(isPublic), "public");
        if (m_Form->Language() != Own("language"))
            change(AllianceMessage::AllianceClient2BaseLanguage(m_Form->Language()), "language");
        if (!HasNewName()) return Close();
        mFormerName = FullName();
        alliance_orders::Rename(TypedOr(*m_Form->m_Name, "name"), TypedOr(*m_Form->m_Tag, "tag"));
        mDescription->Show(alliance->DraftId("description"), text);
        Refresh();
    }
    const Ref<DraftField> mDescription = New<DraftField>();
    std::string mDraft;       // id of the draft of the description; each alliance has its own draft
    std::string mFormerName;  // the alliance's full name before the player ordered a new one
    // the values that the form has shown last, to see which of them the player has changed
    Properties mSeen;
};
DESCRIBE(AllianceEditDialog)

static const RegisteredDialog ALLIANCE_EDIT_DIALOGS[] = {
    {"AllianceEdit", 45, 5, "UIAssets/Alliance/AllianceEditDialog.template",
        &RegisteredDialogs::Add<AllianceEditDialog, AllianceEditInitData>},
};
static const RegisteredDialogs ALLIANCE_EDIT(ALLIANCE_EDIT_DIALOGS);

}  // namespace qd
