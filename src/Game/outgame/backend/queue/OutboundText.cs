using System.Buffers;

namespace OutGame.Backend;

/// <summary>
/// The queue at one moment, for the disk. Each item is a text of its own, since only a few of them change at a time.
/// </summary>
/// <param name="Version">Counts the changes of the queue.</param>
/// <param name="DeadLetters">How many items this session has given up by then.</param>
public sealed record OutboundText(long Version, ReadOnlyMemory<byte>[] Items, int DeadLetters)
{
    /// <summary>Writes the JSON of a <see cref="PersistedQueue"/>.</summary>
    public static ReadOnlyMemory<byte> Join(
        IEnumerable<ReadOnlyMemory<byte>> items,
        ArrayBufferWriter<byte>? into = null
    )
    {
        ArrayBufferWriter<byte> text = into ?? new();
        text.ResetWrittenCount();
        text.Write("{\"items\":["u8);
        bool isFirst = true;
        foreach (ReadOnlyMemory<byte> item in items)
        {
            if (!isFirst)
                text.Write(","u8);
            isFirst = false;
            text.Write(item.Span);
        }
        text.Write("]}"u8);
        return text.WrittenMemory;
    }
}
