using System.Collections;
using Engine;

/// <summary>
/// One merge: the hammer falls while the server does it, and the new piece is seen when both are done. The row stays as
/// it is until then.
/// </summary>
sealed class MergeWork(MergeUI screen, MergeRow row)
{
    const string Failed = "equip_merge_failed";

    int? _powerBefore;

    public bool IsRunning { get; private set; }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void Begin()
    {
        // The row may have changed while he thought about it.
        if (
            !IsRunning
            && screen.IsActive
            && row.IsComplete
            && row.Base is { } main
            && row.TryPredict(out EquipmentInstance? result)
        )
            Merge(main, result).Watch("merging equipment");
    }

    /// <summary>It may have been a piece that he wears.</summary>
    public void TellPower()
    {
        if (_powerBefore is { } before)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(before);
        _powerBefore = null;
    }

    async Task Merge(EquipmentInstance main, EquipmentInstance result)
    {
        _powerBefore = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power) ? power : null;
        IsRunning = true;
        Hub.messages.ForgetRefusal();
        screen.ShowBegun();
        var struck = new TaskCompletionSource();
        Routine stroke = screen.Run(Co_Strike(main, result, struck));
        bool isDone = false;
        try
        {
            isDone = await Equipment.MergeEquipmentAsync(
                row.Ids,
                result.Data.itemID,
                result.CurrentRarity,
                main.InstanceID
            );
            if (isDone)
                await struck.Task;
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error("[MergeUI] a merge has failed", problem);
            Hub.ShowSystemMessageType2(Failed, SystemMessages.UsualSeconds);
            ReadAgain().Watch("reading the equipment");
        }
        finally
        {
            IsRunning = false;
        }
        if (!screen.IsAlive || !screen.IsActive)
            return;
        if (!isDone)
            stroke.Stop();
        screen.ShowDone(isDone);
    }

    /// <param name="struck">Also when it was stopped.</param>
    IEnumerator Co_Strike(EquipmentInstance main, EquipmentInstance result, TaskCompletionSource struck)
    {
        try
        {
            yield return screen.anvil.Co_Strike();
            screen.resultPanel.Show(result, main);
        }
        finally
        {
            struck.TrySetResult();
        }
    }

    /// <summary>Nobody knows what the server has made of it.</summary>
    static async Task ReadAgain()
    {
        if (await EquipmentService.GetEquipmentAsync(forceRefresh: true) is { } told)
            Equipment.ApplyServerList(told);
    }
}
