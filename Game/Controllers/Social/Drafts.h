#pragma once
#include "Game/Controllers/PendingOrder.h"
#include "Platform/Base/Event.h"
#include <vector>

namespace qd {

// Texts that the player has begun to write. The id stands for the conversation, channel or value that the text is for.
// Texts are kept until the game closes, separately for each player who signs in. If the server doesn't accept a text,
// the text is put back into its draft. Main thread.
class Drafts : public Disposable {
    using Text = std::string_view;
public:
    static std::string& Of(Text id);
    void Send(Text id, Text text);  // the player can send more texts before the server answers
    bool IsSending(Text id) const { return !Sent(id).empty(); }
    // Texts that the server hasn't accepted yet, the oldest first.
    const std::vector<std::string>& Sent(Text id) const;
    void Accept(Text id);  // the server has accepted the oldest sent text
    void Refuse(Text id);  // the server has refused all sent texts
    // Puts a text back into the draft, before what the player has written since.
    void Return(Text id, Text text);
    void Dispose() override;
    Event<> OnReturned;
private:
    struct Outbox {
        std::vector<std::string> Sent, Returned;
        const Ref<PendingOrder> Waiting = New<PendingOrder>();
    };
    void Wait(Text id);
    void ReturnSent(Text id);
    std::map<std::string, Outbox, std::less<>> mOutboxes;
};

}  // namespace qd
