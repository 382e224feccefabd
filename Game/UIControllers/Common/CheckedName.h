#pragma once
#include "Lib/Core/Components/ZelBehaviour.h"
#include "Platform/Base/Call.h"
#include "Platform/Base/Event.h"

namespace qd {

class ContextLabelComponent;
class InputField;

// A name that the player types, and whether they may have it: its length and words at once, the rest from the server as
// soon as they pause. Lies on the field. An answer counts only for what stands there now, and is asked for again when
// it gets lost.
class CheckedName : public ZelBehaviour {
    DESCRIBED(CheckedName, ZelBehaviour)
public:
    FIELD(float, m_Delay) = 0.5f;                  // seconds in which nothing was typed
    REQUIRED_FIELD(WeakRef<InputField>, m_Field);  // its `Validate` refuses single characters
    REQUIRED_FIELD(WeakRef<ContextLabelComponent>, m_Feedback);
    DESCRIBED_END
    struct Rules {
        int Least, Most;  // in UTF-16 units
        bool (*IsAllowed)(std::string_view name);
    };
    void Begin(const Rules& rules, Ref<CallWith<std::string_view>> askServer);
    void ShowOrder(bool isOnItsWay);                             // an order for the typed name
    void ResponseOnChecked(std::string_view name, bool isFree);  // what the server says
    bool IsFree() const { return mState == State::FREE; }
    std::string Name() const;                 // without blanks around it
    void CheckAgain() { ResponseOnTyped(); }  // somebody may have taken it meanwhile
    Event<> OnChecked;                        // another answer, or another text
protected:
    void OnFrame() override;
private:
    enum class State { NONE, SHORT, LONG, CHECKING, TAKEN, FREE };
    void ResponseOnTyped();
    void Show(State state);
    Rules mRules{};
    Ref<CallWith<std::string_view>> mAskServer;
    State mState = State::NONE;
    float mTimer = 0;  // until the server is asked, or asked again; 0: not at all
};

}  // namespace qd
