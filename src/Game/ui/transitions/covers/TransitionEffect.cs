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

        public bool IsFade => type is TransitionType.Fade or TransitionType.WhiteFade;
        public bool IsShown => image.Object.IsActive;
    }
}
