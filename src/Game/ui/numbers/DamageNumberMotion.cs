/// <summary>Heights and ranges in cells, times in seconds.</summary>
public readonly record struct DamageNumberMotion(
    float JumpHeight,
    float JumpDuration,
    float HorizontalRange,
    float PopScale,
    float PopDuration,
    float FadeDuration
)
{
    public static DamageNumberMotion Default => new(1.1f, 0.65f, 0.35f, 1.3f, 0.12f, 0.35f);

    /// <summary>False for an empty one, which stands for the usual motion.</summary>
    public bool IsDefined =>
        JumpDuration > 0 || FadeDuration > 0 || JumpHeight > 0 || HorizontalRange > 0 || PopScale > 0;
}
