using Engine;

/// <summary>Follows the fight against the raid's boss: keeps its log, shows the damage, and takes its score.</summary>
static class RaidFight
{
    static BorderBlockadeService.PendingRunContext? Run =>
        StageManager.Instance.ActiveGameMode == GameModeType.BorderBlockade
            ? BorderBlockadeService.Instance.PendingRun
            : null;

    /// <summary>The clock of the fight runs from now on.</summary>
    public static void Begin()
    {
        if (Run is not { } run)
            return;
        BorderBlockadePartyRuntime.RefreshCorrosionGauge();
        run.combatRecorder.Begin(Game.Current.Clock.RealTime);
        // Both reach the disk in one step, so that a power cut loses neither the key nor the fight.
        Game.Own<UnfinishedRaid>().Note(run);
        RaidPayment.UseUp(run);
    }

    /// <summary>Call it in each step while the clock of the fight runs.</summary>
    public static void Tick(float delta)
    {
        if (!BorderBlockadePartyRuntime.IsActive || Run is not { } run)
            return;
        bool isSwitching = BorderBlockadePartyRuntime.IsSwitching;
        run.combatRecorder.Tick(
            delta,
            Clock.StepSeconds,
            GameManager.Instance.InGamePlayPauseCheck() && !isSwitching,
            isSwitching,
            BorderBlockadePartyRuntime.ActiveIndex
        );
        Game.Own<UnfinishedRaid>().Follow(run);
    }

    public static void HealthChanged(long current, long previous, long most)
    {
        if (Run is not { } run)
            return;
        long damage = most - current;
        run.Strike(most, damage);
        run.combatRecorder.RecordHpChange(previous, current, most, BorderBlockadePartyRuntime.ActiveIndex);
        PopupCanvasManager.Instance.SetBorderBlockadeRaidDamage(damage, most);
    }

    public static void BossFell(long most, float secondsLeft)
    {
        if (Run is null)
            return;
        BorderBlockadeService.Instance.TryCapturePendingRunScore(most, secondsLeft, out _);
        PopupCanvasManager.Instance.HideBorderBlockadeRaidRecord();
        FixedCanvasManager.Instance.HideBorderBlockadeCorrosionGauge();
    }
}
