using Engine;

/// <summary>
/// A line of a piece, and how it differs from the worn piece. For the worn piece, what its slot adds to it.
/// </summary>
public sealed class EquipmentStatLine : Component
{
    public required Text value,
        name,
        change;
    public required Image sign;
    public required Picture better,
        worse,
        raised;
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

    /// <param name="factor">How many times the piece's own stats it gives in its slot.</param>
    public static void ShowRaised(EquipmentStatLine[] lines, EquipmentInstance worn, float factor)
    {
        ShowAll(lines, worn);
        foreach ((EquipmentStatLine line, ShownStat own) in lines.Zip(ShownStat.Of(worn)))
        {
            line.ShowChange(own, own.Value * factor);
            line.sign.picture = line.raised;
            line.change.color = null;
        }
    }

    /// <param name="worn">The worn piece's value; null when there is nothing to compare.</param>
    void Show(ShownStat line, float? worn)
    {
        Object.IsOn = true;
        value.WriteBy(() => line.Amount);
        value.color = line.Value < 0 ? negative : null;
        name.WriteBy(() => line.Name);
        ShowChange(line, worn ?? line.Value);
        bool isLess = line.Value < worn;
        sign.picture = isLess ? worse : better;
        change.color = isLess ? negative : null;
    }

    /// <summary>A difference that is too small to be written isn't shown.</summary>
    void ShowChange(ShownStat line, float other)
    {
        change.Value = EquipmentSlotStatPreviewUtil.FormatDifference(line.Value, other, line.Stat, line.Modifier);
        change.Object.IsOn = sign.Object.IsOn = change.Value.Length > 0;
    }
}
