#include "Tests/Support/HttpsServer.h"
#include "Platform/Base/MainThread.h"
#include "Platform/Base/Object.h"
#include "Platform/Base/Text.h"
#include <algorithm>
#include <chrono>

namespace qd {

// Returns a whole request: its first line, headers, an empty line and the body. Empty if the client has closed the
// connection.
static std::string ReadRequest(TlsServer::Connection& connection) {
    std::string request;
    for (size_t end = 0, length = 0; !end || request.size() < end + length;) {
        const std::string more = connection.Read();
        if (more.empty()) return {};
        request += more;
        if (!end && request.find("\r\n\r\n") != request.npos) {
            end = request.find("\r\n\r\n") + 4;
            constexpr std::string_view LENGTH = "Content-Length: ";
            const size_t at = request.find(LENGTH);
            if (at < end
                && !FromText(
                    std::string_view(request).substr(at + LENGTH.size(), request.find('\r', at) - at - LENGTH.size()),
                    length))
                return {};
        }
    }
    return request;
}

static std::string Response(std::string_view status, std::string_view body, std::string_view header = {}) {
    return "HTTP/1.1 " + ToText(status) + "\r\n" + ToText(header) + "Content-Length: " + ToText(body.size())
        + "\r\n\r\n" + ToText(body);
}

std::vector<std::string> HttpsServer::Requests() {
    std::lock_guard lock(mRequestsLock);
    return mRequests;
}

void HttpsServer::Serve(const std::string& path, std::string body, int cuts) {
    std::lock_guard lock(mRequestsLock);
    mFiles[path] = {std::move(body), cuts};
}

void HttpsServer::Answer(Connection& connection) {
    for (std::string request; !(request = ReadRequest(connection)).empty();) {
        const std::string_view line = std::string_view(request).substr(0, request.find('\r'));
        const std::string_view path = line.substr(line.find(' ') + 1, line.rfind(' ') - line.find(' ') - 1);
        std::string file;
        bool isCut = false;
        {
            std::lock_guard lock(mRequestsLock);
            mRequests.push_back(request);
            if (const auto found = mFiles.find(path); found != mFiles.end()) {
                file = Response("200 OK", found->second.Body);
                isCut = found->second.Cuts > 0 && found->second.Cuts--;
            }
        }
        if (!file.empty()) {
            connection.Write(std::string_view(file).substr(0, isCut ? file.size() / 2 : file.size()));
            if (isCut) return connection.Reset();
        } else if (path == "/silent") {
            connection.Read();
        } else if (path == "/endless") {
            bool isOpen = connection.Write("HTTP/1.1 200 OK\r\n\r\n");
            while (isOpen) isOpen = connection.Write(std::string(10000, 'x'));
        } else if (path == "/reset") {
            connection.Write("HTTP/1.1 200 OK\r\nContent-Length: 1000\r\n\r\nbegin");
            return connection.Reset();
        } else if (path == "/body") {
            connection.Write(Response("200 OK", mBody));
        } else if (path.starts_with("/status/")) {
            connection.Write(Response(path.substr(8), "sorry"));
        } else if (path.starts_with("/redirect/")) {
            connection.Write(Response("302 Found", "", "Location: " + ToText(path.substr(9)) + "\r\n"));
        } else {
            connection.Write(Response("200 OK", request));
        }
    }
}

bool RunFramesUntil(const std::function<bool()>& isDone, int seconds) {
    const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(seconds);
    while (!isDone() && std::chrono::steady_clock::now() < end) {
        MainThread::RunPosted();
        EndFrame();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    return isDone();
}

}  // namespace qd
