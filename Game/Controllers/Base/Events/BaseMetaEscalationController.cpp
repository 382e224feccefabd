#include "Game/Controllers/Base/Events/BaseMetaEscalationController.h"
#include "Game/Utils/GameContextUtils.h"
#include "Game/Utils/MetaUtils.h"
#include "Lib/Engine/GameData/ContextList.h"
#include "Lib/Engine/GameData/ContextMap.h"
#include "Platform/Base/TypeInfo.h"

namespace qd {

const LineTable<BaseMetaEscalationController> BaseMetaEscalationController::EVENTS(
    {
        // one of the phases; PACKET has its numbers
        {decltype(EVENTS)::On<&BaseMetaEscalationController::ResponseOnPhaseInfo>("phi")},
        // all phases were sent
        {decltype(EVENTS)::On<&BaseMetaEscalationController::ResponseOnCompletedData>("end")},
    },
    2);

void BaseMetaEscalationController::OnPropertySet(std::string_view name, const Value& value) {
    BaseObjectController::OnPropertySet(name, value);
    if (name != "textTheme" || IsDisposed()) return;
    GameContextUtils::CreateRedirect(ToText(value), "/themes.metaEscalation.textThemes", Node(), "textThemeData",
        ">!/themes.metaEscalation.textThemes.MET_ESC_TXT_DEFAULT", true);
    Context::Root().SetItem(ActivityThemeOf(Id()) + ".activityName", Node().Process("[textThemeData.name]"));
}

// Splits a phase into waves. `shares` is a list such as "20:30:50", which says how many points each wave needs.
static void WriteWaves(Context& phase, std::string_view shares, int total) {
    std::vector<Ref<Context>> waves;
    int begin = 0;
    for (const std::string_view text : Split(shares, ':')) {
        int share = 0;
        if (!FromText(text, share)) throw BadLine("a wave asks for " + std::string(text));
        const Ref<Context> wave = New<ContextMap>();
        for (const auto& [key, value] :
            {std::pair{"reqRage", share}, {"rageStart", begin}, {"rageEnd", begin + share}, {"totalRage", total}})
            wave->SetItem(key, value);
        waves.push_back(wave);
        begin += share;
    }
    phase.Get<ContextList>("waves")->Replace(waves);
}

void BaseMetaEscalationController::ResponseOnPhaseInfo(LineSubject, int index, std::string_view phaseName,
    std::string_view id, std::string_view theme, std::string_view packet) {
    using enum MetaEscalationUtils::Phase;
    const auto phase = MetaEscalationUtils::PhaseNameToEnum(phaseName);
    const Ref<Context> node = Node().Get("phases." + std::string(EnumName(phase)) + "." + std::string(id));
    GameContextUtils::CreateRedirect(theme, "/themes.metaEscalation.phaseThemes", *node, "phaseThemeData",
        ">!/themes.metaEscalation.phaseThemes.MET_ESC_PHS_DEFAULT", true);
    node->SetItem("phaseIndex", index + 1);
    const auto values = Split(packet, ';');
    float displayAt = 0;
    int first = 0, total = 0;
    if (phase != Trigger && phase != Rage) return;
    if (values.size() < 2 || !FromText(values[0], displayAt) || !FromText(values[1], first))
        throw BadLine("a phase needs its numbers: " + std::string(packet));
    node->SetItem("displayAtTimeRemaining", displayAt);
    if (phase == Trigger) return node->SetItem("rageReq", first);
    if (values.size() < 4 || !FromText(values[2], total))
        throw BadLine("a phase needs its waves: " + std::string(packet));
    node->SetItem("numWaves", first);
    node->SetItem("reqRage", total);
    WriteWaves(*node, values[3], total);
}

}  // namespace qd
