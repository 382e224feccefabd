#pragma once

namespace qd {

struct NoticeInit;

// While the player fights in the battle on the screen, its toast will tell how it went and what it has brought. Notices
// that say the same wait for them at home, and go once the toast comes: whoever has left before the end reads them.
class BattleToastNotices {
public:
    static bool IsToastExpected();
    static void Add(NoticeInit& notice);  // one that is about to be told
    static void Close();
};

}  // namespace qd
