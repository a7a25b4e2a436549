#include "game/script_layer/MissionGraph.h"

/// A test for a scripted enemy: it walks to one mark, screams, walks to another, and is removed
class RuzudoSimpleTest_Component final : public MissionGraph
{
public:
	FIELD(Object, Target1);
	FIELD(Object, Target2);
	FIELD(Object, Emitter);

private:
	void				Wire() override;

	Object				Zombie, AnimObject;
};
COMPONENT(RuzudoSimpleTest_Component);

void RuzudoSimpleTest_Component::Wire()
{
	On(GraphStart, Delay(2)
		.Then({ GetFromEmitter(Emitter, Zombie), GetAnimObject(Zombie, AnimObject), Walk(Zombie, Target1) })
		.Then(PlayAnimation(AnimObject, "sp_scream-normal_a", { .m_FadeLength = 0.3f }))
		.Then(Walk(Zombie, Target2))
		.Then(Delay(2))
		.Then(Despawn(Emitter)));
}
