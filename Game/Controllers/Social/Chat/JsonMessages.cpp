#include "Game/Controllers/Social/Chat/JsonMessages.h"
#include "Game/Controllers/Social/Chat/ChatRecords.h"
#include "Lib/Core/Utils/StringUtil.h"
#include "Lib/Engine/GameData/Context.h"
#include "Platform/Base/Json.h"
#include "Platform/Text/Regex.h"

namespace qd {

static std::string TextOf(const Json& object, const char* key) {
    const auto found = object.find(key);
    return found != object.end() && found->is_string() ? found->get<std::string>() : std::string();
}

static std::vector<std::string> TextsOf(const Json& object, const char* key) {
    std::vector<std::string> texts;
    const auto found = object.find(key);
    if (found != object.end() && found->is_array())
        for (const Json& each : *found) texts.push_back(ToText(ToValue(each)));
    return texts;
}

const ChatHyperlinkContextDataParams* JsonMessages::Lines() const {
    if (!mLines) mLines.emplace(ChatHyperlinkContextDataParams::URL);
    return mLines->Data();
}

bool JsonMessages::Read(ChatMessageInfo& message) const {
    Json object;
    if (!ParseJson(message.UnsanitaryBody, object) || !object.is_object()) return false;
    if (const std::string battle = TextOf(object, "r"); !battle.empty()) {
        // the opponent, and then the player whose battle it is
        const std::vector<std::string> names = TextsOf(object, "p");
        if (names.empty()) return false;
        const std::string& fighter = names.size() > 1 && !names[1].empty() ? names[1] : message.Player.Name;
        message.MessageType = ChatMessageType::BattleReplay;
        message.SetNewBody(fighter + " " + Context::Root().Process("[/s.battle_vs]") + " " + names[0]);
        // the id becomes a part of an address, so ".." in it would be dangerous
        message.BattleId = battle.find("..") == battle.npos ? battle : "";
        return true;
    }
    const PresetMessage preset{TextOf(object, "i"), TextOf(object, "m"), TextsOf(object, "p")};
    const auto* line = Lines() && !preset.Id.empty() ? Lines()->Find(preset.Id) : nullptr;
    if (!line) return false;
    message.MessageType = ChatMessageType::Macro;
    message.SetNewBody(Print(line->Msg, preset.Place, *preset.Values));
    return true;
}

std::string JsonMessages::Print(std::string_view line, std::string_view place, std::span<const std::string> values) {
    constexpr size_t MOST_VALUES = 10;
    static const Regex NAME(R"(\A\[/s\.\w+\]\z)"), TAG("<[^>]*>");
    Context& scratch = Context::Scratch();
    for (size_t i = 0; i < MOST_VALUES; ++i) {
        const std::string value = i < values.size() ? values[i] : "";
        scratch.SetPlainText("s" + ToText(i), NAME.IsMatch(value) ? Context::Root().Process(value) : value);
    }
    const std::string text = FillPlaceholders(scratch.Process(line), place);
    return TAG.Replace(text, [](const Regex::Match&) { return std::string(); });
}

std::string JsonMessages::Write(const PresetMessage& preset) {
    Json object{{"i", preset.Id}, {"m", preset.Place}};
    if (preset.Values) object["p"] = *preset.Values;
    return WriteJson(object);
}

std::string JsonMessages::WriteReplay(std::string_view opponent, std::string_view battle, std::string_view fighter) {
    Json names = Json::array({opponent});
    if (!fighter.empty()) names.push_back(fighter);
    return WriteJson({{"r", battle}, {"p", names}});
}

}  // namespace qd
