#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Notices about the present battle. The toast at the end of the battle says the same, so these notices are shown only
// to players who leave the battle early, and are withdrawn when the toast is shown.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // to be called before a notice is shown
    // The same for a notice about the result of the battle against `other`. If the toast has already shown that result,
    // the notice isn't shown at all.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // to be called when the present battle ends
    static void Close();
};

}  // namespace qd
