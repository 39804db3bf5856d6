#pragma once

// The languages of the game, in the order of the columns of Net::Static::LocData. The files in content/texts begin with English.
enum class ELanguage : int { RU = 0, EN, FR, JP, DE, ES };
