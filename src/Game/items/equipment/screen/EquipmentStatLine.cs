using Engine;

/// <summary>A line of a piece, and how it differs from the worn piece.</summary>
public sealed class EquipmentStatLine : Component
{
    public required Text value,
        name,
        change;
    public required Image sign;
    public required Picture better,
        worse;
    public required Color negative;

    /// <summary>Shows what a piece gives, in as many of the lines as it needs.</summary>
    /// <param name="other">Left out when there is nothing to compare.</param>
    public static void ShowAll(EquipmentStatLine[] lines, EquipmentInstance piece, EquipmentInstance? other = null)
    {
        List<ShownStat> own = ShownStat.Of(piece);
        List<ShownStat>? others = other is null ? null : ShownStat.Of(other);
        for (int i = 0; i < lines.Length; i++)
            if (i < own.Count)
                lines[i].Show(own[i], others is null ? null : own[i].In(others));
            else
                lines[i].Object.IsOn = false;
    }

    /// <param name="worn">The worn piece's value; null when there is nothing to compare.</param>
    void Show(ShownStat line, float? worn)
    {
        Object.IsOn = true;
        value.WriteBy(() => line.Amount);
        value.color = line.Value < 0 ? negative : null;
        name.WriteBy(() => line.Name);
        change.Value = worn is null
            ? ""
            : EquipmentSlotStatPreviewUtil.FormatDifference(line.Value, worn.Value, line.Stat, line.Modifier);
        // A difference that is too small to be written isn't shown.
        change.Object.IsOn = sign.Object.IsOn = change.Value.Length > 0;
        bool isLess = line.Value < worn;
        sign.picture = isLess ? worse : better;
        change.color = isLess ? negative : null;
    }
}
