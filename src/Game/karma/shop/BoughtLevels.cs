/*
 * Sells levels of stats, keeps their number in the inventory of the active run and turns them into
 * modifiers of the hero. Reads go through Of, which gives 0 outside normal mode, so values, costs
 * and modifiers all follow that one check. LevelIn leads from a stat to its field in the save,
 * which TryBuy raises and Clear resets. ApplyTo builds the modifiers from the saved levels and has
 * to run again before a changed level shows in the stats.
 */
using Engine;

/// <summary>
/// Levels of stats that were bought for the next run. They lie in the save until the hero comes home from it. They work
/// in normal runs only; other modes neither use them nor use them up.
/// </summary>
public sealed class BoughtLevels(KarmaManager karma)
{
    /// <summary>
    /// CurseCount and Shield have no row, so ApplyTo adds no modifier for them. A new stat that
    /// should raise an attribute needs a row here as well as a case in LevelIn.
    /// </summary>
    static readonly IReadOnlyList<(KarmaShopStatType Bought, StatType Raised, ModifierType Type)> _effects =
    [
        (KarmaShopStatType.Hp, StatType.Hp, ModifierType.Percent),
        (KarmaShopStatType.Attack, StatType.Attack, ModifierType.Percent),
        (KarmaShopStatType.Defence, StatType.DefenceRate, ModifierType.Const),
        (KarmaShopStatType.CriticalRate, StatType.CriticalRate, ModifierType.Const),
        (KarmaShopStatType.CriticalDamage, StatType.CriticalDamage, ModifierType.Const),
        (KarmaShopStatType.MoveSpeed, StatType.MoveSpeed, ModifierType.Percent),
        (KarmaShopStatType.AttackSpeed, StatType.AttackSpeed, ModifierType.Percent),
        (KarmaShopStatType.Cooldown, StatType.Cooldown, ModifierType.Percent),
        (KarmaShopStatType.Range, StatType.Range, ModifierType.Percent),
        (KarmaShopStatType.ChargeTime, StatType.ChargeTime, ModifierType.Percent),
        (KarmaShopStatType.DamageReductionRate, StatType.DamageReductionRate, ModifierType.Const),
    ];

    /// <summary>Marks the modifiers that come from bought levels.</summary>
    static readonly object _source = new();

    /// <summary>Whether bought levels work in the mode that is played now.</summary>
    public static bool AreFelt => SaveLoadDataManager.Instance.CurrentGameMode == GameModeType.Normal;

    /// <summary>
    /// None is sorted out first because LevelIn throws for it. A negative number in the save reads
    /// as 0.
    /// </summary>
    public int Of(KarmaShopStatType stat) =>
        AreFelt && stat != KarmaShopStatType.None
            ? Math.Max(0, LevelIn(SaveLoadDataManager.Instance.ActiveRun.inventory, stat))
            : 0;

    /// <summary>
    /// Level 0 never reaches ValueAt, and a stat that isn't sold is worth 0 whatever level the save
    /// holds.
    /// </summary>
    public float ValueOf(KarmaShopStatType stat) =>
        Of(stat) is >= 1 and var level && karma.SoldStat(stat) is { } sold ? sold.ValueAt(level) : 0;

    /// <summary>
    /// How many points of health or attack the hero gains by so much more of it. Null for all that players read in
    /// percent.
    /// </summary>
    public static int? PointsOf(KarmaShopStatType bought, float value)
    {
        StatType? counted = bought switch
        {
            KarmaShopStatType.Hp => StatType.Hp,
            KarmaShopStatType.Attack => StatType.Attack,
            _ => null,
        };
        // Also null while there is no active hero to reckon with. The cast drops a fraction
        // instead of rounding it.
        return counted is { } stat && GameManager.Instance.ActivePlayer is { } hero
            ? (int)hero.AttributeSystem.GainFromMeta(stat, value)
            : null;
    }

    /// <summary>
    /// False for a stat that isn't sold, so false alone doesn't mean that another level can be
    /// bought.
    /// </summary>
    public bool IsHighest(KarmaShopStatType stat) => karma.SoldStat(stat) is { } sold && Of(stat) >= sold.MostLevels;

    /// <summary>
    /// The list is indexed by the level already owned: at level 2 the next one costs levelCosts[2],
    /// the third entry. 0 stands for a gift as well as for having no next level, so TryBuy asks
    /// IsHighest itself.
    /// </summary>
    public int CostOfNext(KarmaShopStatType stat) =>
        !IsGift(stat) && karma.SoldStat(stat) is { } sold && !IsHighest(stat) && Of(stat) < sold.levelCosts.Count
            ? sold.levelCosts[Of(stat)]
            : 0;

    public bool TryBuy(KarmaShopStatType stat)
    {
        if (!AreFelt || karma.SoldStat(stat) is not { } sold || IsHighest(stat))
            return false;
        SaveLoadDataManager save = SaveLoadDataManager.Instance;
        // Worked out before the purchase, since ValueAfter is given the level owned so far and
        // Record raises that level. For other stats it is 0, which leaves the pending removals as
        // they are.
        float lifted = stat == KarmaShopStatType.CurseCount ? sold.ValueAfter(Of(stat)) : 0;
        if (!karma.Trade.TryBuy(CostOfNext(stat), Record, karma.FeelPurchases))
            return false;
        // Only until the death tutorial is done does a purchase go on to the account as well.
        if (save.IsDeathTutorialDone)
            return true;
        // Of is read anew here, so the account is owed the level including the one just bought.
        // The purchase counts as made whatever comes of telling it.
        karma.Account.Owe(stat, Of(stat));
        karma.Account.TellLevels().Watch("telling the first level");
        return true;

        bool Record()
        {
            // LevelIn returns a reference, so this raises the field in the save itself and not a
            // copy.
            LevelIn(save.ActiveRun.inventory, stat)++;
            // Counted here, once for each level, so that loading the game doesn't lift curses again.
            save.ActiveRun.inventory.karmaShopPendingCurseRemovals += (int)MathF.Round(lifted);
            return true;
        }
    }

    /// <summary>Replaces what the levels have added to the stats before.</summary>
    public void ApplyTo(AttributeSystem stats)
    {
        // Taking the old modifiers off first lets this run any number of times without adding the
        // levels up. In other modes ValueOf gives 0, so the hero is left with none of them.
        stats.RemoveAllModifiersFromSource(_source);
        foreach ((KarmaShopStatType bought, StatType raised, ModifierType type) in _effects)
            if (ValueOf(bought) is not 0 and var value)
                stats.AddModifier(raised, new(value, type, _source, StatModifierLayer.Meta));
        stats.SetDirty();
    }

    /// <summary>
    /// Works in any mode, because it goes to LevelIn directly and not through Of. Curse removals
    /// that are still pending stay.
    /// </summary>
    public static void Clear(RunInventory bought)
    {
        foreach (KarmaShopStatType stat in Enum.GetValues<KarmaShopStatType>())
            if (stat != KarmaShopStatType.None)
                LevelIn(bought, stat) = 0;
    }

    /// <summary>
    /// Health is the only stat that can be free, and only while KarmaCounter says so.
    /// </summary>
    static bool IsGift(KarmaShopStatType stat) => stat == KarmaShopStatType.Hp && KarmaCounter.IsGift;

    /// <summary>
    /// Gives the field itself, for reading and writing, without asking for the mode. Clear walks
    /// through the whole enum, so a new stat without a case here would make it throw after some
    /// levels are already reset.
    /// </summary>
    static ref int LevelIn(RunInventory bought, KarmaShopStatType stat)
    {
        switch (stat)
        {
            case KarmaShopStatType.Hp:
                return ref bought.karmaShopPermHp;
            case KarmaShopStatType.Attack:
                return ref bought.karmaShopPermAttack;
            case KarmaShopStatType.Defence:
                return ref bought.karmaShopPermDefence;
            case KarmaShopStatType.CriticalRate:
                return ref bought.karmaShopPermCritRate;
            case KarmaShopStatType.CriticalDamage:
                return ref bought.karmaShopPermCritDamage;
            case KarmaShopStatType.MoveSpeed:
                return ref bought.karmaShopPermMoveSpeed;
            case KarmaShopStatType.AttackSpeed:
                return ref bought.karmaShopPermAttackSpeed;
            case KarmaShopStatType.Cooldown:
                return ref bought.karmaShopPermCooldown;
            case KarmaShopStatType.Range:
                return ref bought.karmaShopPermRange;
            case KarmaShopStatType.ChargeTime:
                return ref bought.karmaShopPermChargeTime;
            case KarmaShopStatType.DamageReductionRate:
                return ref bought.karmaShopPermDamageReductionRate;
            case KarmaShopStatType.CurseCount:
                return ref bought.karmaShopPermCurseCount;
            case KarmaShopStatType.Shield:
                return ref bought.karmaShopPermShield;
            default:
                throw new ArgumentOutOfRangeException(nameof(stat), stat, "Nobody sells it.");
        }
    }
}
