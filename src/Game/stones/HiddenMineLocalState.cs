/// <summary>How far the player is in the hidden mine. It lives in the part of the save that stays on this device.</summary>
public static partial class HiddenMineLocalState
{
    /// <summary>From 1 on.</summary>
    public static int DisplayFloor => Math.Max(0, SaveLoadDataManager.Instance?.Local.hiddenMineFloorProgress ?? 0) + 1;

    // The mine isn't dug yet, so there is nothing that the server could settle.

    public static void ApplyServerState(HiddenMineStateResponse state, bool forcePickaxeMirror) { }
    public static void NotifyPickaxeSpendSettled(int amount) { }
    public static void NotifyFloorClearSettled(bool accepted) { }

    public static void EnsureInitialized()
    {
        if (SaveLoadDataManager.Instance is { Local: { hiddenMineFloorProgress: < 0 } local }) local.hiddenMineFloorProgress = 0;
    }
}
