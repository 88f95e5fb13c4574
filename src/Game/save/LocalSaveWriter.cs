using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;

/// <summary>Writes one file of the player beside the game, in the order in which it was given, and knows what is still on its way.</summary>
public sealed class LocalSaveWriter(IFiles files, string name)
{
    readonly SafeFile _file = new(files, name);
    readonly DiskWriter _writer = new();
    readonly ArrayBufferWriter<byte> _indented = new();
    Task _newest = Task.CompletedTask;
    ReadOnlyMemory<byte>? _newestText;

    /// <inheritdoc cref="SafeFile.WasDamaged"/>
    public bool WasDamaged => _file.WasDamaged;

    /// <summary>Ends when the text is on the device; it must stay as it is until then. What was there before stays whole as long.</summary>
    public Task WriteAsync(ReadOnlyMemory<byte> json)
    {
        _newestText = json;
        return _newest = _writer.Enqueue(() =>
        {
            _indented.ResetWrittenCount();
            Indent(json, _indented);
            _file.Write(_indented.WrittenSpan);
        });
    }

    public Task Delete()
    {
        _newestText = null;
        return _newest = _writer.Enqueue(_file.Delete);
    }

    /// <summary>The newest text that `isWhole` accepts; see <see cref="SafeFile.Read"/>.</summary>
    public string? Read(Func<string, bool> isWhole)
    {
        if (_newest.IsCompleted) return _file.Read(isWhole);
        return _newestText is { } bytes && Encoding.UTF8.GetString(bytes.Span) is var text && isWhole(text) ? text : null;
    }

    /// <summary>For those who open the file, and for tools that compare two of them line by line.</summary>
    public static void Indent(ReadOnlyMemory<byte> json, IBufferWriter<byte> into)
    {
        using JsonDocument document = JsonDocument.Parse(json, new() { MaxDepth = 200 });
        using var writer = new Utf8JsonWriter(into, new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, MaxDepth = 200 });
        document.WriteTo(writer);
    }
}
