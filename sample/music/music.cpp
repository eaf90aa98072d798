#include "sample/music/composition.h"

#include <future>

// The music, as text that a musician can read. Each piece has sections, and its form says in which order they are
// played; from "|:" on they are repeated. In a section each line begins with who plays it (orchestra.cpp has the
// orchestra), and may go on below. What stands between two | is a bar, and its parts share its time equally:
//
//     chords  Dm - C7 A              what strings, keys, pluck and glass take their notes from
//     lead    D5 - - E5 - - A5 -     eight parts are eighths; "-" holds the note before it, "." is a rest
//     keys    x--- x-x.              x is the whole chord
//     pluck   0123 2101              one note of it after another: 0 is the lowest
//     kick    x... x... x... x..o    drums: x, or o for a soft one
//
// A line that is shorter than its section begins again.
//
// All keys have D, G and A in common: the signals in sounds.cpp keep to them.
//
// OPTIONS, HEAR MUSIC in the title's menu plays each piece, by its number in executable/sound.txt: 15 and 16 once
// they were heard in a flight.

namespace {

// Open space, and a planet with rings: bright and sure of itself.
constexpr char kStage1[] = R"(
tempo 150
form intro |: theme answer rings rings_near answer back

section intro
chords  D                     | C                      | G                      | A7sus4 - - A
brass   D5 - - E5 - - A5 -    | - - G5 - E5 - C5 -     | D5 - - E5 - - B5 -     | - - A5 - G5 - E5 -
second  F#4 - - A4 - - D5 -   | - - E5 - C5 - G4 -     | G4 - - B4 - - D5 -     | - - D5 - D5 - C#5 -
bass    D2 . D2 D3 . D2 A2 D2 | C2 . C2 C3 . C2 E2 F#2 | G2 . G2 G3 . G2 B2 G#2 | A2 . A2 A3 . A2 E2 C#2
keys    x..x ..x. x... x.x.
strings x | x | x | x--x
kick    x... ..x. x... ..x.   | x... ..x. x... ..x.    | x... ..x. x... ..x.    | x... x... x.x. x.x.
snare   .... x... .... x...   | .... x... .... x...    | .... x... .... x...    | .... x... x.xx xxxx
hat     x.ox x.ox x.ox x.ox
crash   x                     | .                      | .                      | .

section theme
chords  D                      | Bm                     | G                      | A
lead    F#5 - - E5 D5 - A4 -   | B4 - C#5 D5 - - F#5 -  | G5 - - F#5 E5 - D5 -   | E5 - - - - - A4 C#5
bass    D2 . D2 D3 . D2 A2 C#3 | B2 . B2 B3 . B2 A2 F#2 | G2 . G2 G3 . G2 B2 G#2 | A2 . A2 A3 . G2 F#2 E2
chords  D                      | C                      | G                      | A7sus4
lead    F#5 - - E5 D5 - F#5 -  | G5 - - E5 C5 - E5 G5   | B5 - - A5 G5 - D5 -    | A5 - - - - - . .
bass    D2 . D2 D3 . D2 A2 D2  | C2 . C2 C3 . C2 E2 F#2 | G2 . G2 G3 . G2 B2 G#2 | A2 . A2 A3 . A2 G2 E2
pluck   0120 1201 2012 0123
strings x
kick    x... ..x. x... ..x.
snare   .... x... .... x...
hat     x.ox x.ox x.ox x.ox

section answer
chords  D                      | Bm                     | G                      | A
lead    F#5 - - E5 D5 - A4 -   | B4 - C#5 D5 - - F#5 -  | G5 - - F#5 E5 - D5 -   | E5 - - - - - F#5 G5
second  D5 - - C#5 A4 - F#4 -  | F#4 - A4 B4 - - D5 -   | B4 - - D5 B4 - B4 -    | C#5 - - - - - D5 E5
bass    D2 . D2 D3 . D2 A2 C#3 | B2 . B2 B3 . B2 A2 F#2 | G2 . G2 G3 . G2 B2 G#2 | A2 . A2 A3 . A2 E2 A2
chords  Bm                     | G                      | A7                     | D
lead    B5 - - A5 F#5 - D5 -   | B5 - - A5 G5 - D5 -    | E5 - F#5 G5 - - C#5 -  | D5 - - - - - . .
second  F#5 - - F#5 D5 - B4 -  | G5 - - F#5 D5 - B4 -   | C#5 - D5 E5 - - G4 -   | F#4 - - - - - . .
bass    B2 . B2 B3 . B2 F#2 A2 | G2 . G2 G3 . G2 F#2 G2 | A2 . A2 A3 . A2 B2 C#3 | D3 . D2 D3 . C3 B2 A2
pluck   0120 1201 2012 0123
strings x
kick    x... ..x. x... ..x.
snare   .... x... .... x...    | .... x... .... x...    | .... x... .... x...    | .... x... .... x..o
hat     x.ox x.ox x.ox x.ox
crash   x | . | . | . | . | . | . | .

section rings
chords  Bbmaj7                | F                    | C                     | Gm
flute   D5 - - - F5 - - -     | C5 - - - - - A4 C5   | E5 - - - G5 - - -     | D5 - - - - - Bb4 D5
bass    Bb2 - - - F2 - A2 -   | F2 - - - A2 - Bb2 B2 | C3 - - - G2 - Bb2 A2  | G2 - - - D2 - F2 A2
chords  Bb                    | F                    | Gm7                   | A7sus4 A7
flute   F5 - - - Bb5 - - -    | A5 - - - G5 - F5 -   | G5 - F5 - D5 - Bb4 -  | D5 - - - C#5 - - -
bass    Bb2 - - - D3 - Bb2 G2 | F2 - - - C3 - A2 F2  | G2 - - - Bb2 - G2 G#2 | A2 - - - E2 - A2 -
glass   0.1. 2.3. 4.3. 2.1.
strings x | x | x | x | x | x | x | xx
kick    x... .... ..x. ....
snare   .... .... x... ....
hat     x... x... x... x.o.

section rings_near
chords  Bb                      | F                     | C                      | Gm
lead    D5 - - - F5 - Bb5 -     | A5 - - G5 F5 - C5 -   | E5 - - - G5 - C6 -     | Bb5 - - A5 G5 - D5 -
second  F4 - - - D5 - F5 -      | F5 - - E5 C5 - A4 -   | G4 - - - E5 - G5 -     | G5 - - F5 D5 - Bb4 -
bass    Bb2 . Bb2 F2 - . Bb2 A2 | F2 . F2 A2 - . Bb2 B2 | C3 . C3 G2 - . C3 A2   | G2 . G2 D3 - . G2 A2
chords  Bbmaj7 - - Bb           | F                     | Gm7                    | A7
lead    F5 - - G5 A5 - Bb5 -    | C6 - A5 F5 - - A5 -   | Bb5 - - A5 G5 - D5 -   | A5 - G5 - E5 - C#5 E5
second  D5 - - E5 F5 - F5 -     | A5 - F5 C5 - - F5 -   | G5 - - F5 D5 - Bb4 -   | C#5 - E5 - C#5 - A4 C#5
bass    Bb2 . Bb2 F2 - . D3 Bb2 | F2 . F2 C3 - . A2 F2  | G2 . G2 Bb2 - . G2 G#2 | A2 . A2 E2 - . E2 C#2
glass   0.1. 2.3. 4.3. 2.1.
strings x
kick    x... ..x. ..x. ....     | x... ..x. ..x. ....   | x... ..x. ..x. ....    | x... ..x. x.x. x.x.
snare   .... x... .... x...     | .... x... .... x...   | .... x... .... x...    | .... x... .... xxxx
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section back
chords  G                   | A                   | Bb                  | C
brass   D5 - - E5 - - B5 -  | A5 - - E5 - - C#5 - | D5 - - F5 - - Bb5 - | C6 - - A5 G5 - E5 -
second  G4 - - B4 - - D5 -  | E5 - - C#5 - - A4 - | Bb4 - - D5 - - F5 - | G5 - - E5 E5 - C5 -
bass    G2 . G2 G3 . G2 D3 G2      | A2 . A2 A3 . A2 E3 A2
bass    Bb2 . Bb2 Bb3 . Bb2 F3 Bb2 | C3 . C3 C4 . C3 G2 E2
keys    x..x ..x. x... x.x.
strings x
kick    x... ..x. x... ..x. | x... ..x. x... ..x. | x... ..x. x... ..x. | x... x... x... x...
tom     .... .... .... ..xx | .... .... .... ..xx | .... .... .... ..xx | .... .... xx.. xx..
floor   .                   | .                   | .                   | .... .... ..xx ..xx
snare   .... x... .... x... | .... x... .... x... | .... x... .... x... | x.x. x.x. xxxx xxxx
hat     x.ox x.ox x.ox x.ox
)";

// A gorge that grows while one looks: syncopated, dark green, with thunder behind the hills.
constexpr char kStage2[] = R"(
tempo 126
form intro |: theme answer far farther hush

section intro
chords  Gm7                 | C7                  | Gm7                 | C7
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - F2 F#2 | G2 - . . G2 - . C3 . - Bb2 - G2 - E2 F2
brass   .                   | . . . . . G4 Bb4 C5 | D5 - - - F5 - D5 -  | E5 - - - C5 - - .
strings .                   | .                   | x                   | x
pluck   .                   | .                   | 0..1 ..2. .1.. 2.3. | 0..1 ..2. .1.. 2.3.
tom     .... .... .... .... | .... .... ..x. xx.. | .... .... .... .... | .... .... x.x. ..x.
floor   x..x .... .... .... | .... .... .... ..xx | x..x .... .... .... | .... .... .... xx.x
kick    .                   | .                   | x... ...x ..x. .... | x... ...x ..x. ....
snare   .                   | .                   | .... x... .... x... | .... x... .... x..x
hat     x.xx x.xx x.xx x.xx

section theme
chords  Gm7                    | C7                  | Gm7                   | C7
lead    . G4 Bb4 D5 - - C5 Bb4 | C5 - - G4 - - . .   | . G4 Bb4 D5 - - F5 D5 | E5 - - - . . D5 E5
chords  Eb                     | F                   | Gm7                   | D7
lead    G5 - - Eb5 - - D5 Eb5  | F5 - - C5 - - A4 C5 | D5 - - Bb4 - - G4 A4  | F#4 - A4 - C5 - A4 -
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - Bb2 B2  | C3 - . . C3 - . E3 . - D3 - C3 - Bb2 A2
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - Bb2 B2  | C3 - . . C3 - . E3 . - D3 - C3 - G2 E2
slap    Eb2 - . . Eb2 - . Bb2 . - G2 - Eb2 - E2 - | F2 - . . F2 - . A2 . - C3 - A2 - F2 F#2
slap    G2 - . . G2 - . D3 . - Bb2 - G2 - E2 Eb2  | D2 - . . D2 - . F#2 . - A2 - C3 - A2 F#2
keys    ..x. .... x..x ....
strings x
kick    x... ...x ..x. ....
snare   .... x..o .o.. x...
hat     x.xx x.xx x.xx x.xx

section answer
chords  Gm7                    | C7                  | Gm7                    | C7
lead    . G4 Bb4 D5 - - C5 Bb4 | C5 - - G4 - - . .   | . D5 F5 G5 - - F5 D5   | E5 - - - . . G5 A5
second  . D4 G4 Bb4 - - A4 G4  | E4 - - E4 - - . .   | . Bb4 D5 D5 - - D5 Bb4 | C5 - - - . . E5 F5
chords  Eb                     | F                   | D7                     | Gm
lead    Bb5 - - G5 - - F5 G5   | A5 - - F5 - - C5 D5 | Eb5 - D5 - C5 - A4 -   | G4 - - - - - . .
second  G5 - - Eb5 - - D5 Eb5  | F5 - - C5 - - A4 A4 | C5 - A4 - A4 - F#4 -   | D4 - - - - - . .
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - Bb2 B2  | C3 - . . C3 - . E3 . - D3 - C3 - Bb2 A2
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - Bb2 B2  | C3 - . . C3 - . E3 . - D3 - C3 - G2 E2
slap    Eb2 - . . Eb2 - . Bb2 . - G2 - Eb2 - E2 - | F2 - . . F2 - . A2 . - C3 - Eb3 - D3 C3
slap    D3 - . . D3 - . A2 . - F#2 - D2 - E2 F#2  | G2 - . . G2 - . D3 . - Bb2 - G2 - F2 E2
keys    ..x. .... x..x ....
pluck   0..1 ..2. .1.. 2.3.
strings x
kick    x... ...x ..x. ....
snare   .... x..o .o.. x...
hat     x.xx x.xx x.xx x.xx

section far
chords  Ebmaj7               | F                    | Dm7                   | Gm
flute   Bb4 - - - G5 - - -   | A5 - - G5 F5 - C5 -  | A4 - - - F5 - - -     | G5 - - F5 D5 - Bb4 -
bass    Eb2 - - - Bb2 - G2 - | F2 - - - C3 - A2 -   | D2 - - - A2 - F2 F#2  | G2 - - - D3 - Bb2 -
chords  Cm7                  | F7                   | Bbmaj7                | D7
flute   G4 - - - Eb5 - - -   | F5 - - Eb5 C5 - A4 - | D5 - - - F5 - A5 -    | F#5 - - - - - . .
bass    C3 - - - G2 - Eb2 -  | F2 - - - A2 - F2 A2  | Bb2 - - - F2 - Bb2 C3 | D3 - - - A2 - D2 -
glass   0... 2... 1... 3...
strings x
kick    x... .... ..x. ....
snare   .... .... x... ....
hat     x... x... x... x.x.
floor   .                    | .... .... .... ..ox  | .                     | .... .... .... oxxx

section farther
chords  Eb                     | F                    | Dm7                     | Gm
lead    Bb4 - - - G5 - - Bb5   | A5 - - G5 F5 - C5 -  | A4 - - - F5 - - A5      | G5 - - F5 D5 - Bb4 -
second  G4 - - - Eb5 - - G5    | F5 - - E5 C5 - A4 -  | F4 - - - D5 - - F5      | D5 - - D5 Bb4 - G4 -
bass    Eb2 . Eb2 Bb2 - . G2 - | F2 . F2 C3 - . A2 -  | D2 . D2 A2 - . F2 F#2   | G2 . G2 D3 - . Bb2 -
chords  Cm7                    | F7                   | Bb                      | D7
lead    G4 - - - Eb5 - - G5    | F5 - - Eb5 C5 - A5 - | Bb5 - - A5 F5 - D5 -    | F#5 - - - A5 - C5 -
second  Eb4 - - - C5 - - Eb5   | C5 - - C5 A4 - F5 -  | F5 - - F5 D5 - Bb4 -    | D5 - - - F#5 - A4 -
bass    C3 . C3 G2 - . Eb2 -   | F2 . F2 C3 - . A2 -  | Bb2 . Bb2 D3 - . Bb2 C3 | D3 . D3 A2 - . F#2 -
keys    ..x. .... x..x ....
strings x
kick    x... ...x ..x. ....
snare   .... x... .... x...
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section hush
chords  Gm7                 | C7                  | Gm7                 | C7
bell    D5 - - F5 - - - -   | E5 - - C5 - - - -   | D5 - - F5 - - G5 -  | E5 - - - . . . .
slap    G2 - . . G2 - . Bb2 . - C3 - D3 - Bb2 B2 | C3 - . . C3 - . E3 . - D3 - C3 - Bb2 A2
pluck   0..1 ..2. .1.. 2.3.
kick    x... .... ..x. .... | x... .... ..x. .... | x... ...x ..x. .... | x... ...x ..x. x.x.
snare   .                   | .                   | .... x... .... x... | .... x... x.x. xxxx
hat     x.x. x.x. x.x. x.x.
)";

// Halls of ice: three beats to the bar, and glass everywhere.
constexpr char kStage3[] = R"(
tempo 156
beats 3
form intro |: theme halls theme_again back

section intro
chords  Bmadd9         | Bmadd9         | Gmaj7          | Gmaj7
bell    F#5 - - - - -  | - - . . C#5 D5 | F#5 - - - - -  | - - . . D5 E5
chords  Em7            | Em7            | F#7sus4        | F#7
bell    G5 - - - F#5 - | E5 - - - D5 -  | C#5 - - - B4 - | A#4 - - - C#5 E5
bass    B2 - - - - -   | B2 - - - A2 -  | G2 - - - - -   | G2 - - - F#2 -
bass    E2 - - - - -   | E2 - - - G2 -  | F#2 - - - - -  | F#2 - F#2 - G#2 A#2
glass   0.1. 2.3. 4.2.
strings x
kick    .              | .              | .              | .
kick    x... .... ..x. | x... .... ..x. | x... .... ..x. | x... x... x...
snare   .              | .              | .              | .
snare   .... .... .... | .... .... .... | .... .... .... | .... x.x. xxxx
hat     x... x... x...

section theme
chords  Bm               | A                   | G                | D
lead    F#5 - - - D5 -   | E5 - - - C#5 -      | D5 - - - B4 -    | A4 - - - . .
chords  Em               | Bm                  | G                | F#7
lead    B4 - E5 - G5 -   | F#5 - - - D5 -      | B4 - D5 - G5 -   | F#5 - - - . .
chords  Bm               | A                   | G                | D
lead    F#5 - - - B5 -   | A5 - - - E5 -       | G5 - - - D5 -    | F#5 - - D5 A4 -
chords  Em               | F#7                 | Bm               | Bm
lead    B4 - E5 - G5 -   | F#5 - E5 - C#5 -    | B4 - - - - -     | - - . . . .
bass    B2 . B2 F#2 B2 . | C#3 . C#3 A2 C#3 .  | B2 . B2 G2 B2 .  | A2 . A2 F#2 A2 .
bass    G2 . G2 E2 G2 .  | F#2 . F#2 B2 F#2 .  | G2 . G2 D3 G2 .  | F#2 . F#2 C#3 A#2 .
bass    B2 . B2 F#2 B2 . | C#3 . C#3 A2 C#3 .  | B2 . B2 G2 B2 .  | A2 . A2 F#2 A2 .
bass    G2 . G2 E2 G2 .  | F#2 . F#2 C#3 A#2 . | B2 . B2 F#2 B2 . | B2 . B2 A2 F#2 A#2
glass   0.1. 2.3. 4.2.
strings x
kick    x... .... ..x.
snare   .... .... x...   | .... .... x...      | .... .... x...   | .... x... x...
hat     x.o. x.o. x.x.

section halls
chords  G              | A               | F#m             | Bm
brass   B4 - - - D5 -  | E5 - - - - -    | C#5 - - - F#5 - | D5 - - - - -
chords  G              | A               | D               | D
brass   D5 - - - G5 -  | A5 - - - E5 -   | F#5 - - - - -   | - - . . A4 D5
chords  G              | A               | F#m             | Bm
brass   B4 - - - D5 -  | E5 - - F#5 A5 - | C#6 - - - A5 -  | B5 - - - F#5 -
chords  Em             | A               | F#7sus4         | F#7
brass   G5 - - - E5 -  | E5 - - D5 C#5 - | B4 - - - - -    | A#4 - - - C#5 E5
bass    G2 - - - B2 -  | A2 - - - G2 -   | A2 - - - F#2 -  | B2 - - - F#2 -
bass    G2 - - - B2 -  | A2 - - - C#3 -  | D3 - - - A2 -   | D2 - - - F#2 -
bass    G2 - - - B2 -  | A2 - - - G2 -   | A2 - - - F#2 -  | B2 - - - D3 -
bass    E3 - - - B2 -  | A2 - - - C#3 -  | F#2 - - - C#3 - | F#2 - - - G#2 A#2
pluck   0.1. 2.1. 0.2.
strings x
kick    x... .... ....
snare   . | .... .... x...
hat     x... x... x.o.

section theme_again
chords  Bm               | A                   | G                | D
lead    F#5 - - E5 D5 -  | E5 - - D5 C#5 -     | D5 - - C#5 B4 -  | A4 - - - . .
second  D5 - - B4 B4 -   | C#5 - - A4 A4 -     | B4 - - G4 G4 -   | F#4 - - - . .
chords  Em               | Bm                  | G                | F#7
lead    B4 - E5 F#5 G5 - | F#5 - - - D5 -      | B4 - D5 E5 G5 -  | F#5 - - - . .
second  G4 - B4 B4 E5 -  | D5 - - - B4 -       | G4 - B4 B4 D5 -  | C#5 - - - . .
chords  Bm               | A                   | G                | D
lead    F#5 - - - B5 -   | A5 - - G5 E5 -      | G5 - - - D5 -    | F#5 - - D5 A4 -
second  D5 - - - F#5 -   | E5 - - E5 C#5 -     | D5 - - - B4 -    | D5 - - A4 F#4 -
chords  Em               | F#7                 | Bm               | Bm
lead    B4 - E5 - G5 -   | F#5 - E5 - C#5 -    | B4 - - - - -     | - - . . . .
second  G4 - B4 - E5 -   | C#5 - C#5 - A#4 -   | F#4 - - - - -    | - - . . . .
bass    B2 . B2 F#2 B2 . | C#3 . C#3 A2 C#3 .  | B2 . B2 G2 B2 .  | A2 . A2 F#2 A2 .
bass    G2 . G2 E2 G2 .  | F#2 . F#2 B2 F#2 .  | G2 . G2 D3 G2 .  | F#2 . F#2 C#3 A#2 .
bass    B2 . B2 F#2 B2 . | C#3 . C#3 A2 C#3 .  | B2 . B2 G2 B2 .  | A2 . A2 F#2 A2 .
bass    G2 . G2 E2 G2 .  | F#2 . F#2 C#3 A#2 . | B2 . B2 F#2 B2 . | B2 . B2 A2 F#2 G2
glass   0.1. 2.3. 4.2.
keys    .... x... x...
strings x
kick    x... ..x. ..x.
snare   .... .... x...   | .... .... x...      | .... .... x...   | .... x... x.xx
hat     x.o. x.o. x.x.
crash   x | . | . | . | . | . | . | .

section back
chords  Em             | Em             | F#m               | F#m
bell    G5 - E5 - B4 - | E5 - G5 - B5 - | A5 - F#5 - C#5 -  | F#5 - A5 - C#6 -
chords  G              | G              | F#7sus4           | F#7
bell    B5 - G5 - D5 - | G5 - B5 - D6 - | B5 - - - - -      | A#5 - - - . .
bass    E2 - - - B2 -  | E3 - - - E2 -  | F#2 - - - C#3 -   | F#3 - - - F#2 -
bass    G2 - - - D3 -  | G3 - - - G2 -  | F#2 - F#2 - F#2 - | F#2 - F#2 - G#2 A#2
pluck   0120 1201 2012
strings x
kick    x... .... .... | x... .... ..x.
tom     .              | .... .... x.x. | .                 | .... .... x.xx
floor   .              | .              | .                 | .... .... ....
hat     x... x... x...
)";

// Old works whose lamps still pulse: hammers, chains, and a tune that the machines once knew.
constexpr char kStage4[] = R"(
tempo 132
form intro |: hammers wheels lamps lamps_bright works wheels

section intro
chords  Am | Am                | Bb                  | Am
bass    A1 A1 A2 A1 C2 A1 G2 A1       | A1 A1 A2 A1 C2 A1 E2 A1
bass    Bb1 Bb1 Bb2 Bb1 D2 Bb1 F2 Bb1 | A1 A1 A2 A1 E2 D2 B1 G#1
brass   .  | . . . . E4 - A4 - | Bb4 - - A4 - - F4 - | E4 - - - . . . .
metal   x... ..x. ...x ..x.
kick    x... x... x... x...
snare   .  | .                 | .... x... .... x... | .... x... .... x.xx
hat     ..x. ..x. ..x. ..x.
strings .  | .                 | x                   | x

section hammers
chords  Am                  | Am                  | Bb                    | Am
brass   A4 - A4 - C5 - - B4 | A4 - - E4 - - . .   | Bb4 - Bb4 - D5 - - C5 | A4 - - E4 - - . .
bass    A1 A1 A2 A1 E2 A1 G2 A1       | A1 A1 A2 A1 C2 B1 A1 A1
bass    Bb1 Bb1 Bb2 Bb1 F2 Bb1 D2 Bb1 | A1 A1 A2 A1 C2 E2 G2 E2
chords  F                   | G                   | E7sus4                | E7
brass   C5 - C5 - F5 - - E5 | D5 - - B4 - - G4 B4 | E5 - D5 - B4 - A4 -   | G#4 - - - - - . .
bass    F2 F2 F3 F2 C2 E2 F2 F#2      | G2 G2 G3 G2 D2 F#2 G2 F2
bass    E2 E2 E3 E2 B2 E2 D2 E2       | E2 E2 E3 E2 D2 C2 B1 G#1
pluck   0101 2101 0101 2321
metal   x... ..x. ...x ..x.
kick    x... x... x... x...
snare   .... x... .... x...
hat     ..x. ..x. ..x. ..xx
strings x

section wheels
chords  Am                  | Am                  | Bb                    | Am
brass   A4 - A4 - C5 - - B4 | A4 - - E4 - - . .   | Bb4 - Bb4 - D5 - - C5 | A4 - - - . . E4 A4
second  E4 - E4 - A4 - - G4 | E4 - - C4 - - . .   | F4 - F4 - Bb4 - - A4  | E4 - - - . . C4 E4
bass    A1 A1 A2 A1 E2 A1 G2 A1       | A1 A1 A2 A1 C2 B1 A1 A1
bass    Bb1 Bb1 Bb2 Bb1 F2 Bb1 D2 Bb1 | A1 A1 A2 A1 C2 E2 G2 E2
chords  F                   | G                   | E7                    | Am
brass   A5 - - G5 F5 - C5 - | D5 - - B4 G4 - B4 - | C5 - B4 - G#4 - E4 -  | A4 - - - - - . .
second  C5 - - C5 A4 - A4 - | B4 - - G4 D4 - G4 - | E4 - E4 - D4 - B3 -   | C4 - - - - - . .
bass    F2 F2 F3 F2 C2 E2 F2 F#2      | G2 G2 G3 G2 D2 F#2 G2 F2
bass    E2 E2 E3 E2 D2 C2 B1 G#1      | A1 A1 A2 A1 E2 D2 C2 B1
pluck   0101 2101 0101 2321
metal   x... ..x. ...x ..x.
kick    x... x... x... x...
snare   .... x... .... x... | .... x... .... x... | .... x... .... x...   | .... x... .... x..x
hat     ..x. ..x. ..x. ..xx
strings x
crash   x | . | . | . | . | . | . | .

section lamps
chords  C                  | G                   | Am                 | Em
flute   E5 - - - G5 - - -  | D5 - - - B4 - C5 D5 | C5 - - - E5 - - -  | B4 - - - G4 - A4 B4
bass    C2 - - - G2 - E2 - | B2 - - - G2 - D2 -  | A2 - - - E2 - C2 - | G2 - - - B1 - E2 -
chords  F                  | C                   | Dm7                | E7
flute   A4 - - - C5 - F5 - | E5 - - - - - C5 E5  | D5 - - - F5 - D5 - | B4 - - - G#4 - - -
bass    F2 - - - A2 - C2 - | E2 - - - G2 - E2 -  | D2 - - - A2 - F2 - | E2 - - - D2 - B1 -
glass   0.2. 1.3. 2.4. 3.1.
keys    x.-- ---- x.-- ----
strings x
metal   x... .... .... ....
kick    x... .... x... ....
snare   .... .... x... ....
hat     ..x. ..x. ..x. ..x.

section lamps_bright
chords  C                   | G                    | Am                  | Em
lead    E5 - - F5 G5 - C5 - | D5 - - C5 B4 - C5 D5 | C5 - - D5 E5 - A4 - | B4 - - A4 G4 - A4 B4
second  C5 - - D5 E5 - G4 - | B4 - - A4 G4 - A4 B4 | A4 - - B4 C5 - E4 - | G4 - - F#4 E4 - F#4 G4
bass    C2 . C2 G2 - . E2 - | B2 . B2 G2 - . D2 -  | A2 . A2 E2 - . C2 - | G2 . G2 B1 - . E2 -
chords  F                   | C                    | Dm7                 | E7
lead    A4 - - C5 F5 - A5 - | G5 - E5 C5 - - E5 -  | F5 - - E5 D5 - A4 - | B4 - D5 - E5 - G#5 -
second  F4 - - A4 C5 - F5 - | E5 - C5 G4 - - C5 -  | D5 - - C5 A4 - F4 - | G#4 - B4 - B4 - E5 -
bass    F2 . F2 C2 - . A2 - | E2 . E2 G2 - . E2 -  | D2 . D2 A2 - . F2 - | E2 . E2 D2 - . B1 G#1
pluck   0101 2101 0101 2321
strings x
kick    x... ..x. x... ....
snare   .... x... .... x...
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section works
chords  Am                  | Bb                  | Am                  | E7
keys    x..x ..x. .x.. x...
bass    A1 A1 A2 A1 C2 A1 G2 A1 | Bb1 Bb1 Bb2 Bb1 D2 Bb1 F2 Bb1
bass    A1 A1 A2 A1 C2 A1 G2 A1 | E2 E2 E3 E2 D2 C2 B1 G#1
brass   .                   | . . . . . . F4 Bb4  | A4 - - - . . . .    | E4 - G#4 - B4 - D5 -
metal   x..x ..x. x..x ..x.
tom     .... ..x. .... ..x. | .... ..x. .... ..x. | .... ..x. .... ..x. | .... ..x. xx.. xx..
floor   .... ...x .... ...x | .... ...x .... ...x | .... ...x .... ...x | .... ...x ..xx ..xx
kick    x... x... x... x...
hat     ..x. ..x. ..x. ..x.
)";

// The last fortress: no time to lose. What was bright in the first stage comes back in the minor.
constexpr char kStage5[] = R"(
tempo 164
form intro |: theme answer hope hope_near memory answer

section intro
chords  Dm                  | Bbmaj7 Bb           | C                   | A7sus4 A7
brass   D5 - - E5 - - A5 -  | - - F5 - D5 - Bb4 - | C5 - - D5 - - G5 -  | - - E5 - C#5 - E5 -
second  F4 - - A4 - - F5 -  | - - D5 - Bb4 - F4 - | G4 - - G4 - - E5 -  | - - A4 - A4 - C#5 -
bass    D2 D2 D3 D2 D2 D3 D2 C2 | Bb1 Bb1 Bb2 Bb1 Bb1 Bb2 F2 Bb1
bass    C2 C2 C3 C2 C2 C3 G2 B1 | A1 A1 A2 A1 A2 A1 B1 C#2
keys    x..x ..x. x..x ..x.
strings x                   | xx                  | x                   | xx
kick    x... x... x... x... | x... x... x... x... | x... x... x... x... | x.x. x.x. x.x. x.x.
snare   .... x... .... x... | .... x... .... x... | .... x... .... x... | x.x. xxx. x.xx xxxx
hat     x.x. x.x. x.x. x.x.
crash   x                   | .                   | .                   | .

section theme
chords  Dm                       | Dm                       | Bb                      | C
lead    D5 - - A4 D5 - E5 -      | F5 - E5 D5 - - A4 -      | Bb4 - - D5 F5 - D5 F5   | E5 - - - - - . .
bass    D2 D2 D3 D2 D2 D3 A2 D2       | D2 D2 D3 D2 D3 C3 A2 C3
bass    Bb2 Bb1 Bb2 Bb1 Bb2 Bb1 D2 B1 | C2 C2 C3 C2 C3 C2 E2 C#2
chords  Dm                       | Gm                        | A7                      | A7
lead    A5 - - F5 G5 - A5 -      | Bb5 - A5 G5 - - D5 -      | C#5 - E5 - G5 - - F5    | E5 - - - - A4 B4 C#5
bass    D2 D2 D3 D2 F2 D2 A2 F#2 | G2 G2 G3 G2 G3 G2 Bb2 G#2 | A2 A2 A3 A2 A2 G2 F2 E2 | A1 A1 A2 A1 A2 A1 B1 C#2
pluck   0120 1201 2012 0123
strings x
kick    x... x.x. x... x...
snare   .... x... .... x...
hat     x.x. x.x. x.x. x.x.

section answer
chords  Dm                  | Dm                   | Bb                     | C
lead    D5 - - A4 D5 - E5 - | F5 - E5 D5 - - A4 -  | Bb4 - - D5 F5 - D5 F5  | E5 - - - - - E5 G5
second  A4 - - F4 A4 - C5 - | D5 - C5 A4 - - F4 -  | F4 - - Bb4 D5 - Bb4 D5 | C5 - - - - - C5 E5
bass    D2 D2 D3 D2 D2 D3 A2 D2       | D2 D2 D3 D2 D3 C3 A2 C3
bass    Bb2 Bb1 Bb2 Bb1 Bb2 Bb1 D2 B1 | C2 C2 C3 C2 C3 C2 E2 C#2
chords  Dm                  | Bb                   | A7                    | Dm
lead    A5 - - G5 F5 - D5 - | Bb5 - A5 F5 - - D5 - | E5 - - F5 E5 - C#5 -  | D5 - - - - - . .
second  F5 - - E5 D5 - A4 - | F5 - F5 D5 - - Bb4 - | C#5 - - D5 C#5 - A4 - | F4 - - - - - . .
bass    D2 D2 D3 D2 D2 D3 A2 C2       | Bb1 Bb1 Bb2 Bb1 D2 Bb1 F2 Bb1
bass    A1 A1 A2 A1 A2 A1 B1 C#2      | D2 D2 D3 D2 D2 D3 C3 A2
pluck   0120 1201 2012 0123
strings x
kick    x... x.x. x... x...
snare   .... x... .... x... | .... x... .... x...  | .... x... .... x...   | .... x... ..x. xxxx
hat     x.x. x.x. x.x. x.x.
crash   x | . | . | . | . | . | . | .

section hope
chords  F                     | C                      | Dm                      | Bb
brass   F5 - - G5 A5 - - -    | G5 - - E5 C5 - - -     | F5 - - E5 D5 - A4 -     | D5 - - - F5 - - -
bass    F2 . F2 C3 . F2 A2 F2 | E2 . E2 C3 . G2 E2 C2  | D2 . D2 A2 . D2 F2 C2   | Bb1 . Bb1 F2 . Bb2 F2 E2
chords  F                     | C                      | Gm                      | A7sus4 A7
brass   A5 - - Bb5 C6 - - -   | G5 - - - E5 - G5 -     | Bb5 - - A5 G5 - D5 -    | D5 - - - C#5 - E5 -
bass    F2 . F2 C3 . F2 A2 F2 | E2 . E2 C3 . G2 E2 F#2 | G2 . G2 D3 . Bb2 G2 G#2 | A2 . A2 E2 . A2 G2 E2
keys    x..x ..x. x... x...
strings x | x | x | x | x | x | x | xx
kick    x... ..x. x... ....
snare   .... x... .... x...
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.

section hope_near
chords  F                     | C                      | Dm                      | Bb
lead    F5 - - G5 A5 - C6 -   | G5 - E5 C5 - - E5 -    | F5 - - E5 D5 - A5 -     | F5 - - - D5 - F5 -
second  C5 - - E5 F5 - A5 -   | E5 - C5 G4 - - C5 -    | D5 - - A4 A4 - F5 -     | D5 - - - Bb4 - D5 -
bass    F2 . F2 C3 . F2 A2 F2 | E2 . E2 C3 . G2 E2 C2  | D2 . D2 A2 . D2 F2 C2   | Bb1 . Bb1 F2 . Bb2 F2 E2
chords  F                     | C                      | Gm                      | A7
lead    A5 - - Bb5 C6 - A5 -  | G5 - E5 G5 - - C6 -    | Bb5 - - A5 G5 - D5 -    | E5 - - - - - . .
second  F5 - - G5 A5 - F5 -   | E5 - C5 E5 - - G5 -    | G5 - - F5 D5 - Bb4 -    | C#5 - - - - - . .
bass    F2 . F2 C3 . F2 A2 F2 | E2 . E2 C3 . G2 E2 F#2 | G2 . G2 D3 . Bb2 G2 G#2 | A2 . A2 E2 . G2 F2 E2
pluck   0120 1201 2012 0123
strings x
kick    x... x.x. x... x...
snare   .... x... .... x...
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.

section memory
chords  Dm                  | Bb                    | Gm                    | A
flute   F5 - - E5 D5 - A4 - | Bb4 - C5 D5 - - F5 -  | G5 - - F5 E5 - D5 -   | E5 - - - - - A4 C#5
bass    D2 - - - A2 - F2 C2 | Bb1 - - - F2 - Bb2 A2 | G2 - - - D3 - Bb2 G#2 | A2 - - - E2 - C#2 -
chords  Dm                  | C                     | Bb                    | A7sus4 A7
flute   F5 - - E5 D5 - F5 - | G5 - - E5 C5 - E5 G5  | Bb5 - - A5 F5 - D5 -  | D5 - - - C#5 - - -
bass    D2 - - - A2 - D2 -  | C2 - - - G2 - C2 -    | Bb1 - - - F2 - Bb1 -  | A1 - - - A1 - B1 C#2
glass   0.1. 2.3. 4.3. 2.1.
strings x | x | x | x | x | x | x | xx
kick    x... .... .... .... | x... .... ..x. ....
tom     .                   | .                     | .                     | .... .... .... ..xx
snare   .                   | .                     | .                     | .
snare   .                   | .                     | .                     | .... .... x.x. xxxx
hat     x... x... x... x...
)";

// Large enemies: close, heavy, a half step from home.
constexpr char kBoss[] = R"(
tempo 168
form intro |: claws claws_again breath

section intro
chords  Em                      | Em                       | F                       | B7
bass    E2 E2 E3 E2 F2 E2 G2 F2 | E2 E2 E3 E2 F2 E2 B2 Bb2 | F2 F2 F3 F2 G2 F2 A2 G2 | B1 B1 B2 B1 C2 B1 D#2 B1
brass   E5 - - - B4 - - -       | - - . . . . E5 G5        | F5 - - - C5 - - -       | B4 - D#5 - F#5 - A5 -
strings x
kick    x... x... x... x...     | x... x... x... x...      | x... x... x... x...     | x.x. x.x. x.x. x.x.
snare   .                       | .... .... .... x.xx      | .... x... .... x...     | x.x. xxx. x.xx xxxx
hat     x.x. x.x. x.x. x.x.
crash   x                       | .                        | .                       | .

section claws
chords  Em                      | Em                       | F                       | F
brass   E5 - - B4 - - E5 -      | G5 - - F#5 E5 - B4 -     | F5 - - C5 - - F5 -      | A5 - - G5 F5 - A5 -
bass    E2 E2 E3 E2 F2 E2 G2 F2 | E2 E2 E3 E2 F2 E2 G2 F#2 | F2 F2 F3 F2 G2 F2 A2 G2 | F2 F2 F3 F2 C3 A2 F2 F2
chords  Em                      | C                        | Am                      | B7
brass   B5 - - G5 - - E5 -      | C6 - - G5 - - E5 -       | A5 - - E5 C5 - E5 -     | D#5 - - F#5 - - B4 -
bass    E2 E2 E3 E2 B2 E2 G2 B2 | C3 C2 C3 C2 E2 C2 G2 G#2 | A2 A1 A2 A1 E2 A2 G2 A2 | B2 B1 B2 B1 F#2 B2 A2 F#2
keys    x..x ..x. .x.. x...
strings x
kick    x... x.x. x... x.x.
snare   .... x... .... x...
hat     x.x. x.x. x.x. x.x.

section claws_again
chords  Em                       | Em                       | F                         | F
brass   E5 - - B4 - - E5 -       | G5 - - F#5 E5 - B4 -     | F5 - - C5 - - F5 -        | A5 - - G5 F5 - A5 -
second  B4 - - G4 - - B4 -       | E5 - - B4 B4 - G4 -      | C5 - - A4 - - C5 -        | F5 - - C5 C5 - F5 -
bass    E2 E2 E3 E2 F2 E2 G2 F2  | E2 E2 E3 E2 F2 E2 G2 F#2 | F2 F2 F3 F2 G2 F2 A2 G2   | F2 F2 F3 F2 C3 A2 F2 F2
chords  G                        | Am                       | B7                        | Em
brass   B5 - - G5 - - B5 -       | C6 - - A5 - - E5 -       | B5 - A5 - F#5 - D#5 -     | E5 - - - - - . .
second  G5 - - D5 - - G5 -       | A5 - - E5 - - C5 -       | D#5 - F#5 - D#5 - B4 -    | B4 - - - - - . .
bass    G2 G2 G3 G2 D3 G2 B2 G#2 | A2 A2 A3 A2 E2 A2 C3 A2  | B2 B1 B2 B1 B2 A2 F#2 D#2 | E2 E2 E3 E2 G2 E2 F2 D2
pluck   0120 1201 2012 0123
keys    x..x ..x. .x.. x...
strings x
kick    x... x.x. x... x.x.
snare   .... x... .... x...      | .... x... .... x...      | .... x... .... x...       | .... x... ..x. xxxx
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section breath
chords  C                     | D                     | Em                      | Em
lead    G5 - - - E5 - - -     | F#5 - - - A5 - - -    | G5 - - F#5 E5 - B4 -    | E5 - - - . . . .
bass    C2 . C2 G2 . C3 G2 C2 | D2 . D2 A2 . D3 A2 D2 | E2 . E2 B2 . E3 B2 E2   | E2 . D2 B1 . D2 E2 B1
chords  C                     | D                     | B7                      | B7
lead    E5 - - - G5 - - -     | A5 - - - F#5 - D5 -   | D#5 - - - F#5 - - -     | A5 - - - B5 - - -
bass    C2 . C2 G2 . C3 G2 C2 | D2 . D2 A2 . D3 A2 C3 | B2 . B1 F#2 . B2 F#2 B1 | B1 . B1 D#2 . F#2 A2 D#2
strings x
glass   0.1. 2.3. 4.3. 2.1.
kick    x... .... x... ....
tom     .... ..x. .... ..x.   | .... ..x. .... ..x.   | .... ..x. .... ..x.     | .... ..x. xx.. xx..
floor   .... ...x .... ...x   | .... ...x .... ...x   | .... ...x .... ...x     | .... ...x ..xx ..xx
snare   .                     | .                     | .                       | .
snare   .                     | .                     | .                       | .... x... x.x. xxxx
hat     x... x... x... x...
)";

// Larger ones yet: heavy feet that never come down where one expects them.
constexpr char kGiant[] = R"(
tempo 138
form intro |: feet feet_near chase

section intro
chords  Am                  | Am                  | Bb                  | E7
slap    A2 - . A2 - . C3 - . A2 - . G2 - E2 G2    | A2 - . A2 - . C3 - . A2 - . G2 - G2 A2
slap    Bb2 - . Bb2 - . D3 - . Bb2 - . F2 - F2 F2 | E2 - . E2 - . G#2 - . E2 - . B2 - E2 G#2
brass   .                   | . . . . . . A4 C5   | D5 - - - F5 - D5 -  | B4 - - - E5 - G#4 -
strings x
kick    x..x ..x. .x.. x...
floor   .... ..x. .... .... | .... ..x. .... ..xx | .... ..x. .... .... | .... ..x. xx.. xx..
snare   .                   | .                   | .... .... x... .... | .... x... x.x. xxxx
hat     x.x. x.x. x.x. x.x.
crash   x                   | .                   | .                   | .

section feet
chords  Am                  | Am                  | Bb                   | Am
brass   A4 - - E5 - - Eb5 - | D5 - - C5 A4 - - -  | Bb4 - - F5 - - D5 -  | E5 - - C5 A4 - - -
chords  F                   | G                   | Bb                   | E7
brass   A5 - - F5 C5 - A4 - | B4 - - D5 - - G5 -  | Bb5 - - F5 D5 - F5 - | E5 - - - B4 - G#4 -
slap    A2 - . A2 - . C3 - . A2 - . G2 - E2 G2     | A2 - . A2 - . C3 - . A2 - . G2 - G2 A2
slap    Bb2 - . Bb2 - . D3 - . Bb2 - . F2 - G2 G#2 | A2 - . A2 - . C3 - . A2 - . G2 - E2 E2
slap    F2 - . F2 - . A2 - . F2 - . C3 - F2 F#2    | G2 - . G2 - . B2 - . G2 - . D3 - G2 A2
slap    Bb2 - . Bb2 - . D3 - . Bb2 - . F2 - F2 F2  | E2 - . E2 - . G#2 - . E2 - . B2 - E2 G#2
keys    x..x ..x. .x.. x.x.
strings x
kick    x..x ..x. .x.. x...
snare   .... x... .... x...
hat     x.x. x.x. x.x. x.x.

section feet_near
chords  Am                  | Am                  | Bb                    | Am
brass   A4 - - E5 - - Eb5 - | D5 - - C5 A4 - - -  | Bb4 - - F5 - - D5 -   | E5 - - C5 A4 - C5 E5
second  E4 - - C5 - - B4 -  | A4 - - A4 E4 - - -  | F4 - - D5 - - Bb4 -   | C5 - - A4 E4 - A4 C5
chords  F                   | Dm                  | E7                    | Am
brass   A5 - - F5 C5 - F5 - | F5 - - D5 A4 - D5 - | B4 - D5 - E5 - G#5 -  | A5 - - - - - . .
second  F5 - - C5 A4 - C5 - | D5 - - A4 F4 - A4 - | G#4 - B4 - B4 - D5 -  | E5 - - - - - . .
slap    A2 - . A2 - . C3 - . A2 - . G2 - E2 G2     | A2 - . A2 - . C3 - . A2 - . G2 - G2 A2
slap    Bb2 - . Bb2 - . D3 - . Bb2 - . F2 - G2 G#2 | A2 - . A2 - . C3 - . A2 - . G2 - E2 E2
slap    F2 - . F2 - . A2 - . F2 - . C3 - A2 C#3    | D3 - . D3 - . A2 - . D3 - . C3 - A2 F2
slap    E2 - . E2 - . G#2 - . E2 - . B2 - E2 G#2   | A2 - . A2 - . C3 - . A2 - . G2 - F2 E2
keys    x..x ..x. .x.. x.x.
pluck   0120 1201 2012 0123
strings x
kick    x..x ..x. .x.. x...
snare   .... x... .... x...
hat     x.x. x.x. x.x. x.x.
crash   x | . | . | . | . | . | . | .

section chase
chords  Dm                    | Am                    | Bb                        | F
lead    F5 - - - D5 - A4 -    | C5 - - - E5 - - -     | D5 - - - F5 - Bb5 -       | A5 - - - - - . .
bass    D2 . D2 A2 . D3 A2 F2 | A2 . A2 E2 . A2 C3 A2 | Bb2 . Bb2 F2 . Bb2 D3 Bb2 | A2 . A2 F2 . C3 A2 F2
chords  Dm                    | Am                    | Bb                        | E7
lead    F5 - - E5 D5 - F5 -   | E5 - - - C5 - A4 -    | Bb4 - D5 - F5 - D5 -      | B4 - - - G#4 - B4 -
bass    D2 . D2 A2 . D3 A2 F2 | A2 . A2 E2 . A2 C3 A2 | Bb2 . Bb2 F2 . Bb2 F2 F2  | E2 . E2 B2 . E3 D3 G#2
glass   0.1. 2.3. 4.3. 2.1.
strings x
kick    x... ..x. x... ....
snare   .... x... .... x...   | .... x... .... x...   | .... x... .... x...       | .... x... .... x.xx
hat     x.x. x.x. x.x. x.x.
)";

// The last fight: everything at stake, and the light's own tune in the middle of it.
constexpr char kLast[] = R"(
tempo 176
form intro |: dark dark_again light rise

section intro
chords  Em                  | F                   | Em                  | B7
strings x
bass    E2 E2 E3 E2 E2 E3 E2 E2 | F2 F2 F3 F2 F2 F3 F2 F2
bass    E2 E2 E3 E2 E3 E2 D2 C2 | B1 B1 B2 B1 B2 B1 C#2 D#2
brass   B4 - - - - - E5 -   | F5 - - - - - C5 -   | B4 - - - E5 - G5 -  | F#5 - - - D#5 - B4 -
kick    x... x... x... x... | x... x... x... x... | x... x... x... x... | x.x. x.x. x.x. x.x.
snare   .                   | .                   | .... x... .... x... | x.x. xxx. x.xx xxxx
hat     x.x. x.x. x.x. x.x.
crash   x                   | .                   | x                   | .

section dark
chords  Em                   | Em                   | F                   | Em
lead    E5 - B4 - E5 - F#5 - | G5 - - F#5 E5 - G5 - | A5 - - G5 F5 - C5 - | B4 - - E5 - - . .
bass    E2 E2 E3 E2 B2 E2 G2 E2  | E2 E2 E3 E2 B2 G2 E2 E2
bass    F2 F2 F3 F2 C3 F2 A2 F2  | E2 E2 E3 E2 B2 E2 G2 B2
chords  C                    | D                    | B7sus4              | B7
lead    E5 - - G5 - - C6 -   | B5 - - A5 F#5 - D5 - | E5 - - - F#5 - E5 - | D#5 - - F#5 - - B4 -
bass    C3 C2 C3 C2 G2 C2 E2 C#2 | D2 D2 D3 D2 A2 D2 A2 C3
bass    B2 B1 B2 B1 F#2 B1 E2 B1 | B1 B1 B2 B1 F#2 B1 C#2 D#2
pluck   0120 1201 2012 0123
strings x
kick    x... x.x. x... x.x.
snare   .... x... .... x...
hat     x.x. x.x. x.x. x.x.

section dark_again
chords  Em                   | Em                   | F                      | Em
lead    E5 - B4 - E5 - F#5 - | G5 - - F#5 E5 - G5 - | A5 - - G5 F5 - C5 -    | B4 - - E5 - - . .
second  B4 - G4 - B4 - B4 -  | E5 - - B4 B4 - E5 -  | F5 - - C5 C5 - A4 -    | G4 - - B4 - - . .
bass    E2 E2 E3 E2 B2 E2 G2 E2    | E2 E2 E3 E2 B2 G2 E2 E2
bass    F2 F2 F3 F2 C3 F2 A2 F2    | E2 E2 E3 E2 B2 E2 G2 B2
chords  C                    | Am                   | B7                     | Em
lead    E5 - - G5 - - C6 -   | E5 - - A5 - - C6 -   | B5 - A5 - F#5 - D#5 -  | E5 - - - - - . .
second  C5 - - E5 - - G5 -   | C5 - - E5 - - A5 -   | F#5 - F#5 - D#5 - B4 - | B4 - - - - - . .
bass    C3 C2 C3 C2 G2 C2 E2 B1    | A1 A1 A2 A1 E2 A1 C2 A1
bass    B1 B1 B2 B1 D#2 B1 C#2 D#2 | E2 E2 E3 E2 B2 G2 E2 F#2
pluck   0120 1201 2012 0123
keys    x..x ..x. .x.. x...
strings x
kick    x... x.x. x... x.x.
snare   .... x... .... x...  | .... x... .... x...  | .... x... .... x...    | .... x... ..x. xxxx
hat     x.x. x.x. x.x. x.x.
crash   x | . | . | . | . | . | . | .

section light
chords  G                      | F                     | C                      | D
brass   G4 - - A4 - - D5 -     | - - C5 - A4 - F4 -    | G4 - - A4 - - E5 -     | - - D5 - A4 - F#4 -
bass    G2 . G2 D3 . G2 B2 G2  | F2 . F2 C3 . F2 A2 F2
bass    C2 . C2 G2 . C3 E2 C#2 | D2 . D2 A2 . D3 F#2 F#2
chords  G                      | Em                    | C                      | D
brass   B4 - - A4 G4 - D5 -    | E5 - D5 B4 - - G4 -   | C5 - - B4 A4 - G4 -    | A4 - - - - - D5 F#5
bass    G2 . G2 D3 . G2 B2 F#2 | E2 . E2 B2 . E2 G2 D2 | C2 . C2 G2 . C3 E2 C#2 | D2 . D2 A2 . D2 E2 F#2
glass   0.1. 2.3. 4.3. 2.1.
strings x
kick    x... ..x. x... ....
snare   .... x... .... x...
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section rise
chords  G                   | A                   | C                   | B7
lead    D5 - - G5 - - B5 -  | A5 - - E5 - - C#5 - | E5 - - G5 - - C6 -  | B5 - - - A5 - F#5 -
second  B4 - - D5 - - G5 -  | E5 - - C#5 - - A4 - | C5 - - E5 - - G5 -  | F#5 - - - F#5 - D#5 -
bass    G2 G2 G3 G2 D3 G2 B2 G#2 | A2 A2 A3 A2 E3 A2 C#3 B2
bass    C3 C2 C3 C2 G2 C2 E2 C2  | B1 B1 B2 B1 B2 B1 C#2 D#2
keys    x..x ..x. .x.. x...
strings x
kick    x... x... x... x... | x... x... x... x... | x... x... x... x... | x.x. x.x. x.x. x.x.
snare   .... x... .... x... | .... x... .... x... | .... x... .... x... | x.x. xxx. x.xx xxxx
hat     x.x. x.x. x.x. x.x.
)";

// The quarry: a game between two dangers.
constexpr char kQuarry[] = R"(
tempo 144
form |: dig dig_on deeper

section dig
chords  D                      | G                     | D                      | A7
lead    D5 - F#5 A5 - F#5 D5 - | B4 - D5 G5 - - D5 -   | A4 - D5 F#5 - D5 A4 -  | C#5 - - E5 - - G4 A4
bass    D2 . D3 D2 . A2 F#2 D2 | G2 . G3 G2 . D3 B2 G2 | D2 . D3 D2 . A2 F#2 G2 | A2 . A2 E2 . A2 G2 E2
chords  D                      | G                     | A7                     | D
lead    D5 - F#5 A5 - F#5 D5 - | B4 - D5 G5 - - B5 -   | A5 - G5 E5 - C#5 A4 -  | D5 - - - . . . .
bass    D2 . D3 D2 . A2 F#2 D2 | G2 . G3 G2 . D3 B2 G2 | A2 . A2 E2 . C#2 E2 A2 | D2 . A2 F#2 . D2 E2 F#2
keys    ..x. ..x. .x.. x...
pluck   0.1. 2.1. 0.2. 3.2.
kick    x... ..x. x... ..x.
snare   .... x... .... x..o
hat     x.xx x.xx x.xx x.xx

section dig_on
chords  Bm                  | G                   | D                      | A
brass   F#5 - - D5 - - B4 - | G5 - - D5 - - G5 -  | A5 - - F#5 D5 - E5 F#5 | E5 - - - C#5 - E5 -
second  D5 - - B4 - - F#4 - | D5 - - B4 - - D5 -  | F#5 - - D5 A4 - C#5 D5 | C#5 - - - A4 - C#5 -
bass    B2 . B2 F#2 . B2 D3 B2  | G2 . G2 D2 . G2 B2 G2
bass    D2 . D2 A2 . F#2 D2 C#2 | A2 . A2 E2 . A2 C#3 A2
chords  Bm                  | Em                  | G                      | A7
brass   F#5 - - D5 - - B4 - | G5 - - E5 - - B4 -  | D5 - - B4 - - G4 -     | A4 - C#5 - E5 - G5 -
second  D5 - - B4 - - F#4 - | E5 - - B4 - - G4 -  | B4 - - G4 - - D4 -     | E4 - A4 - C#5 - E5 -
bass    B2 . B2 F#2 . B2 D3 B2  | E2 . E2 B2 . E2 G2 F#2
bass    G2 . G2 D2 . G2 B2 G2   | A2 . A2 E2 . G2 E2 C#2
strings x
kick    x... ..x. x... ..x.
snare   .... x... .... x... | .... x... .... x... | .... x... .... x...    | .... x... .... xxxx
hat     x... x... x... x...
open    ..x. ..x. ..x. ..x.
crash   x | . | . | . | . | . | . | .

section deeper
chords  Bb                    | C                   | D                    | D
bell    D5 - F5 - Bb5 - F5 -  | E5 - G5 - C6 - G5 - | F#5 - A5 - D6 - - -  | - - . . . . . .
bass    Bb1 - - - F2 - D2 Bb1 | C2 - - - G2 - E2 C2 | D2 - - - A2 - F#2 D2 | D2 - - - A2 - F#2 D2
chords  Bb                    | C                   | A7sus4               | A7
bell    D5 - F5 - Bb5 - F5 -  | E5 - G5 - C6 - G5 - | D5 - E5 - G5 - - -   | C#5 - E5 - G5 - A5 -
bass    Bb1 - - - F2 - D2 Bb1 | C2 - - - G2 - E2 G2 | A2 - - - E2 - A2 -   | A2 - A2 - G2 - E2 C#2
pluck   0120 1201 2012 0123
kick    x... .... ..x. ....
tom     .... ..x. .... .... | .... ..x. .... ..xx
hat     x.x. x.x. x.x. x.x.
)";

// The choice of a ship: a hangar in the evening, and time to look around.
constexpr char kHangar[] = R"(
tempo 104
form |: ships ships_warm window

section ships
chords  Fmaj7                  | Em7b5 A7              | Dm7                  | Cm7 F7
flute   A4 - C5 - E5 - - C5    | D5 - - Bb4 C#5 - E5 - | F5 - - - - - E5 D5   | Eb5 - - D5 C5 - A4 -
slap    F2 - A2 - C3 - A2 F2   | E2 - Bb2 - A2 - C#3 - | D3 - A2 - F2 - D2 -  | C2 - G2 - F2 - A2 -
chords  Bbmaj7                 | Am7 Dm7               | Gm7                  | C7sus4 C7
flute   D5 - - - F5 - A5 -     | G5 - - E5 F5 - - D5   | D5 - - - Bb4 - C5 D5 | F5 - - - E5 - - -
slap    Bb2 - D3 - F3 - D3 Bb2 | A2 - E2 - D2 - F2 F#2 | G2 - D3 - Bb2 - G2 - | C3 - G2 - C2 - E2 -
keys    ..x- --x. .x-- ..x.
kick    x... ..o. ..x. ....
snare   .... o... .... o..o
hat     x.o. x.oo x.o. x.oo

section ships_warm
chords  Fmaj7                  | Em7b5 A7              | Dm7                  | Cm7 F7
flute   A4 - C5 - E5 - - C5    | D5 - - Bb4 C#5 - E5 - | A5 - - - F5 - E5 D5  | Eb5 - - G5 F5 - C5 -
second  E4 - A4 - C5 - - A4    | Bb4 - - G4 A4 - C#5 - | F5 - - - D5 - C5 A4  | C5 - - Eb5 C5 - A4 -
slap    F2 - A2 - C3 - A2 F2   | E2 - Bb2 - A2 - C#3 - | D3 - A2 - F2 - D2 -  | C2 - G2 - F2 - A2 -
chords  Bbmaj7                 | Am7 Dm7               | Gm7 C7               | Fmaj7
flute   D5 - - - F5 - A5 -     | G5 - - E5 F5 - - D5   | D5 - F5 - E5 - C5 -  | A4 - - - - - . .
second  A4 - - - D5 - F5 -     | E5 - - C5 D5 - - A4   | Bb4 - D5 - C5 - G4 - | E4 - - - - - . .
slap    Bb2 - D3 - F3 - D3 Bb2 | A2 - E2 - D2 - F2 F#2 | G2 - D2 - C2 - E2 -  | F2 - C3 - A2 - C3 -
keys    ..x- --x. .x-- ..x.
strings x | xx | x | xx | x | xx | xx | x
kick    x... ..o. ..x. ....
snare   .... o... .... o..o
hat     x.o. x.oo x.o. x.oo

section window
chords  Bbmaj7              | C7                   | Am7                | Dm7
bell    D5 - - F5 - - A5 -  | G5 - - - E5 - C5 -   | C5 - - E5 - - G5 - | F5 - - - D5 - A4 -
slap    Bb2 - - - F2 - D2 - | C2 - - - G2 - Bb2 -  | A2 - - - E2 - C2 - | D2 - - - A2 - F2 F#2
chords  Gm7                 | C7                   | Fmaj7              | C7sus4 C7
bell    Bb4 - - D5 - - F5 - | E5 - - D5 C5 - Bb4 - | A4 - - C5 - - E5 - | F5 - - - E5 - - -
slap    G2 - - - D3 - Bb2 - | C3 - - - G2 - E2 -   | F2 - - - C3 - A2 - | C3 - - - C2 - E2 -
glass   0... 2... 1... 3...
strings x | x | x | x | x | x | x | xx
kick    x... .... ..x. ....
hat     x.o. x.o. x.o. x.oo
)";

// A name among the best: proud, and in no hurry.
constexpr char kRanking[] = R"(
tempo 108
form |: names stars

section names
chords  G                   | Am7                 | D7                   | G
brass   G4 - - A4 - - D5 -  | - - C5 - A4 - E5 -  | D5 - - C5 A4 - F#4 - | B4 - - - - - . .
bass    G2 - - D2 G2 - B2 - | A2 - - E2 C3 - A2 - | D3 - - A2 F#2 - D2 - | G2 - - D2 G2 - F#2 -
chords  Em                  | C                   | Am7                  | D7
brass   E5 - - D5 B4 - G4 - | E5 - - G5 - - E5 -  | C5 - - D5 E5 - A4 -  | F#4 - A4 - C5 - - -
bass    E2 - - B2 E2 - D2 - | C2 - - G2 C3 - B2 - | A2 - - E2 C3 - A2 -  | D3 - - A2 F#2 - A2 -
pluck   0.1. 2.1. 0.1. 2.3.
strings x
kick    x... .... x... ....
snare   .... x.oo .... x..o
hat     x.o. x.o. x.o. x.o.

section stars
chords  C                   | D                   | Bm                  | Em
bell    G5 - - - E5 - - -   | F#5 - - - D5 - A4 - | D5 - - - F#5 - - -  | G5 - - F#5 E5 - B4 -
bass    C3 - - - G2 - C3 -  | D3 - - - A2 - F#2 - | B2 - - - F#2 - D2 - | E2 - - - B2 - G2 -
chords  C                   | Am7                 | D7sus4 D7           | G
bell    E5 - - D5 C5 - G4 - | A4 - C5 - E5 - G5 - | G5 - - - F#5 - - -  | G5 - - - - - . .
bass    C3 - - - G2 - C2 -  | A2 - - - E2 - C3 -  | D3 - - - A2 - F#2 - | G2 - - - D2 - F#2 -
glass   0... 2... 1... 3...
strings x | x | x | x | x | x | xx | x
kick    x... .... ..x. ....
hat     x.o. x.o. x.o. x.o.
)";

// The light goes out, but not quite. It ends before the game would stop it, after eight seconds and a half.
constexpr char kGameOver[] = R"(
tempo 116
form end

section end
chords  Bm G                 | Em7 A7               | Dadd9
flute   F#5 - - E5 D5 - B4 - | G4 - B4 - C#5 - E5 - | D5 - - - - - - -
second  D5 - - B4 B4 - G4 -  | E4 - G4 - A4 - C#5 - | A4 - - - - - - -
bass    B2 - - - - - G2 -    | E2 - - - A2 - C#3 -  | D3 - - - D2 - - -
strings xx                   | xx                   | x
glass   0.1. 2... 0.1. 2...  | 0.1. 2... 0.1. 2...  | 0.1. 2.3. 4.5. 6.7.
)";

// A life is lost, and the next one is near. The stage's music follows, so this is only signals' notes.
constexpr char kFlicker[] = R"(
tempo 150
form spark

section spark
chords  Dsus4                | Dsus4
flute   . . A5 - G5 - D5 -   | - - - - A4 D5 - .
glass   .... 4.3. 2.1. 0...  | .... .... .0.1 2...
)";

// What is told before the title and between two loops, and in two parts before a journey. The pictures last as long as
// this.
constexpr char kOpening[] = R"(
tempo 130
form light

section light
chords  Dadd9              | Gmaj7 A
bell    D5 - - E5 - - A5 - | - - F#5 - E5 - - -
bass    D2 - - - - - - -   | G2 - - - A2 - - -
strings x                  | xx
glass   0.1. 2.3. 4.3. 2.1.
)";
constexpr char kStory[] = R"(
tempo 140
form wish

section wish
chords  Bm7                 | Gmaj7 A
flute   D5 - - E5 - - F#5 - | - - B5 - A5 - - -
bass    B2 - - - F#2 - - -  | G2 - - - A2 - - -
strings x                   | xx
glass   0.1. 2.3. 4.3. 2.1.
)";
constexpr char kDeparture[] = R"(
tempo 137
form engines off

section engines
chords  D                   | C                    | G                      | A7sus4 A7
brass   D5 - - E5 - - A5 -  | - - G5 - E5 - C5 -   | D5 - - E5 - - B5 -     | A5 - - - G5 - E5 -
bass    D2 . D2 . D2 . D2 . | C2 . C2 . C2 . C2 B1 | G2 . G2 G2 . G2 G2 G#2 | A2 A2 A2 A2 A2 G2 E2 C#2
strings x                   | x                    | x                      | xx
pluck   0.1. 2.1. 0.1. 2.1. | 0.1. 2.1. 0.1. 2.1.  | 0120 1201 2012 0123    | 0120 1201 2012 0123
kick    x... .... x... .... | x... .... x... ....  | x... x... x... x...    | x... x... x.x. x.x.
snare   .                   | .                    | .                      | o.o. o.o. oooo xxxx
hat     .                   | .                    | x.x. x.x. x.x. x.x.    | x.x. x.x. x.x. x.x.

section off
chords  D
brass   F#5 - - - - - - -
second  D5 - - - - - - -
bass    D2 - - - - - - -
strings x
pluck   0123 4567 8... ....
crash   x
kick    x
)";

// A large enemy has fallen, or all are home: first what is won, then quiet. Before the next stage there are only two
// seconds for it, so by then all but the glass has ended.
constexpr char kHome[] = R"(
tempo 92
form won |: landing evening

section won
chords  Bb C D - - - - -      | D
brass   D5 E5 F#5 - A5 - . .  | .
second  Bb4 C5 D5 - F#5 - . . | .
bass    Bb2 C3 D3 - D2 - . .  | .
strings xxx- --..             | .
glass   .... 0.1. 2.3. 4.5.   | 6.5. 4.3. 2.1. 0...
kick    x.x. x... .... ....   | .
crash   .x..                  | .

section landing
chords  D                    | A                  | Bm                    | F#m
flute   F#5 - - E5 D5 - A4 - | C#5 - - - E5 - - - | D5 - - C#5 B4 - F#4 - | A4 - - - C#5 - - -
bass    D2 - - - A2 - - -    | C#3 - - - A2 - - - | B2 - - - F#2 - - -    | A2 - - - F#2 - - -
chords  G                    | D                  | Em7                   | A7sus4 A7
flute   B4 - - D5 G5 - - -   | F#5 - - - D5 - - - | G5 - - F#5 E5 - B4 -  | D5 - - - C#5 - E5 -
bass    G2 - - - B2 - - -    | A2 - - - D2 - - -  | E2 - - - G2 - - -     | A2 - - - A2 - C#3 -
keys    x--- --.. x--- --..
strings x | x | x | x | x | x | x | xx

section evening
chords  Bm                  | G                    | D                    | A
bell    F#5 - - - D5 - B4 - | G5 - - F#5 D5 - G5 - | A5 - - F#5 - - D5 -  | E5 - - - C#5 - A4 -
bass    B2 - - - F#2 - - -  | G2 - - - D3 - - -    | D3 - - - A2 - - -    | A2 - - - E2 - - -
chords  G                   | A                    | Em7 A7               | D
bell    B4 - - D5 G5 - B5 - | A5 - - - E5 - - -    | G5 - E5 - C#5 - E5 - | D5 - - - - - . .
bass    G2 - - - B2 - - -   | C#3 - - - A2 - - -   | E2 - - - A2 - C#3 -  | D3 - - - D2 - - -
glass   0.1. 2.3. 4.3. 2.1.
strings x | x | x | x | x | x | xx | x
kick    x... .... ..x. ....
hat     x... x... x... x...
)";

struct Piece {
    const char* name;
    const char* text;
};

const Piece kPieces[] = {
    {"stage1", kStage1}, {"stage2", kStage2}, {"stage3", kStage3}, {"stage4", kStage4}, {"stage5", kStage5},
    {"boss", kBoss}, {"giant", kGiant}, {"last", kLast}, {"quarry", kQuarry}, {"hangar", kHangar},
    {"ranking", kRanking}, {"game_over", kGameOver}, {"opening", kOpening}, {"story", kStory},
    {"departure", kDeparture}, {"home", kHome}, {"flicker", kFlicker},
};

}  // namespace

// music_builder OUTPUT: makes a stream of each piece, and a list of them.
int main(int argc, char** argv) {
    if (argc != 2) fail("music_builder OUTPUT");
    std::vector<std::future<Bytes>> streams;
    for (const Piece& piece : kPieces)
        streams.push_back(std::async(std::launch::async, [&piece] {
            return make_stream(play_composition(piece.name, piece.text));
        }));
    std::filesystem::path folder = argv[1];
    std::string names;
    for (std::size_t i = 0; i < streams.size(); ++i) {
        std::string name = std::string(kPieces[i].name) + ".stream";
        write_file(folder / name, streams[i].get());
        names += name + "\n";
    }
    write_file(folder / "names", Bytes(names.begin(), names.end()));
}
