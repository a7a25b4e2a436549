#include "engine/tween/TweenPlayer.h"

COMPONENT(TweenPlayer, .m_Operations = { OPERATION(TweenPlayer, Play), OPERATION(TweenPlayer, Pause) });

void TweenPlayer::OnCreated()
{
	static constexpr Tween (*cMotions[])(SceneObject &, const Vec3 &, float, const TweenOptions &) = { &MoveTo, &TurnTo, &ScaleTo };
	for (NamedTween &tween : m_Tweens)
	{
		tween.m_IsKept = true;
		tween.m_Tween = cMotions[int(tween.m_Motion)](tween.m_Object? *tween.m_Object : GetObject(), tween.m_To, tween.m_Seconds, tween);
		if (!tween.m_PlaysAtOnce) tween.m_Tween.Rewind();
	}
}

void TweenPlayer::OnDestroyed() { for (NamedTween &tween : m_Tweens) tween.m_Tween.Stop(); }
void TweenPlayer::Play(const std::string &inName)
{
	for (NamedTween &tween : m_Tweens)
		if (tween.m_Name == inName) tween.m_Tween.Play();
}
void TweenPlayer::Pause(const std::string &inName)
{
	for (NamedTween &tween : m_Tweens)
		if (tween.m_Name == inName) tween.m_Tween.Pause();
}
