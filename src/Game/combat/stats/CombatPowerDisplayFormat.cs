using Engine;

/// <summary>Writes a hero's combat power, in the same way on every screen.</summary>
public static class CombatPowerDisplayFormat
{
    const int AbbrevThresholdK = 100_000,
        Million = 1_000_000;

    public static string Format(int value) =>
        value < 0 ? "0"
        : value < AbbrevThresholdK ? value.ToString("N0", Texts.Writing)
        : value < Million ? Short(value, 1000) + "k"
        : Short(value, Million) + "M";

    public static string FormatDelta(int delta) => delta < 1 ? "+0" : "+" + Format(delta);

    /// <summary>What something does to the hero's power, with the sign of it.</summary>
    public static string FormatChange(int change)
    {
        string sign =
            change > 0 ? "+"
            : change < 0 ? "-"
            : "±";
        return $"<sprite=icons/swords> {sign}{Format(Math.Abs(change))}";
    }

    static string Short(int value, int unit) =>
        Math.Round((decimal)value / unit, 1, MidpointRounding.AwayFromZero).ToString("0.#", Texts.Writing);
}
