/// <summary>How a song can end, as the server is told.</summary>
public static class SongEnd
{
    public const string Completed = "completed",
        Defeated = "defeated";

    /// <summary>The player has given up, or the song could not go on.</summary>
    public const string Left = "camp_return";
}
