/// <summary>What the game reads about a track. Its file has the same name.</summary>
sealed class BakedTrack : IBaked
{
    /// <summary>Beats a minute. The first beat is the first sample.</summary>
    public double Tempo { get; init; }
    public int BeatsPerBar { get; init; }
    public double Seconds { get; init; }
    public string Hash { get; init; } = "";
}
