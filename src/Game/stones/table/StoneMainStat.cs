using Engine;

public sealed class StoneMainStat : Component
{
    public required Text valueText;
    public Color positive = new(0.45f, 1, 0.45f),
        negative = new(1, 0.35f, 0.35f);

    /// <summary>The signs of some stats stand for their names.</summary>
    public required Image sign;
    public StatType[] statsWithSign = [];

    /// <summary>One sign for each of these stats.</summary>
    public Picture[] signs = [];

    public void Show(EquipmentStat stat)
    {
        Object.IsOn = true;
        int known = Array.IndexOf(statsWithSign, stat.statType);
        sign.Object.IsOn = known >= 0;
        if (known >= 0)
            sign.picture = signs[known];
        valueText.WriteBy(() =>
            known >= 0
                ? StoneWords.AmountOf(stat)
                : $"{StoneWords.NameOf(stat.statType, stat.modifierType)} {StoneWords.AmountOf(stat)}"
        );
        valueText.color = stat.value < 0 ? negative : positive;
    }
}
