/// <summary>The quests of today.</summary>
public partial class DailyQuestManager : Singleton<DailyQuestManager>
{
    public void ReportProgress(DailyQuestType type, int amount) { }
}
