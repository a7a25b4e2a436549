#pragma once
#include "engine/core/SceneObject.h"

/// Stands beside a camera that looks at the scene behind a menu. Where the processor draws, its picture is drawn until it has settled, and then kept
class StillPicture final : public Component
{
public:
	FIELD(float, m_Settles, 0.5f);											///< Seconds until all that it shows has found its place

	void				MarkChanged();										///< Its camera sees something else now
	uint32_t			GetNumber() const;									///< Another one for each picture; 0 until it has settled

private:
	void				OnEnabled() override								{ MarkChanged(); }

	uint32_t			m_Number = 0;
	double				m_ChangedAt = 0;
};
