namespace OutGame.Backend;

/// <summary>
/// Something that many ask for, such as reading a list. It is never done twice at a time: whoever asks meanwhile has it
/// done once more afterwards, however many they are.
/// </summary>
public sealed class OnceMore(Func<Task> work)
{
    bool _isAsked;

    public bool IsUnderWay { get; private set; }

    /// <summary>Ends at once for whoever asks meanwhile.</summary>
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
