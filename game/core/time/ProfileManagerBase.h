#pragma once
#include "game/core/time/IProfile.h"

/// Who is in force among the profiles of one kind. They may register before their manager lives: then they wait for it
class ProfileRanks
{
public:
	using Profile = std::shared_ptr<IProfile>;

	// ---- For the owners. False when nothing has changed
	bool				Register(const Profile &inProfile);
	bool				Unregister(const Profile &inProfile);
	bool				Activate(const Profile &inProfile);
	bool				Deactivate(const Profile &inProfile);

	// ---- For the manager
	void				Begin(Component &inManager);
	void				Run(Component &inManager);							///< Once a frame: one step of handing over, if any is due
	void				End(Component &inManager);

	Ref<Component>		m_Manager;											///< The live one; the changes run on it
	Profile				m_ActiveProfile;									///< In force, or about to leave
	Profile				m_NextProfileToActivate;							///< Takes over as soon as that one has left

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

	std::vector<Profile> m_Profiles;										///< By rank
	Profile				m_Hooked;											///< Whose end is awaited,
	Event<void (IProfile &)> *m_HookedEvent = nullptr;						///< with this event of it
	Listener *			m_Hook = nullptr;
};

/// Puts one profile of type T in force at a time: of those that are requested, the one of the lowest rank. It suspends who gives way and resumes him afterwards
template <class T>
class ProfileManagerBase : public Component
{
public:
	static bool			RegisterProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Register(inProfile); }
	static bool			UnregisterProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Unregister(inProfile); }	///< One that is requested is cancelled
	static bool			ActivateProfile(const std::shared_ptr<T> &inProfile)	{ return sRanks.Activate(inProfile); }		///< These are requests: the next frame, at the latest, acts on them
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
