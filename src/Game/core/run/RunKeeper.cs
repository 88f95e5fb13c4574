using Engine;

/// <summary>Keeps what was played when the game is minimised, loses the focus or is closed.</summary>
public sealed class RunKeeper(GameManager game)
{
    static SaveLoadDataManager Save => SaveLoadDataManager.Instance;

    public void Listen()
    {
        Application application = game.Game.Application;
        application.Paused += Keep;
        application.FocusLost += KeepTime;
        application.Quitting += KeepAll;
    }

    public void StopListening()
    {
        Application application = game.Game.Application;
        application.Paused -= Keep;
        application.FocusLost -= KeepTime;
        application.Quitting -= KeepAll;
    }

    /// <summary>
    /// Saves the run as it stands, if it can be continued, and otherwise only what belongs to the account.
    /// </summary>
    public void KeepRun(bool immediate)
    {
        if (Save.ShouldPersistRunSnapshot())
            Save.SaveRuntimeCheckpointAtGateway(immediate);
        else
            Save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate);
    }

    /// <summary>Copies the hero, and what lies in his room, into the runtime before it is saved.</summary>
    public void CopyHero()
    {
        // A hero who went with his scene wears nothing any more, so his equipment's shield would be kept as his own.
        // What lay in his room has gone, too.
        if (!Save.ShouldPersistRunSnapshot() || game.ActivePlayer is not { IsAlive: true } hero)
            return;
        CopyVitals(hero);
        Save.SyncBlessingsFromPlayer(hero);
        game.CurrentRoom?.Records.KeepItems();
    }

    public static void CopyVitals(Player player)
    {
        if (player.HealthSystem is not { IsInitialized: true } health)
            return;
        SaveLoadDataManager.PlayerRuntime vitals = Save.Runtime.player1;
        // These parts are granted again when the run is loaded.
        int granted =
            EquipmentManager.Instance.GetEquipmentShieldContributionForSave()
            + KarmaManager.Instance.GetKarmaShieldContributionForSave();
        vitals.hp = player.HpToKeep;
        vitals.energy = player.CurrentEnergy;
        vitals.bingoClampedHp = health.BingoClampedHp;
        vitals.shield = Math.Max(0, health.CurrentShield - granted);
    }

    void Keep()
    {
        KeepTime();
        KeepRun(immediate: true);
    }

    void KeepTime() => game.PlayClock.Keep(immediate: true);

    Task KeepAll()
    {
        Keep();
        return Save.SaveToDisk();
    }
}
