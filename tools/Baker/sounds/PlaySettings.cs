/// <summary>How the game plays a sound. What a sound leaves out it takes from its family.</summary>
public sealed class PlaySettings
{
    public string? channel;
    public float? volume,
        pitchVariance,
        minRetriggerInterval,
        spatialBlend;
    public int? maxPolyphony;
    public bool? risesInRow;
}
