using System.Collections;
using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Gives the server the newest save, so that its player goes on elsewhere, and loses nothing with this disk: on each
/// floor, at the end of a run and when the game closes. One that gets lost is replaced by the next. The server inside
/// the game gets none: it lies in the same folder.
/// </summary>
public sealed class SaveCopies(SaveLoadDataManager save)
{
    const float PauseSeconds = 30,
        LongestGoodbyeSeconds = 3,
        MessageSeconds = 8;

    /// <summary>
    /// Each start tells the server what it has, and is told what it lacks. So it never comes to this.
    /// </summary>
    const int RememberedStarts = 16;

    /// <summary>Of the newest copy that the server has, or that was there at the start.</summary>
    SaveCopyMark _taken = new();

    /// <summary>Marks the copies of this start of the game.</summary>
    string? _name;

    /// <summary>The run of which the player knows that it goes on elsewhere.</summary>
    string? _toldRun;
    bool _isWanted;

    /// <summary>In real time.</summary>
    double _next;
    Routine? _waiting;
    Task _lastSent = Task.CompletedTask;

    /// <summary>
    /// The player was on another machine meanwhile. A run belongs to the machine that has taken it up last; on the one
    /// before, it may be over.
    /// </summary>
    public bool IsRunInDoubt =>
        save.ActiveRun is { runId.Length: > 0 } run && run.runId == _toldRun && Continues.Used(run) == 0;

    bool IsDue => save.Clock.RealTime >= _next && IsPossible && save.IsLocalOwnedBy(AuthRuntimeContext.Uid);

    static bool IsPossible => BackendEndpoints.IsElsewhere && AuthManager.Instance.IsServerSessionReady;

    /// <summary>Something has happened that he would like to find elsewhere.</summary>
    public void Want()
    {
        if (!BackendEndpoints.IsElsewhere)
            return;
        _isWanted = true;
        if (_waiting is not { HasEnded: false })
            _waiting = save.Run(Co_Save());
    }

    /// <summary>What is being written now goes to the server too; null for no.</summary>
    public SaveCopyMark? Begin(ActiveRunData run)
    {
        if (!_isWanted || !IsDue)
            return null;
        _isWanted = false;
        _next = save.Clock.RealTime + PauseSeconds;
        SaveCopyMark mark = save.Local.serverCopy;
        if (mark.device != _name)
            Rename(mark);
        return NextMark(mark, run, save.Local.runCount);
    }

    /// <summary>Sends a save that is on the disk.</summary>
    public void Send(SaveCopyMark mark, string packed) =>
        _lastSent = SendAfter(_lastSent, new() { mark = mark, packed = packed });

    /// <summary>The last one, for a moment: a dead line must keep no window open.</summary>
    public async Task Finish()
    {
        if (!save.CanSave || !IsPossible)
            return;
        // The run may go on elsewhere, and what was found in it counts there.
        RunSessionReportDispatcher.FinalizeAndDispatch(save.Identity.Owner, "");
        _isWanted = true;
        _next = 0;
        save.SaveGame();
        await save.SaveToDisk();
        await Task.WhenAny(_lastSent, Task.Delay(TimeSpan.FromSeconds(LongestGoodbyeSeconds), save.Clock));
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

    static SaveCopyMark NextMark(SaveCopyMark mark, ActiveRunData run, int runs)
    {
        mark.number++;
        string bought = RunMerge.DescribeBought(run, runs);
        mark.run = new CopiedRun(RunMerge.Describe(run), bought, HoldersOf(bought, mark)).ToString();
        return mark.Copy();
    }

    /// <summary>The newest one may get lost, and the other machine goes on from one before.</summary>
    static IReadOnlyList<string> HoldersOf(string bought, SaveCopyMark mark)
    {
        var before = CopiedRun.Parse(mark.run);
        IReadOnlyList<string> known = before.Bought == bought ? before.Holders : [];
        return known.Any(name => name.StartsWith(mark.device + "/", StringComparison.Ordinal))
            ? known
            : [.. known.TakeLast(RememberedStarts - 1), mark.Name];
    }

    /// <summary>
    /// Two machines with the same folder go on from the same save, and neither has what is played on the other.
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

    /// <summary>Once in each run. In the camp the other one's save comes here at once, which says so itself.</summary>
    void TellOfOther()
    {
        if (GameManager.Instance.CurrentState != GameManager.GameState.InRun || save.ActiveRun.runId == _toldRun)
            return;
        _toldRun = save.ActiveRun.runId;
        PopupCanvasManager.Instance.ShowSystemMessage("run.elsewhere", MessageSeconds);
    }

    /// <summary>Never fails, or none after it would be sent.</summary>
    async Task SendAfter(Task earlier, SavePutCopyRequest copy)
    {
        await earlier;
        try
        {
            // It speaks of runs and goods that the server must have heard of.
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
        // What was there before is gone. What comes from elsewhere now counts again.
        if (save.Local.serverCopy.seen == SaveCopyMark.Any)
            save.Local.serverCopy.seen = "";
    }

    /// <summary>The server has a newer one of another machine.</summary>
    async Task Refused(SaveCopyMark copy)
    {
        if (copy.Name == save.Local.serverCopy.Name)
            TakeBack(save.Local.serverCopy);
        if (save.Game.Application.IsQuitting)
        {
            await SendJoined(copy);
            return;
        }
        TellOfOther();
        GameCloudSaveAdapter.Instance.PullAgain();
    }

    /// <summary>
    /// Nobody has that copy. Whoever has played nothing since the one before is still where that was made.
    /// </summary>
    void TakeBack(SaveCopyMark mark)
    {
        mark.device = _taken.device;
        mark.number = _taken.number;
        mark.earlier = _taken.earlier;
        mark.run = _taken.run;
    }

    /// <summary>
    /// This machine may stay off for long now. What was played on both goes to the server, and comes into the save here
    /// with the next start.
    /// </summary>
    /// <param name="refused">The disk has it under that name.</param>
    async Task SendJoined(SaveCopyMark refused)
    {
        var other = new PulledSave(
            save,
            save.Identity.Owner,
            await ServerSnapshot.FetchAsync(),
            new(),
            isPlaying: true
        );
        PullDecision decision = await other.Decide(isNewAccount: false, prefersCopy: false);
        if (other.Join(decision) is not { } both)
            return;
        SaveCopyMark mark = both.local.serverCopy;
        mark.device = refused.device;
        mark.number = refused.number;
        Rename(mark);
        SaveCopyMark sent = NextMark(mark, both.activeRun, both.local.runCount);
        string packed = await SideWork.Run(() => PackedText.Pack(Encoding.UTF8.GetBytes(new SaveText().Write(both))));
        await BackendClient.Ask(
            BackendClients.Save.PutCopyAsync(new() { mark = sent, packed = packed }, CancellationToken.None)
        );
    }
}
