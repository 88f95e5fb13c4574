/// <summary>
/// One opening of the refining screen, for one stone: what a roll costs, how it is paid, and how its lines are taken.
/// Code that waits for the server remembers its visit, and changes nothing once that visit is over. Methods that ask
/// the server return null when all went well, and otherwise a message for the player.
/// </summary>
sealed class RefiningVisit(StoneInstance stone)
{
    const string NothingToRoll = "리롤할 슬롯이 없습니다.",
        TooManyLocks = "현재 잠금 수로는 세공할 수 없습니다.",
        NotRolled = "세공에 실패했습니다.",
        NotPaid = "세공 비용 차감에 실패했습니다.",
        NotTaken = "세공 확정에 실패했습니다.";

    bool _isOver;

    public RollJournal Journal { get; } = new(stone.InstanceID);

    /// <summary>Set again whenever a list from the server has made all stones anew.</summary>
    public StoneInstance Stone { get; set; } = stone;
    public bool IsCurrent => !_isOver;

    /// <summary>The server is being asked.</summary>
    public bool IsBusy { get; private set; }

    /// <summary>The shards that will be left, shown while a roll is being paid.</summary>
    public int? ShardsLeft { get; private set; }

    public static int Owned => ItemManager.Instance.GetItemCount(ItemIDType.StoneShard);
    static StoneManager Stones => StoneManager.Instance;

    public void End() => _isOver = true;

    /// <summary>The price of a roll; below 1 where so many locks aren't allowed.</summary>
    public int CostOf(bool[] locks) =>
        StoneRerollCostTable.GetCost(Stone.CurrentRarity, locks.Count(static isLocked => isLocked));

    /// <summary>Why the stone can't be refined now; null when it can.</summary>
    public string? ProblemOf(bool[] locks)
    {
        if (locks.Take(Stone.SubOptions.Count).All(static isLocked => isLocked))
            return NothingToRoll;
        int cost = CostOf(locks);
        return cost < 1 ? TooManyLocks : new Price(ItemIDType.StoneShard, cost).Shortage;
    }

    /// <summary>Rolls new options in place of those that aren't locked, and pays for them.</summary>
    /// <param name="onRolled">The options are known, and the server is about to be asked.</param>
    public async Task<string?> Refine(bool[] locks, Action onRolled)
    {
        // Until the journal is read, the button can be pressed whatever is wrong.
        if (ProblemOf(locks) is { } problem)
            return problem;
        if (!Stones.TryBuildRerollPreview(Stone, locks, out List<StoneSubOption>? rolled))
            return NotRolled;
        var roll = new PendingReroll
        {
            instanceId = Stone.InstanceID,
            chargeKey = Guid.NewGuid().ToString("N"),
            applyKey = Guid.NewGuid().ToString("N"),
            options = rolled,
            locks = [.. locks],
            rerollCountBefore = Stone.RerollCount,
            rarityBefore = Stone.CurrentRarity,
        };
        if (!Journal.TryKeep(roll))
            return SystemMessages.Unreachable;
        ShardsLeft = Owned - CostOf(locks);
        return await Ask(onRolled, () =>
            Pay(NotPaid, Stones.RerollChargeAsync(roll.instanceId, roll.CountLocks(), roll.chargeKey, () => IsCurrent))
        );
    }

    /// <summary>Asks the server again what became of a payment, with the same key.</summary>
    public Task<string?> Recover(PendingReroll roll, Action onAsk) =>
        Ask(onAsk, () =>
            Pay(
                SystemMessages.Unreachable,
                Stones.RecoverRerollChargeAsync(
                    roll.instanceId,
                    roll.CountLocks(),
                    roll.chargeKey,
                    roll.rerollCountBefore,
                    roll.rarityBefore,
                    () => IsCurrent
                )
            )
        );

    /// <summary>Puts the rolled options on the stone. If the server refuses, the player may choose again.</summary>
    /// <param name="onTaken">The stone has them, and the server is about to be asked.</param>
    public async Task<string?> Take(PendingReroll roll, Action onTaken)
    {
        if (!Journal.TryMoveTo(RerollPhase.Taking))
            return SystemMessages.Unreachable;
        if (Stones.TryReplaceSubOptionsOptimistic(roll.instanceId, roll.options, out List<StoneSubOption>? previous))
            return await Ask(onTaken, () => Settle(roll, previous));
        // The server wasn't asked yet, so the player may still choose.
        Journal.TryMoveTo(RerollPhase.Paid);
        return NotTaken;
    }

    async Task<string?> Ask(Action onAsk, Func<Task<string?>> question)
    {
        IsBusy = true;
        try
        {
            onAsk();
            return await question();
        }
        finally
        {
            (IsBusy, ShardsLeft) = (false, null);
        }
    }

    async Task<string?> Pay(string problem, Task<int> payment)
    {
        int paid = await payment;
        if (!IsCurrent)
            return null;
        if (paid >= 0)
            return Journal.TryMoveTo(RerollPhase.Paid) ? null : SystemMessages.Unreachable;
        // A roll that was refused for good is forgotten. Without an answer it stays, and the next press takes it up
        // again.
        if (paid == StoneRerolls.Refused)
            Journal.TryKeep(null);
        return problem;
    }

    async Task<string?> Settle(PendingReroll roll, List<StoneSubOption>? previous)
    {
        bool isRefused = false;
        bool isTaken = await Stones.RerollApplyAsync(
            roll.instanceId,
            roll.locks,
            roll.options,
            previous,
            roll.applyKey,
            _ => isRefused = true,
            () => IsCurrent
        );
        if (!IsCurrent)
            return null;
        if (isRefused && !isTaken)
            Journal.TryMoveTo(RerollPhase.Paid);
        return isTaken && Journal.TryKeep(null) ? null : SystemMessages.Unreachable;
    }
}
