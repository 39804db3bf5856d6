#include <gtest/gtest.h>

#include "engine/Http.h"

#include <arpa/inet.h>
#include <openssl/pem.h>
#include <openssl/ssl.h>
#include <openssl/x509.h>
#include <sys/socket.h>
#include <unistd.h>

#include <atomic>
#include <cstdio>
#include <cstdlib>
#include <thread>

namespace {
// A context for a TLS server with a self-signed certificate for "localhost". Clients that trust the certificates in `file`
// accept it.
std::shared_ptr<SSL_CTX> TlsContext(const std::string& file) {
    EVP_PKEY* key = EVP_EC_gen("P-256");
    X509* certificate = X509_new();
    X509_gmtime_adj(X509_getm_notBefore(certificate), -3600);
    X509_gmtime_adj(X509_getm_notAfter(certificate), 3600);
    X509_set_pubkey(certificate, key);
    X509_NAME* name = X509_get_subject_name(certificate);
    X509_NAME_add_entry_by_txt(name, "CN", MBSTRING_ASC, reinterpret_cast<const unsigned char*>("localhost"), -1, -1, 0);
    X509_set_issuer_name(certificate, name);
    X509_sign(certificate, key, EVP_sha256());
    if (FILE* out = std::fopen(file.c_str(), "w")) {
        PEM_write_X509(out, certificate);
        std::fclose(out);
    }
    std::shared_ptr<SSL_CTX> context(SSL_CTX_new(TLS_server_method()), SSL_CTX_free);
    SSL_CTX_use_certificate(context.get(), certificate);
    SSL_CTX_use_PrivateKey(context.get(), key);
    X509_free(certificate);
    EVP_PKEY_free(key);
    return context;
}

// A server that answers each request with the function's result and keeps the connection open. If the result is "", it closes
// the connection without an answer.
class SmallServer {
 public:
    explicit SmallServer(std::function<std::string(const std::string&)> answer, std::shared_ptr<SSL_CTX> secure = {})
        : _answer(std::move(answer)), _secure(std::move(secure)) {
        _listen = socket(AF_INET, SOCK_STREAM, 0);
        sockaddr_in address{.sin_family = AF_INET, .sin_addr = {htonl(INADDR_LOOPBACK)}};
        socklen_t size = sizeof address;
        bind(_listen, reinterpret_cast<sockaddr*>(&address), size);
        getsockname(_listen, reinterpret_cast<sockaddr*>(&address), &size);
        listen(_listen, 16);
        Url = (_secure ? "https://localhost:" : "http://127.0.0.1:") + std::to_string(ntohs(address.sin_port)) + "/";
        _thread = std::thread([this] {
            for (int peer; (peer = accept(_listen, nullptr, nullptr)) >= 0; close(peer)) Serve(peer);
        });
    }
    ~SmallServer() {
        _ended = true;
        shutdown(_listen, SHUT_RDWR);
        if (int peer = _peer) shutdown(peer, SHUT_RDWR);
        _thread.join();
        close(_listen);
    }
    static std::string Reply(std::string status, std::string headers, std::string body) {
        return "HTTP/1.1 " + status + "\r\n" + headers + "Content-Length: " + std::to_string(body.size()) + "\r\n\r\n" + body;
    }
    std::string Url;

 private:
    void Serve(int peer) {
        _peer = peer;
        const std::unique_ptr<SSL, decltype(&SSL_free)> side(_secure ? SSL_new(_secure.get()) : nullptr, SSL_free);
        if (side) SSL_set_fd(side.get(), peer), SSL_accept(side.get());
        std::string request;
        char bytes[4096];
        for (ssize_t count;
             !_ended && (count = side ? SSL_read(side.get(), bytes, sizeof bytes) : recv(peer, bytes, sizeof bytes, 0)) > 0;) {
            request.append(bytes, std::size_t(count));
            auto end = request.find("\r\n\r\n");
            if (end == request.npos) continue;
            auto length = request.find("Content-Length: ");
            std::size_t body = length < end ? std::size_t(std::atoi(request.c_str() + length + 16)) : 0;
            if (request.size() < end + 4 + body) continue;
            std::string reply = _answer(request);
            if (reply.empty()) break;
            side ? SSL_write(side.get(), reply.data(), int(reply.size())) : send(peer, reply.data(), reply.size(), MSG_NOSIGNAL);
            request.clear();
        }
        _peer = 0;
    }
    std::function<std::string(const std::string&)> _answer;
    std::shared_ptr<SSL_CTX> _secure;
    std::atomic<bool> _ended = false;
    std::atomic<int> _peer = 0;
    int _listen;
    std::thread _thread;
};
}  // namespace

TEST(Http, SendsAFormAndCallsBackOnTheMainThread) {
    std::string seen;
    SmallServer server([&](const std::string& request) {
        seen = request;
        return SmallServer::Reply("200 OK", "ETag: \"7\"\r\n", "{\"response\":1}");
    });
    Owner owner;
    std::thread::id calledOn;
    auto call = Http::Send(owner, {.Url = server.Url, .Fields = {{"msg", "{\"a\":\"ß\"}"}}},
                           [&](const HttpAnswer&) { calledOn = std::this_thread::get_id(); });
    ASSERT_TRUE(Http::Flush(5));
    EXPECT_EQ(calledOn, std::this_thread::get_id());
    EXPECT_TRUE(call->IsDone);
    EXPECT_EQ(call->Answer.Body, "{\"response\":1}");
    EXPECT_EQ(call->Answer.Headers.at("etag"), "\"7\"");
    EXPECT_TRUE(seen.starts_with("POST / HTTP/1.1\r\n")) << seen;
    EXPECT_NE(seen.find("\r\nContent-Disposition: form-data; name=\"msg\"\r\n\r\n{\"a\":\"ß\"}\r\n--"), seen.npos) << seen;
}

TEST(Http, DistinguishesNoAnswerFromABadOne) {
    SmallServer refusing([](const std::string&) { return SmallServer::Reply("503 Service Unavailable", "", "later"); });
    SmallServer silent([](const std::string&) { return std::string(); });
    SmallServer cut([](const std::string&) { return std::string("HTTP/1.1 200 OK\r\nContent-Length: 100\r\n\r\nhalf"); });
    SmallServer endless([](const std::string&) { return SmallServer::Reply("302 Found", "Location: again\r\n", ""); });
    SmallServer slow([](const std::string&) {
        std::this_thread::sleep_for(std::chrono::milliseconds(300));
        return SmallServer::Reply("200 OK", "", "");
    });
    SmallServer wordy([](const std::string&) { return SmallServer::Reply("200 OK", "", "a long story"); });
    SmallServer talkative([](const std::string&) {
        std::string headers;
        for (int i = 0; i < 1000; ++i) headers += "X-" + std::to_string(i) + ": 1\r\n";
        return SmallServer::Reply("200 OK", headers, "");
    });
    struct Case {
        const char* why;
        HttpRequest request;
        int status;
    } cases[] = {
        {"an error status is an answer", {.Url = refusing.Url}, 503},
        {"the server closes the connection", {.Url = silent.Url}, 0},
        {"an incomplete answer", {.Url = cut.Url, .Timeout = 0.2f}, 0},
        {"a timeout", {.Url = slow.Url, .Timeout = 0.1f}, 0},
        {"endless redirects", {.Url = endless.Url}, 0},
        {"a body above the limit", {.Url = wordy.Url, .Most = 5}, 0},
        {"too many headers", {.Url = talkative.Url}, 0},
        {"nobody listens", {.Url = "http://127.0.0.1:1/"}, 0},
        {"a file instead of a web address", {.Url = "file:///etc/hostname"}, 0},
    };
    for (auto& one : cases) {
        Owner owner;
        auto call = Http::Send(owner, one.request);
        ASSERT_TRUE(Http::Flush(5)) << one.why;
        EXPECT_EQ(call->Answer.Status, one.status) << one.why;
        EXPECT_FALSE(call->Answer.Ok()) << one.why;
        EXPECT_NE(call->Answer.Error, "") << one.why;
    }
}

TEST(Http, DoesNotCallBackAfterItsOwnerIsGone) {
    SmallServer server([](const std::string&) { return SmallServer::Reply("200 OK", "", "x"); });
    bool called = false;
    auto owner = std::make_unique<Owner>();
    Http::Send(*owner, {.Url = server.Url}, [&](const HttpAnswer&) { called = true; });
    owner.reset();
    ASSERT_TRUE(Http::Flush(5));
    EXPECT_FALSE(called);
}

TEST(Http, FollowsARedirectAndReconnects) {
    int count = 0;
    std::string seen;
    SmallServer server([&](const std::string& request) {
        seen += request.substr(0, request.find(" HTTP")) + "\n";
        ++count;
        if (count == 1) return SmallServer::Reply("302 Found", "Location: /barn?from=http://house/\r\n", "not here");
        // The third request finds its kept connection closed.
        return count == 3 ? "" : SmallServer::Reply("200 OK", "", "hay " + std::to_string(count));
    });
    Owner owner;
    auto sentOn = Http::Send(owner, {.Url = server.Url + "house"});
    ASSERT_TRUE(Http::Flush(5));
    EXPECT_EQ(sentOn->Answer.Body, "hay 2");
    auto hungUp = Http::Send(owner, {.Url = server.Url, .Fields = {{"msg", "x"}}});
    ASSERT_TRUE(Http::Flush(5));
    EXPECT_EQ(hungUp->Answer.Body, "hay 4");
    EXPECT_EQ(seen, "GET /house\nGET /barn?from=http://house/\nPOST /\nPOST /\n");
}

TEST(Http, AsksThroughAProxyAndUnpacksTheAnswer) {
    const std::string hay("\037\213\010\000\000\000\000\000\002\003\313\110\254\004\000\364\320\272\354\003\000\000\000",
                          23);  // compressed with gzip
    std::string seen;
    SmallServer proxy([&](const std::string& request) {
        seen = request;
        return SmallServer::Reply("200 OK", "Content-Encoding: gzip\r\n", hay);
    });
    setenv("http_proxy", proxy.Url.c_str(), 1);
    Owner owner;
    auto call = Http::Send(owner, {.Url = "http://barn.example/loft"});
    ASSERT_TRUE(Http::Flush(5));
    unsetenv("http_proxy");
    EXPECT_EQ(call->Answer.Body, "hay") << call->Answer.Error;
    EXPECT_TRUE(seen.starts_with("GET http://barn.example/loft HTTP/1.1\r\n")) << seen;
}

TEST(Http, CanBeAnsweredByAFunctionInsteadOfTheNetwork) {
    SmallServer outside([](const std::string&) { return SmallServer::Reply("200 OK", "", "from outside"); });
    Http::AnswerInside("http://inside/", [main = std::this_thread::get_id()](const HttpRequest& request) {
        if (std::this_thread::get_id() == main) return HttpAnswer{};
        if (request.Fields.empty()) throw std::runtime_error("asked for nothing");
        return HttpAnswer{.Status = 200, .Body = request.Url + " " + request.Fields[0].second};
    });
    Owner owner;
    auto good = Http::Send(owner, {.Url = "http://inside/api", .Fields = {{"msg", "hay"}}});
    auto bad = Http::Send(owner, {.Url = "http://inside/api"});
    auto other = Http::Send(owner, {.Url = outside.Url});
    ASSERT_TRUE(Http::Flush(5));
    EXPECT_EQ(good->Answer.Body, "http://inside/api hay");
    EXPECT_TRUE(bad->Answer.NoAnswer());
    EXPECT_NE(bad->Answer.Error, "");
    EXPECT_EQ(other->Answer.Body, "from outside");
    Http::Close();
}

TEST(Http, FollowsNoRedirectFromHttpsToHttp) {
    const std::string trusted = testing::TempDir() + "trusted" + std::to_string(getpid());
    SmallServer open([](const std::string&) { return SmallServer::Reply("200 OK", "", "for all ears"); });
    SmallServer secure(
        [&](const std::string& request) {
            if (request.starts_with("GET /open")) return SmallServer::Reply("302 Found", "Location: " + open.Url + "\r\n", "");
            if (request.starts_with("GET /near")) return SmallServer::Reply("302 Found", "Location: barn\r\n", "");
            return SmallServer::Reply("200 OK", "", "hay");
        },
        TlsContext(trusted));
    setenv("SSL_CERT_FILE", trusted.c_str(), 1);
    const std::string port = secure.Url.substr(secure.Url.rfind(':'));
    struct Case {
        const char* why;
        std::string url, body;
    } cases[] = {
        {"a certificate for another host", "https://127.0.0.1" + port, ""},
        {"a redirect within the server", secure.Url + "near", "hay"},
        {"a redirect to plain HTTP", secure.Url + "open", ""},
    };
    for (auto& one : cases) {
        Owner owner;
        auto call = Http::Send(owner, {.Url = one.url});
        ASSERT_TRUE(Http::Flush(5)) << one.why;
        EXPECT_EQ(call->Answer.Body, one.body) << one.why;
        EXPECT_EQ(call->Answer.Status, one.body.empty() ? 0 : 200) << one.why << call->Answer.Error;
    }
    std::remove(trusted.c_str());
    Http::Close();  // closes its TLS connections before the library shuts down, as the game does
}
