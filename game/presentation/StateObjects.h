#pragma once
#include "engine/animation/Animation.h"
#include "engine/core/Task.h"
#include "engine/sound/AudioSource.h"
#include <span>

/// What goes smoothly between on and off: an engine that starts, runs and comes to rest
namespace StateObjects
{
	ENUM(State, On, Off)

	/// Its changes run on a component of the thing that it belongs to, and end with that
	class StateObjectBase : public Referable
	{
	public:
		explicit			StateObjectBase(Component &inOwner)				: m_Owner(&inOwner) { }
		virtual				~StateObjectBase() = default;
		virtual void		GoToState(State inState, float inDelay = 0) = 0;	///< Seconds of player time. The last call counts
		virtual void		GoToStateImmedeitally(State inState) = 0;

	protected:
		Ref<Component>		m_Owner;
	};

	/// Fades a sound in and out while its pitch rises and falls
	class AudioStateObject final : public StateObjectBase
	{
	public:
							AudioStateObject(Component &inOwner, AudioSource &inAudioSource, float inTransitionDuration, bool inFadeOnStart, float inPitchMin, float inPitchMax);
		void				GoToState(State inState, float inDelay = 0) override;
		void				GoToStateImmedeitally(State inState) override;
		AudioSource *		GetSource() const								{ return m_AudioSource.Get(); }

	private:
		static Task			TurnOn(Ref<AudioStateObject> inSound, float inDelay);
		static Task			TurnOff(Ref<AudioStateObject> inSound, float inDelay);
		bool				IsPlaying() const								{ return m_AudioSource && m_AudioSource->IsPlaying(); }
		void				Step(float inVolumePerSecond, float inPitchPerSecond);
		void				SetPitch(float inPitch);

		Ref<AudioSource>	m_AudioSource;
		float				m_TransitionDuration;							///< Seconds from silence to full volume
		bool				m_FadeOnStart;									///< Else it begins at full volume
		float				m_PitchMin, m_PitchMax, m_Pitch;				///< The last one is what it has now, before the scales of time
		TaskID				m_TaskID;
	};

	/// Speeds a clip up and lets it run down
	class AnimationStateObject final : public StateObjectBase
	{
	public:
							AnimationStateObject(Component &inOwner, Animation &inAnimation, AnimationState &inState, float inTransitionDuration,
								float inSpeedMin, float inSpeedMax);
		void				GoToState(State inState, float inDelay = 0) override;
		void				GoToStateImmedeitally(State) override			{ }	///< A clip has no state to jump to

	private:
		static Task			Change(Ref<AnimationStateObject> inClip, State inState, float inDelay);
		bool				Step(State inState);							///< Returns true while the speed is still on its way

		Ref<Animation>		m_AnimationObject;
		Ref<AnimationState>	m_AnimationState;
		std::string			m_AnimationName;
		float				m_TransitionDuration;							///< Seconds for a change of speed by 1
		float				m_SpeedMin, m_SpeedMax;
		TaskID				m_TaskID;
	};

	/// All sounds of one machine. Each lies below it on an object of its own, whose name tells what it is; a machine may lack some
	class AudioStateSet
	{
	public:
		struct Sound { const char *m_Name; float m_TransitionDuration = 0.01f; bool m_FadeOnStart = false; float m_PitchMin = 1, m_PitchMax = 1; };

		void				Find(Component &inOwner, std::span<const Sound> inSounds);
		bool				Has(int inSound) const							{ return m_Sounds.at(size_t(inSound)) != nullptr; }	///< Its place in the list
		void				Turn(int inSound, State inState, float inDelay = 0);
		void				GoOnFrom(int inSound, float inPart);			///< Of its clip's length, while it plays
		void				RegisterPlayerObjects();						///< They keep the player's pace until they are silenced
		void				Silence();

	private:
		std::vector<std::unique_ptr<AudioStateObject>> m_Sounds;
	};
}
