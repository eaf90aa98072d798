#pragma once

#include "guest/platform/sound_files.h"
#include "runtime/audio/instrument.h"

// The files of sounds that are kept as notes: scores, and banks of the instruments that play them.

// What a reference of a bank leads to: a note, or others to choose from, by key first and then by velocity.
enum BankEntry : u8 { kBankNote = 1, kBankRanges, kBankList, kBankNothing };

struct InstrumentBank {
    std::shared_ptr<const Bank> bank;
    std::string fault;  // why the first of the notes that are left out can't be read
};

// What all banks together may take. Their files could claim anything.
struct BankRoom {
    u32 notes = 1 << 16;
    u32 samples = 8 << 20;  // decoded ones; waves beyond them are decoded whenever they play
};

InstrumentBank read_bank(SoundBytes file, SoundBytes wave_data, BankRoom& room);
std::span<const u8> read_commands(SoundBytes file);
