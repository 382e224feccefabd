#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// Notices of the battle on the screen, whose toast will tell the same. So they are shown only outside of it, to a
// player who has left before the end, and go once the toast comes.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // one that is about to be told
    // The same for a notice of how the battle against `other` went. If the base hears of it only after the toast, the
    // notice isn't shown at all.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // of the battle on the screen
    static void Close();
};

}  // namespace qd
