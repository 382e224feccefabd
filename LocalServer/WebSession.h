#pragma once
#include "LocalServer/LocalServer.h"
#include "LocalServer/Visitor.h"

namespace qd::server {

// One web request and its answer; the connection ends with it.
class WebSession : public Visitor {
public:
    using Visitor::Visitor;
private:
    void Hear(std::string_view bytes) override;
    static constexpr size_t MAX_HEAD = 16 << 10, MAX_BODY = 1 << 20;
    void Answer(std::string_view method, std::string_view path);
    void Write(const WebAnswer& answer);
    std::string mRequest;
    bool mIsAnswered = false;
    Deadline mDelay;
};

}  // namespace qd::server
