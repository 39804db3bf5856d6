#pragma once

// The languages of the game, in the order of their columns in every table of texts.
enum class ELanguage : int { RU = 0, EN, FR, JP, DE, ES };
