#include "Platform/Net/Certificates.h"
#include <arpa/inet.h>
#include <mutex>
#include <openssl/pem.h>
#include <openssl/rand.h>
#include <openssl/x509v3.h>

namespace qd {

static std::mutex sRootsLock;
static auto sRoots = std::make_shared<const std::string>();

void SetRootCertificates(std::string pem) {
    std::lock_guard lock(sRootsLock);
    sRoots = std::make_shared<const std::string>(std::move(pem));
}

std::shared_ptr<const std::string> RootCertificates() {
    std::lock_guard lock(sRootsLock);
    return sRoots;
}

static std::string PemText(auto write, auto* value) {
    const std::unique_ptr<BIO, int (*)(BIO*)> memory(BIO_new(BIO_s_mem()), BIO_free);
    write(memory.get(), value);
    char* text = nullptr;
    const long size = BIO_get_mem_data(memory.get(), &text);
    return {text, static_cast<size_t>(size)};
}

TlsIdentity TlsIdentity::Make(const std::string& host) {
    const std::unique_ptr<EVP_PKEY, void (*)(EVP_PKEY*)> key(EVP_EC_gen("P-256"), EVP_PKEY_free);
    const std::unique_ptr<X509, void (*)(X509*)> owner(X509_new(), X509_free);
    X509* certificate = owner.get();
    X509_set_version(certificate, 2);
    uint64_t serial = 0;  // random, since clients may refuse two certificates with the same number
    RAND_bytes(reinterpret_cast<unsigned char*>(&serial), sizeof serial);
    ASN1_INTEGER_set_uint64(X509_get_serialNumber(certificate), serial);
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 365 * 86400);
    X509_set_pubkey(certificate, key.get());
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(
        name, "CN", MBSTRING_UTF8, reinterpret_cast<const unsigned char*>(host.c_str()), -1, -1, 0);
    X509_set_issuer_name(certificate, name);

    unsigned char bytes[sizeof(in6_addr)];
    const bool isAddress = inet_pton(AF_INET, host.c_str(), bytes) == 1
        || inet_pton(AF_INET6, host.c_str(), bytes) == 1;
    X509V3_CTX context;
    X509V3_set_ctx(&context, certificate, certificate, nullptr, nullptr, 0);
    X509_EXTENSION* extension = X509V3_EXT_conf_nid(
        nullptr, &context, NID_subject_alt_name, ((isAddress ? "IP:" : "DNS:") + host).c_str());
    X509_add_ext(certificate, extension, -1);
    X509_EXTENSION_free(extension);
    X509_sign(certificate, key.get(), EVP_sha256());

    return {PemText(PEM_write_bio_X509, certificate),
        PemText(
            [](BIO* to, EVP_PKEY* from) { PEM_write_bio_PrivateKey(to, from, nullptr, nullptr, 0, nullptr, nullptr); },
            key.get())};
}

}  // namespace qd
