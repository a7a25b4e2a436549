#pragma once
#include "engine/light/LightStage.h"
#include <span>

/// Folds the bevels of a thing into sharp edges, as it looks from where they are narrower than a pixel.
/// Returns a place for each corner of each piece. Where two corners of a triangle get the same one, the triangle is gone
std::vector<std::vector<Vec3>> FoldBevels(std::span<const LightStage::Piece *const> inPieces);
