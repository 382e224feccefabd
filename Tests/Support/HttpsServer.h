#pragma once
#include "Tests/Support/TlsServer.h"
#include <vector>

namespace qd {

// Answers web requests by their path: "/status/404", "/endless" (a body without end), "/silent" (no answer), "/reset" (cut
// in the middle of the body), "/body" (the given one),
// "/redirect/echo" (sends on to "/echo"); others get the request itself back.
class HttpsServer : public TlsServer {
public:
    explicit HttpsServer(Certificate certificate = Certificate::GOOD) : HttpsServer({}, certificate) {}
    explicit HttpsServer(std::string body, Certificate certificate = Certificate::GOOD)
        : TlsServer([this](Connection& connection) { Answer(connection); }, certificate), mBody(std::move(body)) {}
    ~HttpsServer() { Stop(); }
    std::string Url(std::string_view path) const { return "https://localhost:" + std::to_string(Port()) + std::string(path); }
    std::vector<std::string> Requests();                // all that came, whole
private:
    void Answer(Connection& connection);
    const std::string mBody;
    std::mutex mRequestsLock;
    std::vector<std::string> mRequests;
};

// Runs frames until it is so, for at most ten seconds; answers whether it is.
bool RunFramesUntil(const std::function<bool()>& isDone);

}  // namespace qd
