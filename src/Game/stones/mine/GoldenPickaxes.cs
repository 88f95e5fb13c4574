using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The pickaxes of the hidden mine. They are spent here at once, but only the server gives new ones.</summary>
sealed class GoldenPickaxes
{
    /// <summary>
    /// When the server has told how long the next one takes. Until it does, the time in the save begins anew.
    /// </summary>
    long _toldAtTicks = NowTicks;

    public event Action<int>? Changed;

    public int Count => Own.hiddenMineGoldenPickaxe;

    /// <summary>Counts down from the time that the server has told.</summary>
    public float SecondsToNext
    {
        get
        {
            if (Count >= MineRules.MostPickaxes)
                return 0;
            float whole =
                Own.hiddenMinePickaxeRegenTimer > 0 ? Own.hiddenMinePickaxeRegenTimer : MineRules.SecondsForPickaxe;
            return (float)Math.Max(0, whole - (NowTicks - _toldAtTicks) / (double)TimeSpan.TicksPerSecond);
        }
    }

    /// <summary>Whether the server hasn't heard yet of some pickaxe that was spent.</summary>
    public static bool HasUntold =>
        DurableOutboundQueue.HasPending(AuthRuntimeContext.Uid, QueueItemType.StoneHiddenMineSpendPickaxe);

    static LocalData Own => SaveLoadDataManager.Instance.Local;
    static long NowTicks => DateTimeOffset.FromUnixTimeMilliseconds(DailyResetPolicy.NowUtcMs).UtcTicks;

    public bool TrySpend(int amount, string key)
    {
        if (amount < 1)
            return true;
        int before = Count;
        if (before < amount)
            return false;
        Own.hiddenMineGoldenPickaxe = before - amount;
        // Pickaxes only grow back while some are missing, so the time for the next one begins now.
        if (before >= MineRules.MostPickaxes)
            SetTime(Count >= MineRules.MostPickaxes ? 0 : MineRules.SecondsForPickaxe, NowTicks);
        if (AuthRuntimeContext.Uid.Length > 0)
        {
            DurableOutboundQueue.Leave(
                QueueItemType.StoneHiddenMineSpendPickaxe,
                key,
                new DurableOutboundQueue.StoneHiddenMineSpendPickaxePayload { amount = amount }
            );
            SaveLoadDataManager.Instance.SaveCheckpoint(SaveMode.MetaOnly, immediate: false);
        }
        Changed.Tell(Count, "mine");
        return true;
    }

    /// <summary>
    /// Takes over the server's number. Only a higher one has to wait while the server hasn't heard of all that was
    /// spent.
    /// </summary>
    /// <returns>False when the number has to wait.</returns>
    public bool Take(HiddenMineStateResponse told, bool isForced)
    {
        int before = Count,
            count = Math.Max(0, told.goldenPickaxe);
        bool counts = isForced || count <= before || !HasUntold;
        if (counts)
            Own.hiddenMineGoldenPickaxe = count;
        SetTime(
            Math.Max(0, told.goldenPickaxeRegenTimer),
            told.lastSaveTimeTicks > 0 ? told.lastSaveTimeTicks : NowTicks
        );
        if (Count != before)
            Changed.Tell(Count, "mine");
        return counts;
    }

    void SetTime(float seconds, long savedTicks)
    {
        Own.hiddenMinePickaxeRegenTimer = seconds;
        Own.hiddenMinePickaxeLastTicks = savedTicks;
        _toldAtTicks = NowTicks;
    }
}
