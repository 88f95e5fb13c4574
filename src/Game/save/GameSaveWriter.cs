using System.Buffers;
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Writes the save, at once or soon. The text is made in the step that asks for it, and the disk works beside the game.
/// Messages that wait for the server are written together with the save, so that the disk never has a change without
/// its message.
/// </summary>
public sealed class GameSaveWriter(SaveLoadDataManager save, SaveText text)
{
    /// <summary>Seconds of game time in which further requests join one that can wait.</summary>
    const float JoinSeconds = 0.25f;

    /// <summary>How long a disk that has refused a save is left alone.</summary>
    const float RefusedSeconds = 5;

    // A late-game save is half a megabyte. Made anew each time, such texts stop the game for the garbage collector
    // every few saves.
    readonly Stack<ArrayBufferWriter<byte>> _spareTexts = [];
    Taken? _taken;
    Routine? _savingSoon;
    Task<bool> _lastWrite = Task.FromResult(true);
    Task _lastGiven = Task.CompletedTask;
    double _refusedUntil;

    /// <summary>Whether something has changed that is in no save yet.</summary>
    bool _isPending;
    bool _wasRefused,
        _wasFailureTold;

    /// <summary>Raised when a save is on the disk, with a copy of it.</summary>
    public event Action<GameSaveData>? Saved;

    OutboundQueue Queue => field ??= Game.Own<OutboundQueue>();

    /// <summary>
    /// The text is complete when this returns. At the end of the step, the disk gets the last text that was made in it.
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
    /// Gives the disk the save of the last step. One that the disk has refused is made anew, until it is written.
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
        // A message has come after the text was made, and belongs to a change in it.
        if (_taken is not null)
            return Queue.IsUrgent;
        if (!_lastWrite.IsCompleted)
            return false;
        // If something waits for an answer of the disk, there is no pause after a refused save.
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
            // This save also holds the changes that were to be saved soon.
            _isPending = false;
            SaveNow();
        }
    }

    public void SaveSoon()
    {
        _isPending = true;
        if (_savingSoon is not { HasEnded: false })
            _savingSoon = save.Run(Co_SaveSoon());
    }

    /// <summary>Called when the program ends. A save that the disk has refused gets its last try.</summary>
    public Task<bool> FinishForGood()
    {
        _isPending |= _wasRefused;
        return Finish();
    }

    /// <inheritdoc cref="SaveLoadDataManager.SaveToDisk"/>
    public Task<bool> Finish()
    {
        if (!save.IsInitialized && Queue.IsUrgent)
            SaveQueue();
        if (!_isPending && (!Queue.IsUrgent || Queue.IsRefused))
            return _lastWrite;
        // While a run is being put together, the whole run in the file stays as it is.
        if (save.IsAutoCommitSuppressed)
            return _lastWrite.IsCompleted ? Task.FromResult(false) : WithoutTheNewest(_lastWrite);
        _isPending = false;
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
        _isPending = false;
        HandOver();
        LocalSaveWriter.Instance.Delete().Watch("deleting the save");
    }

    /// <summary>Shows the message as soon as there are screens. The save is read before the first one.</summary>
    public void Tell(string message, string? file = null)
    {
        save.Run(Co_Tell());

        IEnumerator Co_Tell()
        {
            // Asked again, since the scene may have gone in the very step in which its screens were free.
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
    /// Makes a save that is written nowhere, beside the game. Otherwise the first real save would keep the game waiting
    /// while its code is compiled.
    /// </summary>
    public async Task Rehearse(string? read)
    {
        var json = new ArrayBufferWriter<byte>();
        // Not as SideWork, since nothing waits for it: a test would stand still meanwhile.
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
        if (!_isPending)
            yield break;
        _isPending = false;
        SaveNow();
    }

    /// <summary>Writes the messages alone, while no save is loaded that could hold their changes.</summary>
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
        (SaveCopyMark Mark, string Packed)? copy = null;
        try
        {
            await LocalSaveWriter.Instance.WriteAsync(taken.Json.WrittenMemory, taken.Queue);
            _wasFailureTold = false;
            Answer(taken.Queue, isKept: true);
            if (taken.Copy is { } mark)
                copy = (mark, await SideWork.Run(() => PackedText.Pack(taken.Json.WrittenSpan)));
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
        if (copy is { } sent)
            save.Copies.Send(sent.Mark, sent.Packed);
        // Otherwise a short save could be told before a longer one that is older, and listeners would keep that one.
        await earlier;
        if (written is not null)
            Saved.Tell(written, "save", nameof(SaveLoadDataManager.OnLocalSaved));
        return true;
    }

    void Answer(OutboundText? queue, bool isKept)
    {
        if (!isKept)
            _refusedUntil = Game.Current.Clock.RealTime + RefusedSeconds;
        if (queue is not null)
            Queue.Answer(queue, isKept);
    }

    /// <summary>Tells the player once, and not with each save that fails after it.</summary>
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

        /// <summary>The messages for the server at the same moment; null when the disk has them already.</summary>
        public OutboundText? Queue { get; set; }

        /// <summary>The mark of the server's copy; null when the server gets none.</summary>
        public SaveCopyMark? Copy { get; set; }

        public TaskCompletionSource<bool> Written { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
