/// <summary>Counts the enemies that fall in a run, also in one that is continued another day.</summary>
public partial class GameManager
{
    public int RunKills => SaveLoadDataManager.Instance.ActiveRun.kills;

    void CountKill(Enemy enemy)
    {
        if (SaveLoadDataManager.Instance.ActiveRun is { runInProgress: true } run)
            run.kills++;
    }
}
