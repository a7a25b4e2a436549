#pragma once

/// Figures darken the ground below them: a soft spot for each limb, thrown from where most of the light comes. For EffectBatch
void					PaintShadows();
