using System.Buffers;
using System.IO.Compression;
using System.Text;

/// <summary>A long text as a short one that any record can hold.</summary>
public static class PackedText
{
    public static string Pack(ReadOnlySpan<byte> text)
    {
        using var packed = new MemoryStream();
        using (var packer = new BrotliStream(packed, CompressionLevel.Fastest, leaveOpen: true))
            packer.Write(text);
        return Convert.ToBase64String(packed.GetBuffer().AsSpan(0, (int)packed.Length));
    }

    /// <summary>
    /// Null for a text that wasn't packed here, or that gets longer than allowed: a few packed bytes can stand for
    /// millions.
    /// </summary>
    public static string? Unpack(string packed, int mostBytes)
    {
        byte[] part = ArrayPool<byte>.Shared.Rent(1 << 16);
        try
        {
            using var text = new MemoryStream();
            using var unpacker = new BrotliStream(
                new MemoryStream(Convert.FromBase64String(packed)),
                CompressionMode.Decompress
            );
            while (unpacker.Read(part) is > 0 and var length)
            {
                if (text.Length + length > mostBytes)
                    return null;
                text.Write(part, 0, length);
            }
            return Encoding.UTF8.GetString(text.GetBuffer(), 0, (int)text.Length);
        }
        catch (Exception problem) when (problem is FormatException or InvalidDataException or InvalidOperationException)
        {
            return null;
        }
        finally
        {
            ArrayPool<byte>.Shared.Return(part);
        }
    }
}
