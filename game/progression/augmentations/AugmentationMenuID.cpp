#include "game/progression/augmentations/AugmentationMenuID.h"

COMPONENT(AugmentationMenuID);

void AugmentationMenuID::OnDisabled()
{
	if (m_Menu) m_Menu->SetActive(false);
}
