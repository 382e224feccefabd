#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Label;

// Shows the latest lines of the chat for a few seconds while the chat itself is closed. It is hidden in battles and
// lessons, and if the player has switched it off.
class ChatPreview : public Component {
    DESCRIBED(ChatPreview, Component)
    REQUIRED_FIELD(std::vector<WeakRef<Label>>, m_Lines);
    FIELD(float, m_FloatingRowFadeTime) = 6;  // seconds
    FIELD(float, m_FloatingRowSeparation) = 7;
    DESCRIBED_END
public:
    void SetTrayOpen(bool isOpen);
    void AddFloatingMessage(ChatChannelType channel, const ChatMessageInfo& message);

protected:
    void OnEnabled() override;
    void OnFrame() override;

private:
    bool MayBeSeen() const;
    void UpdateFloatingRowPositions();
    std::vector<float> mLeft;  // seconds until each line has faded out, the oldest line first
    bool mIsTrayOpen = false;
};

}  // namespace qd
