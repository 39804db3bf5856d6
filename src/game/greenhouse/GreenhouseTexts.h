#pragma once

#include <cstdint>
#include <string>

#include "rules/Greenhouse.h"

// The greenhouse contest in words.
namespace GreenhouseUtils {

std::string ParseWeight(double grams);  // "1 t 500 kg "
std::string Whole(double number);       // cut to a whole number
// "9 °C" for the "temperature"; also of the "humidity" and "cloudiness".
std::string WithUnit(std::int32_t value, const std::string& weather);

// Grams in a unit of time, in the weather of this day.
std::string GetGrowOnline(const Vegetable& vegetable);
std::string GetGrowOffline(const Vegetable& vegetable);
// How much more that is when a gram takes fewer seconds than before.
std::string GetGrowGain(double before, double after, bool online);
std::string GetCorruption(const Vegetable& vegetable);
// When the next whole unit comes.
std::string GetCorruptionSpeed(const Vegetable& vegetable);
std::string GetEnergyRegen(const Energy& energy);

std::string VegetableName(const Greenhouse& greenhouse);  // with its kind and its stage

// As it stands within a sentence: with a small letter, but in German, where most are nouns.
std::string InSentence(const std::string& text);
// What an answer's result does, and how strong it is: "+++".
std::string GetTooltipEvent(const Net::Static::VegetableEventAnswerResult& result);
std::string GetSigns(const Net::Static::VegetableEventAnswerResult& result);
bool IsGood(const Net::Static::VegetableEventAnswerResult& result);

const Climate& ClimateHere();
std::string SeasonHere();                     // of the contest: "Winter"
std::string LookHere(std::string_view part);  // of its pictures and colours: "RedMat"

}  // namespace GreenhouseUtils
