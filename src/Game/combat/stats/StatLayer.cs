/// <summary>The modifiers of one layer, by stat and in the order in which they were added.</summary>
sealed class StatLayer
{
    readonly List<StatModifier>[] _byStat = [.. Enum.GetValues<StatType>().Select(_ => new List<StatModifier>())];

    public List<StatModifier> this[StatType stat] => _byStat[(int)stat];

    public void Clear()
    {
        foreach (List<StatModifier> modifiers in _byStat)
            modifiers.Clear();
    }

    public void RemoveAll(Predicate<StatModifier> unwanted)
    {
        foreach (List<StatModifier> modifiers in _byStat)
            modifiers.RemoveAll(unwanted);
    }

    /// <summary>The constant amounts and the percentages of a stat, each added up.</summary>
    public (float Const, float Percent) Sum(StatType stat, bool alsoHidden)
    {
        (float Const, float Percent) sum = default;
        foreach (StatModifier modifier in this[stat])
        {
            if (!alsoHidden && !modifier.IncludeInStatDisplay)
                continue;
            if (modifier.Type == ModifierType.Const)
                sum.Const += modifier.Value;
            else
                sum.Percent += modifier.Value;
        }
        return sum;
    }

    /// <summary>The product of a stat's percentages, for modifiers that multiply instead of adding up.</summary>
    public float Product(StatType stat, bool alsoHidden = true)
    {
        float product = 1;
        foreach (StatModifier modifier in this[stat])
            if (modifier.Type == ModifierType.Percent && (alsoHidden || modifier.IncludeInStatDisplay))
                product *= 1 + modifier.Value;
        return product;
    }
}
