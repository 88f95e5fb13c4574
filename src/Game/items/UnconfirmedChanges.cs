using Engine;
using OutGame.Backend;

/// <summary>
/// Changes of things that the server owns, such as equipment and stones. The player sees each at once, before the
/// server has decided. A list of the server that comes meanwhile lacks them, so whoever shows such a list makes them
/// again on top of it.
/// </summary>
/// <remarks>
/// Most changes need only <see cref="Send"/>. What takes several steps is shown with <see cref="Make"/> and ends with
/// <see cref="Settle"/> or <see cref="Forget"/>.
/// </remarks>
/// <param name="read">Asks the server for its list; null without an answer.</param>
/// <param name="take">Shows and saves a list of the server.</param>
/// <param name="takeBack">Shows what was saved, which is the last that the server has confirmed.</param>
public sealed class UnconfirmedChanges<TList>(Func<Task<TList?>> read, Action<TList> take, Action takeBack)
    where TList : class
{
    /// <summary>In the order in which they were made, since one may build on another.</summary>
    readonly List<(object Name, Action Change)> _made = [];

    readonly RequestTurns _turns = new();

    /// <summary>The change that was sent last. It also ends last.</summary>
    Task _newest = Task.CompletedTask;

    public bool IsEmpty => _made.Count == 0;

    public bool Has(object name) => _made.Exists(made => made.Name.Equals(name));

    /// <summary>Shows a change at once and asks the server to make it. If it doesn't, the player is told.</summary>
    /// <param name="change">As for <see cref="Make"/>.</param>
    /// <param name="ask">As for <see cref="Settle"/>. Gets what is to be called with the reason of a refusal.</param>
    /// <inheritdoc cref="Settle"/>
    public Task<bool> Send(Action change, Func<Action<string>, Task<TList?>> ask)
    {
        object name = Make(change);
        Task<bool> sent = InTurn(async () =>
        {
            // The caller tells the screens first.
            await Task.Yield();
            string? refusal = null;
            bool isDone = await Settle(name, () => ask(reason => refusal = reason));
            if (refusal is not null)
                Refusals.Tell(refusal);
            else if (!isDone)
                SystemMessages.Refuse(SystemMessages.Unreachable);
            return isDone;
        });
        _newest = sent;
        return sent;
    }

    /// <summary>
    /// Waits until the server has decided on all that was sent. To be called before things are used up, or it could
    /// use up one that the player has just protected.
    /// </summary>
    /// <returns>False when that takes too long.</returns>
    public async Task<bool> Finish(int patienceMs = Timeout.Infinite)
    {
        Task patience = Task.Delay(TimeSpan.FromMilliseconds(patienceMs), Game.Current.Clock);
        // More may be sent meanwhile.
        while (!_newest.IsCompleted && !patience.IsCompleted)
            await Task.WhenAny(_newest, patience);
        return _newest.IsCompleted;
    }

    /// <inheritdoc cref="RequestTurns.Take"/>
    public Task<T> InTurn<T>(Func<Task<T>> ask) => _turns.Take(ask);

    /// <param name="change">Finds its things anew each time, since each list makes all of them anew.</param>
    /// <param name="name">Replaces an earlier change of that name. Left out, the change has a name of its own.</param>
    /// <returns>The name.</returns>
    public object Make(Action change, object? name = null)
    {
        name ??= new object();
        Forget(name);
        _made.Add((name, change));
        change();
        return name;
    }

    /// <summary>Called after all things were made anew from a list.</summary>
    public void MakeAgain()
    {
        foreach ((_, Action change) in _made)
            change();
    }

    /// <summary>Called before the list is shown that has the change in it, or lacks it for good.</summary>
    /// <returns>False when it was already forgotten.</returns>
    public bool Forget(object name) => _made.RemoveAll(made => made.Name.Equals(name)) > 0;

    /// <summary>Called when another account begins to play.</summary>
    public void ForgetAll() => _made.Clear();

    /// <summary>Asks the server to make a change, too. If it doesn't, the change is taken back.</summary>
    /// <param name="ask">Returns the server's new list; null when it refuses or doesn't answer.</param>
    /// <returns>
    /// Whether it has answered with a list. Without one it may have made the change all the same; then that is shown.
    /// </returns>
    public async Task<bool> Settle(object name, Func<Task<TList?>> ask)
    {
        TList? told = null;
        bool isGranted = false;
        try
        {
            told = await ask();
            isGranted = told is not null;
            told ??= await read();
        }
        finally
        {
            // In any case, or it would lie over all later lists.
            Forget(name);
        }
        if (told is null)
            takeBack();
        else
            take(told);
        return isGranted;
    }
}
