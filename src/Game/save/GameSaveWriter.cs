using System.Buffers;
using System.Collections;
using Engine;

/// <summary>Writes the save, at once or soon. Its text is taken when it is asked for; the disk works beside the game.</summary>
public sealed class GameSaveWriter(SaveLoadDataManager save, SaveText text)
{
    /// <summary>Seconds of game time in which further requests join one that can wait.</summary>
    const float JoinSeconds = 0.25f;

    // A late-game save is half a megabyte. Made anew each time, such texts stop the game for the garbage collector every few saves.
    readonly Stack<ArrayBufferWriter<byte>> _spareTexts = [];
    Routine? _savingSoon;
    Task<bool> _lastWrite = Task.FromResult(true);
    bool _wasFailureTold;

    /// <summary>A save is on the disk; told with a copy of what it holds.</summary>
    public event Action<GameSaveData>? Saved;

    /// <summary>Something has changed that is in no save yet.</summary>
    public bool IsPending { get; private set; }

    /// <summary>The game's own, so that a game that begins anew reads what the one before is still writing.</summary>
    public LocalSaveWriter File => Game.Own(static () => new LocalSaveWriter(Game.Of<IFiles>(), SaveLoadDataManager.FileName));

    /// <summary>The text is complete when this returns and is next in the writer's queue.</summary>
    public void SaveNow()
    {
        if (!_spareTexts.TryPop(out ArrayBufferWriter<byte>? json)) json = new();
        try { text.Write(save.Checkpoints.ToKeep(), json); }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            _lastWrite = Task.FromResult(false);
            return;
        }
        _lastWrite = Write(json, _lastWrite);
    }

    public void SaveSoon()
    {
        IsPending = true;
        if (_savingSoon is not { HasEnded: false }) _savingSoon = save.Run(Co_SaveSoon());
    }

    /// <inheritdoc cref="SaveLoadDataManager.SaveToDisk"/>
    public Task<bool> Finish()
    {
        if (!IsPending) return _lastWrite;
        // Who closes the game while it puts a run together finds the whole one that is in the file.
        if (save.IsAutoCommitSuppressed) return _lastWrite.IsCompleted ? Task.FromResult(false) : WithoutTheNewest(_lastWrite);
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
        File.Delete().Watch("deleting the save");
    }

    /// <summary>As soon as there are screens: the save is read before the first one is there.</summary>
    public void Tell(string message)
    {
        save.Run(Co_Tell());

        IEnumerator Co_Tell()
        {
            yield return Wait.Until(() => PopupCanvasManager.TryGetInstance(out PopupCanvasManager? popups) && popups is { Object.IsActive: true, systemMessageUI.IsShowing: false });
            PopupCanvasManager.Instance?.ShowSystemMessage(message, waitForClick: true);
        }
    }

    /// <summary>The first save would keep the game waiting while its code is compiled. So that is done beside it, and the result is written to nowhere.</summary>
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
        if (!IsPending) yield break;
        IsPending = false;
        SaveNow();
    }

    async Task<bool> Write(ArrayBufferWriter<byte> json, Task earlier)
    {
        GameSaveData? written = null;
        try
        {
            await File.WriteAsync(json.WrittenMemory);
            _wasFailureTold = false;
            if (Saved is not null) written = await Task.Run(() => text.Read(json.WrittenSpan));
        }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            TellOfFailure();
            return false;
        }
        finally
        {
            json.ResetWrittenCount();
            _spareTexts.Push(json);
        }
        // A short save is read back sooner than a long one before it, and listeners would keep the older state.
        await earlier;
        if (written is null) return true;
        // One by one: a listener's mistake is neither a failed save nor a reason to keep it from the others.
        foreach (Action<GameSaveData> listener in Saved?.GetInvocationList() ?? [])
            try { listener(written); }
            catch (Exception problem) { Log.Error("[save] a listener of OnLocalSaved failed", problem); }
        return true;
    }

    /// <summary>Once, not with each of the saves that fail one after the other.</summary>
    void TellOfFailure()
    {
        if (_wasFailureTold || !save.IsAlive) return;
        _wasFailureTold = true;
        Tell("save.failed");
    }
}
