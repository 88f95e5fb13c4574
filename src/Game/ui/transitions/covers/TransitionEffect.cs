using Engine;

public partial class TransitionCanvasManager
{
    /// <summary>One kind of cover that this canvas has.</summary>
    public sealed class TransitionEffect : Component
    {
        public TransitionType type;
        public required CoverImage image;

        // How far its shape is drawn over an open and over a covered screen. Fades use their opacity instead.
        public float hiddenValue;
        public float shownValue = 1;

        public bool IsFade => type is TransitionType.Fade or TransitionType.WhiteFade;
        public bool IsShown => image is { Object.IsActive: true };
    }
}
