#include "LocalServer/Base/News.h"
#include "LocalServer/Base/BaseChange.h"
#include "Platform/Base/Clock.h"
#include "QDProto/Lines.h"

namespace qd::server {

void KeepNews(Player& player, std::string_view lines) {
    constexpr size_t MAX_NEWS = 50;
    ForEachLine(lines, [&](std::string_view line) {
        if (line.starts_with("vp,")) player.News.emplace_back(line);
    });
    if (player.News.size() > MAX_NEWS) player.News.erase(player.News.begin(), player.News.end() - MAX_NEWS);
}

std::string NewsLines(const Player& player) {
    std::string lines;
    for (const std::string& line : player.News) (lines += line) += '\n';
    return lines + "vx\n";
}

void EndNews(Player& player) {
    BaseObject* feed = player.Base.Find("PersistingEventMessageManager");
    if (!feed) return;
    const std::string now = ToText(Clock::UnixMilliseconds());
    const auto read = std::ranges::find(feed->Values, std::string_view("lastRead"), &Properties::value_type::first);
    if (read == feed->Values.end()) feed->Values.emplace_back("lastRead", now);
    else read->second = now;
}

}  // namespace qd::server
