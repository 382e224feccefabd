#include "LocalServer/WebSession.h"
#include "Platform/Base/Clock.h"
#include "Platform/Base/Files.h"
#include "Platform/Base/Json.h"
#include <fmt/format.h>

namespace qd::server {
namespace {

// A page with a title and links. When a player signs in on such pages, the client reads the result from the title.
struct Page {
    std::string_view Path, Title, Links, Body = {};
    std::string_view Provider = {};
};

// The texts of the links on sign-in pages.
constexpr std::pair<std::string_view, std::string_view> WORDS[] = {
    {"ok", "Sign in"}, {"no", "Refuse"}, {"cancel", "Cancel"}, {"error", "Let it fail"}};

constexpr std::string_view COMMUNITY =
    "<p>What other players have found out, and what we are working on.</p>"
    "<h2>Ore for everybody</h2><p>A mine beside an asteroid digs faster for six hours. Then the asteroid rests for half an hour, and nobody minds.</p>"
    "<h2>Keep the lights on</h2><p>Buildings get power from the bridge, or from a building nearby that has some. One that stands alone does nothing, so leave no gaps.</p>"
    "<h2>Player of the week</h2><p>Ada Bright held her base against eleven raiders with four turrets and one very angry frigate. Her advice: walls are cheap, pride isn't.</p>"
    "<h2>Coming next</h2><p>More hulls, more neighbours, and a map that is worth a long flight.</p>";
constexpr std::string_view SUPPORT =
    "<h2>My ships are gone after a battle. Where are they?</h2><p>In your base, badly damaged. The repair yard repairs them, one fleet at a time.</p>"
    "<h2>A building does nothing.</h2><p>It has no power, or it is damaged. Tap it to see the reason.</p>"
    "<h2>Who may attack me?</h2><p>Nobody while you are protected. Your profile shows how long that lasts. If you attack another player, your protection ends.</p>"
    "<h2>My alliance wants to help me. How?</h2><p>Start something that takes a while, then tap the building and ask for help. Each member who helps makes it faster.</p>"
    "<h2>Can I leave my alliance?</h2><p>Yes, from an hour after you joined. If you have fought in a war, you can leave when the war is over.</p>"
    "<h2>Somebody writes things that I don't want to read.</h2><p>Tap their name, then “Block”.</p>"
    "<h2>I can't find my old base.</h2><p>Tap your picture, then “Account”. Sign in as you did then, and choose which base you keep.</p>";
constexpr std::string_view PRIVACY =
    "<p>This world runs on your own machine. What you do in it is kept there, in one file, and nobody else gets it.</p>"
    "<p>Tap your picture, then “Account”: there you can give up your base, and nobody can sign in to it any more.</p>";
constexpr Page PAGES[] = {
    // clang-format off
    {"/login/zml", "Sign in", "ok cancel", "", "Zelmora"}, {"/login/zml/ok", "0123456789abcdef0123456789abcdef01234567", ""}, {"/login/zml/cancel", "CANCEL", ""},
    {"/login/steam", "Sign in", "ok no cancel error", "", "Steam"}, {"/login/steam/ok", "success:local", ""}, {"/login/steam/no", "false", ""},
    {"/login/steam/cancel", "cancel", ""}, {"/login/steam/error", "error", ""},
    {"/login/apple", "Sign in", "ok cancel", "", "Apple"}, {"/login/apple/ok", "code=local", ""}, {"/login/apple/cancel", "CANCEL", ""},
    // clang-format on
    {"/page/support", "Questions and answers", "", SUPPORT},
    {"/page/privacy", "Privacy policy", "", PRIVACY},
    {"/page/community", "This week in the sector", "", COMMUNITY},
};
constexpr std::string_view JSON_TYPE = "application/json";

WebAnswer ShowPage(const Page& page) {
    std::string body = fmt::format("<!DOCTYPE html><title>{}</title>", page.Title);
    if (page.Body != COMMUNITY) body += fmt::format("<h1>{}</h1>", page.Provider.empty() ? page.Title : page.Provider);
    if (!page.Provider.empty())
        body += fmt::format(
            "<p>Here {0} would ask who you are. This world runs on your own machine, so there is one "
            "account for {0}, and no password.</p>",
            page.Provider);
    for (const auto& [link, words] : WORDS)
        if (std::ranges::count(Split(page.Links, ' '), link) > 0)
            body += fmt::format("<p><a href=\"{}/{}\">{}</a></p>", page.Path, link, words);
    body += page.Body;
    return {.Body = std::move(body)};
}

WebAnswer ShowStatus(int64_t maintenanceAt) {
    constexpr int64_t MAINTENANCE_SECONDS = 10 * 60;
    const int64_t start = maintenanceAt / 1000, end = start + MAINTENANCE_SECONDS,
                  now = Clock::UnixMilliseconds() / 1000;
    Json status = {{"CDNVersion", ""}, {"maintenance", now >= start && now < end}, {"minVersion", "v1.v0"},
        {"maxVersion", ""}, {"clientIp", "127.0.0.1"}, {"gatewayIP", "127.0.0.1"}, {"gateway", "localhost"},
        {"gatewaySSLIP", "127.0.0.1"}, {"gatewaySSL", "localhost"}, {"mobileAgeVerificationEnabled", true}};
    if (status["maintenance"] == true)
        status["maintenanceData"] = {{"type", "Maintenance"}, {"startTime", start}, {"endTime", end}};
    return {.Type = std::string(JSON_TYPE), .Body = WriteJson(status)};
}

// Whether a path can't lead out of its folder.
bool IsPlainPath(std::string_view path) {
    return path.find("..") == path.npos && std::ranges::all_of(path, [](unsigned char c) {
        return std::isalnum(c) || c == '.' || c == '_' || c == '-' || c == '/';
    });
}

WebAnswer AnswerTo(std::string_view method, std::string_view path, const LocalServer& server) {
    const std::string& folder = server.WebFolder();
    if (method == "POST") {
        if (path == "/support/ticket")
            return {.Type = std::string(JSON_TYPE), .Body = R"({"success":"true","error":false,"ticket":"LOCAL-1"})"};
        if (path == "/logs") return {.Type = std::string(JSON_TYPE), .Body = "{}"};
        return {.Status = path == "/analytics" ? 204 : 404};
    }
    if (path == "/") return {.Body = "ok"};
    if (path == "/service/status") return ShowStatus(server.GetOptions().MaintenanceAt);
    const Page* page = std::ranges::find(PAGES, path, &Page::Path);
    if (page != std::end(PAGES)) return ShowPage(*page);
    WebAnswer file{.Type = "application/octet-stream"};
    if (folder.empty() || path.ends_with('/') || !IsPlainPath(path) || !ReadFile(folder + std::string(path), file.Body))
        return {.Status = 404};
    return file;
}

// Returns the path of the page to show. Skips a sign-in page on which the player has signed in before.
std::string PageFor(std::string_view path, std::vector<std::string>& known) {
    constexpr std::string_view OK = "/ok";
    const bool signsIn = path.starts_with("/login/") && path.ends_with(OK)
        && std::ranges::find(PAGES, path, &Page::Path) != std::end(PAGES);
    if (signsIn && std::ranges::find(known, path) == known.end()) known.emplace_back(path);
    std::string there = std::string(path) + std::string(OK);
    return std::ranges::find(known, there) == known.end() ? std::string(path) : there;
}

std::string_view HeaderOf(std::string_view head, std::string_view name) {
    for (std::string_view line : Split(head, '\n')) {
        const size_t colon = line.find(':');
        if (colon == line.npos || !EqualIgnoringCase(line.substr(0, colon), name)) continue;
        line.remove_prefix(colon + 1);
        while (!line.empty() && line.front() == ' ') line.remove_prefix(1);
        while (!line.empty() && (line.back() == '\r' || line.back() == ' ')) line.remove_suffix(1);
        return line;
    }
    return {};
}

}  // namespace

void WebSession::Receive(std::string_view bytes) {
    if (mIsAnswered) return;
    mRequest += bytes;
    const size_t end = mRequest.find("\r\n\r\n");
    if (end == mRequest.npos) {
        if (mRequest.size() > MAX_HEAD) Cut();
        return;
    }
    const std::string_view head = std::string_view(mRequest).substr(0, end);
    const std::string_view length = HeaderOf(head, "Content-Length");
    size_t body = 0;
    if ((!length.empty() && !FromText(length, body)) || body > MAX_BODY) return Cut();
    if (mRequest.size() - end - 4 < body) return;
    mIsAnswered = true;
    std::string_view words[3];
    const size_t count = Split(head.substr(0, head.find('\r')), ' ', words);
    const std::string_view path = words[1].substr(0, words[1].find('?'));
    if (count != 3 || !path.starts_with('/')) Write({.Status = 400});
    else if (!Has(path)) Write({.Status = 404});
    else Answer(words[0], path);
}

void WebSession::Answer(std::string_view method, std::string_view path) {
    // Logs only the path, since the rest of the request may contain secrets.
    mServer.GetTranscript().Add(fmt::format("> {} {}", method, path));
    const auto replaced = mServer.GetOptions().Web.find(path);
    const bool isReplaced = replaced != mServer.GetOptions().Web.end();
    constexpr int NEWS = 4;
    int& read = mServer.GetWorld().Community.NewsRead;
    if (path == "/page/community") read = NEWS;
    const bool isCount = path == "/page/community/unread";
    WebAnswer answer;
    if (isReplaced) answer = replaced->second;
    else if (isCount) answer = {.Type = std::string(JSON_TYPE), .Body = WriteJson({{"unread_count", NEWS - read}})};
    else answer = AnswerTo(method, PageFor(path, mServer.GetWorld().Community.SignedIn), mServer);
    if (answer.DelaySeconds > 0) mDelay.Set(answer.DelaySeconds, [this, answer] { Write(answer); });
    else Write(answer);
}

void WebSession::Write(const WebAnswer& answer) {
    Send(fmt::format("HTTP/1.1 {} {}\r\nContent-Type: {}\r\nContent-Length: {}\r\nConnection: close\r\n\r\n",
        answer.Status, answer.Status < 400 ? "OK" : "No", answer.Type, answer.Body.size()));
    // Doesn't use `Send`, which would cut the connection if too many bytes are waiting: the server's files can be
    // large.
    SendDelayed([this, body = answer.Body] { mStream->Send(body); });
    Close();
}

}  // namespace qd::server
