#pragma once

/// The one language that this build offers. The letter shapes of all others are part of it too.
inline constexpr const char* editionLanguageCode = EDITION_LANGUAGE_CODE;
