/// <summary>An amount of something that a clear pays.</summary>
public sealed class StageClearRewardEntry
{
    public required ItemIDType itemType;
    public int amount = 1;
}
