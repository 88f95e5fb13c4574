/// <summary>The best raid on this device.</summary>
public sealed class BorderBlockadeBestScoreSave
{
    public string eventId = "";
    public BorderBlockadeDifficulty difficulty;
    public long bestScore;
    public int clearTimeMilliseconds;
}
