using System.Collections;
using Engine;

/// <summary>
/// Runs a merge. The hammer falls while the server merges the pieces. The new piece is shown after the stroke, and can
/// be put away once the server has confirmed it. The row stays as it is until then.
/// </summary>
sealed class MergeWork(MergeUI screen, MergeRow row)
{
    int? _powerBefore;

    /// <summary>
    /// False once the screen was closed during the merge. It may be open again by the end, but with another row.
    /// </summary>
    bool _isWatched;

    public bool IsRunning { get; private set; }

    static EquipmentManager Equipment => EquipmentManager.Instance;
    static PopupCanvasManager Hub => PopupCanvasManager.Instance;

    public void Begin()
    {
        // The row may have changed while the player was asked.
        if (screen.IsActive && row.IsComplete && row.Base is { } main && row.TryPredict(out EquipmentInstance? result))
            Merge(main, result).Watch("merging equipment");
    }

    /// <summary>Shows how much stronger the hero is, if he wears the piece.</summary>
    public void TellPower()
    {
        if (_powerBefore is { } before)
            PowerUpIndicatorController.TryNotifyCombatIncreaseFromSnapshot(before);
        _powerBefore = null;
    }

    /// <summary>Called when the screen closes.</summary>
    public void Leave() => _isWatched = false;

    async Task Merge(EquipmentInstance main, EquipmentInstance result)
    {
        _powerBefore = CombatPowerSnapshots.TryRoundActiveCombatPower(out int power) ? power : null;
        IsRunning = _isWatched = true;
        Hub.messages.ForgetRefusal();
        screen.ShowBegun();
        var struck = new TaskCompletionSource();
        Routine stroke = screen.Run(Co_Strike(main, result, struck));
        bool isDone = false;
        try
        {
            isDone = await Equipment.MergeEquipmentAsync(
                [main.InstanceID, .. row.Materials.Select(static piece => piece.InstanceID)],
                result.Data.itemID,
                result.CurrentRarity,
                main.InstanceID
            );
            if (isDone)
                await struck.Task;
        }
        finally
        {
            IsRunning = false;
        }
        if (!screen.IsActive)
            return;
        if (!_isWatched)
        {
            screen.FollowInventory();
            return;
        }
        if (!isDone)
            stroke.Stop();
        screen.ShowDone(isDone);
    }

    /// <param name="struck">Completed when the hammer has fallen, or the stroke was stopped.</param>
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
}
