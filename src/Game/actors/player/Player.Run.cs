/// <summary>What a hero carries from room to room, and through a closed game.</summary>
public partial class Player
{
    SaveLoadDataManager.PlayerRuntime? _runtimeRef;

    /// <summary>
    /// The saved health, while it waits for the board's bonuses to raise the maximum again; null for none.
    /// </summary>
    (int Hp, int Clamped)? _owedByBoard;
    bool _isReviveUsed;

    /// <summary>Whether the hero stands on its cell with the health that it had.</summary>
    public bool RuntimeInitializationSucceeded { get; private set; }

    public int FullEnergy => (int)MathF.Ceiling(MaxEnergy);

    /// <summary>The health with which the hero comes back if the game is closed now.</summary>
    public virtual int HpToKeep => CurrentHp;

    /// <summary>What the hero has gathered for the skill, such as souls. It is kept when the game is closed.</summary>
    public virtual IReadOnlyList<float> Gathered
    {
        get => [];
        set { }
    }

    /// <summary>Begins the passives anew that go on for a whole run.</summary>
    public virtual void ResetRunStartPassiveState() { }

    /// <param name="preserveCombatVitals">True for a hero who only goes to another room.</param>
    public virtual void PlayerInitializeFromRuntime(Grid startGrid, bool preserveCombatVitals)
    {
        if (preserveCombatVitals && _runtimeRef is { } kept)
        {
            kept.bingoClampedHp = HealthSystem.BingoClampedHp;
            // The whole shield: equipment and karma add their parts only when a run is loaded.
            kept.shield = HealthSystem.CurrentShield;
            kept.energy = CurrentEnergy;
        }
        PlayerInitializeFromRuntime(startGrid);
    }

    /// <summary>
    /// Begins the hero's life in a room. First the body begins anew, with full health. Then the hero gets back what the
    /// run has kept, and only after that does the run hear of its health again.
    /// </summary>
    public virtual void PlayerInitializeFromRuntime(Grid startGrid)
    {
        RuntimeInitializationSucceeded = IsForcedDeathInProgress = false;
        Feller = null;
        _dying?.Stop();
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        bool isInRun = save.ActiveRun.runInProgress;
        SaveLoadDataManager.PlayerRuntime kept = save.GetPlayerRuntime(playerIndex);
        if (!isInRun)
            kept.ForgetRun();
        // A new life begins with full health, which must not be written over what the run has kept.
        _runtimeRef = null;
        StopListeningToHealth();
        // Before the vitals are restored, since that may write full health into the record.
        CapturePendingHealthRestore(save, kept, isInRun);
        if (!Initialize(startGrid))
        {
            AttributeSystem.Initialize(this);
            return;
        }
        _runtimeRef = kept;
        SortOrder = SortingOrder.Player;
        UpdateSortingOrder();
        CancelCurrentActionAndIdle(false, true);
        // The hero may have died in its last life.
        thisController.UnlockInputAfterDeathRecovery();
        bool wasDefeated = RestoreMarks(kept);
        RestoreVitals(kept, isInRun);
        ListenToHealth();
        HeroCheats.ApplyTo(this);
        RuntimeInitializationSucceeded = true;
        // The game was closed before the player had answered whether the hero comes back.
        if (wasDefeated)
            HealthSystem.ForceKill();
    }

    /// <summary>Gives back the saved health that was waiting for the board's bonuses.</summary>
    public void CompletePendingBingoHealthRestore()
    {
        if (_owedByBoard is not var (hp, clamped) || !RuntimeInitializationSucceeded)
            return;
        _owedByBoard = null;
        HealthSystem.SetCurrentHealth(hp, CurrentShield, clamped);
        HealthSystem.SyncMaxHpBaseline();
    }

    public void NotifyEnergyChanged(int newEnergy)
    {
        CurrentEnergy = CheatSettings.CheatInfiniteEnergy ? FullEnergy : newEnergy;
        if (_runtimeRef is not { } kept)
            return;
        kept.energy = CurrentEnergy;
        SaveSoon();
    }

    void CapturePendingHealthRestore(SaveLoadDataManager save, SaveLoadDataManager.PlayerRuntime kept, bool isInRun)
    {
        // Only a run that can be continued comes back from a file, and then waits for its board. Any other one owes
        // nothing, unless the maximum had been lowered.
        bool isOwed = isInRun && kept.hp >= 1 && (save.Checkpoints.CanRunBeContinued || kept.bingoClampedHp >= 1);
        _owedByBoard = isOwed ? (kept.hp, kept.bingoClampedHp) : null;
    }

    void RestoreVitals(SaveLoadDataManager.PlayerRuntime kept, bool isInRun)
    {
        if (isInRun && kept.hp > 0)
        {
            HealthSystem.SetCurrentHealth(kept.hp, kept.shield, kept.bingoClampedHp);
            kept.bingoClampedHp = HealthSystem.BingoClampedHp;
            CurrentEnergy = kept.energy;
            return;
        }
        HealthSystem.SetCurrentHealth(MathF.Ceiling(MaxHp), HealthSystem.CurrentShield + Math.Max(kept.shield, 0), 0);
        CurrentEnergy = FullEnergy;
        kept.hp = HealthSystem.CurrentHp;
        kept.shield = HealthSystem.CurrentShield;
        kept.energy = CurrentEnergy;
        kept.bingoClampedHp = 0;
        SaveSoon();
    }

    /// <summary>
    /// Restores whether the hero has used up its way back. True if it lay dead when the game was closed.
    /// </summary>
    bool RestoreMarks(SaveLoadDataManager.PlayerRuntime kept)
    {
        _isReviveUsed = kept.isReviveUsed;
        ResurrectionAvailable = !_isReviveUsed;
        return kept.isDefeated;
    }

    /// <summary>
    /// Saves at once whether the hero lies dead, and whether it has used up its way back. Health 0 alone could also be
    /// a run that has only begun.
    /// </summary>
    void MarkRun(bool isDefeated, bool isReviveUsed)
    {
        _isReviveUsed = isReviveUsed;
        if (_runtimeRef is not { } kept)
            return;
        kept.isDefeated = isDefeated;
        kept.isReviveUsed = isReviveUsed;
        // The question whether the hero comes back pauses the game, and with it every save that isn't immediate.
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: true);
    }

    void UpdateRuntimeHealth(int newHp, int prevHp, int maxHp)
    {
        SaveLoadDataManager.PlayerRuntime kept = _runtimeRef!; // Without one, health and shield aren't listened to.
        kept.hp = HpToKeep;
        kept.bingoClampedHp = HealthSystem.BingoClampedHp;
        SaveSoon();
    }

    /// <summary>Notes the shield for the save, without what equipment and karma give anew at each load.</summary>
    void UpdateRuntimeShield(int newShield)
    {
        _runtimeRef!.shield = Math.Max(
            0,
            newShield
                - EquipmentManager.Instance.GetEquipmentShieldContributionForSave()
                - KarmaManager.Instance.GetKarmaShieldContributionForSave()
        );
        SaveSoon();
    }

    static void SaveSoon() =>
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.AutoRuntimeIfInRun, immediate: false);
}
