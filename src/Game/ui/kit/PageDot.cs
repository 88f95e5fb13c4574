using Engine;

/// <summary>
/// The dot on the tab of a page, which says that something waits there. It goes when the page is opened, and comes back
/// when the number of waiting things changes.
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
