#include "LocalServer/Social/Chat/ChatBook.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Record.h"

namespace qd::server {
namespace {

constexpr std::string_view ANY_NAME = "[name]";

// Small letters, digits and apostrophes; all else is between words.
std::vector<std::string> WordsOf(std::string_view text) {
    std::vector<std::string> words(1);
    for (size_t i = 0; i < text.size(); ++i) {
        char letter = text[i];
        if (text.substr(i).starts_with("’")) letter = '\'', i += 2;
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        const bool isPart = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') || letter == '\'';
        if (isPart) words.back() += letter;
        else if (!words.back().empty()) words.emplace_back();
    }
    if (words.back().empty()) words.pop_back();
    return words;
}

bool Has(const std::vector<std::string>& said, std::string_view phrase, bool isFirst = false) {
    const std::vector<std::string> part = WordsOf(phrase);
    const auto end = isFirst ? said.begin() + std::min(said.size(), part.size()) : said.end();
    return std::search(said.begin(), end, part.begin(), part.end()) != end;
}

// By the whole name, or one part of it.
const Person* NamedIn(const std::vector<std::string>& said, const People& people) {
    for (const Person& person : people.All()) {
        const std::vector<std::string> names = WordsOf(person.Name);
        for (const std::string& name : names)
            if (std::ranges::find(said, name) != said.end()) return &person;
    }
    return nullptr;
}

ChatBook::Intent ReadIntent(const Json& json, size_t mostWords) {
    ChatBook::Intent intent;
    intent.Id = json.at("id");
    json.at("groups").get_to(intent.Groups);
    intent.MostWords = json.value("most", mostWords);
    intent.Begins = json.contains("begins");
    intent.IsAlways = json.contains("always");
    intent.Signs = json.value("also", intent.Signs);
    const Json& says = json.at("says");
    if (says.is_string()) intent.Occasion = says;
    else RecordReader::Read(says, intent.Says);
    RecordReader read{json};
    read("self", intent.Self), read("absent", intent.Absent), read("knows", intent.Knows);
    intent.Here = json.value("here", intent.Here);
    intent.Elsewhere = json.value("elsewhere", intent.Elsewhere);
    intent.Away = json.value("away", intent.Away);
    return intent;
}

}  // namespace

void ChatBook::Load(const Community& community) {
    const Json chat = community.Read("Chat"), talks = community.Read("Talks"), answers = community.Read("Answers");
    RecordReader::Read(chat.at("rules"), Rules);
    RecordReader::Read(chat.at("fill"), Fill);
    RecordReader::Read(chat.at("voices"), Voices);
    RecordReader::Read(chat.at("lines"), Lines);
    RecordReader::Read(talks.at("tales"), Tales);
    RecordReader::Read(talks.at("talks"), Talks);
    RecordReader::Read(answers.at("lost"), Lost);
    RecordReader::Read(answers.at("events"), Events);
    const Json people = community.Read("People");
    for (const Json& move : people.at("moves").at("list"))
        if (move.contains("voice")) Moved[{move.at("who"), move.at("to")}] = move.at("voice");
    const size_t mostWords = answers.at("most");
    for (const Json& intent : answers.at("intents")) Intents.push_back(ReadIntent(intent, mostWords));
}

const std::vector<std::string>* ChatBook::Of(const Voiced& lines, std::string_view voice) const {
    for (;;) {
        if (const auto own = lines.find(voice); own != lines.end()) return &own->second;
        const auto next = Voices.find(voice);
        if (next == Voices.end()) break;
        voice = next->second;
    }
    const auto any = lines.find("any");
    return any == lines.end() ? nullptr : &any->second;
}

const ChatBook::Intent* ChatBook::Understand(std::string_view text, const People& people, const Person*& about) const {
    const std::vector<std::string> said = WordsOf(text);
    about = NamedIn(said, people);
    for (const Intent& intent : Intents) {
        const auto fits = [&](const std::string& phrase) {
            return phrase == ANY_NAME ? about != nullptr : Has(said, phrase, intent.Begins);
        };
        const auto isThere = [&](const std::vector<std::string>& group) { return std::ranges::any_of(group, fits); };
        const auto stands = [&](const std::string& sign) { return text.find(sign) != text.npos; };
        if (std::ranges::any_of(intent.Signs, stands)) return &intent;
        if (said.size() <= intent.MostWords && std::ranges::all_of(intent.Groups, isThere)) return &intent;
    }
    return nullptr;
}

}  // namespace qd::server
