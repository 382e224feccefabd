#include "Game/UIControllers/Common/DraftField.h"
#include "Game/Controllers/Social/Drafts.h"

namespace qd {

void DraftField::Begin(InputField& field) {
    mField = &field;
    field.OnValueChanged.Add<&DraftField::Keep>(this);
}

void DraftField::Show(std::string_view id, std::string_view otherwise) {
    if (!id.empty() && id == mId) return;  // the caret keeps its place
    mId = id;
    mOtherwise = otherwise;
    ShowAgain();
}

void DraftField::ShowAgain() {
    const std::string begun = mId.empty() ? std::string() : Drafts::Of(mId);
    const std::string& shown = begun.empty() ? mOtherwise : begun;
    mRest.clear();
    if (mField->GetValue() != shown) mField->SetValue(shown);
    mRest = shown.substr(std::min(mField->GetValue().size(), shown.size()));
    Keep();
}

void DraftField::Keep() {
    if (mId.empty()) return;
    const std::string& text = mField->GetValue();
    Drafts::Of(mId) = text == mOtherwise ? mRest : text + mRest;
    if (text.empty() && !mRest.empty()) ShowAgain();
}

void DraftField::Forget() {
    if (!mId.empty()) Drafts::Of(mId).clear();
    mId.clear();
}

}  // namespace qd
