#include "engine/picture/Batch.h"

// Never destroyed, so that the list outlives static batches
static std::vector<Batch *> &GetList() { static auto &all = *new std::vector<Batch *>; return all; }
const std::vector<Batch *> &Batch::GetAll() { return GetList(); }

Batch::Batch() : m_Mesh(new Mesh) { GetList().push_back(this); }
Batch::~Batch() { std::erase(GetList(), this); }
