/*
 * Registers the animator, with no fields or methods of its own.
 */
#include "ui/effects/FuseAnimation.h"

#include "engine/object/Register.h"

REGISTER(FuseAnimation, SimpleSpriteAnimatorUI) {}
