using Engine;

public sealed partial class KarmaChoiceUIController
{
    /// <summary>One slot of the row with its card: a gain and its price, or the skip card.</summary>
    public sealed class ChoiceCard : Component
    {
        const float TurnSeconds = 0.26f;

        public required Button button;
        public required Group canvasGroup;
        public required Text titleLabel,
            positiveDescriptionLabel,
            negativeDescriptionLabel;
        public required Image bgImage,
            glowImage,
            lineImage,
            swordLeftImage,
            swordRightImage;

        /// <summary>Front and back of a card with a gain. Both turn around their middle.</summary>
        public required Box face,
            back;

        /// <summary>Takes the place of <see cref="face"/> on the skip card.</summary>
        public required Box way;
        public required Text wayTitle,
            wayInfo;
        public required Group wayWords;

        public KarmaChoiceData Data { get; private set; }

        /// <summary>The place in the row, 0 at the left.</summary>
        public int CardIndex { get; private set; }

        public void Initialize(Action<ChoiceCard> onClick, int index)
        {
            CardIndex = index;
            button.ClearClicked();
            button.Clicked += () => onClick(this);
            Game.Tweens.Kill(this);
            Object.LocalAngle = 0;
            face.Object.LocalScale = new(1);
            way.Object.LocalScale = new(1);
            (back.Object.IsOn, canvasGroup.burnt) = (false, 0);
        }

        public void Bind(in KarmaChoiceData data)
        {
            Data = data;
            bool isSkip = KarmaManager.IsSkipKarmaChoice(data);
            (way.Object.IsOn, face.Object.IsOn) = (isSkip, !isSkip);
            if (isSkip)
            {
                wayTitle.Value = string.IsNullOrEmpty(data.title) ? KarmaManager.ResolveSkipChoiceTitle() : data.title;
                wayInfo.Value = string.IsNullOrEmpty(data.positiveDescription)
                    ? KarmaManager.ResolveSkipChoiceInfo()
                    : data.positiveDescription;
                return;
            }
            titleLabel.Value = GetGradeString(data.grade);
            BindEffectDescriptionToLabel(
                positiveDescriptionLabel,
                KarmaManager.Instance.GetEffectById(data.positiveEffectId),
                data.positiveDescription,
                0
            );
            BindEffectDescriptionToLabel(
                negativeDescriptionLabel,
                KarmaManager.Instance.GetEffectById(data.negativeEffectId),
                data.negativeDescription,
                data.negativeDurationFloors
            );
        }

        /// <summary>Shows the back of the card, and turns its face up after the given time.</summary>
        public void TurnOver(float afterSeconds)
        {
            (back.Object.IsOn, face.Object.IsOn) = (true, false);
            Turn(back, face).After(afterSeconds).With(Ease.OutCubic);
        }

        /// <summary>Turns the card face down again.</summary>
        public void TurnAway()
        {
            Game.Tweens.Kill(this);
            Turn(face, back);
        }

        Tween Turn(Box from, Box to) => Game.Tweens.Run(this, TurnSeconds, part =>
            {
                bool isOver = part >= 0.5f;
                (from.Object.IsOn, to.Object.IsOn) = (!isOver, isOver);
                (isOver ? to : from).Object.LocalScale = new(Math.Abs(2 * part - 1), 1);
            });

        static string GetGradeString(int grade) =>
            grade switch
            {
                2 => "II",
                3 => "III",
                4 => "IV",
                _ => "I",
            };
    }
}
