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

// Details of an action that are reported with its amounts, and a function that adds some after the action.
using About = ResourceDetails;
using Then = Callback<const Outcome&, About&>;

// Reports every group with every name, if ResourceCases.cpp has a row for the two. Empty: reports nothing.
struct ReportedCases {
    AnyOf<ActionGroup> Groups = {};
    AnyOf<ActionName> Names = {};
};

// Adds details that the ids in a request don't give. A row can have one of these functions:
//     void (const Request&, About&)    adds them before the action
//     Then (const Request&, About&)    the same, and returns a function to call after the action
//     void (const Outcome&, About&)    adds them after the action, before its amounts are reported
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

// A row of the table in ActionReports.cpp: which requests it is for, and how they are reported.
template <class Request>
struct On {
    std::string_view At = {};  // the building's kind or group; empty: any
    bool (*When)(const Request&) = nullptr;
    ReportedCases Spent = {}, Gained = {};
    AnyOf<ActionGroup> Bought = {};  // for goods that the player lacked and bought for rubies
    Notes<Request> With = {};
};

// The ids that a request contains. Those that it doesn't have stay 0 or empty.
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

// A row of the table for requests of any type.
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
