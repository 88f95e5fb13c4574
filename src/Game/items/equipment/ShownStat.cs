/// <summary>A line of a piece, as screens show it.</summary>
public readonly record struct ShownStat(StatType Stat, ModifierType Modifier, float Value)
{
    public string Name => EquipmentNames.OfStat(Stat, Modifier);
    public string Amount => EquipmentSlotStatPreviewUtil.FormatSigned(Value, Stat, Modifier);

    /// <summary>All lines of a piece, in their order. The bonus of its slot isn't in them.</summary>
    public static List<ShownStat> Of(EquipmentInstance piece) =>
        [
            .. piece.Data.baseStats.Zip(piece.GetFinalStats(), static (stat, final) =>
                new ShownStat(stat.statType, stat.modifierType, final.Value)
            ),
        ];

    /// <summary>
    /// Whether the piece is better than the other one. Null when each is better in something, or when both are equal.
    /// </summary>
    /// <param name="other">Null for an empty place.</param>
    public static bool? IsBetter(EquipmentInstance piece, EquipmentInstance? other)
    {
        List<ShownStat> own = Of(piece),
            others = other is null ? [] : Of(other);
        bool gains = own.Exists(line => line.Value > line.In(others)),
            loses = others.Exists(line => line.Value > line.In(own));
        return gains == loses ? null : gains;
    }

    /// <summary>The value of the same stat in the lines of another piece.</summary>
    public float In(IEnumerable<ShownStat> others)
    {
        float value = 0;
        foreach (ShownStat other in others)
            if ((other.Stat, other.Modifier) == (Stat, Modifier))
                value += other.Value;
        return value;
    }
}
