using Engine;

/// <summary>
/// The dot on a page's tab. It goes when the page is open, and comes back when something else waits there.
/// </summary>
sealed class PageDot(Box dot, Box page)
{
    bool _isSeen;

    /// <summary>How much waits on the page; 0 for nothing.</summary>
    public int Waiting
    {
        private get;
        set
        {
            if (value == field)
                return;
            (field, _isSeen) = (value, false);
        }
    }

    public void Look()
    {
        _isSeen |= page.Object.IsOn;
        dot.Object.IsOn = Waiting > 0 && !_isSeen;
    }
}
