using System.Buffers;
using System.Text;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// The two files of the queue: the items that wait, and those that could not be delivered ("dead letters"), which are
/// kept so that somebody can look into them. This object lives as long as the program, so that a game that starts again
/// in it also finds what isn't on the disk yet.
/// </summary>
public sealed class OutboundFiles(IFiles files)
{
    readonly SafeFile _queue = new(files, "outbound_queue.json"),
        _deadLetters = new(files, "outbound_queue.deadletter.json");
    readonly WireJson _json = new();

    // Used for each writing. After a week offline the text is so long that a new buffer each time would slow the game.
    readonly ArrayBufferWriter<byte> _text = new();
    readonly Lock _lock = new();
    readonly List<ReadOnlyMemory<byte>> _newDeadLetters = [];

    /// <summary>How many of the new dead letters are in the file already.</summary>
    int _deadLettersWritten;
    OutboundText? _newest,
        _written;

    /// <summary>Whether the newest text is on the disk.</summary>
    public bool IsWritten
    {
        get
        {
            lock (_lock)
                return _newest == _written;
        }
    }

    public SafeFile[] All => [_queue, _deadLetters];

    /// <exception cref="IOException">The file exists, but can't be read at the moment.</exception>
    public List<QueueItem> Read()
    {
        lock (_lock)
            if (_newest is not null)
            {
                string own = Encoding.UTF8.GetString(OutboundText.Join(_newest.Items).Span);
                return _json.Read<PersistedQueue>(own)!.items; // Our own text never says null.
            }
        _queue.EnsureReadable();
        return _queue.Read(Parse)?.items ?? [];
    }

    public void AddDeadLetter(QueueItem item)
    {
        lock (_lock)
            _newDeadLetters.Add(Write(item));
    }

    /// <summary>Notes the newest state of the queue, which is to be written.</summary>
    public OutboundText Take(long version, ReadOnlyMemory<byte>[] items)
    {
        lock (_lock)
        {
            _newest = new(version, items, _newDeadLetters.Count);
            return _newest;
        }
    }

    public byte[] Write(QueueItem item) => Encoding.UTF8.GetBytes(_json.Write(item));

    /// <summary>The new contents of the files. Not called on the game's thread; nor is <see cref="Wrote"/>.</summary>
    public IEnumerable<(SafeFile File, ReadOnlyMemory<byte> Text)> ToWrite(OutboundText text)
    {
        yield return (_queue, OutboundText.Join(text.Items, _text));
        ReadOnlyMemory<byte>[] added;
        lock (_lock)
            added = [.. _newDeadLetters.Take(text.DeadLetters).Skip(_deadLettersWritten)];
        if (added.Length == 0)
            yield break;
        List<QueueItem> earlier = _deadLetters.Read(Parse)?.items ?? [];
        // The old dead letters can't be read, so the new ones wait for the next time. The save, which is written in the
        // same step, must not wait for them.
        if (_deadLetters.IsRefused)
            yield break;
        yield return (
            _deadLetters,
            OutboundText.Join(earlier.Select(item => (ReadOnlyMemory<byte>)Write(item)).Concat(added))
        );
    }

    public void Wrote(OutboundText text)
    {
        lock (_lock)
        {
            _written = text;
            if (!_deadLetters.IsRefused)
                _deadLettersWritten = text.DeadLetters;
        }
    }

    /// <summary>An empty file is an empty queue.</summary>
    PersistedQueue? Parse(string text) => text.Length == 0 ? new() : _json.Read<PersistedQueue>(text);
}
