#pragma once

#include <any>
#include <concepts>
#include <functional>
#include <span>
#include <string>
#include <string_view>

#include "game/core/Callback.h"
#include "game/services/ResourceCases.h"
#include "rules/Action.h"

// What is told of an action beside its amounts, and of where it was.
using About = ResourceDetails;
using Then = Callback<const Outcome&, About&>;

// All of these groups with all of these names, where ResourceCases.cpp has such a case. Without one nothing is told.
struct ReportedCases {
    AnyOf<ActionGroup> Groups = {};
    AnyOf<ActionName> Names = {};
};

// What the keys of a request do not tell:
//     void (const Request&, About&)    adds to it, before the action
//     Then (const Request&, About&)    the same, and returns what happens after it
//     void (const Outcome&, About&)    after the action, before its amounts are told
template <class Request>
struct Notes {
    std::function<Then(const Request&, About&)> Take;

    Notes() = default;
    template <class F>
    Notes(F note)
        : Take([note](const Request& request, About& about) -> Then {
              if constexpr (!std::invocable<F, const Request&, About&>)
                  return note;
              else if constexpr (std::same_as<std::invoke_result_t<F, const Request&, About&>, void>)
                  return note(request, about), Then();
              else
                  return note(request, about);
          }) {}
};

// A row of the table.
template <class Request>
struct On {
    std::string_view At = {};  // the kind of building or its group; else anywhere
    bool (*When)(const Request&) = nullptr;
    ReportedCases Spent = {}, Gained = {};
    AnyOf<ActionGroup> Bought = {};  // for rubies, because the player lacked it
    Notes<Request> With = {};
};

// By what names requests call what they are about.
struct RequestKeys {
    std::int64_t Bid = 0, Sid = 0, Oid = 0;
    std::string Pid, Type;

    template <class Request>
    explicit RequestKeys(const Request& request) {
        if constexpr (requires { request.Bid; }) Bid = request.Bid;
        if constexpr (requires { request.Sid; }) Sid = request.Sid;
        if constexpr (requires { request.Oid; }) Oid = request.Oid;
        if constexpr (requires { request.Pid; }) Pid = request.Pid;
        if constexpr (requires { request.Type; }) Type = request.Type;
    }
};
About AboutOf(const RequestKeys& keys);

// The row without the type of its request.
struct ActionReport {
    template <class Request>
    ActionReport(const On<Request>& on)
        : Spent(on.Spent), Gained(on.Gained), Bought(on.Bought), Fits([on](const std::any& any, About& about, Then& then) {
              const auto* request = std::any_cast<Request>(&any);
              if (!request || (on.When && !on.When(*request))) return false;
              about = AboutOf(RequestKeys(*request));
              if (!on.At.empty() && on.At != about.Building.Kind && on.At != about.Building.Group) return false;
              if (on.With.Take) then = on.With.Take(*request, about);
              return true;
          }) {}

    ReportedCases Spent, Gained;
    AnyOf<ActionGroup> Bought;
    std::function<bool(const std::any& request, About&, Then&)> Fits;
};

std::span<const ActionReport> ActionReports();
