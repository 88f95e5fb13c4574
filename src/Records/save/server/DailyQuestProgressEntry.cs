/// <summary>How far one of today's quests has come.</summary>
public sealed class DailyQuestProgressEntry
{
    public string? questId;
    public int progress;
}
