/// <summary>How far an account has come in a chapter of the wave mode.</summary>
public sealed class WaveModeChapterProgress
{
    public string? chapterId;
    public int highestClearedLevel;
    public List<int> firstClearRewardClaimedLevels = [];
}
