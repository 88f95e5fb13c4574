using Engine;

/// <summary>A line of a piece, and how it differs from what is worn.</summary>
public sealed class EquipmentStatLine : Component
{
    public required Text value,
        name;
    public Text? change;
    public Image? sign;
    public Picture? better,
        worse;
    public Color negative = Color.Parse("#ff9a8a");

    /// <param name="other">What the worn piece gives. Left out when there is nothing to compare.</param>
    public void Show(ShownStat line, float? other = null)
    {
        Object.IsOn = true;
        value.WriteBy(() => line.Amount);
        value.color = line.Value < 0 ? negative : null;
        name.WriteBy(() => line.Name);
        if (change is null || sign is null)
            return;
        change.Value = other is { } compared
            ? EquipmentSlotStatPreviewUtil.FormatDifference(line.Value, compared, line.Stat, line.Modifier)
            : "";
        // Less than can be read is no difference.
        change.Object.IsOn = sign.Object.IsOn = change.Value.Length > 0;
        if (other is not { } worn)
            return;
        sign.picture = line.Value < worn ? worse : better;
        change.color = line.Value < worn ? negative : null;
    }
}
