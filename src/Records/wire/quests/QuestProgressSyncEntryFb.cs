/// <summary>How far a quest is, counted on the device.</summary>
public sealed class QuestProgressSyncEntryFb
{
    public string questId = "";
    public int progress;
}
