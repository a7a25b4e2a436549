#include "game/menus/framework/TitledMenu.h"
#include "game/player/controls/ControlNames.h"

namespace
{
	/// The help. The card with the controls of the device in use comes first, and the cards for other devices come last
	class HelpMenuScript : public TitledMenu
	{
	public:
		FIELD(std::vector<Ref<SceneObject>>, m_Controls);					///< One card for each device, in the order of EDevice

	private:
		void			OnCreated() override;
		SceneObject *	GetFirstFocus() const override						{ return m_Controls.at(size_t(ControlNames::GetDeviceInUse())).Get(); }
	};
}
COMPONENT(HelpMenuScript);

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
