#pragma once
#include "LocalServer/ClientConnection.h"
#include "LocalServer/LocalServer.h"

namespace qd::server {

// Handles one web request, and closes the connection after the answer.
class WebSession : public ClientConnection {
public:
    using ClientConnection::ClientConnection;
private:
    void Receive(std::string_view bytes) override;
    virtual bool Has(std::string_view /*path*/) const { return true; }
    static constexpr size_t MAX_HEAD = 16 << 10, MAX_BODY = 1 << 20;
    void Answer(std::string_view method, std::string_view path);
    void Write(const WebAnswer& answer);
    std::string mRequest;
    bool mIsAnswered = false;
    NetworkTimer mDelay;
};

// Serves only the pages for browsers, without TLS.
class PageSession : public WebSession {
public:
    using WebSession::WebSession;
private:
    bool Has(std::string_view path) const override { return path.starts_with("/page/"); }
};

}  // namespace qd::server
