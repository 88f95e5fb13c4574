using System.Buffers;

namespace OutGame.Backend;

/// <summary>
/// One version of the queue, as text for the disk. Each item has a text of its own, so that only changed items must be
/// written as JSON again.
/// </summary>
/// <param name="DeadLetters">How many items had been given up by then, since the program was started.</param>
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
