using Engine;

/// <summary>
/// The motion of small things that fly up in the world: they pop up, shrink a little, move on and fade.
/// </summary>
public static class PopMotion
{
    /// <summary>How long the shrinking after the pop takes, as a share of the pop's length.</summary>
    const float SettleShare = 0.8f;

    /// <summary>The length of the whole motion.</summary>
    public static float Seconds(float popSeconds, float waySeconds, float fadeSeconds) =>
        popSeconds + Math.Max(popSeconds * SettleShare, Math.Max(waySeconds, fadeSeconds));

    /// <summary>How much of a length of time has passed, from 0 to 1.</summary>
    public static float Part(float seconds, float length) =>
        length > 0 ? Math.Clamp(seconds / length, 0, 1)
        : seconds < 0 ? 0
        : 1;

    public static float Scale(float seconds, float popSeconds, float popScale)
    {
        if (seconds < popSeconds)
            return float.Lerp(1, popScale, Ease.OutBack.At(Part(seconds, popSeconds)));
        return float.Lerp(popScale, 1, Ease.InOutSine.At(Part(seconds - popSeconds, popSeconds * SettleShare)));
    }

    /// <param name="seconds">Counted from the beginning of the way.</param>
    public static float Alpha(float seconds, float waySeconds, float fadeSeconds) =>
        1 - Ease.InQuad.At(Part(seconds - Math.Max(0, waySeconds - fadeSeconds), fadeSeconds));
}
