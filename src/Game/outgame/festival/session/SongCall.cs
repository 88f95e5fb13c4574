using Engine;

/// <summary>What the player is told of his newest blow.</summary>
/// <param name="Title">A key of the texts, as is the detail.</param>
/// <param name="At">Seconds of the song.</param>
/// <param name="IsRecovery">A heart has reached the hero.</param>
public readonly record struct SongCall(string Title, string Detail, Color Color, double At, bool IsRecovery = false)
{
    const double ShortSeconds = 0.28, DetailedSeconds = 0.65, RecoverySeconds = 0.8, FadeSeconds = 0.1;

    /// <summary>From 1 to 0 as it fades.</summary>
    /// <param name="isDetailed">There is more to read.</param>
    public float AlphaAt(double time, bool isDetailed)
    {
        double left = At + (IsRecovery ? RecoverySeconds : isDetailed ? DetailedSeconds : ShortSeconds) - time;
        return Title is null or "" || time < At ? 0 : (float)Math.Clamp(left / FadeSeconds, 0, 1);
    }
}
