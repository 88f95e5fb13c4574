using System.Globalization;
using Engine;

/// <summary>Counts the enemies that fall in a run, also in one that is continued another day.</summary>
public partial class GameManager
{
    const string KillsOfRunKey = "Run_KillsOfRun", KillsKey = "Run_Kills";

    public int RunKills => Game.Find<KeyValueStore>() is { } store && store.GetText(KillsOfRunKey) == RunName ? store.GetInt(KillsKey) : 0;

    static string RunName => SaveLoadDataManager.Instance?.ActiveRun is { } run ? run.runId.Length > 0 ? run.runId : run.runStartedAtTicks.ToString(CultureInfo.InvariantCulture) : "";

    void CountKill(Enemy enemy)
    {
        if (Game.Find<KeyValueStore>() is not { } store) return;
        int kills = RunKills + 1;
        store.SetText(KillsOfRunKey, RunName);
        store.SetInt(KillsKey, kills);
    }

    /// <summary>Once a room, since writing for every enemy would make the fight stutter.</summary>
    internal static void KeepKills() => Game.Find<KeyValueStore>()?.Flush();
}
