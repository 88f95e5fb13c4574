/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class StoneInstance
{
    public void SetRarity(ItemRarity rarity) => CurrentRarity = rarity;

    public void SetData(StoneItem data) => Data = data;

    public void IncrementRerollCount(int delta) => SetRerollCount(RerollCount + delta);

    /// <summary>Also locks a place that has no option yet.</summary>
    public void SetOptionLock(int slotIndex, bool locked)
    {
        if (slotIndex is >= 0 and < OptionLockSlotCount)
            _locks[slotIndex] = locked;
    }

    public void CopyOptionLocksTo(bool[] dest)
    {
        for (int slot = 0; slot < dest.Length; slot++)
            dest[slot] = GetOptionLock(slot);
    }

    /// <summary>One modifier for each stat of the item, in the same order.</summary>
    public List<StatModifier> GetBaseStatModifiers(object? source) =>
        [
            .. Data.baseStats.Select(stat => new StatModifier(
                stat.value,
                stat.modifierType,
                source ?? this,
                StatModifierLayer.Meta
            )),
        ];

    /// <summary>What the options add to stats, without the stats that they belong to.</summary>
    public List<StatModifier> GetSubOptionStatModifiers(object? source)
    {
        List<StatModifier> modifiers = [];
        CollectSubOptionStatModifiers([], modifiers, source);
        return modifiers;
    }

    public float GetInvincibilityOnHitChance() => SumOf(StoneSubOptionPool.InvincibilityOnHitChanceOptionKey);

    public float GetKarmaGainBonusFraction() => SumOf(StoneSubOptionPool.KarmaGainPercentOptionKey);

    public float GetExtraGoldOnGainChance() => SumOf(StoneSubOptionPool.ExtraGoldOnGainChanceOptionKey);
}
