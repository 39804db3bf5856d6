#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "rules/Farm.h"

// Something leaves the farm, and something else may take its place: a cleared stone leaves a chest, a finished site is the
// building. The game does these steps when the server has agreed, one by one, while the goods fly; the server does them all at
// once.
namespace ProjectUtils {

using BuildPtr = std::shared_ptr<Net::AuthResponse::Build>;

// The record joins the farm with its first slots. Game and server count ids alike: the building's own, then its slots'.
void AddBuild(OwnFarm& farm, const BuildPtr& build);
BuildPtr CreateBuild(OwnFarm& farm, std::string_view kind, std::int64_t x, std::int64_t y);
// Takes it and its slots out of the record. Tasks hear how many there are now of its kind and of what took its place.
void RemoveBuild(OwnFarm& farm, BuildPtr build, std::string_view replacer = {});

// The whole removal, which the caller has allowed: the price is paid, the rewards are owned. Returns what stands there now; null
// without a replacer.
BuildPtr Replace(OwnFarm& farm, BuildPtr build, const std::vector<Net::AuthResponse::Consum>& price,
                 const std::vector<Net::AuthResponse::Consum>& rewards, std::string_view replacer = {});

}  // namespace ProjectUtils
