/// <summary>Counts the enemies that fall in a run, also in one that is continued another day.</summary>
public partial class GameManager
{
    public int RunKills => SaveLoadDataManager.InstanceOrNone?.ActiveRun.kills ?? 0;

    void CountKill(Enemy enemy)
    {
        if (SaveLoadDataManager.InstanceOrNone is { ActiveRun: { runInProgress: true } run })
            run.kills++;
    }
}
