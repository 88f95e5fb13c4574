/*
 * Shows one share of life as a percentage, as health out of the maximum, and as a filled bar.
 */
using Engine;

/// <summary>How much life a revive gives.</summary>
public sealed class ReviveGain : Component
{
    public required Text percent,
        number;
    public required Image filling;

    public void Show(float part, int health, int most)
    {
        // 0.2 is written as 20.
        percent.Value = $"{part * 100:0}{Texts.Percent}";
        number.Value = string.Create(Texts.Writing, $"{health:N0}/{most:N0}");
        filling.filled = part;
    }
}
