#pragma once
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Platform/Scene/Component.h"

namespace qd {

class Label;

// What was said last, beside the tray's handle for a few seconds while the tray is closed. Not while the player fights
// or learns, and not if they don't want it.
class ChatFloats : public Component {
    DESCRIBED(ChatFloats, Component)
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
    std::vector<float> mLeft;  // seconds until each of them has faded, the oldest first
    bool mIsTrayOpen = false;
};

}  // namespace qd
