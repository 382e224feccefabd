#include "Game/Comms/Base/BaseGatewayConnection.h"
#include "Game/Comms/GameServiceProvider.h"
#include "Game/Comms/Pelorix/PelorixGatewayConnection.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Lib/Engine/Comms/LineTable.h"
#include "Lib/Engine/GameData/Context.h"
#include "Tests/Support/Fuzz.h"

namespace qd {

// A broken message of the server or of another player must be ignored, and mustn't disturb anything else.
FUZZ(ReadChat) {
    Context::Init();
    const auto provider = New<GameServiceProvider>();
    const auto comms = New<BaseGatewayConnection>(*provider);
    const auto social = New<PelorixGatewayConnection>(*provider);
    const auto chat = New<ChatChannels>();
    social->On("chat client ")("aln_5 join ok");
    for (const std::string_view line : Split(TextOf(bytes), '\n')) {
        try {
            social->On("chat client ")(line);
        } catch (const BadLine&) {}
        chat->Submit(line);
    }
    social->On("chat client ")("aln_5 say x@12:Ann@0:1@en@@still here");
    const auto& heard = chat->Tab(ChatChannelType::Alliance).Lines();
    if (heard.empty() || heard.back()->Shown().Body != "still here") std::abort();
    chat->Dispose();
    provider->Dispose();
}

}  // namespace qd
