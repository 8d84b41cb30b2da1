/*
 * Makes a P-256 key pair and an X.509 certificate signed with it, and keeps both as PEM text. The
 * constructor does all the work and frees the OpenSSL objects, so that only the two strings
 * remain.
 */
#pragma once

#include <openssl/pem.h>
#include <openssl/x509v3.h>
#include <string>

// A key and a certificate for "localhost" and "::1" that signs itself, made anew by every test program.
struct Certificate {
    std::string key;
    std::string text;

    Certificate() {
        EVP_PKEY *pair = EVP_EC_gen("P-256");
        X509 *certificate = X509_new();
        // The field counts from zero: 2 means version 3, the one that allows extensions.
        X509_set_version(certificate, 2);
        ASN1_INTEGER_set(X509_get_serialNumber(certificate), 1);
        X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
        X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
        X509_set_pubkey(certificate, pair);
        X509_NAME *name = X509_get_subject_name(certificate);
        X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char *>("Test"), -1, -1,
                                   0);
        // The issuer is the subject itself, as a self-signed certificate needs.
        X509_set_issuer_name(certificate, name);
        X509_EXTENSION *host = X509V3_EXT_conf_nid(nullptr, nullptr, NID_subject_alt_name, "DNS:localhost,IP:::1");
        // This adds a copy, so the extension is still ours to free.
        X509_add_ext(certificate, host, -1);
        X509_EXTENSION_free(host);
        // The signature covers the fields set above; a change after it would make it invalid.
        X509_sign(certificate, pair, EVP_sha256());
        text = write([&](BIO *out) { PEM_write_bio_X509(out, certificate); });
        key = write([&](BIO *out) { PEM_write_bio_PrivateKey(out, pair, nullptr, nullptr, 0, nullptr, nullptr); });
        X509_free(certificate);
        EVP_PKEY_free(pair);
    }

    template <class Function> static std::string write(Function function) {
        BIO *out = BIO_new(BIO_s_mem());
        function(out);
        char *start = nullptr;
        const long length = BIO_get_mem_data(out, &start);
        // The start points into the BIO's own memory, so the bytes are copied before it is freed.
        std::string result(start, std::size_t(length));
        BIO_free(out);
        return result;
    }
};
