/// <summary>What the game reads about an effect. Its file has the same name; the rest is how to play it.</summary>
sealed class BakedSound : IBaked
{
    public string Family { get; init; } = "";
    public double Seconds { get; init; }
    public string Channel { get; init; } = "";
    public float Volume { get; init; }
    public float PitchVariance { get; init; }
    public int MaxPolyphony { get; init; }
    public float MinRetriggerInterval { get; init; }
    public float SpatialBlend { get; init; }
    public bool RisesInRow { get; init; }
    public string Hash { get; init; } = "";
}
