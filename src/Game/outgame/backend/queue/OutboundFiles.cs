using System.Buffers;
using System.Text;
using Engine;

namespace OutGame.Backend;

/// <summary>
/// The queue on the disk, and beside it the items that could never be delivered. This object lives as long as the
/// program: a game that begins anew must also find what isn't on the disk yet.
/// </summary>
public sealed class OutboundFiles(IFiles files)
{
    readonly SafeFile _queue = new(files, "outbound_queue.json"),
        _deadLetters = new(files, "outbound_queue.deadletter.json");
    readonly WireJson _json = new();

    // Used again and again. After a week without a line the text is so long that new ones would slow the game down.
    readonly ArrayBufferWriter<byte> _text = new();
    readonly Lock _lock = new();
    readonly List<ReadOnlyMemory<byte>> _newDeadLetters = [];
    int _deadLettersWritten;
    OutboundText? _newest,
        _written;

    /// <summary>The file holds what <see cref="Read"/> tells.</summary>
    public bool IsWritten
    {
        get
        {
            lock (_lock)
                return _newest == _written;
        }
    }

    public SafeFile[] All => [_queue, _deadLetters];

    /// <exception cref="IOException">The file is there, and the disk doesn't give it just now.</exception>
    public List<QueueItem> Read()
    {
        lock (_lock)
            if (_newest is not null)
                return Parse(Encoding.UTF8.GetString(OutboundText.Join(_newest.Items).Span))?.items ?? [];
        _queue.EnsureReadable();
        return _queue.Read(Parse)?.items ?? [];
    }

    public void AddDeadLetter(QueueItem item)
    {
        lock (_lock)
            _newDeadLetters.Add(Write(item));
    }

    public OutboundText Take(long version, ReadOnlyMemory<byte>[] items)
    {
        lock (_lock)
        {
            _newest = new(version, items, _newDeadLetters.Count);
            return _newest;
        }
    }

    public byte[] Write(QueueItem item) => Encoding.UTF8.GetBytes(_json.Write(item));

    /// <summary>What belongs into the files. Called beside the game, like <see cref="Wrote"/>.</summary>
    public IEnumerable<(SafeFile File, ReadOnlyMemory<byte> Text)> ToWrite(OutboundText text)
    {
        yield return (_queue, OutboundText.Join(text.Items, _text));
        ReadOnlyMemory<byte>[] added;
        lock (_lock)
            added = [.. _newDeadLetters.Take(text.DeadLetters).Skip(_deadLettersWritten)];
        if (added.Length == 0)
            yield break;
        List<QueueItem> earlier = _deadLetters.Read(Parse)?.items ?? [];
        // They wait for the next text. The save, which is written in the same step, doesn't wait for them.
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
                _deadLettersWritten = Math.Max(_deadLettersWritten, text.DeadLetters);
        }
    }

    /// <summary>An empty file is an empty queue.</summary>
    PersistedQueue? Parse(string text) => text.Length == 0 ? new() : _json.Read<PersistedQueue>(text);
}
