#pragma once
#include "Lib/Engine/UIManagement/DialogRegistration.h"
#include "Platform/Base/Call.h"

namespace qd {

// Lets the player pick a member of their alliance. The callback gets the member's id, or an empty text if the player
// closes the dialog without a choice.
struct PickMemberInitData : DialogInitProperties {
    enum class Whom { ALL, ALL_BUT_LEADER, PLAIN_MEMBERS };
    PickMemberInitData(Whom whom, std::string_view title, Ref<CallWith<std::string_view>> onPick)
        : Listed(whom), Title(title), OnPick(std::move(onPick)) {}
    const Whom Listed;
    const std::string Title;
    const Ref<CallWith<std::string_view>> OnPick;
};

}  // namespace qd
