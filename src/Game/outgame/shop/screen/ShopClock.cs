using Engine;

/// <summary>Writes a time that runs down, and only when it reads differently.</summary>
sealed class ShopClock(Text text)
{
    TimeLeft? _shown;

    public void Show(double seconds)
    {
        TimeLeft left = new((long)(seconds * 1000));
        if (left == _shown)
            return;
        _shown = left;
        text.WriteBy(left.ToString);
    }
}
