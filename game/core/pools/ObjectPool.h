#pragma once
#include "engine/core/Template.h"
#include "engine/core/World.h"
#include "game/core/pools/Pool.h"

class Collider;
class ObjectPool;

/// Switches an instance of a pool on and off, and gives it back
class PooledBehavior : public Component
{
public:
	FIELD(bool, m_HandleWholeObject, true);									///< What is switched on and off with it: the object itself,
	FIELD(std::vector<Ref<Component>>, m_HandleBehaviors);					///< some of its components,
	FIELD(std::vector<Ref<Collider>>, m_HandleCollisions);					///< some of its colliders,
	FIELD(bool, m_HandleRenderer, false);									///< its renderer,
	FIELD(bool, m_HandleRigidbody, false);									///< its body, which rests meanwhile,
	FIELD(bool, m_HandleLight, false);										///< its light

	void				Activate()											{ EnableObjects(); }
	bool				IsActive() const									{ return m_IsActive; }
	virtual void		ReturnThisToPool();									///< Nothing for one that no pool has made

protected:
	void				OnCreated() override								{ if (!m_IsActive) DisableObjects(); }
	virtual void		EnableObjects();
	virtual void		DisableObjects();
	void				EnableVisual(bool inOn);							///< Renderer and light
	void				EnableRest();

private:
	friend class ObjectPool;

	Ref<ObjectPool>		m_Pool;
	bool				m_IsActive = false;
	bool				m_IsStored = false;									///< Waits in the pool
};

/// Is seen some time after it was activated: a bullet appears only in front of the barrel
class PooledBehaviorDelayed : public PooledBehavior
{
public:
	FIELD(float, m_EnableVisualAfter, 0);									///< Seconds of game time

protected:
	void				EnableObjects() override;
	void				DisableObjects() override;
	virtual Task		OnVisualEnabled() = 0;								///< Once its renderer shows; ends when it goes back

private:
	Task				ShowLater();

	TaskID				m_EnableObjectsTaskID;
};

/// Instances of one template, all made beforehand, so that no shot has to make one. It makes more when all are out at once
class ObjectPool : public Referable
{
public:
						ObjectPool(int inSize, SceneObject &inRoot, const Res<Template> &inTemplate);	///< They hang below the root
	static std::unique_ptr<ObjectPool> CreatePool(int inSize, SceneObject &inRoot, const Res<Template> &inTemplate) { return std::make_unique<ObjectPool>(inSize, inRoot, inTemplate); }

	PooledBehavior *	Acquire(bool inActivate);							///< None when the template has no PooledBehavior
	PooledBehavior *	Acquire(const Vec3 &inPosition, const Quat &inRotation, bool inActivate);
	void				Release(PooledBehavior &ioInstance);
	void				Release(SceneObject &ioInstance);

private:
	Ref<PooledBehavior>	Make();
	PooledBehavior *	Take();

	Ref<SceneObject>	m_Root;
	Res<Template>		m_Template;
	Pooling::Pool<Ref<PooledBehavior>> m_Pool;
};
