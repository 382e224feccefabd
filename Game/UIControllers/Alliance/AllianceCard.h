#pragma once
#include "Game/Controllers/Queries/AllianceRecords.h"
#include "Game/UIControllers/Common/WaitForAnswer.h"
#include "Platform/Base/Event.h"

namespace qd {

enum class AllianceStance;

// Shows one alliance: its properties, how to join it, and its relation to the player's own alliance. The values are in
// the data tree at `m_Place`. There "exists" is 1 while an alliance is shown, 0 for none, and -1 for one that no longer
// exists.
class AllianceCard : public ZelBehaviour {
    DESCRIBED(AllianceCard, ZelBehaviour)
    REQUIRED_FIELD(WeakRef<WaitForAnswer>, m_Wait);
    FIELD(std::string, m_Place);  // where the values are in the data tree; no two cards may use the same place
    METHOD(OnEnterClick);
    METHOD(OnDeclineClick);
    METHOD(OnWarClick);
    METHOD(OnAlertClick);
    METHOD(OnNeutralClick);
    METHOD(OnFriendlyClick);
    DESCRIBED_END
    using Relation = AllianceStance;
public:
    void Show(std::string_view allianceId);  // an empty id clears the card
    const std::string& AllianceId() const { return mAllianceId; }
    std::string Name() const;
    bool HasDeclined() const { return mHasDeclined; }
    void OnEnterClick();
    void OnDeclineClick();
    void OnWarClick();
    void OnAlertClick();
    void OnNeutralClick();
    void OnFriendlyClick();
    Event<> OnEntered;  // the player has joined the alliance, or has asked to
protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnZelDestroy() override;
private:
    Context& Node() const;
    void ResponseOnInfo(std::string_view id, const AllianceInfoFull& info);
    void ResponseOnBasicInfo(std::string_view id, const AllianceInfoBasic& info);
    void ResponseOnNone(std::string_view id);
    Relation Stance() const;
    void Refresh();
    void AskFor(Relation wanted, std::string_view question) const;
    std::string mAllianceId;
    bool mHasDeclined = false;
};

}  // namespace qd
