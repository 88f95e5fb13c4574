using Engine;

/// <summary>An option of a stone, and what another roll would make of it. A tap locks it.</summary>
public sealed class StoneLineTryout : Component
{
    public required Text now, next;
    public required Toggle locked;

    /// <summary>The place of the option, and whether it is locked now.</summary>
    public event Action<int, bool>? Tapped;

    int _place;

    public void Show(int place, StoneSubOption option, StoneSubOption? rolled, bool isLocked)
    {
        _place = place;
        now.Value = Describe(option);
        next.Value = rolled is { } other ? Describe(other) : "";
        locked.Set(isLocked, tell: false);
    }

    protected override void Created() => locked.Changed += isLocked => Tapped?.Invoke(_place, isLocked);

    static string Describe(StoneSubOption option)
    {
        Texts texts = Game.Of<Texts>();
        bool isPart = option.modifierType == ModifierType.Percent || option.statType == StatType.CriticalDamage;
        return texts.Format("stone-gallery.option", texts.Get(StoneSubOptionPool.IsRuntimeEffectOption(option.optionKey) ? "stone-gallery." + option.optionKey : "stat." + option.statType), isPart ? option.value * 100 : option.value, isPart ? "%" : "", (int)option.optionRarity + 1);
    }
}
