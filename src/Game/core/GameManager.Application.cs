using Engine;

/// <summary>Keeps what was played when the game is minimised, loses the focus or is closed.</summary>
public partial class GameManager
{
    bool _isBooted;

    void ListenToApplication()
    {
        Game.Application.Paused += ApplicationPaused;
        Game.Application.Resumed += SkipAnalyticsStep;
        Game.Application.FocusLost += FocusLost;
        Game.Application.FocusGained += SkipAnalyticsStep;
        Game.Application.Quitting += KeepAll;
    }

    void StopListeningToApplication()
    {
        Game.Application.Paused -= ApplicationPaused;
        Game.Application.Resumed -= SkipAnalyticsStep;
        Game.Application.FocusLost -= FocusLost;
        Game.Application.FocusGained -= SkipAnalyticsStep;
        Game.Application.Quitting -= KeepAll;
    }

    Task KeepAll()
    {
        ApplicationPaused();
        return SaveLoadDataManager.Instance.SaveToDisk();
    }

    void ApplicationPaused()
    {
        FlushRunPlaytimeToRuntimeAndMaybeSave(immediate: true);
        PersistInRunSnapshotBeforeAppBackground(immediate: true);
    }

    void FocusLost() => FlushRunPlaytimeToRuntimeAndMaybeSave(immediate: true);

    /// <summary>The first step after a break may stand for all of it.</summary>
    void SkipAnalyticsStep() => _skipAnalyticsPlayTimeFrame = true;

    /// <summary>Once for each scene of the game. False when it can't begin: see <see cref="GameBoot.Try"/>.</summary>
    public bool BootIfNeeded() => _isBooted || (_isBooted = new GameBoot(this).Try());

    /// <summary>
    /// A camp without a hero can't be played, whatever went wrong. The start itself knows what to do then.
    /// </summary>
    internal void BeginAgainWithoutHero()
    {
        if (ActivePlayer is null)
            BeginAgain();
    }

    internal void BeginAgain()
    {
        if (_isBooted)
            Game.Application.Restart(GameSceneBootstrapper.Scene);
    }

    public static void OnClick_FactoryReset() => FactoryReset.Run().Watch("factory reset");

    public static void PersistInRunSnapshotBeforeAppBackground(bool immediate)
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        Instance.SyncLiveRunStateForCheckpoint();
        if (save.ShouldPersistRunSnapshot())
            save.SaveRuntimeCheckpointAtGateway(immediate);
        else
            save.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate);
    }

    /// <summary>Copies the hero into the runtime before it is saved.</summary>
    public void SyncLiveRunStateForCheckpoint()
    {
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        if (!save.ShouldPersistRunSnapshot())
            return;
        // Once he is gone, so is what lies in his room.
        if (ActivePlayer is not { IsAlive: true } hero)
            return;
        SyncRuntimeVitalsFromHealth(hero);
        save.SyncBlessingsFromPlayer(hero);
        CurrentRoom?.Records.KeepItems();
    }

    public static void SyncRuntimeVitalsFromHealth(Player player)
    {
        // One that went with his scene wears nothing any more, and what shielded him would be kept as his own.
        if (player is not { IsAlive: true, HealthSystem: { IsInitialized: true } health })
            return;
        SaveLoadDataManager.PlayerRuntime vitals = SaveLoadDataManager.Instance.GetPlayerRuntime(PlayerIndex.Player1);
        // These parts are granted again when the run is loaded.
        int granted =
            EquipmentManager.Instance.GetEquipmentShieldContributionForSave()
            + KarmaManager.Instance.GetKarmaShieldContributionForSave();
        (vitals.hp, vitals.energy, vitals.bingoClampedHp) = (
            health.CurrentHp,
            player.CurrentEnergy,
            health.BingoClampedHp
        );
        vitals.shield = Math.Max(0, health.CurrentShield - granted);
    }
}
