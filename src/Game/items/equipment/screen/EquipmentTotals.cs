using System.Numerics;
using Engine;

/// <summary>Shows what all worn pieces together add to the hero.</summary>
public sealed class EquipmentTotals : Component
{
    /// <summary>The width of an amount alone, and of one with a percentage in brackets.</summary>
    const float Narrow = 106,
        Wide = 206;

    public required Text hp,
        attack,
        defence,
        shield,
        criticalDamage,
        criticalRate,
        speed;
    public required Color negative;

    readonly Dictionary<StatType, float> _flat = [],
        _percent = [];

    public void Show(EquipmentManager equipment)
    {
        _flat.Clear();
        _percent.Clear();
        equipment.AccumulateEquippedConstStatsInto(_flat);
        equipment.AccumulateEquippedPercentStatsInto(_percent);
        ShowBoth(hp, StatType.Hp);
        ShowBoth(attack, StatType.Attack);
        Show(defence, StatType.DefenceRate, Flat(StatType.DefenceRate));
        Show(shield, StatType.Hp, equipment.GetEquippedMaxHpShieldPercentSum(), ModifierType.Percent);
        Show(criticalDamage, StatType.CriticalDamage, Flat(StatType.CriticalDamage));
        Show(criticalRate, StatType.CriticalRate, Flat(StatType.CriticalRate));
        Show(speed, StatType.AttackSpeed, Flat(StatType.MoveSpeed) + Flat(StatType.AttackSpeed));
        Object.IsOn = equipment.EquippedItems.Count > 0;
    }

    float Flat(StatType stat) => _flat.GetValueOrDefault(stat);

    /// <summary>Shows the amount, and behind it in brackets the percentage.</summary>
    void ShowBoth(Text text, StatType stat)
    {
        float flat = Flat(stat),
            percent = _percent.GetValueOrDefault(stat);
        if (!TryShowRow(text, flat, percent))
            return;
        string amount = EquipmentSlotStatPreviewUtil.FormatSigned(flat, stat, ModifierType.Const);
        if (IsNothing(percent))
            text.Value = amount;
        else
            text.Show(
                "equipment.total",
                amount,
                EquipmentSlotStatPreviewUtil.FormatSigned(percent, stat, ModifierType.Percent)
            );
        Box row = RowOf(text).Need<Box>();
        row.size = new Vector2(IsNothing(percent) ? Narrow : Wide, row.size.Y);
    }

    void Show(Text text, StatType stat, float value, ModifierType modifier = ModifierType.Const)
    {
        if (TryShowRow(text, value, 0))
            text.Value = EquipmentSlotStatPreviewUtil.FormatSigned(value, stat, modifier);
    }

    /// <summary>Hides the row when it would show nothing.</summary>
    bool TryShowRow(Text text, float flat, float percent)
    {
        text.color = flat < 0 || percent < 0 ? negative : null;
        bool hasAny = !IsNothing(flat) || !IsNothing(percent);
        RowOf(text).IsOn = hasAny;
        return hasAny;
    }

    /// <summary>The amount and its sign.</summary>
    static SceneObject RowOf(Text text) => text.Object.Parent!; // Each amount is a part of its row.

    /// <summary>Two speeds that cancel out may leave a tiny rest.</summary>
    static bool IsNothing(float value) => Math.Abs(value) < 0.000001f;
}
