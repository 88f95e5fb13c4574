/// <summary>
/// Adds a critical rate stack for each pickup, up to a fixed limit. Gold, keys and pickaxes report
/// only their new totals, so HearRises gives each a listener that remembers the last total;
/// consumables and fruit have events of their own. All of them end in Count, which applies the stat
/// and tells the gain.
/// </summary>
public sealed class HeavyBeltBuff : GatheringBuff
{
    public required int mostStacks;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveHeavyBeltEffect(player, instance, this);
}

/// <summary>Each thing that the hero picks up raises his critical rate, for the whole run.</summary>
public sealed class ActiveHeavyBeltEffect(Player player, BlessInstance instance, HeavyBeltBuff buff)
    : GatheringEffect<HeavyBeltBuff>(player, instance, buff)
{
    readonly StackCounter _collected = new(player, instance);
    float _critChancePerItem;

    protected override void Begin()
    {
        _collected.Restore(Buff.mostStacks);
        ItemManager bag = ItemManager.Instance;
        // Kept in variables, because each call makes a new delegate and unsubscribing needs the
        // very one that was added. The current totals are passed in so that what the hero already
        // owns doesn't count.
        Action<int> gold = HearRises(bag.Gold),
            keys = HearRises(bag.Keys),
            pickaxes = HearRises(bag.Pickaxes);
        Listen(() => bag.OnGoldChanged += gold, () => bag.OnGoldChanged -= gold);
        Listen(() => bag.OnKeysChanged += keys, () => bag.OnKeysChanged -= keys);
        Listen(() => bag.OnPickaxesChanged += pickaxes, () => bag.OnPickaxesChanged -= pickaxes);
        EventManager events = EventManager.Instance;
        Listen(() => events.OnConsumableItemAcquired += Eat, () => events.OnConsumableItemAcquired -= Eat);
        Listen(() => events.OnMercifulFruitAcquired += Pick, () => events.OnMercifulFruitAcquired -= Pick);
    }

    protected override void RecalculateStats()
    {
        _critChancePerItem = ValueOf(BlessTag.Power);
        Apply();
    }

    void Eat(ConsumableEffectType kind)
    {
        // Other kinds of consumables add nothing.
        if (
            kind
            is ConsumableEffectType.Heal
                or ConsumableEffectType.RestoreShield
                or ConsumableEffectType.IncreaseMaxHealth
        )
            Count();
    }

    void Pick(Player eater) => Count();

    /// <summary>
    /// Counts each rise of a number once: one coin is as good as a hundred, and spending counts nothing.
    /// </summary>
    Action<int> HearRises(int before)
    {
        int last = before;
        return now =>
        {
            bool hasRisen = now > last;
            // Updated on falls as well: going from 10 to 4 counts nothing, but from 4 to 5 is a
            // rise again.
            last = now;
            if (hasRisen)
                Count();
        };
    }

    void Count()
    {
        // At the limit, pickups change nothing and stay silent.
        if (!_collected.Gain(Buff.mostStacks))
            return;
        Apply();
        TellGain(_collected.Count);
    }

    void Apply() => SetStat(StatType.CriticalRate, ModifierType.Const, _critChancePerItem * _collected.Count);
}
