#pragma once
#include "game/core/time/IProfile.h"

/// Tracks which profile of one kind is active. Profiles may register before their manager exists
class ProfileRanks
{
public:
	using Profile = std::shared_ptr<IProfile>;

	// ---- For the owners of profiles. Each function returns false when it refuses the profile, such as a null pointer
	bool				Register(const Profile &inProfile);
	bool				Unregister(const Profile &inProfile);
	bool				Activate(const Profile &inProfile);
	bool				Deactivate(const Profile &inProfile);

	// ---- For the manager
	void				Begin(Component &inManager);
	void				Run(Component &inManager);							///< Call it once a frame. Starts, suspends or ends a profile when its turn has come
	void				End(Component &inManager);

	Ref<Component>		m_Manager;											///< The live manager, which owns the transition tasks
	Profile				m_ActiveProfile;									///< The profile that is starting, active, suspending or ending
	Profile				m_NextProfileToActivate;							///< Takes over when m_ActiveProfile has ended or is suspended

private:
	bool				IsRegistered(const Profile &inProfile) const;
	bool				Refuse(const char *inWhy, const Profile &inProfile = nullptr) const;
	void				HandOverTo(const Profile &inTop);
	void				ActivateProfile(Profile inProfile);
	void				SuspendProfile(Profile inProfile);
	void				StopProfile(Profile inProfile);
	void				ActivateNext();
	void				AwaitEnd(Event<void (IProfile &)> &ioEvent);
	void				ClearHook();

	std::vector<Profile> m_Profiles;										///< All profiles, sorted by priority number
	Profile				m_Hooked;											///< The profile whose transition is awaited
	Event<void (IProfile &)> *m_HookedEvent = nullptr;						///< The event of m_Hooked that ends the wait
	Listener *			m_Hook = nullptr;
};

/// Keeps the requested profile of type T with the lowest priority number active. A profile that gives way is suspended and resumed afterwards. A profile that
/// can't be suspended is cancelled and started again
template <class T>
class ProfileManagerBase : public Component
{
public:
	static bool			RegisterProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Register(inProfile); }
	/// If the profile is active or waits to be activated, this also cancels it
	static bool			UnregisterProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Unregister(inProfile); }
	/// This and DeactivateProfile only make a request. The manager reacts to it in its next frame
	static bool			ActivateProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Activate(inProfile); }
	static bool			DeactivateProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Deactivate(inProfile); }
	static std::shared_ptr<T> ActiveProfile()								{ return std::static_pointer_cast<T>(sRanks.m_ActiveProfile); }
	static std::shared_ptr<T> NextProfileToActivate()						{ return std::static_pointer_cast<T>(sRanks.m_NextProfileToActivate); }

protected:
	void				OnEnabled() override								{ sRanks.Begin(*this); }
	void				OnFrame() override									{ sRanks.Run(*this); }
	void				OnDisabled() override								{ sRanks.End(*this); }

private:
	static inline ProfileRanks sRanks;
};
