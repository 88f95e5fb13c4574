using Engine;

/// <summary>One closing or opening of a cover.</summary>
sealed class CoverMovement(TransitionCanvasManager.TransitionEffect effect, float from, bool covers)
{
    readonly float _to =
        effect.IsFade ? (covers ? 1 : 0)
        : covers ? effect.shownValue
        : effect.hiddenValue;

    public TransitionCanvasManager.TransitionEffect Effect => effect;
    public CoverImage Image => effect.image;
    public bool Covers => covers;

    /// <param name="part">How much of the movement is done, from 0 to 1.</param>
    public void Show(float part)
    {
        float value = part < 1 ? float.Lerp(from, _to, part) : _to;
        if (effect.IsFade)
            Image.tint = Image.tint.WithAlpha(value);
        else
            Image.Offset = value;
    }
}
