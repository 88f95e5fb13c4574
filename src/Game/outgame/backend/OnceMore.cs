namespace OutGame.Backend;

/// <summary>
/// Work that many callers ask for, such as reading a list. It never runs twice at the same time: however many callers
/// ask while it runs, it is repeated only once afterwards. Callers that must know when their request was served use
/// <see cref="MailService.RewardSyncCoalescer"/> instead.
/// </summary>
public sealed class OnceMore(Func<Task> work)
{
    bool _isAsked;

    public bool IsUnderWay { get; private set; }

    /// <summary>Ends when the work is done, but at once if an earlier call is already doing it.</summary>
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
