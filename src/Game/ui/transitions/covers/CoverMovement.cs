/// <summary>One closing or opening of a cover.</summary>
sealed class CoverMovement(TransitionCanvasManager.TransitionEffect effect, float from, bool covers)
{
    public TransitionCanvasManager.TransitionEffect Effect => effect;
    public bool Covers => covers;

    /// <param name="part">How much of the movement is done, from 0 to 1.</param>
    public void Show(float part)
    {
        float to = covers ? effect.ClosedValue : effect.OpenValue;
        effect.Value = part < 1 ? float.Lerp(from, to, part) : to;
    }
}
