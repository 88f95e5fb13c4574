using System.Buffers;
using System.Collections;
using Engine;

/// <summary>Writing `gameSave.json`. The text is taken at once; the disk works beside the game.</summary>
public partial class SaveLoadDataManager
{
    public const string FileName = "gameSave.json";

    /// <summary>Seconds of game time in which further requests join one that can wait.</summary>
    public float saveCoalesceWindow = 0.25f;

    // A late-game save is half a megabyte. Made anew each time, such texts stop the game for the garbage collector every few saves.
    readonly Stack<ArrayBufferWriter<byte>> _spareTexts = [];
    Routine? _savingSoon;
    bool _isSavePending;
    Task<bool> _lastWrite = Task.FromResult(true);
    bool _wasFailureTold;

    /// <summary>A save is on the disk; told with a copy of what it holds.</summary>
    public event Action<GameSaveData>? OnLocalSaved;

    /// <summary>The game's own, so that the manager of the next scene reads what this one is still writing.</summary>
    LocalSaveWriter File
    {
        get
        {
            if (Game.Find<LocalSaveWriter>() is { } known) return known;
            var file = new LocalSaveWriter(Game.Of<IFiles>(), FileName);
            Game.Add(file);
            return file;
        }
    }

    /// <param name="immediate">Now; otherwise soon, together with what else changes until then.</param>
    public void SaveCheckpoint(SaveMode mode, bool immediate)
    {
        if (!CanSave) return;
        if (mode == SaveMode.RuntimeAlways || mode == SaveMode.AutoRuntimeIfInRun && CurrentStage != StageType.Tutorial)
        {
            if (CanCommitRuntimeSnapshot() && ShouldPersistRunSnapshot()) CommitRuntimeIntoSave();
            else if (ShouldPersistHubPreparation()) CommitHubPreparationIntoSave(false);
        }
        if (immediate) SaveGame();
        else SaveSoonInternal();
    }

    /// <summary>
    /// The text is complete when this returns and is next in the writer's queue. Asks for no permission: callers look at
    /// <see cref="IsInitialized"/> and <see cref="IsAutoCommitSuppressed"/> themselves, or call <see cref="SaveCheckpoint"/>.
    /// </summary>
    public void SaveGame()
    {
        if (!_spareTexts.TryPop(out ArrayBufferWriter<byte>? json)) json = new();
        try { _json.Write(CreatePersistableGameData(), json); }
        catch (Exception problem)
        {
            Log.Error("[save] Save failed", problem);
            _lastWrite = Task.FromResult(false);
            return;
        }
        _lastWrite = Write(json, _lastWrite);
    }

    /// <summary>
    /// Writes what still waits and ends when all is on the disk; false when the newest save is not. Wait for it
    /// before the server learns of something that the save must hold.
    /// </summary>
    public Task<bool> SaveToDisk()
    {
        if (!_isSavePending) return _lastWrite;
        // Who closes the game while it puts a run together finds the whole one that is in the file.
        if (IsAutoCommitSuppressed) return _lastWrite.IsCompleted ? Task.FromResult(false) : WithoutTheNewest(_lastWrite);
        _isSavePending = false;
        SaveGame();
        return _lastWrite;

        static async Task<bool> WithoutTheNewest(Task onItsWay)
        {
            await onItsWay;
            return false;
        }
    }

    /// <summary>The model itself, with the run as it stands now.</summary>
    public string ExportJson() => _json.Write(CurrentGameData);

    /// <summary>A copy of exactly what a save would write now.</summary>
    public GameSaveData CreateGameDataSnapshot() => CloneGameDataSnapshot(CreatePersistableGameData());

    void SaveSoonInternal()
    {
        _isSavePending = true;
        if (_savingSoon is not { HasEnded: false }) _savingSoon = Run(Co_SaveSoon());
    }

    /// <summary>For changes that are recorded on their own and need no run to be brought up to date.</summary>
    void SaveNowIfAllowed()
    {
        if (CanSave) SaveGame();
    }

    void SaveSoonIfAllowed()
    {
        if (CanSave) SaveSoonInternal();
    }

    IEnumerator Co_SaveSoon()
    {
        yield return Wait.EndOfStep;
        if (saveCoalesceWindow > 0) yield return Wait.Seconds(saveCoalesceWindow);
        // On a slow disk saves would pile up until the memory is full.
        yield return Wait.Until(() => !IsAutoCommitSuppressed && _lastWrite.IsCompleted);
        if (!_isSavePending) yield break;
        _isSavePending = false;
        SaveGame();
    }

    async Task<bool> Write(ArrayBufferWriter<byte> json, Task earlier)
    {
        GameSaveData? written = null;
        try
        {
            await File.WriteAsync(json.WrittenMemory);
            _wasFailureTold = false;
            if (OnLocalSaved is not null) written = await Task.Run(() => ReadCopy(json.WrittenSpan));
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
        foreach (Action<GameSaveData> listener in OnLocalSaved?.GetInvocationList() ?? [])
            try { listener(written); }
            catch (Exception problem) { Log.Error("[save] a listener of OnLocalSaved failed", problem); }
        return true;
    }

    /// <summary>Once, not with each of the saves that fail one after the other.</summary>
    void TellOfFailure()
    {
        if (_wasFailureTold || !IsAlive) return;
        _wasFailureTold = true;
        Run(Co_Tell("save.failed"));
    }

    GameSaveData CreatePersistableGameData()
    {
        if (ShouldPersistRunSnapshot()) CapturePersistedActiveRunSnapshot();
        GameSaveData now = CurrentGameData;
        if (_keptRun is null || !now.activeRun.runInProgress) return now;
        return new() { version = now.version, server = now.server, persistent = now.persistent, activeRun = _keptRun, local = now.local };
    }
}
