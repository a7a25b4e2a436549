#include "game/script_layer/nodes/FlowAct_PlaySoundTimeManaged.h"
#include "engine/core/Log.h"
#include "engine/core/World.h"
#include "game/core/time/TimeManager.h"

void FlowAct_PlaySoundTimeManaged::Play(const Res<AudioClip> &inClip, const ObjectList &inTarget, const Options &inOptions, Flow inFinished)
{
	if (!inClip) return;
	m_Finished = std::move(inFinished);
	for (const Ref<SceneObject> &target : inTarget)
	{
		if (!target) continue;
		AudioSource &source = target->Add<AudioSource>();
		source.m_PlaysWhenEnabled = false;
		source.m_Clip = inClip;
		source.m_Volume = inOptions.m_Volume;
		source.m_IsLooped = inOptions.m_IsLooped;
		Start({ .m_Source = &source, .m_Mode = inOptions.m_Mode, .m_IsOwn = true });
	}
}

void FlowAct_PlaySoundTimeManaged::PlayAudioSource(const Res<AudioClip> &inClip, const ObjectList &inTarget, Flow inFinished)
{
	m_Finished = std::move(inFinished);
	for (const Ref<SceneObject> &target : inTarget)
	{
		if (!target) continue;
		AudioSource *const source = target->Get<AudioSource>();
		if (source == nullptr)
		{
			Log::Warning("Flow: ", target->GetPath(), " has no audio source");
			continue;
		}
		if (inClip) source->m_Clip = inClip;
		Start({ .m_Source = source, .m_Mode = TimeMode::World, .m_IsOwn = false });
	}
}

void FlowAct_PlaySoundTimeManaged::Start(const Sound &inSound)
{
	AudioSource &source = *inSound.m_Source;
	if (inSound.m_Mode == TimeMode::Player) TimeManager::RegisterPlayerObject(source, source.m_IsLooped);
	else TimeManager::RegisterWorldObject(source, source.m_IsLooped);
	source.Play();
	m_AudioSources.push_back(inSound);
	SetRunning(true);
}

void FlowAct_PlaySoundTimeManaged::UpdateVolume(float inVolume)
{
	for (const Sound &sound : m_AudioSources)
		if (sound.m_Source) sound.m_Source->m_Volume = inVolume;
}

void FlowAct_PlaySoundTimeManaged::Stop()
{
	for (const Sound &sound : m_AudioSources)
	{
		if (!sound.m_Source) continue;
		sound.m_Source->Stop();
		if (sound.m_Mode == TimeMode::Player) TimeManager::UnregisterPlayerObject(*sound.m_Source);
		else TimeManager::UnregisterWorldObject(*sound.m_Source);
	}
}

void FlowAct_PlaySoundTimeManaged::Update()
{
	std::erase_if(m_AudioSources, [](const Sound &inSound)
	{
		if (!inSound.m_Source) return true;
		if (inSound.m_Source->IsPlaying()) return false;
		if (inSound.m_IsOwn) World::Destroy(*inSound.m_Source);
		return true;
	});
	if (m_AudioSources.empty()) Finish(m_Finished);
}
