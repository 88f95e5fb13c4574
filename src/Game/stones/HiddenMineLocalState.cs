/// <summary>How far the player is in the hidden mine. It lives in the part of the save that stays on this device.</summary>
public static partial class HiddenMineLocalState
{
    /// <summary>From 1 on.</summary>
    public static int DisplayFloor => Math.Max(0, SaveLoadDataManager.Instance?.Local.hiddenMineFloorProgress ?? 0) + 1;

    public static void EnsureInitialized()
    {
        if (SaveLoadDataManager.Instance is { Local: { hiddenMineFloorProgress: < 0 } local }) local.hiddenMineFloorProgress = 0;
    }
}
