using Engine;

namespace OutGame.Backend;

/// <summary>
/// The items that wait for the server, in order. Each change of the queue gives it a new version number.
/// <see cref="GameSaveWriter"/> writes the newest version together with the save that holds the same changes: it takes
/// the text by <see cref="Take"/>, and reports by <see cref="Answer"/> whether the disk has accepted it.
/// </summary>
public sealed class OutboundQueue
{
    readonly List<Waiting> _waiting = [];

    /// <summary>Callers that wait until a version is on the disk.</summary>
    readonly List<(long Version, TaskCompletionSource<bool> Answer)> _asked = [];

    /// <summary>A later try to read the file, after the first has failed.</summary>
    Task<List<QueueItem>>? _reading;
    bool _isLoaded;

    /// <summary>The newest version.</summary>
    long _version;

    /// <summary>The newest version that has to be written without waiting for the next save.</summary>
    long _mustBeKept;

    /// <summary>The newest version that was given to the disk.</summary>
    long _given;

    /// <summary>The newest version that is on the disk.</summary>
    long _kept;

    public bool IsEmpty => _waiting.Count == 0;

    /// <summary>The queue must be written now, without waiting for another save.</summary>
    public bool IsUrgent => _mustBeKept > _given && _isLoaded;

    /// <summary>Whether somebody waits until the queue is on the disk.</summary>
    public bool IsAwaited => _asked.Count > 0;

    /// <summary>Whether the last writing has failed.</summary>
    public bool IsRefused { get; private set; }

    public IEnumerable<QueueItem> Items => _waiting.Select(waiting => waiting.Item);

    /// <summary>
    /// The items that are on the disk, together with the changes that they tell the server of. Only these may be sent.
    /// </summary>
    public IEnumerable<QueueItem> Kept =>
        _waiting.TakeWhile(waiting => waiting.Since <= _kept).Select(waiting => waiting.Item);

    static OutboundFiles Files => LocalSaveWriter.Instance.Queue;

    public bool Has(QueueItem? item) => IndexOf(item) >= 0;

    public void Add(QueueItem item)
    {
        item.createdAtUnixMs = item.nextAttemptUnixMs = DurableOutboundQueue.NowUnixMs();
        _mustBeKept = ++_version;
        _waiting.Add(new(item, _version, Files.Write(item)));
    }

    /// <summary>Must be called after a field of the item was changed.</summary>
    public void Update(QueueItem item)
    {
        int at = IndexOf(item);
        // The game may have removed the item while it was being sent.
        if (at < 0)
            return;
        _waiting[at] = _waiting[at] with { Text = Files.Write(item) };
        Change();
    }

    public int Remove(Predicate<QueueItem> isMeant)
    {
        int removed = _waiting.RemoveAll(waiting => isMeant(waiting.Item));
        if (removed > 0)
            Change();
        return removed;
    }

    /// <summary>
    /// Moves an item into the file of undelivered items, even if it is no longer in the queue.
    /// </summary>
    public void GiveUp(QueueItem item)
    {
        Files.AddDeadLetter(item);
        _waiting.RemoveAll(waiting => waiting.Item == item);
        Change();
    }

    /// <summary>Waits until all present items are on the disk. False if the disk refuses them.</summary>
    public async Task<bool> Persist()
    {
        if (!_isLoaded)
        {
            // Screens take an answer that is there at once for a claim that is already under way.
            await Task.Yield();
            return false;
        }
        if (_kept == _version)
            return true;
        _mustBeKept = _version;
        var answer = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        _asked.Add((_version, answer));
        // Not simply returned: whoever waits for this task and for something else, as WaitAsync does, would hear of its
        // end by another thread, and many steps late on a busy machine.
        return await answer.Task;
    }

    /// <summary>Like <see cref="Persist"/>, but doesn't wait if only fields of old items have changed.</summary>
    public Task PersistNew() => _waiting.Count > 0 && _waiting[^1].Since > _kept ? Persist() : Task.CompletedTask;

    /// <summary>The newest version as text for the disk. Null if it is already there.</summary>
    public OutboundText? Take()
    {
        if (!_isLoaded || _kept == _version)
            return null;
        var items = new ReadOnlyMemory<byte>[_waiting.Count];
        for (int i = 0; i < items.Length; i++)
            items[i] = _waiting[i].Text;
        _given = _version;
        return Files.Take(_version, items);
    }

    /// <summary>
    /// Called when a text was written, or could not be. Texts are written in the order of their versions.
    /// </summary>
    public void Answer(OutboundText text, bool isKept)
    {
        IsRefused = !isKept;
        if (isKept)
            _kept = text.Version;
        // Makes the queue urgent again, if it was.
        else
            _given = _kept;
        foreach ((long version, TaskCompletionSource<bool> answer) in _asked)
            if (version <= text.Version)
                answer.SetResult(isKept);
        _asked.RemoveAll(asked => asked.Version <= text.Version);
    }

    /// <summary>
    /// Reads the file, once. If that fails, later calls try again. Until it succeeds, the file isn't written over, and
    /// new items wait in memory.
    /// </summary>
    public void Load()
    {
        if (_isLoaded || _reading is { IsCompleted: false })
            return;
        try
        {
            // The queue may be needed before the save is read, and the last game may have stopped in the middle of
            // writing both.
            if (_reading is null)
                LocalSaveWriter.Instance.FinishStep();
            // Later tries run on another thread, since a failing disk can be slow.
            List<QueueItem> items = _reading is null ? Files.Read() : _reading.GetAwaiter().GetResult();
            foreach (QueueItem item in items)
                // An item that hasn't failed only waits for the network. That may be back, so the item is due at once;
                // otherwise newer ones would overtake it.
                if (item.retryCount == 0)
                    item.nextAttemptUnixMs = item.createdAtUnixMs;
            // An earlier game in this program may have left items that aren't on the disk yet.
            long since = 0;
            if (!Files.IsWritten)
            {
                since = ++_version;
                _mustBeKept = since;
            }
            _waiting.InsertRange(0, items.Select(item => new Waiting(item, since, Files.Write(item))));
            _isLoaded = true;
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            if (_reading is null)
                Log.Error("[queue] what waits for the server can't be read just now", problem);
            OutboundFiles files = Files;
            _reading = Task.Run(files.Read);
        }
    }

    /// <summary>
    /// Notes a change that isn't urgent. If it never reaches the disk, an item may be sent twice, and the server counts
    /// it only once.
    /// </summary>
    void Change()
    {
        _version++;
        SaveLoadDataManager.Instance.SaveAccountSoon();
    }

    int IndexOf(QueueItem? item)
    {
        for (int i = 0; i < _waiting.Count; i++)
            if (_waiting[i].Item == item)
                return i;
        return -1;
    }

    /// <param name="Since">The first version of the queue that contained the item.</param>
    readonly record struct Waiting(QueueItem Item, long Since, ReadOnlyMemory<byte> Text);
}
