#pragma once
#include <string>
#include <vector>

/// Finds where two things have faces in one plane, one over the other: what is seen there changes from pixel to pixel. One line for each two things.
/// The kit parts the faces of one model by itself
std::vector<std::string> FindSharedPlanes();
