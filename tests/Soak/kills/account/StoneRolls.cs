/// <summary>
/// Rolls the options of stones as the screen does it: the keys of a roll are on the disk before the server hears of
/// them, and stay there until it has answered.
/// </summary>
/// <param name="busy">Stones that must not be changed in another way meanwhile.</param>
sealed class StoneRolls(Random chance, HashSet<string> busy, Tally done)
{
    const string Journal = "soak-stone-roll";

    readonly Dictionary<string, PendingRoll> _paid = [];
    bool _isRolling;

    public IReadOnlyCollection<PendingRoll> Paid => _paid.Values;

    public void Forget() => _paid.Clear();

    /// <summary>Finishes the last roll in a new game, which knows only what is on the disk.</summary>
    public Task Resume(StoneManager stones)
    {
        _isRolling = false;
        return Recover(stones);
    }

    /// <param name="stone">The stone to roll; with null only an old roll is finished.</param>
    public async Task Roll(StoneManager stones, StoneInstance? stone)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (_isRolling || !ItemMutationJournal.TryRead(scope, Journal, out PendingRoll? waiting))
            return;
        _isRolling = true;
        try
        {
            if (waiting is not null)
                await Recover(stones);
            // Plain stones aren't rolled, because all of them may be broken up at any moment.
            else if (stone is { CurrentRarity: >= ItemRarity.Rare } && busy.Add(stone.InstanceID))
                await Begin(stones, scope, stone);
        }
        finally
        {
            _isRolling = false;
        }
    }

    async Task Begin(StoneManager stones, ItemMutationJournal.Scope scope, StoneInstance stone)
    {
        bool[] locked = stone.CopyOptionLocks();
        int lockedCount = locked.Count(static isLocked => isLocked);
        if (
            !StoneRerollCostTable.TryGetCost(stone.CurrentRarity, lockedCount, out int price)
            || !stones.TryBuildRerollPreview(stone, locked, out List<StoneSubOption>? rolled)
        )
        {
            busy.Remove(stone.InstanceID);
            return;
        }
        var roll = new PendingRoll
        {
            id = stone.InstanceID,
            chargeKey = Guid.NewGuid().ToString("N"),
            applyKey = Guid.NewGuid().ToString("N"),
            locked = locked,
            price = price,
            rarity = (int)stone.CurrentRarity,
            rolls = stone.RerollCount,
            options = rolled.ConvertAll(StoneSubOptionSave.FromRuntime),
        };
        if (ItemMutationJournal.TryWrite(scope, Journal, roll))
            await Finish(stones, scope, roll, await stones.RerollChargeAsync(roll.id, lockedCount, roll.chargeKey));
        else
            busy.Remove(stone.InstanceID);
    }

    async Task Recover(StoneManager stones)
    {
        ItemMutationJournal.Scope scope = ItemMutationJournal.Capture();
        if (!ItemMutationJournal.TryRead(scope, Journal, out PendingRoll? roll) || roll is null)
            return;
        await Finish(
            stones,
            scope,
            roll,
            roll.isPaid
                ? 0
                : await stones.RecoverRerollChargeAsync(
                    roll.id,
                    roll.locked.Count(static isLocked => isLocked),
                    roll.chargeKey,
                    roll.rolls,
                    (ItemRarity)roll.rarity
                )
        );
    }

    async Task Finish(StoneManager stones, ItemMutationJournal.Scope scope, PendingRoll roll, int result)
    {
        if (result == StoneRerolls.Failed)
            return;
        if (result >= 0)
        {
            _paid.TryAdd(roll.chargeKey, roll);
            roll.isPaid = true;
            if (!ItemMutationJournal.TryWrite(scope, Journal, roll))
                return;
        }
        List<StoneSubOption> rolled = roll.options.ConvertAll(static option => option.ToRuntime());
        if (
            result >= 0
            && chance.Next(4) > 0
            && stones.TryReplaceSubOptionsOptimistic(roll.id, rolled, out List<StoneSubOption>? before)
            && await stones.RerollApplyAsync(roll.id, roll.locked, rolled, before, roll.applyKey)
        )
            done.Add("taken");
        if (ItemMutationJournal.TryWrite<PendingRoll>(scope, Journal, null))
            busy.Remove(roll.id);
    }

    public sealed class PendingRoll
    {
        public string id = "",
            chargeKey = "",
            applyKey = "";
        public bool[] locked = [];
        public int price,
            rarity,
            rolls;
        public bool isPaid;
        public List<StoneSubOptionSave> options = [];
    }
}
