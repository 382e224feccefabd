#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"

namespace qd {

class ContextLabelComponent;
class InputField;

// Checks a name while the player types it. After a short pause the server is asked whether the name is free. Put this
// component on the text field.
class NameValidator : public ZelBehaviour {
    DESCRIBED(NameValidator, ZelBehaviour)
public:
    FIELD(float, m_Delay) = 0.5f;                  // seconds without typing before the server is asked
    REQUIRED_FIELD(WeakRef<InputField>, m_Field);  // the field itself refuses characters that no name may have
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    DESCRIBED_END
    struct Rules {
        int Least, Most;  // limits of the length, in UTF-16 units
        bool (*IsAllowed)(std::string_view name);
    };
    void Begin(const Rules& rules, Ref<CallWith<std::string_view>> askServer);
    void ShowOrder(bool isOnItsWay);  // shows whether the server has been asked to give the player this name
    void ResponseOnChecked(std::string_view name, bool isFree);  // call this with the server's answer
    bool IsFree() const { return mState == State::FREE; }
    std::string Name() const;                 // without blanks at the beginning and the end
    void CheckAgain() { ResponseOnTyped(); }  // call this when another player may have taken the name
    Event<> OnChecked;                        // raised when the server has answered or the text has changed
protected:
    void OnFrame() override;
private:
    enum class State { NONE, SHORT, LONG, CHECKING, TAKEN, FREE };
    void ResponseOnTyped();
    void Show(State state);
    Rules mRules{};
    Ref<CallWith<std::string_view>> mAskServer;
    State mState = State::NONE;
    float mTimer = 0;  // seconds until the server is asked next, or 0 if it won't be asked
};

}  // namespace qd
