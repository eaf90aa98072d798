#pragma once

#include "guest/platform/sound_files.h"
#include "runtime/audio/instrument.h"

// The files of sounds that are kept as notes: scores, and banks of the instruments that play them.

// What a reference of a bank leads to: a note, or others to choose from, by key first and then by velocity.
enum BankEntry : u8 { kBankNote = 1, kBankRanges, kBankList };

struct InstrumentBank {
    std::shared_ptr<const Bank> instruments;
    std::string fault;  // why the first of the notes that are left out can't be read
};

// Notes lead to one another, so all banks together get room for so many.
constexpr u32 kMostNotes = 1 << 16;

InstrumentBank read_bank(SoundBytes file, SoundBytes wave_data, u32& room);
std::span<const u8> read_commands(SoundBytes file);
