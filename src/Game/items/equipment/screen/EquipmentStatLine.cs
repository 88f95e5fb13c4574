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

    /// <param name="worn">The worn piece's value. Left out when there is nothing to compare.</param>
    public void Show(ShownStat line, float? worn = null)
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
