using Engine;

public sealed class MercifulFruitBuff : BlessBuff
{
    /// <summary>How many fruits can be in effect at once, by the grade of Scale.</summary>
    public required int[] maxSafeEatsByGrade;
    public required float fruitEffectPercent;
    public required MercifulFruitItem fruitItemTemplate;

    /// <summary>One icon for each <see cref="MercifulFruitType"/>.</summary>
    public required Picture[] fruitIcons;

    public override IActiveBuffEffect EnterEffect(Player player, BlessInstance instance) =>
        new ActiveMercifulFruitEffect(player, instance, this);
}

/// <summary>
/// In each room a fruit grows somewhere, which improves a stat. When the hero eats too many, the oldest ones lose their
/// effect.
/// </summary>
public sealed class ActiveMercifulFruitEffect(Player player, BlessInstance instance, MercifulFruitBuff buff)
    : BlessingEffect(player, instance),
        IGrowsFruit
{
    /// <summary>The eaten fruits are saved as one number, in which each is a digit of this base.</summary>
    const int Digits = 6;

    /// <summary>The oldest first.</summary>
    readonly List<MercifulFruitType> _eatenFruits = [];
    Ref<ItemEntity> _grown;

    int MaxSafeEats => buff.maxSafeEatsByGrade[Instance.GetGradeForTag(BlessTag.Scale)];

    protected override void Begin()
    {
        Remember();
        OnRoomEnter(Grow, alsoResumed: true);
        OnRoomExit(TakeAway);
        AtEnd(TakeAway);
        Grow();
    }

    protected override void RecalculateStats() => Digest();

    public void OnFruitPickedUp(MercifulFruitType fruit)
    {
        if (HasEnded || Hero.IsDie)
            return;
        _eatenFruits.Add(fruit);
        if (_eatenFruits.Count > MaxSafeEats)
            _eatenFruits.RemoveRange(0, _eatenFruits.Count - MaxSafeEats);
        Instance.customStateValue = _eatenFruits.Aggregate(0, (number, eaten) => number * Digits + (int)eaten + 1);
        Digest();
        EventManager.Instance.OnMercifulFruitAcquired?.Invoke(Hero);
        FlashIcon();
    }

    /// <summary>Reads the saved fruits. The file may hold any number.</summary>
    void Remember()
    {
        int left = Instance.customStateValue is > 0 and < 1e6f and var saved ? (int)saved : 0;
        while (left > 0)
        {
            (left, int digit) = Math.DivRem(left, Digits);
            if (digit > 0)
                _eatenFruits.Insert(0, (MercifulFruitType)(digit - 1));
        }
    }

    void Digest()
    {
        // After a drop in grade the oldest fruits don't count until it rises again.
        MercifulFruitType[] good = [.. _eatenFruits.TakeLast(MaxSafeEats)];
        float part = buff.fruitEffectPercent;
        SetStat(StatType.CriticalRate, ModifierType.Const, 100 * part * Count(MercifulFruitType.Red));
        SetStat(StatType.CriticalDamage, ModifierType.Const, part * Count(MercifulFruitType.Orange));
        SetStat(StatType.DefenceRate, ModifierType.Const, part * Count(MercifulFruitType.DarkBrown));
        SetStat(StatType.MoveSpeed, ModifierType.Percent, part * Count(MercifulFruitType.Green));
        SetStat(StatType.AttackSpeed, ModifierType.Percent, part * Count(MercifulFruitType.Green));
        SetStat(StatType.Attack, ModifierType.Percent, part * Count(MercifulFruitType.Yellow));

        int Count(MercifulFruitType kind) => good.Count(fruit => fruit == kind);
    }

    void Grow()
    {
        TakeAway();
        if (
            Hero.IsDie
            || GameManager.Instance.CurrentRoom is not { IsAlive: true } room
            || PickFreeCell(room) is not { } cell
        )
            return;
        MercifulFruitType kind = Game.Of<IChance>().Pick(Enum.GetValues<MercifulFruitType>());
        Item fruit = buff.fruitItemTemplate.Bind(kind, this, buff.fruitIcons[(int)kind]);
        _grown = ItemEntity.Drop(fruit, room, cell.vector3Pos, "");
        FlashIcon();
    }

    void TakeAway() => _grown.Now?.ReturnToPoolWithoutPickup();
}
