using Engine;

/// <summary>How small things fly up in the world: they pop up, settle, and fade at the end of their way.</summary>
public static class PopMotion
{
    /// <summary>How long settling takes, as a part of the pop's own length.</summary>
    const float SettleShare = 0.8f;

    /// <summary>How long all of it takes.</summary>
    public static float Seconds(float popSeconds, float waySeconds, float fadeSeconds) =>
        popSeconds + Math.Max(popSeconds * SettleShare, Math.Max(waySeconds, fadeSeconds));

    /// <summary>The part of a length that has passed, from 0 to 1.</summary>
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
