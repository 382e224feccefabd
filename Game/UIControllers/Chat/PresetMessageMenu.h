#pragma once
#include "Game/Controllers/Social/Chat/JsonMessages.h"
#include "Lib/Core/Logger.h"
#include "Platform/Scene/Component.h"
#include "Platform/Templates/Template.h"

namespace qd {

class CombatController;
class Label;
class MetaObjectController;
class ObjectController;
struct PlayerInfoQueryResponse;

// A ready-made line that the player can send with a tap.
class PresetMessageRow : public Component {
    DESCRIBED(PresetMessageRow, Component)
    REQUIRED_FIELD(WeakRef<Label>, m_Label);
    FIELD(WeakRef<SceneObject>, m_Loading);  // shown while the facts for the line are requested from the server
    METHOD(OnSelectOption);
    DESCRIBED_END
public:
    using Format = ChatHyperlinkContextDataParams::ChatMessageFormat;
    using Query = ChatHyperlinkContextDataParams::QueryCommandData;
    // Returns false if the line can't be used for this place.
    [[nodiscard]] bool Init(const Format& line, std::string_view place, const Context& about);
    void OnSelectOption() {
        if (!m_Loading || !m_Loading->IsActive()) OnSelected.Raise(*this);
    }
    const PresetMessage& ToSend() const { return mToSend; }
    Event<PresetMessageRow&> OnSelected;
private:
    static constexpr Logger log = Log::GetLoggerForClass<PresetMessageRow>();
    [[nodiscard]] bool Ask(const Query& query, const Context& about);
    void ResponseOnPlayerInfo(const PlayerInfoQueryResponse* info);
    void SetLoading(bool isLoading);
    void UpdateDisplayText();
    PresetMessage mToSend;
    std::string mLine;
};

// Offers ready-made lines about a place, beside the chat tray. The lines depend on the object or the battle at that
// place.
class PresetMessageMenu : public Component {
    DESCRIBED(PresetMessageMenu, Component)
    REQUIRED_FIELD(WeakRef<SceneObject>, m_RowTable);
    FIELD(TemplateRef, m_RowTemplate);
    DESCRIBED_END
public:
    // `place` contains a map's number and a position on this map, as players know them. It is empty if the lines aren't
    // about a place.
    void ShowContext(std::string_view place, const ObjectController* target);
    void ShowCombatContext(std::string_view place, const CombatController& battle);
    void ShowGenericResponses(std::string_view place);
    void Hide();
    bool IsOpen() const { return !mRows.empty(); }
    Event<const PresetMessage&> OnChosen;

protected:
    void OnEnabled() override;

private:
    using Data = ChatHyperlinkContextDataParams;
    using Lines = std::vector<PresetMessageRow::Format>;
    void LoadBattleMessages(
        std::string_view place, const MetaObjectController& attacker, const MetaObjectController& defender);
    void LoadMessages(std::string_view place, std::initializer_list<const Lines*> lists, const Context& about);
    void ResponseOnPress(bool isDown);
    void ResponseOnSelected(PresetMessageRow& row);
    std::vector<WeakRef<PresetMessageRow>> mRows;
};

}  // namespace qd
