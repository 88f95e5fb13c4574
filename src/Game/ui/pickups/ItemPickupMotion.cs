/// <summary>Heights in cells, times in seconds; the pop is a factor on the resting scale.</summary>
public readonly record struct ItemPickupMotion(
    float StartScale,
    float PopScale,
    float PopDuration,
    float MoveHeight,
    float MoveDuration,
    float FadeDuration
)
{
    public static ItemPickupMotion Default => new(0.7f, 1.2f, 0.15f, 0.45f, 0.8f, 0.5f);
}
