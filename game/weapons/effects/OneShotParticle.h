#pragma once
#include "engine/core/Component.h"
#include "engine/core/Template.h"

/// An effect that stands ready, to be shown at most once
class OneShotParticle : public Component
{
public:
	FIELD(std::vector<Res<Template>>, m_Particles);							///< One is picked
	FIELD(float, m_DestroyAfter, 10);										///< Seconds, for effects that aren't a particle system

	void				Emit(const SceneObject &inTransform);				///< There, every other time

private:
	void				OnCreated() override;
	void				OnDestroyed() override;

	Ref<SceneObject>	m_Instance;
};
