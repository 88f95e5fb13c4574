/// <summary>The names that nobody here calls, and others may.</summary>
public sealed partial class StoneInstance
{
    public void SetRarity(ItemRarity rarity) => CurrentRarity = rarity;

    public void SetData(StoneItem data) => Data = data;

    public void IncrementRerollCount(int delta) => SetRerollCount(RerollCount + delta);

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
}
