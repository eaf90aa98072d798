#pragma once

#include "sample/picture.h"

// What the sample's ships, shots and explosions look like. Each draws one frame around the picture's origin; the phase
// runs from 0 to 1 over an animation. Whoever flies by itself looks to the left, the player to the right.
using Draw = std::function<void(Picture& picture, f32 phase)>;

constexpr Paint kSteel = {rgb(0x2C3458), rgb(0x7C90C0), rgb(0xF0F4FF), 3};
constexpr Paint kDark = {rgb(0x100C24), rgb(0x383858), rgb(0x8890B0), 2};
constexpr Paint kRed = {rgb(0x501838), rgb(0xD84848), rgb(0xFFD8B8), 3};
constexpr Paint kGreen = {rgb(0x183C48), rgb(0x3CB068), rgb(0xE8FFC0), 3};
constexpr Paint kBrass = {rgb(0x583028), rgb(0xD89840), rgb(0xFFF4C8), 3};
constexpr Paint kViolet = {rgb(0x302060), rgb(0x9060D8), rgb(0xF0D8FF), 3};
constexpr Paint kRock = {rgb(0x2C2038), rgb(0x8C6C60), rgb(0xE0C8A8), 4};
constexpr Paint kGlass = {rgb(0x184088), rgb(0x40B8F0), rgb(0xF0FFFF), 3};
constexpr Paint kFire = {rgb(0xD83C28), rgb(0xFFB030), rgb(0xFFFFE0), 3};
constexpr Paint kPink = {rgb(0xA82078), rgb(0xFF68B0), rgb(0xFFFFFF), 3};
constexpr Paint kComet = {rgb(0x48A0D8), rgb(0xC8F4FF), rgb(0xFFFFFF), 3};

constexpr Paint kHulls[] = {kSteel, kSteel, kSteel, kBrass, kViolet};  // of the five ships: three fly with one picture

void draw_player(Picture& picture, f32 bank, const Paint& hull);  // bank -1 to 1: rising to sinking
void draw_missile(Picture& picture, f32 degrees, const Paint& paint);
void draw_gun(Picture& picture, f32 degrees, const Paint& paint);
void draw_platform(Picture& picture);  // that turrets stand on
void draw_ringed_planet(Picture& picture, Point centre, f32 radius);

Draw dart(f32 size, Paint paint);
Draw saucer(f32 size, Paint paint);
Draw spinner(f32 size, Paint paint);
Draw walker(Paint paint, f32 raised);
Draw crawler(Paint paint, f32 raised);
Draw tracks();                                // of a tank
Draw mortar(Paint paint, f32 from, f32 to);  // the rest of it: how far its gun is up at the start and at the end
Draw seeker(f32 size, Paint paint);
Draw mine(f32 size, Paint paint);
Draw worm(f32 size, Paint paint, bool head);
Draw hatch(f32 size, Paint paint, f32 from, f32 to);  // how far it is open at the start and at the end
Draw turret(f32 size, Paint paint, Point eye, f32 from, f32 to);  // likewise the eye
Draw mounted(Draw turret);                                        // on a strut
Draw turning_turret(f32 size, Paint paint, Point eye);            // until the eye is on the other side
Draw rock(f32 size, Paint paint, u32 seed);
Draw plate(f32 size, Paint paint);
Draw pointer(f32 size, Paint paint);  // stands before a choice
Draw core(f32 size, Paint paint);
Draw heart();  // of the last fortress
Draw gate_cap(f32 size, Paint paint);  // its strip comes out at the bottom
Draw column(f32 width, f32 height, Paint paint);
Draw item(char letter, Paint paint);

// A large enemy: a hull with its mouth to the left, and what is seen in and around it.
constexpr int kHullWidth = 112, kHullHeight = 96;
void draw_hull(Picture& picture);
void draw_hull_core(Picture& picture, f32 phase, bool damaged);

// Another one: a hull behind a column of segments. How far a segment's shutter is open at the start and at the end.
Draw column_hull();
Draw column_segment(f32 from, f32 to);

Draw door(f32 from, f32 to);            // how far it is open at the start and at the end
Draw wing(f32 from, f32 to, f32 side);  // how far it is out; its side is -1 above, 1 below
Draw exhaust(f32 length, Paint paint);
Draw freighter(int containers);  // none: it carries round tanks
Draw leaf(f32 from, f32 to);  // its length at the start and at the end

// Another one, which has grown into its gorge: the ground above and below fights with it.
constexpr int kStripWidth = 320, kStripHeight = 128;
f32 strip_surface(f32 x);  // the row where the ground begins: from 0 to 24
void draw_strip(Picture& picture, f32 phase);
void draw_shell(Picture& picture);  // its core is in the mouth on the left
void draw_strut(Picture& picture);  // to the left from its root
void draw_claw(Picture& picture);   // the head of an arm
Draw eye(f32 size, f32 from, f32 to);  // how far it is open at the start and at the end
Draw thorns(f32 size);                 // over the closed eye

// The one in the halls of ice: a tall mask with its core in the forehead.
void draw_mask(Picture& picture, int damage);  // 0 to 2
void draw_mask_core(Picture& picture);
void draw_mask_socket(Picture& picture);
void draw_ice_block(Picture& picture);  // of the columns beside it

Draw orb(f32 size, Paint paint);
Draw splitting_orb(f32 size, Paint paint, Point way);  // of one half in the end
Draw bullet(f32 size, Paint paint);
Draw bolt(f32 length, f32 width, Paint paint);
Draw wave(f32 size, Paint paint);
Draw flame(f32 size);
Draw beam(f32 length, f32 width, Paint paint);
Draw bubble(f32 size, Paint paint);
Draw spark_column(f32 width, f32 height, Paint paint);  // many of them stand on each other

Draw explosion(f32 size, u32 seed);
Draw flash(f32 size, Paint paint);
Draw shock(f32 size, Paint paint);
Draw points(std::string number);
Draw circling_comet(f32 size);  // something is being loaded
Draw flying_comet(f32 length);
