using System.Collections;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives the server a copy of the newest save after each purchase in the camp, after each <see cref="Want"/>, and when
/// the game closes. So the player can go on at another device, and loses nothing if this disk fails. A copy that gets
/// lost is replaced by a newer one after a pause. The server inside the game gets none, since its files lie in the same
/// folder.
/// </summary>
/// <remarks>
/// Each copy has a mark that says on which earlier copies it is built. If another device has played on meanwhile, the
/// server refuses the copy. Then this device fetches the other save and merges both.
/// </remarks>
public sealed class SaveCopies(SaveLoadDataManager save)
{
    const float PauseSeconds = 30,
        LongestGoodbyeSeconds = 3,
        MessageSeconds = 8;

    readonly CopyMarks _marks = new();
    readonly GoodsWatch _goods = new();

    /// <summary>The run of which the player was told that it goes on elsewhere.</summary>
    string? _toldRun;

    /// <summary>Whether the server is to get a copy as soon as the pause after the last one is over.</summary>
    bool _isWanted;

    /// <summary>Whether the game waits for its last copy, since it closes or its player leaves his account.</summary>
    bool _isFinishing;

    /// <summary>The real time from which on the next copy may be sent.</summary>
    double _next;
    Routine? _waiting;
    Task _lastSent = Task.CompletedTask;

    /// <summary>
    /// Whether the run may have been taken up on another device. Then it belongs to that one, and may even be over.
    /// </summary>
    public bool IsRunInDoubt =>
        save.ActiveRun is { runId.Length: > 0 } run && run.runId == _toldRun && Continues.Used(run) == 0;

    bool IsDue => save.Clock.RealTime >= _next && IsPossible && save.IsLocalOwnedBy(AuthRuntimeContext.Uid);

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
            _waiting = save.Run(Co_Save());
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
        if (BackendEndpoints.IsElsewhere && _goods.HasChanged(kept, _marks))
            Want();
        if (!isBegun && !(_isWanted && IsDue))
            return null;
        _isWanted = false;
        _next = save.Clock.RealTime + PauseSeconds;
        return _marks.Next(kept);
    }

    /// <summary>Sends a save that is on the disk.</summary>
    /// <param name="packed">Null if the disk has refused the save, or if it couldn't be packed.</param>
    public void Send(SaveCopyMark mark, string? packed)
    {
        if (packed is null)
            Replace();
        else
            _lastSent = SendAfter(_lastSent, new() { mark = mark, packed = packed });
    }

    /// <inheritdoc cref="CopyMarks.GoBack"/>
    public void GoBack(GameSaveData there) => _marks.GoBack(save.Local.serverCopy, there.local.serverCopy);

    /// <summary>
    /// Sends the last copy when the game closes or its player leaves his account. A dead line holds him up only for a
    /// moment.
    /// </summary>
    public async Task Finish()
    {
        if (!save.CanSave || !IsPossible)
            return;
        _isFinishing = true;
        try
        {
            await SendLast();
        }
        finally
        {
            // He plays on if he stays in his account after all.
            _isFinishing = false;
        }
    }

    async Task SendLast()
    {
        // The run may go on elsewhere, so the server must hear what was found in it so far.
        RunSessionReportDispatcher.FinalizeAndDispatch(save.Identity.Owner, "");
        Task latest = Task.Delay(TimeSpan.FromSeconds(LongestGoodbyeSeconds), save.Clock);
        // The copy needs the answers, too: a run whose payment isn't confirmed in it would bring nothing elsewhere.
        await Task.WhenAny(DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid), latest);
        _isWanted = true;
        _next = 0;
        save.SaveGame();
        await save.SaveToDisk();
        await Task.WhenAny(_lastSent, latest);
    }

    IEnumerator Co_Save()
    {
        while (_isWanted)
        {
            yield return Wait.Until(() => save.CanSave && IsDue);
            save.SaveAccountSoon();
            yield return Wait.RealSeconds(1);
        }
    }

    /// <summary>
    /// Called when a copy got lost. The player may stay in the camp for days, and nothing else would send one there.
    /// </summary>
    void Replace()
    {
        if (!_isFinishing)
            Want();
    }

    /// <summary>
    /// Tells the player once in each run. In the camp the other device's save is taken at once, which tells him, too.
    /// </summary>
    void TellOfOther()
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun || save.ActiveRun.runId == _toldRun)
            return;
        _toldRun = save.ActiveRun.runId;
        PopupCanvasManager.Instance.ShowSystemMessage("run.elsewhere", MessageSeconds);
    }

    /// <summary>Never fails, or no later copy would be sent.</summary>
    async Task SendAfter(Task earlier, SavePutCopyRequest copy)
    {
        await earlier;
        try
        {
            // The copy holds runs and goods, and the server must have heard of them first.
            await DurableOutboundQueue.FinishFlushAsync(AuthRuntimeContext.Uid);
            if (copy.mark.Name != save.Local.serverCopy.Name)
                return;
            ServerAnswer<SavePutCopyResponse> answer = await BackendClient.Ask(
                BackendClients.Save.PutCopyAsync(copy, CancellationToken.None)
            );
            if (answer.Said is null)
                Replace();
            else if (answer.Said.ok)
                _marks.Confirm(copy.mark, save.Local.serverCopy);
            else
                await Refused(copy.mark);
        }
        catch (OperationCanceledException)
        {
            // Another account plays by now, and its copies come after this one.
        }
        catch (Exception problem)
        {
            Log.Error("[save] the server has no copy of this save", problem);
        }
    }

    /// <summary>Called when the server has a newer save of another device.</summary>
    async Task Refused(SaveCopyMark copy)
    {
        if (_isFinishing)
        {
            await SendJoined(copy);
            return;
        }
        TellOfOther();
        GameCloudSaveAdapter.Instance.PullAgain();
    }

    /// <summary>
    /// Called when the server has refused the last copy of this game. Since the player may stay away from this device
    /// for long, it merges both devices' saves and sends the result. The save here takes that over at the next start.
    /// </summary>
    async Task SendJoined(SaveCopyMark refused)
    {
        PulledSave other = await PullJudge.Judge(save, save.Identity.Owner, await ServerSnapshot.FetchAsync());
        if (other.JoinForServer() is not { } both)
            return;
        // The save on the disk still has the refused mark. By it, the next start sees that its save is in this one.
        both.local.serverCopy.earlier.Add(refused.Name);
        // Under a name of its own, since this game may go on and send other copies.
        SaveCopyMark mark = new CopyMarks().Next(both);
        string packed = await SideWork.Run(() => PackedText.Pack(Encoding.UTF8.GetBytes(save.Text.Write(both))));
        await BackendClient.Ask(
            BackendClients.Save.PutCopyAsync(new() { mark = mark, packed = packed }, CancellationToken.None)
        );
    }
}
