/// <summary>How a song can end, as the server is told.</summary>
public static class SongEnd
{
    public const string Completed = "completed",
        Defeated = "defeated";

    /// <summary>Given up, or it could not go on.</summary>
    public const string Left = "camp_return";
}
