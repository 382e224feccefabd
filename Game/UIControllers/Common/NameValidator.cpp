#include "Game/UIControllers/Common/NameValidator.h"
#include "Lib/Core/Utils/NumberText.h"
#include "Lib/Core/Utils/TimeManager.h"
#include "Lib/Engine/Components/Values/Labels.h"
#include "Platform/Base/TypeInfo.h"
#include "Platform/Widgets/InputField.h"

namespace qd {

DESCRIBE(NameValidator)

// Servers may send names with underscores in place of blanks.
static std::string WithUnderscores(std::string_view name) {
    std::string text(name);
    std::ranges::replace(text, ' ', '_');
    return text;
}

void NameValidator::Begin(const Rules& rules, Ref<CallWith<std::string_view>> askServer) {
    mRules = rules;
    mAskServer = std::move(askServer);
    m_Field->OnValueChanged.Add<&NameValidator::ResponseOnTyped>(this);
    Show(State::NONE);
}

std::string NameValidator::Name() const { return std::string(Trimmed(m_Field->GetValue())); }

void NameValidator::Show(State state) {
    constexpr std::string_view TEXTS[] = {"[/s.name_length]", "[/s.too_short]", "[/s.name_long]", "[/s.name_checking]",
        "[/s.engine_name_change_error]", "[/s.name_free]"};
    mState = state;
    m_Feedback->SetText(Context::Filled(
        TEXTS[static_cast<size_t>(state)], {state == State::LONG ? mRules.Most : mRules.Least, mRules.Most}));
    OnChecked.Raise();
}

void NameValidator::ShowOrder(bool isOnItsWay) {
    if (isOnItsWay) m_Feedback->SetText("[/s.alliance_order_sent]");
    else Show(mState);
}

void NameValidator::ResponseOnTyped() {
    const int length = static_cast<int>(Utf16Length(Name()));
    State state = State::CHECKING;
    if (length == 0) state = State::NONE;  // an empty text isn't checked
    else if (length < mRules.Least) state = State::SHORT;
    else if (length > mRules.Most) state = State::LONG;
    mTimer = state == State::CHECKING ? m_Delay : 0;
    Show(state);
}

void NameValidator::OnFrame() {
    constexpr float ASK_AGAIN = 5;
    if (mTimer <= 0 || (mTimer -= TimeManager::GetDt()) > 0) return;
    const std::string name = Name();
    if (!mRules.IsAllowed(name)) return Show(State::TAKEN);
    mTimer = ASK_AGAIN;  // if there is no answer by then, the server is asked again
    mAskServer->Process(name);
}

void NameValidator::ResponseOnChecked(std::string_view name, bool isFree) {
    // The player may have changed the text since the question.
    if (mState != State::CHECKING || WithUnderscores(name) != WithUnderscores(Name())) return;
    mTimer = 0;
    Show(isFree ? State::FREE : State::TAKEN);
}

}  // namespace qd
