#pragma once

#include "guest/data/tokeniser.h"
#include "guest/kernel/map.h"

// Comma-separated tables of texts.

using DocumentTable = GuestVector<StringVector>;
using TextMap = GuestMap<GameString, GameString>;

// Fields can stand in quotes. With fill, every row gets as many fields as the longest one.
DocumentTable document_parse(const GameString& text, u32 fill);
void table_to_map(TextMap* map, const DocumentTable& table, u32 column);  // by the first field of each row
