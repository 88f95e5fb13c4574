/// <summary>How a run or a song of an event has ended, in the words that are sent.</summary>
public static class EventRunEnd
{
    public const string Completed = "completed",
        Defeated = "defeated";

    /// <summary>The player has given up, or could not go on. Only dropped coins are paid then.</summary>
    public const string Left = "camp_return";
}
