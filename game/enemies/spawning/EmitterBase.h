#pragma once
#include "engine/core/SceneObject.h"
#include "engine/core/Task.h"
#include "engine/core/Template.h"
#include "game/core/components/OneShotBehaviour.h"

/// Brings copies of templates into the level: at a fixed rate while it is enabled, and one for each DoOneShot
class EmitterBase : public OneShotBehaviour
{
public:
	FIELD(std::vector<Res<Template>>, m_ObjectsToEmit);						///< One is picked each time
	FIELD(float, m_Frequency, 0.5f);										///< Seconds between two emissions
	FIELD(float, m_MaxEmitted);												///< Most objects emitted in all; 0 is unlimited
	FIELD(float, m_MaxAtOnce, 10);
	FIELD(float, m_LifeTime);												///< Seconds until an emitted object is destroyed; 0 is unlimited
	FIELD(bool, m_ForceDestroyObject);										///< At m_MaxAtOnce, the oldest object is destroyed for a new one

	FIELD(int, EmittedObjectsCount);

	virtual bool		CanEmit() const;
	void				DoOneShot() override;
	std::vector<Ref<SceneObject>> GetEmittedObjects() const;				///< Those that still exist, oldest first
	/// Destroyed objects still count for up to 2 s
	int					GetActualEmittedObjects() const						{ return int(m_EmittedObjects.size()); }

protected:
	void				OnCreated() override;
	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDestroyed() override;

	bool				IsUsedUp() const;									///< It will never emit again
	virtual SceneObject &TakeObject();										///< Gives the next object, active and in its place
	virtual void		OnObjectSpawned(SceneObject &ioObject) = 0;			///< Called after the object was counted
	virtual bool		IsHeldBack()										{ return false; }	///< Asked in each frame from when an emission is due

private:
	struct SObjectInfo
	{
		Ref<SceneObject> m_Object;
		double			m_EndTime;											///< Game time; infinite without a lifetime
	};

	void				DropExpired();
	Task				DropExpiredWhileDisabled();

	std::vector<SObjectInfo> m_EmittedObjects;
	float				m_Timer = 0;
	TaskID				m_ExpiryTask;
};

/// Throws physical objects
class Emitter : public EmitterBase
{
public:
	FIELD(Vec3, m_ForceDirection, 0, 0, 5);									///< Speed in metres a second along the world's axes
	FIELD(Vec3, m_ForceRotation);											///< Spin in radians a second
	FIELD(Vec3, m_RandomizeDirection);										///< Full width of the random spread
	FIELD(Vec3, m_RandomizeRotation);

private:
	void				OnObjectSpawned(SceneObject &ioObject) override;
};

/// Makes all its copies while the level loads, so that an emission only switches one on
class EmitterBaseCached : public EmitterBase
{
public:
	static constexpr Vec3 CACHING_POSITION{ 9999, 9999, 9999 };

protected:
	void				OnCreated() override;
	void				OnDestroyed() override;
	SceneObject &		TakeObject() override;
	virtual void		OnObjectInstantiated(SceneObject &ioObject) = 0;	///< Once for each copy, after its created steps

private:
	std::vector<Ref<SceneObject>> m_Prepared;
	size_t				m_NextPrepared = 0;
};

/// Hides the marker that shows designers where a spawner stands
void					HideMarker(const Component &inSpawner);
