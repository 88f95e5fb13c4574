using System.Collections;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives the server a copy of the newest save on each floor, at the end of a run and when the game closes. So the
/// player can go on at another device, and loses nothing if this disk fails. A copy that gets lost is replaced by the
/// next one. The server inside the game gets none, since its files lie in the same folder.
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

    /// <summary>
    /// More starts than this never have to be remembered, since each one compares its save with the server's.
    /// </summary>
    const int RememberedStarts = 16;

    /// <summary>The mark of the newest copy that the server has from here, maybe since an earlier start.</summary>
    SaveCopyMark _taken = new();

    /// <summary>The name that all copies of this start of the game share; null before the first one.</summary>
    string? _name;

    /// <summary>The run of which the player was told that it goes on elsewhere.</summary>
    string? _toldRun;

    /// <summary>Whether the server is to get a copy as soon as the pause after the last one is over.</summary>
    bool _isWanted;

    /// <summary>Whether the game waits for its last copy, since it closes or its player signs out.</summary>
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

    /// <summary>Called when something has happened that the player would like to find on his other devices.</summary>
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
    public SaveCopyMark? Begin(GameSaveData kept)
    {
        if (!_isWanted || !IsDue)
            return null;
        _isWanted = false;
        _next = save.Clock.RealTime + PauseSeconds;
        if (kept.local.serverCopy.device != _name)
            Rename(kept.local.serverCopy);
        return Advance(kept);
    }

    /// <summary>Sends a save that is on the disk.</summary>
    public void Send(SaveCopyMark mark, string packed) =>
        _lastSent = SendAfter(_lastSent, new() { mark = mark, packed = packed });

    /// <summary>
    /// Sends the last copy when the game closes or its player signs out. A dead line holds him up only for a moment.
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
            // He plays on if he can't be signed out.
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

    /// <summary>Turns the save's mark into that of the next copy, and returns a copy of it for sending.</summary>
    static SaveCopyMark Advance(GameSaveData kept)
    {
        SaveCopyMark mark = kept.local.serverCopy;
        mark.number++;
        var bought = BoughtGoods.Of(kept);
        mark.run = new CopiedRun(CopiedPlace.Of(kept.activeRun), bought, HoldersOf(bought, kept.local)).ToString();
        return mark.Copy();
    }

    /// <summary>
    /// The copies that hold what was bought. The newest alone isn't enough: if it gets lost, another device goes on
    /// from an earlier one.
    /// </summary>
    static IReadOnlyList<string> HoldersOf(BoughtGoods bought, LocalData local)
    {
        SaveCopyMark mark = local.serverCopy;
        var before = CopiedRun.Of(local);
        IReadOnlyList<string> known = before.Bought is { } then && bought.AreAllIn(then) ? before.Holders : [];
        return known.Any(name => name.StartsWith(mark.device + "/", StringComparison.Ordinal))
            ? known
            : [.. known.TakeLast(RememberedStarts - 1), mark.Name];
    }

    /// <summary>
    /// Gives the copies of this start a name of their own. Two devices may have begun with the same folder, and their
    /// copies must not look alike.
    /// </summary>
    void Rename(SaveCopyMark mark)
    {
        _taken = mark.Copy();
        if (mark.device.Length > 0)
            mark.earlier = [.. mark.earlier.TakeLast(RememberedStarts - 1), mark.Name];
        _name = IdentityService.NewSecret()[..16];
        mark.device = _name;
        mark.number = 0;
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
            if (answer.Said is { ok: true })
                Taken(copy.mark);
            else if (answer.Said is not null)
                await Refused(copy.mark);
        }
        catch (Exception problem) when (problem is not OperationCanceledException)
        {
            Log.Error("[save] the server has no copy of this save", problem);
        }
    }

    void Taken(SaveCopyMark copy)
    {
        _taken = copy;
        // This copy has replaced the one that was to be ignored, so the next one of another device counts again.
        if (save.Local.serverCopy.seen == SaveCopyMark.Any)
            save.Local.serverCopy.seen = "";
    }

    /// <summary>Called when the server has a newer save of another device.</summary>
    async Task Refused(SaveCopyMark copy)
    {
        if (copy.Name == save.Local.serverCopy.Name)
            TakeBack(save.Local.serverCopy);
        if (_isFinishing)
        {
            await SendJoined(copy);
            return;
        }
        TellOfOther();
        GameCloudSaveAdapter.Instance.PullAgain();
    }

    /// <summary>
    /// Takes back the mark of a copy that the server has refused, so that this save counts again as the one before.
    /// </summary>
    void TakeBack(SaveCopyMark mark)
    {
        mark.device = _taken.device;
        mark.number = _taken.number;
        mark.earlier = _taken.earlier;
        mark.run = _taken.run;
    }

    /// <summary>
    /// Called when the server has refused the last copy of this game. Since the player may stay away from this device for
    /// long, it merges both devices' saves and sends the result. The save here takes that over at the next start.
    /// </summary>
    /// <param name="refused">The mark of the refused copy, which the save on the disk has, too.</param>
    async Task SendJoined(SaveCopyMark refused)
    {
        PulledSave other = await PulledSave.Judge(
            save,
            save.Identity.Owner,
            await ServerSnapshot.FetchAsync(),
            isForced: false,
            isNewAccount: false,
            prefersCopy: false
        );
        if (other.Join() is not { } both)
            return;
        SaveCopyMark mark = both.local.serverCopy;
        mark.device = refused.device;
        mark.number = refused.number;
        Rename(mark);
        SaveCopyMark sent = Advance(both);
        string packed = await SideWork.Run(() => PackedText.Pack(Encoding.UTF8.GetBytes(save.Text.Write(both))));
        await BackendClient.Ask(
            BackendClients.Save.PutCopyAsync(new() { mark = sent, packed = packed }, CancellationToken.None)
        );
    }
}
