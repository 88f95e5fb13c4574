using System.Collections;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives the server a copy of the newest save after each purchase in the camp, after each <see cref="Want"/>, and when
/// the game closes. So the player can go on at another device, and loses nothing if this disk fails. The server inside
/// the game gets none, since its files lie in the same folder.
/// </summary>
/// <remarks>
/// This class decides when a copy is due. <see cref="SentCopies"/> brings it to the server, and knows what happens if
/// that doesn't take it.
/// </remarks>
public sealed class SaveCopies
{
    const float PauseSeconds = 30,
        LongestGoodbyeSeconds = 3;

    readonly SaveLoadDataManager _save;
    readonly SentCopies _sent;
    readonly CopyMarks _marks = new();
    readonly ReadyWatch _watch = new();

    /// <summary>Whether the server is to get a copy as soon as the pause after the last one is over.</summary>
    bool _isWanted;

    /// <summary>The real time from which on the next copy may be sent.</summary>
    double _next;
    Routine? _waiting;

    public SaveCopies(SaveLoadDataManager save)
    {
        _save = save;
        _sent = new(save, _marks);
    }

    /// <inheritdoc cref="SentCopies.IsRunInDoubt"/>
    public bool IsRunInDoubt => _sent.IsRunInDoubt;

    bool IsDue => _save.Clock.RealTime >= _next && IsPossible && _save.IsLocalOwnedBy(AuthRuntimeContext.Uid);

    static bool IsPossible => BackendEndpoints.IsElsewhere && AuthManager.Instance.IsServerSessionReady;

    /// <summary>
    /// Called when something has happened that the player would like to find on his other devices, or that must not
    /// happen there a second time: a new floor, or the end of a run. What he buys is noticed without that.
    /// </summary>
    public void Want()
    {
        if (!BackendEndpoints.IsElsewhere)
            return;
        _isWanted = true;
        if (_waiting is not { HasEnded: false })
            _waiting = _save.Run(Co_Save());
    }

    /// <summary>
    /// Like <see cref="Want"/>, but without a pause: the last copy lacks something that decides a run.
    /// </summary>
    public void WantAtOnce()
    {
        _next = 0;
        Want();
    }

    /// <summary>
    /// Called for each save that is being written. If the server is to get a copy of it, the save is given a new mark,
    /// and a copy of that mark is returned.
    /// </summary>
    /// <param name="isBegun">
    /// Whether this save replaces one of the same step that the server was to get. A mark also says what was bought, so
    /// the old one would no longer fit: what is used up elsewhere would come back.
    /// </param>
    public SaveCopyMark? Begin(GameSaveData kept, bool isBegun)
    {
        if (BackendEndpoints.IsElsewhere && _watch.HasChanged(kept, _marks))
            Want();
        if (!isBegun && !(_isWanted && IsDue))
            return null;
        _isWanted = false;
        _next = _save.Clock.RealTime + PauseSeconds;
        return _marks.Next(kept);
    }

    /// <inheritdoc cref="SentCopies.Send"/>
    public void Send(SaveCopyMark mark, string? packed) => _sent.Send(mark, packed);

    /// <inheritdoc cref="CopyMarks.GoBack"/>
    public void GoBack(GameSaveData there) => _marks.GoBack(_save.Local.serverCopy, there.local.serverCopy);

    /// <summary>
    /// Sends the last copy when the game closes or its player leaves his account. A dead line holds him up only for a
    /// moment.
    /// </summary>
    public async Task Finish()
    {
        if (!_save.CanSaveLast || !IsPossible)
            return;
        _sent.IsFinishing = true;
        try
        {
            await SendLast();
        }
        finally
        {
            // He plays on if he stays in his account after all.
            _sent.IsFinishing = false;
        }
    }

    async Task SendLast()
    {
        // The run may go on elsewhere, so the server must hear what was found in it so far.
        RunSessionReportDispatcher.FinalizeAndDispatch(_save.Identity.Owner, "");
        Task latest = Task.Delay(TimeSpan.FromSeconds(LongestGoodbyeSeconds), _save.Clock);
        // The copy needs the answers, too: a run whose payment isn't confirmed in it would bring nothing elsewhere.
        await Task.WhenAny(DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid), latest);
        _isWanted = true;
        _next = 0;
        _save.SaveGame();
        await _save.SaveToDisk();
        await Task.WhenAny(_sent.Last, latest);
    }

    IEnumerator Co_Save()
    {
        while (_isWanted)
        {
            yield return Wait.Until(() => _save.CanSave && IsDue);
            // At once, since "soon" never comes while a popup pauses the game.
            _save.SaveCheckpoint(SaveMode.MetaOnly, immediate: true);
            yield return Wait.RealSeconds(1);
        }
    }
}
