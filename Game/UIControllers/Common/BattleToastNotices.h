#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Notices about the present battle, whose toast will tell the same. They are shown only to players who leave the battle
// before its end, and are withdrawn when the toast is shown.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // to be called before a notice is shown
    // The same for a notice of the result against `other`. If the base's server tells it only after the toast, the
    // notice isn't shown at all.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // to be called when the present battle ends
    static void Close();
};

}  // namespace qd
