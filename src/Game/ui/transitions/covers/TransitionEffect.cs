using Engine;

public partial class TransitionCanvasManager
{
    /// <summary>One kind of cover that this canvas has.</summary>
    public sealed class TransitionEffect : Component
    {
        public TransitionType type;
        public required CoverImage image;

        // How far the shape is drawn over an open screen, and over a covered one. Fades use their opacity instead.
        public float hiddenValue;
        public float shownValue = 1;

        Color _ownColour;

        public bool IsFade => type is TransitionType.Fade or TransitionType.WhiteFade;
        public bool IsShown => image.Object.IsActive;
        public bool IsSeen => IsShown && image.tint.A > 0.01f;

        /// <summary>How much it hides, between these two.</summary>
        public float Value
        {
            get => IsFade ? image.tint.A : image.Offset;
            set
            {
                if (IsFade)
                    image.tint = image.tint.WithAlpha(value);
                else
                    image.Offset = value;
            }
        }
        public float OpenValue => IsFade ? 0 : hiddenValue;
        public float ClosedValue => IsFade ? 1 : shownValue;

        public void Prepare()
        {
            _ownColour = image.tint;
            Hide();
        }

        public void Hide()
        {
            Value = OpenValue;
            image.Object.IsOn = false;
        }

        /// <summary>A white fade may borrow the dark one's image.</summary>
        public void ColourAs(TransitionType wanted) =>
            image.tint = (wanted == TransitionType.WhiteFade ? Color.White : _ownColour).WithAlpha(image.tint.A);
    }
}
