#pragma once
#include "engine/core/Event.h"
#include "engine/core/SceneFile.h"
#include "engine/core/SceneObject.h"

class UIGrid;
class WeaponItemScript;

/// A row of cards with the selected one in the middle. A drag ends on a whole card and selects it
class DragPanelScript : public Component
{
public:
	FIELD(Ref<UIGrid>, m_Grid);
	FIELD(Res<Template>, m_ItemTemplate);

	Event<void ()>		OnSelected;											///< By the player

	void				Clear();
	WeaponItemScript &	AddItem(const std::string &inName);
	void				RemoveFirstItem();									///< Selects the first that is left, and raises nothing
	WeaponItemScript &	GetItem(size_t inIndex) const;
	size_t				GetSelectedIndex() const							{ return m_SelectedIndex; }

	void				SetWeaponListInitialPosition(size_t inIndex);		///< Selects at once, and raises nothing
	void				Select(const WeaponItemScript &inItem);

private:
	void				OnCreated() override;
	void				OnFrame() override;
	void				OnDragFinished();
	void				Highlight(size_t inIndex);
	Vec3				GetRestingPlace() const;

	std::vector<Ref<WeaponItemScript>> m_Items;
	size_t				m_SelectedIndex = 0;
};
