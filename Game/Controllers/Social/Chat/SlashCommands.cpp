#include "Game/Controllers/Social/Chat/SlashCommands.h"
#include "Game/Controllers/Social/Chat/ChatChannels.h"
#include "Game/Doors/Maps.h"
#include "Lib/Core/Config.h"
#include "Lib/Engine/Comms/LineTable.h"

namespace qd {
namespace {

struct SlashLine {
    ChatChannels& Chat;
    std::vector<std::string_view> Parts;  // the words of the line; the first is the command
    std::string_view Typed;               // the whole line as it would be sent, with codes for some characters
    std::string_view Plain;               // the whole line as the player has typed it
    std::string_view Rest;
};

void ShowHelp(const SlashLine& line) {
    line.Chat.Inform(line.Chat.AllowIgnoreCommand ? "chat_sys_msg_help" : "chat_sys_msg_help_no_ignore");
    line.Chat.Inform("chat_sys_msg_help_group");
}

void SayWhereTheBaseIs(const SlashLine& line) {
    if (const std::string place = doors::Maps::HomeClientCoords(); !place.empty()) line.Chat.Send(place);
}

// Names can have blanks. They are replaced by "_", as the name must be one word in the command to the server.
void Whisper(const SlashLine& line) {
    const auto keep = [&] { line.Chat.Written().Return(line.Chat.CurrentTab().DraftId(), line.Plain); };
    if (line.Parts.size() < 3) return keep();
    std::string text(line.Rest), name(line.Parts[1]);
    if (const std::optional<ChatPlayerInfo> player = line.Chat.FindNamed(line.Rest)) {
        if (text.size() <= player->Name.size() + 1) return keep();
        name = player->Name;
        std::replace(text.begin(), text.begin() + static_cast<std::ptrdiff_t>(name.size()), ' ', '_');
    }
    line.Chat.Whisper(name, text, line.Plain);
}

void Say(const SlashLine& line) {
    if (line.Parts.size() > 1) line.Chat.SendWritten(line.Typed, line.Plain);
}

void ListIgnored(const SlashLine& line) { line.Chat.Send("/list"); }

void ListNext(const SlashLine& line) { line.Chat.ListNextPlayers(); }

void TellGroup(const SlashLine& line, std::string_view order) {
    line.Chat.SendTo(line.Chat.Tab(ChatChannelType::Group), order, "chat_sys_msg_grp_not_in_grp");
}

void LeaveGroup(const SlashLine& line) { TellGroup(line, "/leave"); }

void ListGroup(const SlashLine& line) { TellGroup(line, "/group"); }

void JoinGroup(const SlashLine& line) {
    constexpr size_t LONGEST_NAME = 20;
    const auto isPlain = [](char letter) {
        return (letter >= '0' && letter <= '9') || (letter >= 'A' && letter <= 'Z') || (letter >= 'a' && letter <= 'z');
    };
    if (line.Chat.Tab(ChatChannelType::Group).ChannelInfo().IsValid())
        return line.Chat.Refuse("chat_sys_msg_already_in_group");
    if (line.Parts.size() > 2) return line.Chat.Refuse("chat_sys_msg_grp_no_spaces");
    if (line.Parts.size() < 2) return line.Chat.Inform("chat_sys_msg_grp_join_help");
    const std::string_view name = line.Parts[1];
    if (!std::ranges::all_of(name, isPlain)) return line.Chat.Refuse("chat_sys_msg_grp_alphanumeric");
    if (name.size() > LONGEST_NAME) return line.Chat.Refuse("chat_sys_msg_grp_character_limit");
    line.Chat.IsJoiningGroup = true;
    ChatChannels::SendToChannel("grp_" + std::string(name), "/join");
}

void ChangeIgnored(const SlashLine& line, bool isIgnored) {
    if (line.Parts.size() < 2) return line.Chat.Refuse("chat_sys_msg_unknown_user_id");
    std::optional<ChatPlayerInfo> player = line.Chat.FindPlayer(line.Parts[1]);
    if (!player) player = line.Chat.FindNamed(line.Rest);
    if (!player || !player->IsValidPlayer() || player->IsLocalPlayer())
        return line.Chat.Refuse("chat_sys_msg_unknown_user_id");
    line.Chat.SetIgnored(player->Id, isIgnored);
    line.Chat.Inform(isIgnored ? "chat_sys_msg_ignored_user" : "chat_sys_msg_unignored_user", player->Name);
}

void Ignore(const SlashLine& line) { ChangeIgnored(line, true); }

void Unignore(const SlashLine& line) { ChangeIgnored(line, false); }

constexpr struct {
    std::string_view Name;
    void (*Run)(const SlashLine& line);
    bool IsAboutIgnoring = false;
} COMMANDS[] = {
    {"help", ShowHelp},
    {"?", ShowHelp},
    {"base", SayWhereTheBaseIs},
    {"pm", Whisper},
    {"whisper", Whisper},
    {"say", Say},
    {"join", JoinGroup},
    {"leave", LeaveGroup},
    {"group", ListGroup},
    {"list", ListIgnored, true},
    {"next", ListNext},
    {"ignore", Ignore, true},
    {"unignore", Unignore, true},
};
}  // namespace

void SlashCommands::Run(ChatChannels& chat, std::string_view sent, std::string_view plain) {
    const std::string_view order = sent.substr(std::min(sent.find_first_not_of(' ', 1), sent.size()));
    const std::string_view rest = order.substr(std::min(order.find(' '), order.size()));
    const SlashLine line{
        chat, Split(order, ' '), sent, plain, rest.substr(std::min(rest.find_first_not_of(' '), rest.size()))};
    const auto* command = std::ranges::find_if(
        COMMANDS, [&](const auto& row) { return EqualIgnoringCase(row.Name, line.Parts[0]); });
    if (command == std::end(COMMANDS) || (command->IsAboutIgnoring && !chat.AllowIgnoreCommand)) {
        // The player may not have meant a command, but a text that begins like one. So the text is put back into the
        // input field.
        chat.Written().Return(chat.CurrentTab().DraftId(), plain);
        return chat.Refuse("chat_sys_msg_unknown_cmd", sent);
    }
    command->Run(line);
}

}  // namespace qd
