/*
 * Text constants for animator states. The text on the right is what reaches a user of these
 * constants, and it doesn't always match the constant's name.
 */
#pragma once

namespace dorvo {

/// The names of the states in a character's animator.
class DorvoRoleAnimEnum {
public:
    static constexpr const char* idle = "idle";
    static constexpr const char* show = "show";
    static constexpr const char* attack1 = "attack1";
    static constexpr const char* attack2 = "attack2";
    static constexpr const char* attack3 = "attack3";
    // The first hurt state carries a number in its text, though not in its name.
    static constexpr const char* hurt = "hurt1";
    static constexpr const char* hurt2 = "hurt2";
    static constexpr const char* dead = "die";
    static constexpr const char* jump = "jump";
    static constexpr const char* tele = "teleport";
    static constexpr const char* aera = "aeration";
    static constexpr const char* run = "run";
    // Same text as `idle`, so comparing strings can't tell the two apart.
    static constexpr const char* stand = "idle";
    static constexpr const char* bianshen = "bianshen";
    static constexpr const char* idleToshow = "idle-show";
    static constexpr const char* sleep = "sleep";
    static constexpr const char* walk = "walk";
};

}  // namespace dorvo
