using System.Text;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Brings copies of the save to the server, one after the other. One that gets lost is replaced by a newer one. If
/// another device has played on meanwhile, the server refuses the copy: its mark says on which earlier ones it is
/// built. Then this device fetches the other save and merges both.
/// </summary>
sealed class SentCopies(SaveLoadDataManager save, CopyMarks marks)
{
    const float MessageSeconds = 8,
        PatienceSeconds = 10;

    /// <summary>The run of which the player was told that it goes on elsewhere.</summary>
    string? _toldRun;

    /// <summary>Whether the last copy was lost by a fault of the game.</summary>
    bool _hasFailed;

    /// <summary>
    /// Whether the run may have been taken up on another device. Then it belongs to that one, and may even be over.
    /// </summary>
    public bool IsRunInDoubt =>
        save.ActiveRun is { runId.Length: > 0 } run && run.runId == _toldRun && Continues.Used(run) == 0;

    /// <summary>
    /// Whether the game waits for its last copy, since it closes or its player leaves his account. None follows then.
    /// </summary>
    public bool IsFinishing { get; set; }

    /// <summary>Ends when the server has answered to the last copy.</summary>
    public Task Last { get; private set; } = Task.CompletedTask;

    Moment Now =>
        IsFinishing
            ? Moment.Closing
            : GameManager.Instance.CurrentState switch
            {
                GameManager.GameState.InRun => Moment.InRun,
                GameManager.GameState.Camp when GameCloudSaveAdapter.Instance.IsKeptWaiting => Moment.InBusyCamp,
                _ => Moment.InCamp,
            };

    /// <summary>Sends a save that is on the disk.</summary>
    /// <param name="packed">Null if the disk has refused the save, or if it couldn't be packed.</param>
    public void Send(SaveCopyMark mark, string? packed)
    {
        if (packed is null)
            WantAnother();
        else
            Last = SendAfter(Last, new() { mark = mark, packed = packed });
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
                WantAnother();
            else if (answer.Said.ok)
            {
                marks.Confirm(copy.mark, save.Local.serverCopy);
                _hasFailed = false;
            }
            else
                await FollowRefusal(copy.mark);
        }
        catch (OperationCanceledException)
        {
            // Another account plays by now, and its copies come after this one.
        }
        catch (Exception problem)
        {
            Log.Error("[save] the server has no copy of this save", problem);
            // If the fault lies in the save, all copies of it fail, and one would follow the other without end.
            if (!_hasFailed)
                WantAnother();
            _hasFailed = true;
        }
    }

    /// <summary>
    /// Called when a copy got lost, or was refused for a save that can't be fetched now. The player may stay in the
    /// camp for days, and nothing else would send one there.
    /// </summary>
    void WantAnother()
    {
        if (!IsFinishing)
            save.Copies.Want();
    }

    /// <summary>Called when the server has a newer save of another device.</summary>
    async Task FollowRefusal(SaveCopyMark refused)
    {
        switch (Now)
        {
            case Moment.Closing:
                await SendJoined(refused);
                break;
            case Moment.InRun:
                TellOfRun();
                goto case Moment.InCamp;
            case Moment.InCamp:
                FetchOther().Watch("fetching the save that the server has in place of a copy");
                break;
            case Moment.InBusyCamp:
                await SendJoined(refused);
                // Otherwise the game would begin anew with the older save, and right afterwards again with this one.
                // The next copy doesn't wait for that: it may be the last one.
                if (!IsFinishing)
                    TryFetch().Watch("fetching the save that the server has got in place of both");
                break;
        }
    }

    /// <summary>Once for each run, since that may be the one that was played elsewhere.</summary>
    void TellOfRun()
    {
        if (save.ActiveRun.runId == _toldRun)
            return;
        _toldRun = save.ActiveRun.runId;
        PopupCanvasManager.Instance.ShowSystemMessage("run.elsewhere", MessageSeconds);
    }

    async Task FetchOther()
    {
        if (!await TryFetch())
            return;
        // Mostly that save is in place by then. He may only have to close a popup.
        await Task.Delay(TimeSpan.FromSeconds(PatienceSeconds), save.Clock);
        // Each copy gives the save here a new mark, which also names what he has bought since the last one. The server
        // refuses this one, too, and then gets both saves in one.
        if (Now == Moment.InBusyCamp)
            save.Copies.WantAtOnce();
    }

    /// <summary>Without an answer, the next copy that is refused leads here again.</summary>
    async Task<bool> TryFetch()
    {
        bool isAnswered = await GameCloudSaveAdapter.Instance.TryPullAgain();
        if (!isAnswered)
            WantAnother();
        return isAnswered;
    }

    /// <summary>
    /// Called when the server has refused a copy, and the other device's save can't be put in place soon: the game
    /// closes, or the camp isn't at rest. Since the player may stay away from this device for long, this merges both
    /// saves and sends the result. The save here takes that over later.
    /// </summary>
    async Task SendJoined(SaveCopyMark refused)
    {
        if (await ServerSnapshot.FetchAsync() is not { } told)
        {
            WantAnother();
            return;
        }
        PulledSave other = await PullJudge.Hear(save, save.Identity.Owner, told);
        if (other.JoinForServer() is not { } both)
            return;
        SaveCopyMark mark = CopyMarks.NextJoined(both, refused);
        string packed = await SideWork.Run(() => PackedText.Pack(Encoding.UTF8.GetBytes(save.Text.Write(both))));
        ServerAnswer<SavePutCopyResponse> answer = await BackendClient.Ask(
            BackendClients.Save.PutCopyAsync(new() { mark = mark, packed = packed }, CancellationToken.None)
        );
        if (answer.Said is not { ok: true })
            WantAnother();
    }

    /// <summary>
    /// Where a refused copy finds the player. The table in docs/copies.md says for each what follows, and why.
    /// </summary>
    enum Moment
    {
        Closing,
        InRun,

        /// <summary>Also when a run has just ended, or the first lessons go on.</summary>
        InCamp,

        /// <summary>
        /// The other device's save is here, but the camp isn't at rest: a popup is open, or the player hasn't spent his
        /// karma. He may leave it so for days, and the server refuses all copies until that save is in place.
        /// </summary>
        InBusyCamp,
    }
}
