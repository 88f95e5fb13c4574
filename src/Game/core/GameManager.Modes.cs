/// <summary>Special modes: the way in, and all ways out.</summary>
public partial class GameManager
{
    public SpecialModeEntry ModeEntry => field ??= new(this);
    public ModeVictory Victory => field ??= new(this);
    public ModeDefeat Defeat => field ??= new(this);
    public ClassicRun Classic => field ??= new(this);
    public MineFloors Mine => field ??= new(this);

    /// <summary>Ask it before the player pays.</summary>
    /// <param name="failureMessage">What he reads otherwise.</param>
    public bool CanStartSpecialModeFromLobby(GameModeType mode, out string failureMessage) =>
        ModeEntry.CanStart(mode, out failureMessage);

    /// <summary>Once it is paid. False, and nothing has changed, when it can't begin now.</summary>
    /// <param name="selectedLevel">Below 1 for the highest that is open.</param>
    /// <param name="consumedKeyType">What was paid, for modes that the game pays by itself; empty for nothing.</param>
    public bool TryStartSpecialModeFromLobby(
        GameModeType mode,
        int rewardMultiplier,
        int selectedLevel,
        string? consumedKeyType,
        int consumedKeyAmount
    ) => ModeEntry.TryStart(mode, rewardMultiplier, selectedLevel, consumedKeyType, consumedKeyAmount);

    /// <summary>The player has laid the board of a raid that he is in. False when there is none.</summary>
    public bool TryApplyConfirmedBorderBlockadeRaidBlessBoard() => BorderBlockadeRaidLoadout.TryLayAgain(this);

    /// <summary>False when the mode isn't won by that.</summary>
    public bool TryHandleEventModeClear() => Victory.TryTake();

    public void HandleGoldenGhoulTimeoutFailure() => Defeat.RunOutOfTime();

    public void HandleBorderBlockadeTimeoutFailure() => Defeat.RunOutOfTime();

    public void RequestExitSpecialModeToCampImmediate() => Defeat.Leave();

    /// <summary>The floor of the hidden mine is done.</summary>
    public void RequestReloadHiddenMineFloor() => Mine.GoOn();

    /// <summary>Before a new run of the classic challenge.</summary>
    public void ClearClassicCheckpointEarnedDisplayForNewRun() => ClassicRun.Forget();
}
