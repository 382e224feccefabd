#pragma once
#include "Tests/Support/TlsServer.h"
#include <map>
#include <vector>

namespace qd {

// Answers web requests by their path: "/status/404", "/endless" (a body without end), "/silent" (no answer), "/reset"
// (the connection breaks during the body), "/body" (the given body), "/redirect/echo" (redirects to "/echo"). For all
// other paths, the answer is the request itself.
class HttpsServer : public TlsServer {
public:
    explicit HttpsServer(Certificate certificate = Certificate::GOOD) : HttpsServer({}, certificate) {}
    explicit HttpsServer(std::string body, Certificate certificate = Certificate::GOOD)
        : TlsServer([this](Connection& connection) { Answer(connection); }, certificate), mBody(std::move(body)) {}
    ~HttpsServer() { Stop(); }
    std::string Url(std::string_view path) const {
        return "https://localhost:" + std::to_string(Port()) + std::string(path);
    }
    std::vector<std::string> Requests();  // returns all requests so far, complete
    // Sets the answer for a path. The first `cuts` times, the connection breaks in the middle of it.
    void Serve(const std::string& path, std::string body, int cuts = 0);
private:
    void Answer(Connection& connection);
    const std::string mBody;
    std::mutex mRequestsLock;  // protects the two members below
    std::vector<std::string> mRequests;
    struct File {
        std::string Body;
        int Cuts;
    };
    std::map<std::string, File, std::less<>> mFiles;
};

// Runs frames until `isDone` returns true, for at most `seconds`. Returns whether it has.
bool RunFramesUntil(const std::function<bool()>& isDone, int seconds = 10);

}  // namespace qd
