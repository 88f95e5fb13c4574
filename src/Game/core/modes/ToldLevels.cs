/// <summary>How far the player has come in a mode, as the server says. Null for what it doesn't say.</summary>
public readonly record struct ToldLevels(int? HighestWon, int? HighestOpen = null)
{
    /// <param name="highestWon">Below 0 if it isn't told.</param>
    /// <param name="highestOpen">Below 1 if it isn't told.</param>
    public static ToldLevels Of(int highestWon, int highestOpen) =>
        new(highestWon >= 0 ? highestWon : null, highestOpen >= 1 ? highestOpen : null);
}
