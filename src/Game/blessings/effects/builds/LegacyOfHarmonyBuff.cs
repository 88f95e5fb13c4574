/// <summary>
/// Raises life and attack while the four stones are all on the board. Begin subscribes Look to
/// board updates and runs it once on the present board, so stones already lying there count too.
/// Look writes the stats only when the set becomes whole or breaks.
/// </summary>
public sealed class LegacyOfHarmonyBuff : GatheringBuff
{
    /// <summary>The bonus to life and attack, as a fraction.</summary>
    public required float bonus;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveLegacyOfHarmonyEffect(player, instance, this);
}

/// <summary>With all four resonance stones on the board the hero has more life and attack.</summary>
public sealed class ActiveLegacyOfHarmonyEffect(Player player, BlessInstance instance, LegacyOfHarmonyBuff buff)
    : GatheringEffect<LegacyOfHarmonyBuff>(player, instance, buff)
{
    static readonly IReadOnlyList<ItemIDType> _stones =
    [
        ItemIDType.ResonanceStoneTime,
        ItemIDType.ResonanceStoneChance,
        ItemIDType.ResonanceStoneScale,
        ItemIDType.ResonanceStonePower,
    ];

    bool _isActive;

    protected override void Begin()
    {
        EventManager events = EventManager.Instance;
        Listen(() => events.OnBoardUpdated += Look, () => events.OnBoardUpdated -= Look);
        Look(BingoManager.Instance.GetCurrentBoardState());
    }

    protected override void RecalculateStats() { }

    void Look(BlessInstance?[,] board)
    {
        // Empty cells are null and match nothing. Each stone is looked for by itself, so a second
        // copy of one doesn't replace a missing one.
        bool isWhole = _stones.All(stone =>
            board.Cast<BlessInstance?>().Any(blessing => blessing?.BaseData.itemID == (int)stone)
        );
        // As _isActive starts false, a first look at an incomplete board ends here without telling
        // of a loss.
        if (HasEnded || isWhole == _isActive)
            return;
        _isActive = isWhole;
        SetStat(StatType.Hp, ModifierType.Percent, isWhole ? Buff.bonus : 0);
        SetStat(StatType.Attack, ModifierType.Percent, isWhole ? Buff.bonus : 0);
        if (isWhole)
            TellGain(_stones.Count);
        else
            TellLoss();
    }
}
