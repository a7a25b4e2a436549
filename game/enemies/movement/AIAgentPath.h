#pragma once
#include "engine/paths/PathSeeker.h"
#include "game/enemies/movement/AIAgent.h"

/// Follows the paths that the PathSeeker beside it finds. It keeps to the old path until the new one has come
class AIAgentPath : public AIAgent
{
public:
	Vec3				CalculateVelocity(const Vec3 &inCurrentPosition) override;
	float				GetRemainingDistance() const override;
	void				InvalidatePath() override;
	void				SearchPath() override;

private:
	void				OnCreated() override;
	void				OnPhysicsStep() override;
	void				OnPathComplete(FoundPath &ioPath);
	void				SkipPassedWaypoints(Vec3 inSearchStart);

	Ref<PathSeeker>		m_Seeker;
	std::vector<Vec3>	m_Path;
	bool				m_HasPath = false;
	bool				m_IsSearching = false;
};
