using Engine;

/// <summary>What a stone gives by itself, whatever it has rolled.</summary>
public sealed class StoneMainStats : Component
{
    public required StoneMainStat[] lines;

    public void Show(StoneItem item)
    {
        int shown = 0;
        foreach (EquipmentStat stat in item.baseStats)
            if (stat.value != 0 && shown < lines.Length)
                lines[shown++].Show(stat);
        for (; shown < lines.Length; shown++)
            lines[shown].Object.IsOn = false;
    }
}
