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
    Task _newest = Task.CompletedTask;
    string? _newestText;

    /// <summary>Ends when the text is on the device. What was there before stays whole until then.</summary>
    public Task WriteAsync(string json)
    {
        _newestText = json;
        return _newest = _writer.Enqueue(() => _file.Write(Indent(json)));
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
        return _newestText is { } text && isWhole(text) ? text : null;
    }

    /// <summary>For those who open the file, and for tools that compare two of them line by line.</summary>
    public static string Indent(string json)
    {
        var text = new ArrayBufferWriter<byte>(json.Length * 2);
        using (JsonDocument document = JsonDocument.Parse(json, new() { MaxDepth = 200 }))
        using (var writer = new Utf8JsonWriter(text, new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, MaxDepth = 200 }))
            document.WriteTo(writer);
        return Encoding.UTF8.GetString(text.WrittenSpan);
    }
}
