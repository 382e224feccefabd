#pragma once
#include <memory>
#include <string>

namespace qd {

// Sets the certificates that streams and web requests trust, as PEM text. If it is empty, the system's list is used. A
// new list affects only connections that begin later. Any thread.
void SetRootCertificates(std::string pem);
std::shared_ptr<const std::string> RootCertificates();

// The certificate of a TLS server and its private key, both as PEM text.
struct TlsIdentity {
    std::string Certificate, Key;
    // Makes a certificate for a server of our own. It is valid for a year, for one host name or address. A client
    // trusts it if its root certificates contain it.
    static TlsIdentity Make(const std::string& host);
    bool IsEmpty() const { return Certificate.empty(); }
};

}  // namespace qd
