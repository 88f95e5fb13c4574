using Engine;

/// <summary>The dot on a page's tab. It goes when the page is open, and comes back when something else waits there.</summary>
sealed class PageDot(Box dot, Box page)
{
    int _seen;

    /// <summary>How much; 0 for nothing.</summary>
    public int Waiting { private get; set; }

    public void Look()
    {
        if (page.Object.IsOn) _seen = Waiting;
        dot.Object.IsOn = Waiting > 0 && Waiting != _seen;
    }
}
