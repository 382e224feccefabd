#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"

namespace qd {

class ContextLabelComponent;
class InputField;

// Checks a name while the player types it. Its length and its words are checked at once. After a short pause the server
// is asked whether the name is free. Put this component on the text field. An answer counts only if the field still has
// the same text. If no answer comes, the server is asked again.
class NameValidator : public ZelBehaviour {
    DESCRIBED(NameValidator, ZelBehaviour)
public:
    FIELD(float, m_Delay) = 0.5f;                  // seconds without typing before the server is asked
    REQUIRED_FIELD(WeakRef<InputField>, m_Field);  // the field's `Validate` refuses single characters
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    DESCRIBED_END
    struct Rules {
        int Least, Most;  // length in UTF-16 units
        bool (*IsAllowed)(std::string_view name);
    };
    void Begin(const Rules& rules, Ref<CallWith<std::string_view>> askServer);
    void ShowOrder(bool isOnItsWay);                             // shows whether the typed name has been ordered
    void ResponseOnChecked(std::string_view name, bool isFree);  // to be called with the server's answer
    bool IsFree() const { return mState == State::FREE; }
    std::string Name() const;                 // the typed name, without blanks around it
    void CheckAgain() { ResponseOnTyped(); }  // to be called when another player may have taken the name
    Event<> OnChecked;                        // raised when the answer or the text has changed
protected:
    void OnFrame() override;
private:
    enum class State { NONE, SHORT, LONG, CHECKING, TAKEN, FREE };
    void ResponseOnTyped();
    void Show(State state);
    Rules mRules{};
    Ref<CallWith<std::string_view>> mAskServer;
    State mState = State::NONE;
    float mTimer = 0;  // seconds until the server is asked, or asked again; 0: it isn't asked
};

}  // namespace qd
