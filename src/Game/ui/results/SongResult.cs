/// <summary>How well the rhythm of a song was kept at the moon festival.</summary>
public sealed record SongResult(int Score, int Perfect, int Good, int Miss) : ShownResult
{
    public bool IsLost { get; init; }

    /// <summary>What was won, and how many of it.</summary>
    public (Item? Item, int Amount) Reward { get; init; }

    internal override bool ClosesCircle => true;

    internal override ResultView ViewIn(ResultPanel panel) => panel.song;
}
