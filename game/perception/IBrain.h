#pragma once
#include "engine/core/SceneObject.h"

ENUM(IBrainEventType, HearEngine, SightEngine)

/// Whoever takes part in a fight: the player, each enemy, each turret
class IBrain
{
public:
	virtual				~IBrain() = default;

	virtual int32_t		GetID() const = 0;									///< 0 before the first registration
	virtual void		SetID(int32_t inID) = 0;							///< For GroupManager alone
	virtual SceneObject *GetRootTransform() const = 0;						///< Where it stands and looks
	virtual SceneObject *GetChestTransform() const = 0;						///< What is aimed at and damaged. May be none, as the head
	virtual SceneObject *GetHeadTransform() const = 0;
	virtual float		GetHP() const = 0;
	virtual float		GetMaxHP() const = 0;
	virtual bool		IsActive() const = 0;								///< Still takes part
	virtual void		Notify(IBrain &inSource, IBrainEventType inType) = 0;	///< It has heard or seen somebody
};
