#pragma once

#include <cstdint>
#include <optional>
#include <string>

// The answer of the currency converter: GET /convert?from=EUR&to=USD&amount=9.99&access_key=...
namespace Currency {

struct Query {
    std::string From, To;
    double Amount = 0;

    friend void Describe(auto& f, Query& r) { f("from", r.From)("to", r.To)("amount", r.Amount); }
};

struct Info {
    std::int64_t Timestamp = 0;  // when the rate was set
    double Quote = 0;            // the exchange rate

    friend void Describe(auto& f, Info& r) { f("timestamp", r.Timestamp)("quote", r.Quote); }
};

struct Response {
    bool Success = false;
    std::string Terms, Privacy;  // URLs
    std::optional<Currency::Query> Query;
    std::optional<Currency::Info> Info;
    std::optional<double> Result;  // the converted amount; empty after an error

    friend void Describe(auto& f, Response& r) {
        f("success", r.Success)("terms", r.Terms)("privacy", r.Privacy)("query", r.Query)("info", r.Info)("result", r.Result);
    }
};

}  // namespace Currency
