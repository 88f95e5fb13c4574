/// <summary>Notes how a run through the gate has ended.</summary>
public static class LastRun
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    /// <summary>The stage that is played; null outside the campaign.</summary>
    public static CampaignStageRoute? Way =>
        CampaignProgressService.TryResolveAnalyticsStageRoute(
            Save.CurrentGameMode,
            GameManager.Instance.CurrentState == GameManager.GameState.InRun,
            Save.ActiveRun,
            out CampaignStageRoute? route
        )
            ? route
            : null;

    /// <summary>Called while the last room still stands, since its boss is asked for.</summary>
    public static void Remember(bool isVictory, bool isGivenUp)
    {
        LastRunSave before = Save.Local.lastRun;
        CampaignStageRoute? way = Way;
        bool hasFallen = !isVictory && !isGivenUp;
        string boss = hasFallen ? FindBoss() : "";
        Save.Local.lastRun = new()
        {
            route = way?.Copy(),
            wins = isVictory ? before.wins + 1 : 0,
            isGivenUp = isGivenUp && !isVictory,
            fellOn = hasFallen ? StageManager.Instance.GetDisplayedCurrentFloor() : 0,
            fellOnBefore = way?.IsSame(before.route) == true ? before.fellOn : 0,
            boss = boss,
            bossFalls =
                boss.Length == 0 ? 0
                : boss == before.boss ? before.bossFalls + 1
                : 1,
        };
    }

    /// <summary>Called when nobody can say how it has ended.</summary>
    public static void Forget() => Save.Local.lastRun = new();

    static string FindBoss()
    {
        foreach (Enemy enemy in GameManager.Instance.CurrentRoom?.SpawnedEnemies ?? [])
            if (enemy is EnemyBoss { IsAlive: true, IsDie: false, KnownAs.Name: var name })
                return name;
        return "";
    }
}
