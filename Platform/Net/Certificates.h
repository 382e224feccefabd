#pragma once
#include <memory>
#include <string>

namespace qd {

// The certificates that streams and web requests trust, as PEM text; empty for the system's list. A new list holds for
// connections that begin later. Any thread.
void SetRootCertificates(std::string pem);
std::shared_ptr<const std::string> RootCertificates();

// What a TLS server shows and the key that belongs to it, both as PEM text.
struct TlsIdentity {
    std::string Certificate, Key;
    // For a server of our own: good for a year and for one name or address. A client trusts it once its roots contain
    // the certificate.
    static TlsIdentity Make(const std::string& host);
    bool IsEmpty() const { return Certificate.empty(); }
};

}  // namespace qd
