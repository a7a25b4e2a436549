#include "game/progression/armory/ExtrasMenuPanelScript.h"
#include "engine/widgets/UIButton.h"
#include "engine/widgets/UILabel.h"
#include "engine/widgets/UISprite.h"
#include "game/progression/armory/ExtrasMenuScript.h"

COMPONENT(ExtrasMenuPanelScript);

void ExtrasMenuPanelScript::SetPanelActive(bool inIsOpen)
{
	GetObject().SetActive(inIsOpen);
	NeedPart<SceneObject>(*m_FolderTitleBtn, "./Light").SetActive(inIsOpen);
	if (inIsOpen) OnOpened();
}

ExtrasMenuScript &ExtrasMenuPanelScript::GetHub() const { return GetObject().NeedAbove<ExtrasMenuScript>(); }
UILabel &ExtrasMenuPanelScript::GetLabel(std::string_view inPath) const { return NeedPart<UILabel>(GetObject(), inPath); }
void ExtrasMenuPanelScript::SetButton(std::string_view inPath, bool inIsEnabled) const { NeedPart<UIButton>(GetObject(), inPath).SetEnabled(inIsEnabled); }

void ExtrasMenuPanelScript::SetPicture(std::string_view inPath, const std::string &inSprite) const
{
	NeedPart<UISprite>(GetObject(), inPath).m_Sprite = inSprite;
}
