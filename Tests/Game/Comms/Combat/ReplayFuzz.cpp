/*
 * Hands arbitrary bytes to the reader of a fresh recording.
 */
#include "Game/Comms/Combat/BattleReplayStream.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

FUZZ(ReadReplay) { (void)BattleRecording().Read({reinterpret_cast<const char*>(bytes.data()), bytes.size()}); }

}  // namespace qd
