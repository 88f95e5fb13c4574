using System.Diagnostics.CodeAnalysis;
using Engine;
using OutGame.Backend;

/// <summary>
/// Rolls a stone's options anew. The roll happens here and is paid at the server; then the player takes the new options
/// or keeps the old ones. The screen keeps the keys of its requests until all is settled, so that nothing is paid
/// twice.
/// </summary>
/// <remarks>
/// While the server is asked, the player may close the screen or open it for another stone. So the methods that wait
/// take an isCurrent, and ask it again after each wait: once it is false, an answer changes nothing here any more.
/// </remarks>
public sealed class StoneRerolls(OwnedStones stones, StoneLine line)
{
    /// <summary>The server hasn't answered, or the answer isn't wanted any more.</summary>
    public const int Failed = -1;
    public const int Refused = -2;

    const float RelativeTolerance = 0.000001f,
        AbsoluteTolerance = 8 * float.Epsilon;

    /// <summary>Changes nothing yet. False when the tables have nothing to roll.</summary>
    /// <param name="locked">Options that stay.</param>
    public bool TryPreview(
        StoneInstance stone,
        IReadOnlyList<bool>? locked,
        [NotNullWhen(true)] out List<StoneSubOption>? preview
    )
    {
        preview = null;
        List<StoneSubOption> rolled = [];
        for (int slot = 0; slot < stone.SubOptions.Count; slot++)
            if (IsLocked(locked, slot))
                rolled.Add(stone.SubOptions[slot]);
            else if (TryRoll(stone.CurrentRarity, out StoneSubOption option))
                rolled.Add(option);
            else
                return false;
        preview = rolled;
        return true;
    }

    public static bool TryRoll(ItemRarity rarity, out StoneSubOption option)
    {
        option = default;
        if (StoneManager.Instance.Settings is { SubOptionPool: { } pool } tables)
            return pool.TryRollSingleSubOption(rarity, tables, out option, Game.Of<IChance>());
        Log.Warning("[StoneManager] TryRollSingleSubOptionForStone: StoneSettings/SubOptionPool missing.");
        return false;
    }

    public bool RollAll(StoneInstance stone)
    {
        if (StoneManager.Instance.Settings is not { SubOptionPool: { } pool } tables)
            return false;
        stone.ReplaceSubOptions(
            pool.RollSubOptions(stone.MaxSubOptionCount, stone.CurrentRarity, tables, Game.Of<IChance>())
        );
        stones.Keep();
        stones.Tell(stone);
        return true;
    }

    public bool RollOne(StoneInstance stone, int slot)
    {
        if (!TryRoll(stone.CurrentRarity, out StoneSubOption option) || !stone.ReplaceSubOptionAt(slot, option))
            return false;
        stones.Keep();
        stones.Tell(stone);
        return true;
    }

    /// <returns>What was paid, <see cref="Failed"/> or <see cref="Refused"/>.</returns>
    public async Task<int> Charge(string id, int lockedCount, string? key, Func<bool>? isCurrent)
    {
        if (string.IsNullOrEmpty(id) || !await line.Finish() || !IsWanted(isCurrent))
            return Failed;
        await PurseCalls.TellEarned(StoneLine.Shard);
        return await line.InTurn(async () =>
        {
            if (!IsWanted(isCurrent))
                return Failed;
            StoneService.StoneRerollChargeResult? charged = await StoneService.RerollChargeAsync(id, lockedCount, key);
            // Nothing is lost: the next try asks with the same key, so it gets the new state and doesn't pay again.
            if (charged is null || !IsWanted(isCurrent))
                return Failed;
            stones.Replace(charged.Items, isSaved: true, marksNew: false);
            await StoneLine.KeepShards(charged.Asked, charged.StoneShardFinalCount);
            return charged.Rejected ? Refused : charged.CostCharged;
        });
    }

    /// <summary>
    /// Settles a payment whose answer was lost. The server counts the payments of each stone, so its count tells
    /// whether this one has arrived.
    /// </summary>
    /// <returns>Like <see cref="Charge"/>; 0 when the roll had already been paid.</returns>
    public async Task<int> RecoverCharge(
        string id,
        int lockedCount,
        string key,
        int countBefore,
        ItemRarity rarityBefore,
        Func<bool>? isCurrent
    )
    {
        bool isUnpaid = false;
        int outcome = await line.InTurn(async () =>
        {
            if (!IsWanted(isCurrent))
                return Failed;
            List<StoneSaveData>? told = await StoneService.GetStateAsync();
            if (told is null || !IsWanted(isCurrent))
                return Failed;
            StoneSaveData? stone = told.Find(stone => stone.instanceId == id && stone.rarity == (int)rarityBefore);
            isUnpaid = stone?.rerollCount == countBefore;
            if (isUnpaid)
                return Failed;
            stones.Replace(told, isSaved: true, marksNew: false);
            await StoneLine.CountShards();
            if (!IsWanted(isCurrent))
                return Failed;
            return stone?.rerollCount > countBefore ? 0 : Refused;
        });
        // Only after this turn, since paying waits for a turn of its own.
        return isUnpaid ? await Charge(id, lockedCount, key, isCurrent) : outcome;
    }

    /// <summary>The stone has the new options at once, before the server has heard of them.</summary>
    public bool TryTake(string id, IReadOnlyList<StoneSubOption> next, out List<StoneSubOption>? previous)
    {
        previous = null;
        if (next.Count == 0 || stones.Find(id) is not { } stone)
            return false;
        previous = [.. stone.SubOptions];
        StoneSubOption[] options = [.. next];
        stones.Unconfirmed.Make(() => stones.Find(id)?.ReplaceSubOptions(options), NameOf(id));
        stones.Tell(stone);
        return true;
    }

    /// <returns>Whether the server has the new options too.</returns>
    public async Task<bool> Apply(
        string id,
        IReadOnlyList<bool>? locked,
        IReadOnlyList<StoneSubOption> next,
        List<StoneSubOption>? previous,
        string key,
        Action<string>? onRejected,
        Func<bool>? isCurrent
    )
    {
        if (string.IsNullOrEmpty(id) || next.Count == 0)
            return false;
        bool isReady = await line.Finish();
        if (!IsWanted(isCurrent))
            return false;
        if (!isReady)
        {
            Restore(id, previous);
            return false;
        }
        return await line.InTurn(async () =>
        {
            if (!IsWanted(isCurrent))
                return false;
            bool[] mask = [.. next.Select((_, slot) => IsLocked(locked, slot))];
            List<StoneSaveData>? told = await StoneService.RerollApplyAsync(
                id,
                mask,
                [.. next.Select(StoneEntries.ToServer)],
                key,
                onRejected
            );
            if (!IsWanted(isCurrent))
                return false;
            if (told is not null)
            {
                stones.Unconfirmed.Forget(NameOf(id));
                stones.Replace(told, isSaved: true, marksNew: false);
                return true;
            }
            // The server may have taken the options all the same, if only its answer was lost.
            if (await line.Read(() => stones.Unconfirmed.Forget(NameOf(id)), isCurrent) is not null)
                return stones.Find(id) is { } stone && AreSame(stone.SubOptions, next);
            if (IsWanted(isCurrent))
                Restore(id, previous);
            return false;
        });
    }

    /// <summary>Values may differ a little, since they were sent as text.</summary>
    public static bool AreSame(IReadOnlyList<StoneSubOption> some, IReadOnlyList<StoneSubOption> others)
    {
        if (some.Count != others.Count)
            return false;
        for (int i = 0; i < some.Count; i++)
        {
            (StoneSubOption one, StoneSubOption other) = (some[i], others[i]);
            if (
                (one.optionKey, one.statType, one.modifierType, one.optionRarity)
                != (other.optionKey, other.statType, other.modifierType, other.optionRarity)
            )
                return false;
            if (!IsClose(one.value, other.value))
                return false;
        }
        return true;
    }

    static string NameOf(string id) => "roll " + id;

    static bool IsLocked(IReadOnlyList<bool>? locked, int slot) => slot < locked?.Count && locked[slot];

    static bool IsClose(float one, float other) =>
        MathF.Abs(one - other)
        < Math.Max(RelativeTolerance * Math.Max(MathF.Abs(one), MathF.Abs(other)), AbsoluteTolerance);

    static bool IsWanted(Func<bool>? isCurrent) => isCurrent?.Invoke() != false;

    void Restore(string id, List<StoneSubOption>? previous)
    {
        stones.Unconfirmed.Forget(NameOf(id));
        if (previous is null || stones.Find(id) is not { } stone)
            return;
        stone.ReplaceSubOptions(previous);
        stones.Tell(stone);
    }
}
