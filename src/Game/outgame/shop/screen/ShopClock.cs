using Engine;

/// <summary>Writes a time that runs down, and only when its second has changed.</summary>
sealed class ShopClock(Text text)
{
    long _shown = -1;

    public static string Hours(long seconds) => $"{seconds / 3600:D2}:{seconds / 60 % 60:D2}:{seconds % 60:D2}";
    public static string Days(long seconds) => $"{seconds / 86_400:D2}:{Hours(seconds % 86_400)}";

    public void Show(double seconds)
    {
        long whole = Math.Max(0, (long)Math.Ceiling(seconds));
        if (whole == _shown) return;
        _shown = whole;
        text.Value = Hours(whole);
    }
}
