/// <summary>The attendance gifts of one season.</summary>
public sealed class DailyGiftSeasonSave
{
    public string seasonId = "";
    public int currentDay;
    public string lastClaimDate = "";
    public List<int> claimedIndices = [];
}
