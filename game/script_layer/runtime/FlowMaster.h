#pragma once
#include "engine/core/World.h"

/// Marks the level's "_Flow", on which graphs hear the events of the whole level. It also checks all graphs when their scene has loaded
class FlowMaster final : public Component
{
public:
	FIELD(bool, m_UseAsMaster, false);										///< Wins where a level has several

	static SceneObject *GetMasterObject()									{ return m_Master? &m_Master->GetObject() : nullptr; }

private:
	void				OnCreated() override;
	void				OnDestroyed() override;
	void				Claim();
	void				CheckGraphs(const SceneLoad &inLoad);

	STATIC_FIELD(Ref<FlowMaster>, m_Master);
};
