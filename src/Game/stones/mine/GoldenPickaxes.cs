using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>The pickaxes of the hidden mine. Spent ones are gone at once; only the server gives new ones.</summary>
sealed class GoldenPickaxes
{
    /// <summary>When the time to the next one was told.</summary>
    long _toldAtTicks = NowTicks;

    public event Action<int>? Changed;

    public int Count => Own.hiddenMineGoldenPickaxe;

    /// <summary>Runs down from what the server said.</summary>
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

    /// <summary>The server hasn't heard of all blows yet.</summary>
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
        // The next one begins to come with the first that is missing.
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

    /// <summary>The server's lower number always counts. A higher one may not know yet what was spent here.</summary>
    /// <returns>False when the server's number has to wait.</returns>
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
