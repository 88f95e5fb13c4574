using System.Buffers;
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Writes the save, at once or soon. Its text is taken when it is asked for; the disk works beside the game. What the
/// server still has to learn goes with it: a change and its message are never on the disk without each other.
/// </summary>
public sealed class GameSaveWriter(SaveLoadDataManager save, SaveText text)
{
    /// <summary>Seconds of game time in which further requests join one that can wait.</summary>
    const float JoinSeconds = 0.25f;

    /// <summary>Then the disk, which has refused a save, may have room for it.</summary>
    const float RefusedSeconds = 5;

    // A late-game save is half a megabyte. Made anew each time, such texts stop the game for the garbage collector
    // every few saves.
    readonly Stack<ArrayBufferWriter<byte>> _spareTexts = [];
    Taken? _taken;
    Routine? _savingSoon;
    Task<bool> _lastWrite = Task.FromResult(true);
    Task _lastGiven = Task.CompletedTask;
    double _refusedUntil;
    bool _wasRefused,
        _wasFailureTold;

    /// <summary>A save is on the disk; told with a copy of what it holds.</summary>
    public event Action<GameSaveData>? Saved;

    /// <summary>Something has changed that is in no save yet.</summary>
    public bool IsPending { get; private set; }

    OutboundQueue Queue => field ??= Game.Own<OutboundQueue>();

    /// <summary>
    /// The text is complete when this returns. The disk gets the last one of each step when that is over.
    /// </summary>
    public void SaveNow()
    {
        Taken now = _taken ?? new(_spareTexts.TryPop(out ArrayBufferWriter<byte>? spare) ? spare : new());
        _taken = now;
        _lastWrite = now.Written.Task;
        _wasRefused = false;
        now.Json.ResetWrittenCount();
        now.Queue = Queue.Take();
        try
        {
            GameSaveData kept = save.Checkpoints.ToKeep();
            now.Copy = save.Copies.Begin(kept.activeRun) ?? now.Copy;
            text.Write(kept, now.Json);
        }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            _taken = null;
            Answer(now.Queue, isKept: false);
            now.Written.SetResult(false);
        }
    }

    /// <summary>
    /// Gives the disk what was taken in the last step. What it has refused it gets again, until it stands there.
    /// </summary>
    public void HandOver()
    {
        if (MustBeTakenAnew())
            TakeAnew();
        if (_taken is not { } taken)
            return;
        _taken = null;
        _lastGiven = Give(taken, _lastGiven);
    }

    bool MustBeTakenAnew()
    {
        // It was taken between a change and its message.
        if (_taken is not null)
            return Queue.IsUrgent;
        if (!_lastWrite.IsCompleted)
            return false;
        // Whoever waits for the disk is told at once, also when it has just refused a save.
        if (Queue.IsUrgent && Queue.IsAwaited)
            return true;
        return (Queue.IsUrgent || _wasRefused) && Game.Current.Clock.RealTime >= _refusedUntil;
    }

    void TakeAnew()
    {
        if (!save.IsInitialized)
            SaveQueue();
        else if (save.CanSave)
        {
            // It holds what was to be saved soon.
            IsPending = false;
            SaveNow();
        }
    }

    public void SaveSoon()
    {
        IsPending = true;
        if (_savingSoon is not { HasEnded: false })
            _savingSoon = save.Run(Co_SaveSoon());
    }

    /// <summary>The program ends: what the disk has refused a moment ago gets its last try.</summary>
    public Task<bool> FinishForGood()
    {
        IsPending |= _wasRefused;
        return Finish();
    }

    /// <inheritdoc cref="SaveLoadDataManager.SaveToDisk"/>
    public Task<bool> Finish()
    {
        if (!save.IsInitialized && Queue.IsUrgent)
            SaveQueue();
        if (!IsPending && (!Queue.IsUrgent || Queue.IsRefused))
            return _lastWrite;
        // Who closes the game while it puts a run together finds the whole one that is in the file.
        if (save.IsAutoCommitSuppressed)
            return _lastWrite.IsCompleted ? Task.FromResult(false) : WithoutTheNewest(_lastWrite);
        IsPending = false;
        SaveNow();
        return _lastWrite;

        static async Task<bool> WithoutTheNewest(Task onItsWay)
        {
            await onItsWay;
            return false;
        }
    }

    public void Delete()
    {
        IsPending = false;
        HandOver();
        LocalSaveWriter.Instance.Delete().Watch("deleting the save");
    }

    /// <summary>As soon as there are screens: the save is read before the first one is there.</summary>
    public void Tell(string message, string? file = null)
    {
        save.Run(Co_Tell());

        IEnumerator Co_Tell()
        {
            // A scene may go in the very step in which its screens were free.
            PopupCanvasManager? screens = null;
            while (screens is null)
            {
                yield return Wait.Until(static () =>
                    PopupCanvasManager.InstanceOrNone is { Object.IsActive: true, systemMessageUI.IsShowing: false }
                );
                screens = PopupCanvasManager.InstanceOrNone;
            }
            screens.ShowSystemMessage(
                file is null ? message : Game.Of<Texts>().Format(message, file),
                waitForClick: true
            );
        }
    }

    /// <summary>
    /// The first save would keep the game waiting while its code is compiled. So that is done beside it, and the result
    /// is written to nowhere.
    /// </summary>
    public async Task Rehearse(string? read)
    {
        var json = new ArrayBufferWriter<byte>();
        await Task.Run(() =>
        {
            SaveRehearsal.Compile();
            text.Write(read is null ? NewSave.Create() : text.Read(read), json);
        });
        json.ResetWrittenCount();
        _spareTexts.Push(json);
    }

    IEnumerator Co_SaveSoon()
    {
        yield return Wait.EndOfStep;
        yield return Wait.Seconds(JoinSeconds);
        // On a slow disk saves would pile up until the memory is full.
        yield return Wait.Until(() => !save.IsAutoCommitSuppressed && _lastWrite.IsCompleted);
        if (!IsPending)
            yield break;
        IsPending = false;
        SaveNow();
    }

    /// <summary>No save is loaded that could hold the same changes.</summary>
    void SaveQueue()
    {
        if (Queue.Take() is { } queue)
            _lastWrite = WriteQueue();

        async Task<bool> WriteQueue()
        {
            try
            {
                await LocalSaveWriter.Instance.WriteAsync(queue);
            }
            catch (Exception problem)
            {
                Log.Error("[save] what the server has to learn could not be saved", problem);
                Answer(queue, isKept: false);
                return false;
            }
            Answer(queue, isKept: true);
            return true;
        }
    }

    async Task Give(Taken taken, Task earlier) => taken.Written.SetResult(await Write(taken, earlier));

    async Task<bool> Write(Taken taken, Task earlier)
    {
        GameSaveData? written = null;
        string? copy = null;
        try
        {
            await LocalSaveWriter.Instance.WriteAsync(taken.Json.WrittenMemory, taken.Queue);
            _wasFailureTold = false;
            Answer(taken.Queue, isKept: true);
            if (taken.Copy is not null)
                copy = await SideWork.Run(() => PackedText.Pack(taken.Json.WrittenSpan));
            if (Saved is not null)
                written = await SideWork.Run(() => text.Read(taken.Json.WrittenSpan));
        }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            Answer(taken.Queue, isKept: false);
            _wasRefused = true;
            TellOfFailure();
            return false;
        }
        finally
        {
            taken.Json.ResetWrittenCount();
            _spareTexts.Push(taken.Json);
        }
        if (taken.Copy is not null && copy is not null)
            save.Copies.Send(taken.Copy, copy);
        // A short save is read back sooner than a long one before it, and listeners would keep the older state.
        await earlier;
        if (written is null)
            return true;
        // One by one: a listener's mistake is neither a failed save nor a reason to keep it from the others.
        foreach (Action<GameSaveData> listener in Saved?.GetInvocationList() ?? [])
            try
            {
                listener(written);
            }
            catch (Exception problem)
            {
                Log.Error("[save] a listener of OnLocalSaved failed", problem);
            }
        return true;
    }

    void Answer(OutboundText? queue, bool isKept)
    {
        if (!isKept)
            _refusedUntil = Game.Current.Clock.RealTime + RefusedSeconds;
        if (queue is not null)
            Queue.Answer(queue, isKept);
    }

    /// <summary>Once, not with each of the saves that fail one after the other.</summary>
    void TellOfFailure()
    {
        if (_wasFailureTold || !save.IsAlive)
            return;
        _wasFailureTold = true;
        Tell("save.failed");
    }

    sealed class Taken(ArrayBufferWriter<byte> json)
    {
        public ArrayBufferWriter<byte> Json => json;

        /// <summary>As it was at the same moment; null when the disk has it.</summary>
        public OutboundText? Queue { get; set; }

        /// <summary>As the server shall know it; null when it gets none.</summary>
        public SaveCopyMark? Copy { get; set; }

        public TaskCompletionSource<bool> Written { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
