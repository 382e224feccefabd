#include "LocalServer/Social/Chat/ChatTexts.h"
#include "LocalServer/Social/Community.h"
#include "LocalServer/World/Record.h"

namespace qd::server {
namespace {

constexpr std::string_view ANY_NAME = "[name]";

// The words of a text in small letters. Words consist of letters, digits and apostrophes. "What's" becomes "what is".
std::vector<std::string> WordsOf(std::string_view text) {
    constexpr std::string_view ASKING[] = {"what", "how", "where", "who", "when", "why"};
    std::vector<std::string> words(1);
    for (size_t i = 0; i < text.size(); ++i) {
        char letter = text[i];
        if (text.substr(i).starts_with("’")) letter = '\'', i += 2;
        if (letter >= 'A' && letter <= 'Z') letter += 'a' - 'A';
        const auto lead = static_cast<unsigned char>(letter);
        // A letter such as é has two bytes.
        const bool isAccented = lead >= 0xC3 && lead <= 0xC5 && i + 1 < text.size();
        const bool isPart = (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9') || letter == '\'';
        if (isPart || isAccented) words.back() += letter;
        else if (!words.back().empty()) words.emplace_back();
        if (!isAccented) continue;
        const auto second = static_cast<unsigned char>(text[++i]);
        words.back() += static_cast<char>(lead == 0xC3 && second < 0xA0 ? second + 0x20 : second);
    }
    if (words.back().empty()) words.pop_back();
    for (size_t i = 0; i < words.size(); ++i) {
        const std::string word = words[i].substr(0, words[i].find_last_not_of("'s") + 1);
        if (word.size() == words[i].size() || !std::ranges::count(ASKING, word)) continue;
        words[i] = word;
        words.insert(words.begin() + static_cast<ptrdiff_t>(i) + 1, "is");
    }
    return words;
}

// Returns the index of the word at which the phrase begins, or the number of words if the text doesn't contain it.
size_t PlaceOf(const std::vector<std::string>& said, std::string_view phrase) {
    const std::vector<std::string> part = WordsOf(phrase);
    return static_cast<size_t>(std::search(said.begin(), said.end(), part.begin(), part.end()) - said.begin());
}

// Returns the person whose full name, or a part of it, is among the words.
const ComputerPlayer* NamedIn(const std::vector<std::string>& said, const ComputerPlayers& people) {
    for (const ComputerPlayer& person : people.All()) {
        const std::vector<std::string> names = WordsOf(person.Name);
        for (const std::string& name : names)
            if (std::ranges::find(said, name) != said.end()) return &person;
    }
    return nullptr;
}

ChatTexts::Intent ReadIntent(const Json& json, size_t mostWords) {
    ChatTexts::Intent intent;
    intent.Id = json.at("id");
    json.at("groups").get_to(intent.Groups);
    intent.MostWords = json.value("most", mostWords);
    intent.Begins = json.contains("begins");
    intent.IsCallForHelp = json.contains("always");
    intent.IsSmallTalk = json.contains("small");
    intent.IsPersonal = json.contains("personal");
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

void ChatTexts::Load(const Community& community) {
    const Json chat = community.Read("Chat"), talks = community.Read("Talks"), answers = community.Read("Answers");
    RecordReader::Read(chat.at("rules"), Rules);
    RecordReader::Read(chat.at("fill"), Fill);
    RecordReader::Read(chat.at("voices"), Voices);
    RecordReader::Read(chat.at("lines"), Lines);
    RecordReader::Read(talks.at("tales"), Tales);
    RecordReader::Read(talks.at("talks"), Talks);
    answers.at("plain").get_to(Plain);
    RecordReader::Read(answers.at("lost"), Lost);
    RecordReader::Read(answers.at("read"), Read);
    RecordReader::Read(answers.at("absent"), Absent);
    RecordReader::Read(answers.at("missing"), Missing);
    RecordReader::Read(answers.at("replies"), Replies);
    RecordReader::Read(answers.at("events"), Events);
    const Json people = community.Read("People"), letters = community.Read("Letters");
    for (const char* list : {"letters", "members"})
        for (const Json& letter : letters.at(list)) {
            Facts& replies = Letters[letter.at("text")];
            if (!letter.contains("replies")) continue;
            RecordReader::Read(letter.at("replies"), replies);
            for (const char* kind : {"yes", "no"}) replies.try_emplace(kind, replies["any"]);
        }
    for (const Json& move : people.at("moves").at("list"))
        if (move.contains("voice")) Moved[{move.at("who"), move.at("to")}] = move.at("voice");
    const size_t mostWords = answers.at("most");
    for (const Json& intent : answers.at("intents")) Intents.push_back(ReadIntent(intent, mostWords));
}

const std::vector<std::string>* ChatTexts::Of(const Voiced& lines, std::string_view voice) const {
    for (;;) {
        if (const auto own = lines.find(voice); own != lines.end()) return &own->second;
        const auto next = Voices.find(voice);
        if (next == Voices.end()) break;
        voice = next->second;
    }
    const auto any = lines.find("any");
    return any == lines.end() ? nullptr : &any->second;
}

const ChatTexts::Intent* ChatTexts::Understand(
    std::string_view text, const ComputerPlayers& people, const ComputerPlayer*& about) const {
    // Some phrases only sound like a call for help. They are removed first, so that a real call is still found.
    std::string heard(text);
    for (const std::string& phrase : Plain)
        if (const size_t at = heard.find(phrase); at != heard.npos) heard.replace(at, phrase.size(), " ");
    const std::vector<std::string> said = WordsOf(heard);
    about = NamedIn(said, people);
    for (const Intent& intent : Intents) {
        const auto fits = [&](const std::string& phrase) {
            if (phrase == ANY_NAME) return about != nullptr;
            const size_t place = PlaceOf(said, phrase);
            return place < (intent.Begins ? std::min<size_t>(said.size(), 1) : said.size());
        };
        const auto isThere = [&](const std::vector<std::string>& group) { return std::ranges::any_of(group, fits); };
        const auto stands = [&](const std::string& sign) { return text.find(sign) != text.npos; };
        if (std::ranges::any_of(intent.Signs, stands)) return &intent;
        if (said.size() <= intent.MostWords && std::ranges::all_of(intent.Groups, isThere)) return &intent;
    }
    return nullptr;
}

// The first phrase with a meaning decides. If two phrases begin at the same word, the longer one decides: "no problem"
// means "yes", although "no" alone means "no". Only the first two words of a question count.
std::string_view ChatTexts::ReplyIn(std::string_view text) const {
    const std::vector<std::string> said = WordsOf(text);
    std::string_view reply = "any";
    const size_t end = text.find('?') == text.npos ? said.size() : std::min<size_t>(said.size(), 2);
    std::pair<size_t, ptrdiff_t> first(end, 0);
    for (const auto& [kind, phrases] : Replies)
        for (const std::string& phrase : phrases) {
            const std::pair found(PlaceOf(said, phrase), -std::ssize(phrase));
            if (found.first < end && found < first) first = found, reply = kind;
        }
    return reply;
}

}  // namespace qd::server
