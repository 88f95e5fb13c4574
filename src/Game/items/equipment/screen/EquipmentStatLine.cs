using Engine;

/// <summary>A line of a piece, and how it differs from what is worn.</summary>
public sealed class EquipmentStatLine : Component
{
    public required Text value, name;
    public Text? change;
    public Image? sign;
    public Picture? better, worse;
    public Color negative = Color.Parse("#ff9a8a");

    /// <param name="difference">Left out when there is nothing to compare.</param>
    public void Show(ShownStat line, float? difference = null)
    {
        Object.IsOn = true;
        value.WriteBy(() => line.Amount);
        value.color = line.Value < 0 ? negative : null;
        name.WriteBy(() => line.Name);
        if (change is null || sign is null) return;
        change.Object.IsOn = sign.Object.IsOn = difference is not null and not 0;
        if (difference is not { } more) return;
        sign.picture = more < 0 ? worse : better;
        string size = EquipmentSlotStatPreviewUtil.FormatSize(more, line.Stat, line.Modifier);
        // A speck is told by the arrow alone.
        change.Value = size is "0" or "0.0%" ? "" : size;
        change.color = more < 0 ? negative : null;
    }
}
