/*
 * Declares GLSL texts for ships, effects, globes and shapes. Those of ships and shapes use names
 * such as Position, World and Result without declaring them, so a prefix that declares these must
 * come first.
 */
#pragma once

namespace qd {

extern const char* const SHIP_VERTEX;
extern const char* const SHIP_FRAGMENT;
extern const char* const PHASE_FRAGMENT;
extern const char* const SHIP_SPRITE_FRAGMENT;

extern const char* const GLOW_FRAGMENT;
extern const char* const WAVES_FRAGMENT;
extern const char* const TRAIL_VERTEX;
extern const char* const SHIELD_VERTEX;
extern const char* const SHIELD_FRAGMENT;

extern const char* const GLOBE_VERTEX;
extern const char* const PLANET_FRAGMENT;
extern const char* const ATMOSPHERE_FRAGMENT;
extern const char* const STAR_FRAGMENT;
extern const char* const FLARE_FRAGMENT;

extern const char* const SHAPE_VERTEX;
extern const char* const SHAPE_FRAGMENT;

}  // namespace qd
