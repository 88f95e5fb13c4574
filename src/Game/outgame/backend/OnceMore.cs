namespace OutGame.Backend;

/// <summary>
/// Work that many callers ask for, such as reading a list. It is never done twice at a time. However many ask while it
/// is under way, it is done once more afterwards.
/// </summary>
public sealed class OnceMore(Func<Task> work)
{
    bool _isAsked;

    public bool IsUnderWay { get; private set; }

    /// <summary>A call while the work is under way ends at once.</summary>
    public async Task Ask()
    {
        _isAsked = true;
        if (IsUnderWay)
            return;
        IsUnderWay = true;
        try
        {
            while (_isAsked)
            {
                _isAsked = false;
                await work();
            }
        }
        finally
        {
            IsUnderWay = false;
        }
    }
}
