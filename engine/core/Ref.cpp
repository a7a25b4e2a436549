#include "engine/core/Ref.h"
#include "engine/core/Life.h"
#include <stdexcept>
#include <string>
#include <vector>

RefSlot gSlots[cMaxSlots];
static uint32_t sUsedSlots = 1;

// The list is never destroyed, since static objects free their slots at the program's end
static std::vector<uint32_t> &FreeSlots() { static auto &slots = *new std::vector<uint32_t>; return slots; }

size_t Life::CountLivingThings() { return sUsedSlots - FreeSlots().size(); }

uint32_t TakeSlot(void *inThing)
{
	uint32_t slot;
	if (!FreeSlots().empty()) { slot = FreeSlots().back(); FreeSlots().pop_back(); }
	else if (sUsedSlots < cMaxSlots) slot = sUsedSlots++;
	else throw std::length_error("too many objects");
	gSlots[slot].m_Thing = inThing;
	return slot;
}

void FreeSlot(uint32_t inSlot)
{
	++gSlots[inSlot].m_Generation;
	gSlots[inSlot].m_Thing = nullptr;
	FreeSlots().push_back(inSlot);
}

void ThrowNone(const char *inFunction)
{
	std::string what = inFunction;									// A text like "... [T = Hatch]"
	if (const size_t at = what.find("T = "); at != what.npos) what = what.substr(at + 4, what.find_first_of(";]", at) - at - 4);
	throw std::runtime_error("reached through a reference to " + what + " that is none");
}
