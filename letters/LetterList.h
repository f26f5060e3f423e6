#pragma once

#include "letters/WritingSystem.h"

// Turns the lines of a `letters.inc` into the elements of an array of `Letter`.

#define LETTER(key, builder, ...) {key, {__VA_ARGS__}},
#define SAME_LETTER(key, builder, lender, lenderKey) {key, {}, &lender, lenderKey},
#define ENGLISH_LETTER(key, englishKey) {key, {}, &english, englishKey},
