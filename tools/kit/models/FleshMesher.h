#pragma once
#include "tools/kit/models/Flesh.h"

/// Adds the flesh's surface to a sculpture, with about inNumTriangles smooth triangles
void					AddFleshFaces(const std::shared_ptr<const Flesh> &inFlesh, int inNumTriangles, Sculpture &ioShape);
