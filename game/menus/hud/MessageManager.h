#pragma once
#include "engine/tween/Tween.h"
#include "engine/widgets/UILabel.h"
#include <deque>
#include <optional>

/// The HUD's passing texts: messages, subtitles, and the objective. Each kind has its own label and shows one after the other, in real time.
/// In a pause they are hidden, and wait for its end
class MessageManager : public Component
{
public:
	/// What a hint can point at
	CLASS_ENUM(Widget, Aim, Move, Health, Use, Fire, IronSight, WeaponSwitch, Reload, SpeciaAbililty, Help)

	struct WidgetLocation
	{
		FIELD(Widget, m_Widget);
		FIELD(Ref<SceneObject>, m_Transform);
	};

	FIELD(Ref<UILabel>, m_MessageLabel);
	FIELD(Ref<UILabel>, m_SpeechLabel);
	FIELD(Ref<UILabel>, m_ObjectiveLabel);
	FIELD(std::vector<WidgetLocation>, m_WidgetLocations);

	// ---- Nothing happens without a HUD. Times are seconds, with 0.3 to appear and to go; scales count from that of the label
	static void			AddMessage(const std::string &inMessage, float inDuration);
	static void			AddMessageAnimated(const std::string &inMessage, float inDuration, const Vec3 &inStartPosition, float inStartScale,
							const Vec3 &inEndPosition, float inEndScale, float inStayOnPositionDuration, float inTransitionDuration);
	static void			AddSpeech(const std::string &inMessage, float inDuration, bool inIsInPlayerTime = false);
	static void			AddObjective(const std::string &inMessage, float inDuration);	///< Large in the middle, then it goes to its place
	static void			ClearAllMessages(bool inCancelCurrent);
	static void			ClearAllSpeeches(bool inCancelCurrent);
	static void			ClearAllObjectives(bool inCancelCurrent);			///< Else the present one goes as if its time were over
	static Vec3			GetWidgetLocation(Widget inWidget);					///< Zero for one that the HUD hasn't got

	STATIC_FIELD(Ref<MessageManager>, m_THIS);

private:
	struct Place
	{
		std::optional<Vec3> m_Position;										///< In the world; none is the label's own
		float			m_Scale = 1;
	};

	struct MessageHolder
	{
		float			GetAlpha() const;

		std::string		m_Message;
		double			m_Duration;											///< With both fades
		Place			m_Start, m_End;
		float			m_StayOnPositionDuration = -1, m_TransitionDuration = -1;	///< Below 0: it doesn't move
		bool			m_IsInPlayerTime = false;							///< Slow motion stretches it
		bool			m_IsShown = false;
		double			m_Age = 0;											///< Seconds since it was shown
	};

	/// One kind
	struct Queue
	{
		void			SetUp(const Ref<UILabel> &inLabel);
		void			Step();
		void			Show(MessageHolder &ioMessage);
		void			Clear();

		Ref<UILabel>	m_Label;
		Vec3			m_Position, m_Scale;								///< The label's own, local
		std::deque<MessageHolder> m_Messages;								///< The first one is on the screen
		Tween			m_Tween;
	};

	void				OnEnabled() override;
	void				OnFrame() override;
	void				OnDisabled() override;

	Queue				m_Messages, m_Speeches, m_Objectives;
	bool				m_IsInitialized = false;							///< The HUD's camera is there, and so every label is in its place
};
