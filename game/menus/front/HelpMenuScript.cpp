#include "engine/widgets/UILabel.h"
#include "game/menus/framework/TitledMenu.h"
#include "game/player/controls/ControlNames.h"
#include "game/player/controls/JoystickManager.h"

namespace
{
	/// The help. It begins with the controls of the device that the player holds; those of the others come last
	class HelpMenuScript : public TitledMenu
	{
	public:
		FIELD(std::vector<Ref<SceneObject>>, m_Controls);					///< Cards in a grid, in the order of EDevice

	private:
		void			OnCreated() override;
		SceneObject *	GetFirstFocus() const override						{ return m_Controls.at(size_t(ControlNames::GetDeviceInUse())).Get(); }
	};

	/// Lists the parts of the gamepad for these actions, each in a line
	class PadPartsLabel : public Component
	{
	public:
		FIELD(std::vector<JoystickMapping::Axes>, m_Actions);

	private:
		void			OnCreated() override;
	};
}
COMPONENT(HelpMenuScript);
COMPONENT(PadPartsLabel);

void HelpMenuScript::OnCreated()
{
	const SceneObject *const first = GetFirstFocus();
	for (const Ref<SceneObject> &card : m_Controls)
	{
		SceneObject *const grid = card->GetParent();
		if (card.Get() == first) continue;
		card->SetParent(nullptr);
		card->SetParent(grid, EKeep::Local);								// Moves the card to the end of the grid
	}
	TitledMenu::OnCreated();
}

void PadPartsLabel::OnCreated()
{
	std::string &text = GetObject().Need<UILabel>().m_Text;
	const JoystickMapping::Mapping mapping = JoystickManager::GetActualMapping();
	for (const JoystickMapping::Axes action : m_Actions)
	{
		std::string part = ControlNames::GetPadPart(mapping.at(size_t(action)));
		if (part.ends_with(" X") || part.ends_with(" Y")) part.resize(part.size() - 2);	// Removes the axis: both directions of a stick have the same name
		text += Text(text.empty()? "" : "\n", part);
	}
}
