using System.Globalization;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>How many floors of the hidden mine are done. A late answer of the server takes none of them back.</summary>
sealed class MineDepth
{
    string _uid = "";

    /// <summary>The deepest floor that the server has told of this account; null before it has told any.</summary>
    int? _deepest;

    public event Action? Changed;

    public int Floors => Own.hiddenMineFloorProgress;

    static LocalData Own => SaveLoadDataManager.Instance.Local;

    public void GoDown()
    {
        int done = Floors;
        Set(done + 1);
        if (AuthRuntimeContext.Uid.Length > 0)
            DurableOutboundQueue.Leave(
                QueueItemType.StoneHiddenMineClearFloor,
                string.Create(CultureInfo.InvariantCulture, $"hm:clear:f{done}"),
                new DurableOutboundQueue.StoneHiddenMineClearFloorPayload { expectedFloor = done }
            );
        PassService.InvalidateCachesForHiddenMineProgress();
        SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
    }

    public void Take(int told)
    {
        if (_uid != AuthRuntimeContext.Uid)
            (_uid, _deepest) = (AuthRuntimeContext.Uid, null);
        told = Math.Max(0, told);
        if (told < _deepest)
        {
            Log.Warning($"[HiddenMine] Ignored an old floor: server={told} highWater={_deepest} local={Floors}");
            return;
        }
        _deepest = told;
        if (told >= Floors || !DurableOutboundQueue.HasPending(_uid, QueueItemType.StoneHiddenMineClearFloor))
            Set(told);
    }

    /// <summary>Called when the server has refused a floor. Its next number counts then, even a lower one.</summary>
    public void Forget() => _deepest = null;

    void Set(int floors)
    {
        if (floors == Floors)
            return;
        Own.hiddenMineFloorProgress = floors;
        Changed.Tell("mine");
    }
}
