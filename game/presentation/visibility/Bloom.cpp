#include "engine/core/ComponentClass.h"
#include "engine/picture/LastPass.h"
#include "game/presentation/visibility/PostProcessBase.h"

/// The wide glow around bright things. The narrow glow is always drawn, also without this component
class Bloom final : public PostProcessBase
{
	void				OnEnabled() override					{ LastPass::SetWideGlow(true); }
	void				OnDisabled() override					{ LastPass::SetWideGlow(false); }
};

COMPONENT(Bloom);
