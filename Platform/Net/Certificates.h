#pragma once
#include <memory>
#include <string>

namespace qd {

// Sets the certificates that connections and web requests trust, as PEM text. If the text is empty, the system's
// certificates are used. Existing connections aren't affected. Any thread can call this.
void SetRootCertificates(std::string pem);
std::shared_ptr<const std::string> RootCertificates();

// A TLS server's certificate and private key, as PEM texts.
struct TlsIdentity {
    std::string Certificate, Key;
    // Makes a certificate for the local server or a test, valid for one year and for one host name or address. A client
    // trusts it if it was passed to `SetRootCertificates`.
    static TlsIdentity Make(const std::string& host);
    bool IsEmpty() const { return Certificate.empty(); }
};

}  // namespace qd
