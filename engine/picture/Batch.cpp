#include "engine/picture/Batch.h"

Batch::Batch() : m_Mesh(new Mesh) { }
Batch::~Batch() = default;
