using Engine;

/// <summary>One stat that a stone gives by itself, and how much of it.</summary>
public sealed class StoneMainStat : Component
{
    public required Text valueText;
    public required Color positive,
        negative;

    /// <summary>Where the picture of a stat is seen in place of its name.</summary>
    public required Image sign;

    /// <summary>The pictures of attack and health. All other stats are named in words.</summary>
    public required Picture attackSign,
        hpSign;

    public void Show(EquipmentStat stat)
    {
        Object.IsOn = true;
        Picture? known = stat.statType switch
        {
            StatType.Attack => attackSign,
            StatType.Hp => hpSign,
            _ => null,
        };
        sign.Object.IsOn = known is not null;
        sign.picture = known;
        valueText.WriteBy(() =>
            known is not null
                ? StoneWords.AmountOf(stat)
                : $"{StoneWords.NameOf(stat.statType, stat.modifierType)} {StoneWords.AmountOf(stat)}"
        );
        valueText.color = stat.value < 0 ? negative : positive;
    }
}
