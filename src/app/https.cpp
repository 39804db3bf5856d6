// Encrypted connections, to servers that prove who they are. The game loads this with its first secure address.
#include <event2/bufferevent_ssl.h>
#include <openssl/ssl.h>

extern "C" __attribute__((visibility("default"))) bufferevent* OpenEncrypted(event_base* base, const char* host) {
    static SSL_CTX* const context = [] {
        SSL_CTX* made = SSL_CTX_new(TLS_client_method());
        SSL_CTX_set_min_proto_version(made, TLS1_2_VERSION);
        SSL_CTX_set_default_verify_paths(made);
        SSL_CTX_set_verify(made, SSL_VERIFY_PEER, nullptr);
        return made;
    }();
    SSL* side = SSL_new(context);
    SSL_set_tlsext_host_name(side, host);
    if (SSL_set1_host(side, host) != 1) return SSL_free(side), nullptr;
    return bufferevent_openssl_socket_new(base, -1, side, BUFFEREVENT_SSL_CONNECTING,
                                          BEV_OPT_CLOSE_ON_FREE | BEV_OPT_DEFER_CALLBACKS);
}
