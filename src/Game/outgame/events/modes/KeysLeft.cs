using Engine;

/// <summary>How many of the day's keys are left for a mode. The number is pale when they don't suffice.</summary>
static class KeysLeft
{
    public static Color Ink { get; } = Color.Parse("#3a2348");
    public static Color InkOfNone { get; } = Color.Parse("#c9c0e0");

    public static void Show(Text count, int keys, bool canEnter)
    {
        count.Value = $"{keys}/{EventModeData.DailyKeyRefillAmount}";
        count.color = canEnter ? Ink : InkOfNone;
    }
}
