#pragma once
#include "Tests/Support/TlsServer.h"

namespace qd {

// Answers web requests by their path: "/status/404", "/endless" (a body without end), "/silent" (no answer), "/reset" (cut
// in the middle of the body), "/body" (the given one),
// "/redirect/echo" (sends on to "/echo"); others get the request itself back.
class HttpsServer : public TlsServer {
public:
    explicit HttpsServer(Certificate certificate = Certificate::GOOD) : HttpsServer({}, certificate) {}
    explicit HttpsServer(std::string body, Certificate certificate = Certificate::GOOD)
        : TlsServer([body = std::move(body)](Connection& connection) { Answer(connection, body); }, certificate) {}
    std::string Url(std::string_view path) const { return "https://localhost:" + std::to_string(Port()) + std::string(path); }
private:
    static void Answer(Connection& connection, const std::string& body);
};

// Runs frames until it is so, for at most ten seconds; answers whether it is.
bool RunFramesUntil(const std::function<bool()>& isDone);

}  // namespace qd
