#pragma once
#include "engine/core/SceneObject.h"

/// An opening between two sectors, which doors and missions open and close. It updates the Doorway on its object
class Portal final : public Component
{
public:
	FIELD(int, m_IsOpened, 0);									///< A counter: after two openings, two closings are needed to close the portal

	void				Open();
	void				Close();
	bool				InOpened() const						{ return m_IsOpened > 0; }

private:
	void				OnCreated() override					{ UpdateDoorway(); }
	void				Count(int inChange);
	void				UpdateDoorway();
};
