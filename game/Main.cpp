#include "engine/core/World.h"

int main()
{
	World::LoadScene("Room");
	World::Frame(0.02);
}
