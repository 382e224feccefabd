#pragma once
#include <string_view>

namespace qd {

struct NoticeInit;

// While the player fights in the battle on the screen, its toast will tell how it went and what it has brought. Notices
// that say the same wait for them at home, and go once the toast comes: whoever has left before the end reads them.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // one that is about to be told
    // The same for how it went against that one. Where the base hears of it only once the player has left, the toast
    // has told it already.
    static void AddResult(NoticeInit& notice, std::string_view other);
    static void NoteEnd();  // of the battle on the screen
    static void Close();
};

}  // namespace qd
