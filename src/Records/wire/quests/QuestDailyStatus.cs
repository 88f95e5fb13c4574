/// <summary>The quests of the day.</summary>
public sealed class QuestDailyStatusRequest
{
    /// <summary>
    /// The device's own offset. The answer has one too, in questUtcOffsetMinutes, and the two can
    /// differ.
    /// </summary>
    public int clientUtcOffsetMinutes;
}

public sealed class QuestDailyStatusResponse
{
    public bool ok;
    public string currentDate = "";
    public List<string> selectedQuests = [];
    public List<QuestEntryFb> questEntries = [];
    public bool milestoneClaimed;
    public int completedCount;
    public List<QuestRewardEntryFb> milestoneRewardPreview = [];
    /// <summary>
    /// Kept apart from questEntries, which hold no rewards; match the two lists by questId.
    /// </summary>
    public List<QuestRewardPreviewEntryFb> questRewardPreviews = [];
    /// <summary>
    /// Add questUtcOffsetMinutes * 60000 to get the clock by which the day is counted: an offset of
    /// 120 adds 7200000.
    /// </summary>
    public long serverUtcNowMs;

    /// <summary>The time zone in which the server counts the day.</summary>
    public int questUtcOffsetMinutes;
}

public sealed class QuestEntryFb
{
    public string questId = "";
    public int progress;
    public bool claimed;
}

public sealed class QuestRewardPreviewEntryFb
{
    public string questId = "";
    public List<QuestRewardEntryFb> rewards = [];
}
