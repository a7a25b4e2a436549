#include "engine/picture/Backend.h"

void Backend::MarkChanged(Renderer &) { }
