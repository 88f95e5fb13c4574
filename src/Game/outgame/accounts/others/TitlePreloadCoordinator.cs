using Engine;

namespace OutGame.Boot;

/// <summary>
/// For others who build on the game, and who let a player wait for some items: those come phase by phase, with a time
/// limit and several tries. All others are only begun. In this game nobody waits, so <see cref="CampPreload"/> begins
/// them all.
/// </summary>
/// <param name="timeoutSeconds">The limit for each try of a required item.</param>
/// <param name="retryCount">Further tries after the first.</param>
public sealed class TitlePreloadCoordinator(float timeoutSeconds, int retryCount)
{
    const string Complete = "UI_Loading_Complete_Info",
        Failed = "실패";

    readonly List<(IPreloadItem Item, int Phase)> _items = [];

    /// <summary>How many required items are done.</summary>
    int _completed;

    /// <summary>Tells the part that is done, and the key of the text for what is being done.</summary>
    public event Action<float, string>? OnPreloadProgress;

    public event Action? OnPreloadSucceeded;
    public event Action<string>? OnPreloadFailed;
    public event Action<TitleFlowState>? OnStateChanged;

    public TitleFlowState CurrentState { get; private set; }

    public void RegisterItem(IPreloadItem item, int phase) => _items.Add((item, phase));

    public void SetState(TitleFlowState state)
    {
        if (state == CurrentState)
            return;
        CurrentState = state;
        OnStateChanged?.Invoke(state);
    }

    /// <summary>False when a required item didn't come.</summary>
    public async Task<bool> RunAsync()
    {
        SetState(TitleFlowState.Preloading);
        PreloadSessionCache.Instance.Clear();
        _completed = 0;
        foreach (
            IGrouping<int, (IPreloadItem Item, int Phase)> phase in _items
                .GroupBy(static entry => entry.Phase)
                .OrderBy(static phase => phase.Key)
        )
        {
            string? failure = await RunPhase(phase.Select(static entry => entry.Item));
            if (failure is null)
                continue;
            SetState(TitleFlowState.PreloadFailed);
            TellProgress(Failed);
            OnPreloadFailed?.Invoke(failure);
            return false;
        }
        OnPreloadProgress?.Invoke(1, Complete);
        SetState(TitleFlowState.ReadyToEnter);
        OnPreloadSucceeded?.Invoke();
        return true;
    }

    public async Task<bool> RetryAsync() =>
        CurrentState == TitleFlowState.PreloadFailed ? await RunAsync() : CurrentState == TitleFlowState.ReadyToEnter;

    /// <summary>The first failure of a required item; null when there was none.</summary>
    async Task<string?> RunPhase(IEnumerable<IPreloadItem> items)
    {
        var running = new List<Task<(IPreloadItem Item, string? Error)>>();
        foreach (IPreloadItem item in items)
            if (item.IsRequired)
            {
                TellProgress(item.Name);
                running.Add(Insist(item));
            }
            else
                _ = CampPreload.Try(item);
        string? failure = null;
        while (running.Count > 0)
        {
            Task<(IPreloadItem, string?)> first = await Task.WhenAny(running);
            running.Remove(first);
            (IPreloadItem item, string? error) = await first;
            if (error is not null)
                failure ??= $"{item.Name}: {error}";
            _completed++;
            TellProgress(item.Name);
        }
        return failure;
    }

    void TellProgress(string doing)
    {
        int total = _items.Count(static entry => entry.Item.IsRequired);
        OnPreloadProgress?.Invoke((float)_completed / total, doing);
    }

    /// <summary>An item that took too long goes on, but nobody waits for its end.</summary>
    async Task<(IPreloadItem Item, string? Error)> Insist(IPreloadItem item)
    {
        for (int tries = 1; ; tries++)
            try
            {
                Task work = item.RunAsync();
                Task limit = Task.Delay(TimeSpan.FromSeconds(timeoutSeconds), Game.Current.Clock);
                if (await Task.WhenAny(work, limit) == limit)
                    throw new TimeoutException($"'{item.Name}' timed out ({timeoutSeconds}s)");
                await work;
                return (item, null);
            }
            catch (Exception problem)
            {
                Log.Warning(
                    $"[TitlePreload] {item.GetType().Name}, try {tries} of {retryCount + 1}: "
                        + $"{problem.GetType().Name}: {problem.Message}"
                );
                if (tries > retryCount)
                    return (item, problem.Message);
            }
    }
}
