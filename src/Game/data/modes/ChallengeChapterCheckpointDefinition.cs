/// <summary>A floor of a chapter that pays a reward when the player reaches it.</summary>
public sealed class ChallengeChapterCheckpointDefinition
{
    /// <summary>Counted from 1 through the whole chapter.</summary>
    public int floor = 10;
    public List<StageClearRewardEntry> rewards = [];

    public int Floor => Math.Max(1, floor);
    public IReadOnlyList<StageClearRewardEntry> Rewards => rewards;
}
