#pragma once
#include "engine/core/SceneObject.h"

/// An opening between two sectors that doors and missions open and close. It keeps the Doorway on its object in step
class Portal final : public Component
{
public:
	FIELD(int, m_IsOpened, 0);									///< Counts: two openings need two closings

	void				Open();
	void				Close();
	bool				InOpened() const						{ return m_IsOpened > 0; }

private:
	void				OnCreated() override					{ UpdateDoorway(); }
	void				Count(int inChange);
	void				UpdateDoorway();
};
