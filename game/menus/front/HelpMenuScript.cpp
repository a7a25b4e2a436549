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
		FIELD(std::vector<Ref<SceneObject>>, m_Controls);					///< Cards in a grid, by EDevice

	private:
		void			OnCreated() override;
		SceneObject *	GetFirstFocus() const override						{ return m_Controls.at(size_t(ControlNames::GetDeviceInUse())).Get(); }
	};

	/// Names the parts of the gamepad that do these things, each in a line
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
		card->SetParent(grid, EKeep::Local);								// Behind all others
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
		if (part.ends_with(" X") || part.ends_with(" Y")) part.resize(part.size() - 2);	// Either way of a stick
		text += Text(text.empty()? "" : "\n", part);
	}
}
