using System.Buffers;
using System.Collections;
using Engine;
using OutGame.Backend;

/// <summary>
/// Decides when the save is written. Messages that wait for the server are written together with it, so that the disk
/// never has a change without its message.
/// </summary>
/// <remarks>
/// Each save takes three steps. <see cref="SaveNow"/> makes its text at once, as a draft. When the next step of the
/// game begins, or the game rests, <see cref="HandOver"/> gives the newest draft to the disk, which works beside the
/// game. Once the disk has it, those who wait for the save, the server and the listeners hear of it. A save that the
/// disk refuses is made anew a little later, from what is played then.
/// </remarks>
public sealed class GameSaveWriter(SaveLoadDataManager save, SaveText text, SaveTrouble trouble)
{
    /// <summary>Seconds of game time in which further requests join one that can wait.</summary>
    const float JoinSeconds = 0.25f;

    /// <summary>How long a disk that has refused a save is left alone.</summary>
    const float RefusedSeconds = 5;

    // A late-game save is half a megabyte. Made anew each time, such texts stop the game for the garbage collector
    // every few saves.
    readonly Stack<ArrayBufferWriter<byte>> _spareTexts = [];

    /// <summary>Whether <see cref="SaveSoon"/> has asked for a save that isn't made yet.</summary>
    bool _isSaveDue;
    Routine? _savingSoon;

    /// <summary>The save that was made in this step; null once the disk has been given it.</summary>
    Draft? _draft;

    /// <summary>Ends when the newest save is on the disk; false when it was refused.</summary>
    Task<bool> _lastWrite = Task.FromResult(true);

    /// <summary>Ends when all have heard of the last save that the disk was given.</summary>
    Task _lastGiven = Task.CompletedTask;

    /// <summary>Whether the disk has refused a save, and no new one was made since then.</summary>
    bool _wasRefused;
    double _noRetryBefore;

    /// <summary>Raised when a save is on the disk, with a copy of it.</summary>
    public event Action<GameSaveData>? Saved;

    OutboundQueue Queue => field ??= Game.Own<OutboundQueue>();

    /// <summary>
    /// The text is complete when this returns. Another save in the same step replaces it before the disk gets it.
    /// </summary>
    public void SaveNow()
    {
        Draft now = _draft ?? new(_spareTexts.TryPop(out ArrayBufferWriter<byte>? spare) ? spare : new());
        _draft = now;
        _lastWrite = now.Written.Task;
        _wasRefused = false;
        now.Json.ResetWrittenCount();
        now.Queue = Queue.Take();
        try
        {
            GameSaveData kept = save.Checkpoints.ToKeep();
            now.Copy = save.Copies.Begin(kept, isBegun: now.Copy is not null);
            text.Write(kept, now.Json);
        }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            _draft = null;
            Answer(now.Queue, isKept: false);
            now.Written.SetResult(false);
        }
    }

    /// <summary>
    /// Called when a step begins, and while the game rests. Gives the disk the draft of the step before, and tries what
    /// it has refused again.
    /// </summary>
    public void HandOver()
    {
        if (MustSaveAnew())
            SaveAnew();
        if (_draft is not { } draft)
            return;
        _draft = null;
        _lastGiven = Give(draft, _lastGiven);
    }

    bool MustSaveAnew()
    {
        // A message has come after the text was made, and belongs to a change in it.
        if (_draft is not null)
            return Queue.IsUrgent;
        if (!_lastWrite.IsCompleted)
            return false;
        // If something waits for an answer of the disk, there is no pause after a refused save.
        if (Queue.IsUrgent && Queue.IsAwaited)
            return true;
        return (Queue.IsUrgent || _wasRefused) && Game.Current.Clock.RealTime >= _noRetryBefore;
    }

    void SaveAnew()
    {
        if (!save.IsInitialized)
            SaveQueue();
        else if (save.CanSave)
        {
            // This save also holds the changes that were to be saved soon.
            _isSaveDue = false;
            SaveNow();
        }
    }

    public void SaveSoon()
    {
        _isSaveDue = true;
        if (_savingSoon is not { HasEnded: false })
            _savingSoon = save.Run(Co_SaveSoon());
    }

    /// <summary>Called when the program ends. A save that the disk has refused gets its last try.</summary>
    public Task<bool> FinishForGood()
    {
        _isSaveDue |= _wasRefused;
        return Finish();
    }

    /// <inheritdoc cref="SaveLoadDataManager.SaveToDisk"/>
    public Task<bool> Finish()
    {
        if (!save.IsInitialized && Queue.IsUrgent)
            SaveQueue();
        bool hasNewMessages = Queue.IsUrgent && !Queue.IsRefused;
        if (!_isSaveDue && !hasNewMessages)
            return _lastWrite;
        // While a run is being put together, the whole run in the file stays as it is.
        if (save.IsAutoCommitSuppressed)
            return _lastWrite.IsCompleted ? Task.FromResult(false) : WithoutTheNewest(_lastWrite);
        _isSaveDue = false;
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
        _isSaveDue = false;
        HandOver();
        LocalSaveWriter.Instance.Delete().Watch("deleting the save");
    }

    /// <summary>
    /// Makes a save that is written nowhere, beside the game. Otherwise the first real save would keep the game waiting
    /// while its code is compiled.
    /// </summary>
    /// <param name="read">The text of the save that was loaded; null for a new player.</param>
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
        if (!_isSaveDue)
            yield break;
        _isSaveDue = false;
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

    async Task Give(Draft draft, Task earlier) => draft.Written.SetResult(await Write(draft, earlier));

    /// <param name="earlier">Ends when all have heard of the save before this one.</param>
    async Task<bool> Write(Draft draft, Task earlier)
    {
        string? packed = null;
        GameSaveData? written = null;
        bool isWritten;
        try
        {
            isWritten = await TryWrite(draft);
            if (isWritten)
                (packed, written) = await MakeCopies(draft);
        }
        finally
        {
            draft.Json.ResetWrittenCount();
            _spareTexts.Push(draft.Json);
        }
        if (draft.Copy is { } mark)
            save.Copies.Send(mark, packed);
        if (!isWritten)
            return false;
        // Otherwise a short save could be told before a longer one that is older, and listeners would keep that one.
        await earlier;
        if (written is not null)
            Saved.Tell(written, "save", nameof(SaveLoadDataManager.OnLocalSaved));
        return true;
    }

    async Task<bool> TryWrite(Draft draft)
    {
        try
        {
            await LocalSaveWriter.Instance.WriteAsync(draft.Json.WrittenMemory, draft.Queue);
        }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            Answer(draft.Queue, isKept: false);
            _wasRefused = true;
            trouble.TellRefusal(problem);
            return false;
        }
        trouble.EndRefusal();
        Answer(draft.Queue, isKept: true);
        return true;
    }

    /// <summary>
    /// Makes the copies of a finished save that the server and the listeners get, or null for those who want none. The
    /// save counts as written even if this fails.
    /// </summary>
    async Task<(string? Packed, GameSaveData? Written)> MakeCopies(Draft draft)
    {
        try
        {
            return (
                draft.Copy is null ? null : await SideWork.Run(() => PackedText.Pack(draft.Json.WrittenSpan)),
                Saved is null ? null : await SideWork.Run(() => text.Read(draft.Json.WrittenSpan))
            );
        }
        catch (Exception problem)
        {
            Log.Error("[save] a save is on the disk, but could not be copied", problem);
            return default;
        }
    }

    /// <summary>Tells the waiting messages whether they are on the disk.</summary>
    void Answer(OutboundText? queue, bool isKept)
    {
        if (!isKept)
            _noRetryBefore = Game.Current.Clock.RealTime + RefusedSeconds;
        if (queue is not null)
            Queue.Answer(queue, isKept);
    }

    /// <summary>The text of a save that isn't on the disk yet, and what goes with it.</summary>
    sealed class Draft(ArrayBufferWriter<byte> json)
    {
        public ArrayBufferWriter<byte> Json => json;

        /// <summary>The messages for the server at the same moment; null when the disk has them already.</summary>
        public OutboundText? Queue { get; set; }

        /// <summary>The mark of the server's copy; null when the server gets none.</summary>
        public SaveCopyMark? Copy { get; set; }

        public TaskCompletionSource<bool> Written { get; } = new(TaskCreationOptions.RunContinuationsAsynchronously);
    }
}
