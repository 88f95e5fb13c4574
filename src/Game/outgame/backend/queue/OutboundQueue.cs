using Engine;

namespace OutGame.Backend;

/// <summary>
/// The items that wait for the server, in order, and how many of them are on the disk. <see cref="GameSaveWriter"/>
/// writes them together with the save that holds the same changes.
/// </summary>
public sealed class OutboundQueue
{
    readonly List<Waiting> _waiting = [];
    readonly List<(long Version, TaskCompletionSource<bool> Answer)> _asked = [];
    Task<List<QueueItem>>? _reading;
    bool _isLoaded;
    long _version,
        _mustBeKept,
        _given,
        _kept;

    public bool IsEmpty => _waiting.Count == 0;

    /// <summary>The queue must be written now, without waiting for another save.</summary>
    public bool IsUrgent => _mustBeKept > _given && _isLoaded;

    /// <summary>A caller waits until the queue is on the disk.</summary>
    public bool IsAwaited => _asked.Count > 0;

    /// <summary>The disk did not take what it was last given.</summary>
    public bool IsRefused { get; private set; }

    public IEnumerable<QueueItem> Items => _waiting.Select(waiting => waiting.Item);

    /// <summary>
    /// The items that are on the disk together with the changes that they tell. Only these may be sent.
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

    /// <summary>Called when a field of the item was changed.</summary>
    public void Update(QueueItem item)
    {
        int at = IndexOf(item);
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
    /// Moves an item into the file of what can't be delivered, also when it was removed from the queue before.
    /// </summary>
    public void GiveUp(QueueItem item)
    {
        Files.AddDeadLetter(item);
        _waiting.RemoveAll(waiting => waiting.Item == item);
        Change();
    }

    /// <summary>Ends when all that waits now is on the disk, or when the disk refuses it.</summary>
    public Task<bool> Persist()
    {
        if (!_isLoaded)
            return RefuseSoon();
        if (_kept == _version)
            return Task.FromResult(true);
        _mustBeKept = _version;
        var answer = new TaskCompletionSource<bool>(TaskCreationOptions.RunContinuationsAsynchronously);
        _asked.Add((_version, answer));
        return answer.Task;
    }

    /// <summary>Like <see cref="Persist"/>, but waits only for new items, not for changes of old ones.</summary>
    public Task PersistNew() => _waiting.Count > 0 && _waiting[^1].Since > _kept ? Persist() : Task.CompletedTask;

    /// <summary>Not at once: screens would take it for a claim that is under way already.</summary>
    static async Task<bool> RefuseSoon()
    {
        await Task.Yield();
        return false;
    }

    /// <summary>The text for the disk; null when all of it is there.</summary>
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

    /// <summary>Tells whether the disk has taken a text.</summary>
    public void Answer(OutboundText text, bool isKept)
    {
        IsRefused = !isKept;
        if (isKept)
            _kept = Math.Max(_kept, text.Version);
        else
            _given = _kept;
        foreach ((long version, TaskCompletionSource<bool> answer) in _asked)
            if (version <= text.Version)
                answer.SetResult(isKept);
        _asked.RemoveAll(asked => asked.Version <= text.Version);
    }

    /// <summary>
    /// Reads the file once. While the disk doesn't give it, each call tries again. Until then nothing is written over
    /// it, and new items wait in memory.
    /// </summary>
    public void Load()
    {
        if (_isLoaded || _reading is { IsCompleted: false })
            return;
        try
        {
            // The queue may be asked for before the save is read, and then the last step may be only half written.
            if (_reading is null)
                LocalSaveWriter.Instance.FinishStep();
            // Later tries were made beside the game: a disk in trouble takes its time.
            List<QueueItem> items = _reading is null ? Files.Read() : _reading.GetAwaiter().GetResult();
            foreach (QueueItem item in items)
                // Without a failure only the line was missing. It may be back, and nothing may overtake these items.
                if (item.retryCount == 0)
                    item.nextAttemptUnixMs = item.createdAtUnixMs;
            // The game before this one may have left items that the disk had refused.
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

    /// <summary>Writing can wait a moment: an item that is sent twice counts once.</summary>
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

    /// <param name="Since">The first version of the queue that had the item.</param>
    readonly record struct Waiting(QueueItem Item, long Since, ReadOnlyMemory<byte> Text);
}
