// Handles searches for alliances, questions about them, and requests for their ranking. Besides the alliances of this
// world, there are some 250 that players can only find by name or in the ranking.
#include "LocalServer/Social/Alliances/Alliances.h"
#include "LocalServer/Social/Community.h"
#include "Platform/Base/Clock.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

constexpr int FIRST_FAR = 500, MOST_ROWS = 200, MOST_MEMBERS = 15;
constexpr std::string_view FIRST_WORDS[] = {"Amber", "Blind", "Cold", "Distant", "Empty", "First", "Golden", "Hollow",
    "Iron", "Jolly", "Kind", "Last", "Merry", "Northern", "Odd", "Pale"},
                           SECOND_WORDS[] = {"Anchors", "Bells", "Comets", "Drifters", "Embers", "Foxes", "Gulls",
                               "Harbour", "Islands", "Jackdaws", "Kites", "Lanterns", "Moons", "Nomads", "Owls",
                               "Pilots"};

const std::vector<Alliances::Summary>& FarAlliances() {
    static const std::vector<Alliances::Summary> all = [] {
        std::vector<Alliances::Summary> made;
        for (const std::string_view first : FIRST_WORDS)
            for (const std::string_view second : SECOND_WORDS) {
                Random chance = SeededRandom(fmt::format("{} {}", first, second));
                Alliances::Summary one{.Id = FIRST_FAR + static_cast<int>(made.size())};
                one.Name = fmt::format("{} {}", first, second);
                one.Tag = fmt::format("{}{}", first.substr(0, 1), second.substr(0, 3));
                for (char& letter : one.Tag)
                    if (letter >= 'a' && letter <= 'z') letter += 'A' - 'a';
                one.Language = chance.Range(0, 4) ? "en_US" : "fr_FR";
                one.Description = "They live beyond the last gate. Messages arrive late.";
                one.IsFar = true;
                const int strength = chance.Range(2, 16);
                one.Medals = strength * chance.Range(30, 2400);
                one.Members = MOST_MEMBERS;  // these alliances are full, so that players don't try to join them
                made.push_back(std::move(one));
            }
        return made;
    }();
    return all;
}

std::string RowOf(const Alliances::Summary& one) {
    return fmt::format("{}|{}|{}|{}|{}|{}|{}", PlainName(one.Name), one.Tag, one.IsPublic ? 1 : 0, one.Members,
        one.Medals, one.Place, one.Language);
}

std::string ListOf(std::span<const Alliances::Summary> rows) {
    std::string list = "[";
    for (const Alliances::Summary& one : rows)
        list += fmt::format("{}{}|{}", list.size() > 1 ? ":" : "", one.Id, RowOf(one));
    return list + "]";
}

template <class Row> std::span<const Row> Page(const std::vector<Row>& rows, int first, int count) {
    const size_t from = std::min(static_cast<size_t>(std::max(first, 0)), rows.size());
    return std::span(rows).subspan(from, std::min(static_cast<size_t>(std::max(count, 0)), rows.size() - from));
}

}  // namespace

std::vector<Alliances::Summary> Alliances::ByMedals() const {
    std::vector<Summary> all = FarAlliances();
    for (const AllianceRecord& one : mCommunity.Record().Alliances)
        all.push_back({one.Id, one.Name, one.Tag, one.Language, one.Description, one.IsPublic != 0, false,
            static_cast<int>(MembersOf(one.Id).size()), MedalsOf(one.Id)});
    std::ranges::stable_sort(all, std::greater(), &Summary::Medals);
    for (size_t i = 0; i < all.size(); ++i) all[i].Place = static_cast<int>(i) + 1;
    return all;
}

struct AllianceQuestions {
    Alliances& All;
    const Player& By;
    const Words& Values;
    std::string_view Rest;

    struct Row {
        std::string_view Word;
        size_t Values;
        void (AllianceQuestions::*Run)();
    };
    static const Row ROWS[];

    void Tell(std::string_view answer) const { All.mCommunity.Tell(By, fmt::format("alli client {}", answer)); }
    int Number(size_t index) const {
        int number = 0;
        return FromText(Values[index], number) ? number : 0;
    }
    int MaxSearchRows() const {
        const int most = All.mCommunity.GetCore().GetOptions().MaxSearchRows;
        return most ? most : MOST_ROWS;
    }

    // ---- "alli mngr WORD PLAYER VALUE" ----

    std::string_view Behind(size_t words) const {  // returns the text after the first `words` words
        return words < Values.size() ? Rest.substr(static_cast<size_t>(Values[words].data() - Rest.data())) : "";
    }
    void CheckName() {
        const std::string_view name = Behind(1);
        Tell(fmt::format("name_ok {} {}", All.IsFreeName(name, By.Social.Alliance) ? 1 : 0, name));
    }
    void CheckTag() {
        const std::string_view tag = Behind(1);
        Tell(fmt::format("tag_ok {} {}", All.IsFreeTag(tag, By.Social.Alliance) ? 1 : 0, tag));
    }
    template <class Describe> void About(Describe describe) {
        const std::vector<Alliances::Summary> all = All.ByMedals();
        const auto found = std::ranges::find(all, Number(1), &Alliances::Summary::Id);
        if (found == all.end()) Tell(fmt::format("none {}", Values[1]));
        else Tell(describe(*found));
    }
    void GetBasic() {
        About([](const auto& one) { return fmt::format("basic {} {}", one.Id, RowOf(one)); });
    }
    void GetFull() {
        About([](const auto& one) { return fmt::format("full {} {}|{}", one.Id, RowOf(one), one.Description); });
    }
    void GetExtra() {
        About([](const auto& one) { return fmt::format("extra {} {}", one.Id, one.Description); });
    }

    // ---- "alli base find_name_8 FIRST COUNT LEAST MOST LANGUAGE TEXT" ----

    // The answer to a search contains this key, so that clients know which search it belongs to.
    std::string KeyOf(char kind, std::string_view target) const {
        std::string key = fmt::format("{}{}-{}-{}", kind, Values[0], Values[1], target);
        if (Number(3) >= 0) key += fmt::format("-{}-{}", Values[2], Values[3]);
        else if (Number(2) > 0) key += fmt::format("-{}", Values[2]);
        return Values[4] == "unset" ? key : fmt::format("{}-{}", key, Values[4]);
    }
    template <class Fits> void Find(std::string_view answer, char kind, std::string_view target, Fits fits) {
        std::vector<Alliances::Summary> found = All.ByMedals();
        std::erase_if(found, [&](const Alliances::Summary& one) {
            const bool isOfSize = one.Members >= Number(2) && (Number(3) < 0 || one.Members <= Number(3));
            return !isOfSize || (Values[4] != "unset" && Values[4] != one.Language) || !fits(one);
        });
        const auto rows = Page(found, Number(0), std::min(Number(1), MaxSearchRows()));
        Tell(fmt::format("{} {}:{}:{}:{}", answer, KeyOf(kind, target), Values[0], found.size(), ListOf(rows)));
    }
    void FindByName() {
        const std::string_view text = Behind(5);
        Find("results_name", 'N', text, [&](const auto& one) { return FindIgnoringCase(one.Name, text) != text.npos; });
    }
    void FindByTag() {
        const std::string_view text = Behind(5);
        Find("results_tag", 'T', text, [&](const auto& one) { return FindIgnoringCase(one.Tag, text) != text.npos; });
    }
    void FindOnPlanet() {
        Find("results_loc", 'P', ToText(By.HomePlanet), [](const auto& one) { return !one.IsFar; });
    }
    void FindInSector() {
        Find("results_loc", 'S', ToText(By.HomePlanet / 100 * 100), [](const auto&) { return true; });
    }

    // ---- The board ----

    void Lead() {
        const std::vector<Alliances::Summary> all = All.ByMedals();
        const auto rows = Page(all, Number(0), std::min(Number(1), MaxSearchRows()));
        Tell(fmt::format("results_lead L{}-{}:{}:{}", Values[0], Values[1], all.size(), ListOf(rows)));
    }
    void FindLead() {  // lists some rows above and below the player's alliance
        const std::vector<Alliances::Summary> all = All.ByMedals();
        const int own = By.Social.Alliance, count = std::min(Number(0), MaxSearchRows());
        const auto place = std::ranges::find(all, own, &Alliances::Summary::Id) - all.begin();
        const int last = std::max(static_cast<int>(all.size()) - count, 0);
        const int first = own ? std::clamp(static_cast<int>(place) - count / 2, 0, last) : 0;
        const auto rows = Page(all, first, count);
        Tell(fmt::format("results_lead A{}-{}:{}:{}", own, Values[0], all.size(), ListOf(rows)));
    }
};

const AllianceQuestions::Row AllianceQuestions::ROWS[] = {
    {"check_name", 2, &AllianceQuestions::CheckName},
    {"check_tag", 2, &AllianceQuestions::CheckTag},
    {"get_basic", 2, &AllianceQuestions::GetBasic},
    {"get_full", 2, &AllianceQuestions::GetFull},
    {"get_extra", 2, &AllianceQuestions::GetExtra},
    {"find_name_8", 6, &AllianceQuestions::FindByName},
    {"find_tag_8", 6, &AllianceQuestions::FindByTag},
    {"find_planet_8", 5, &AllianceQuestions::FindOnPlanet},
    {"find_sector_8", 5, &AllianceQuestions::FindInSector},
    {"lead", 2, &AllianceQuestions::Lead},
    {"find_lead", 1, &AllianceQuestions::FindLead},
};

bool Alliances::Answer(const Player& player, std::string_view word, const Words& values, std::string_view rest) {
    const auto row = std::ranges::find(AllianceQuestions::ROWS, word, &AllianceQuestions::Row::Word);
    if (row == std::end(AllianceQuestions::ROWS)) return false;
    AllianceQuestions question{*this, player, values, rest};
    if (values.size() >= row->Values) (question.*row->Run)();
    return true;
}

}  // namespace qd::server
