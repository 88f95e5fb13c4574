using System.Buffers;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;

/// <summary>
/// Writes one file of the player beside the game, in the order in which it was given. It knows what is still on its way, and
/// what a full disk refused, so that a game that begins anew goes on with the newest.
/// </summary>
public sealed class LocalSaveWriter(IFiles files, string name) : IDisposable
{
    const int LongestWaitSeconds = 10;

    readonly SafeFile _file = new(files, name);
    readonly DiskWriter _writer = new();
    readonly ArrayBufferWriter<byte> _indented = new();
    Task _newest = Task.CompletedTask;
    ReadOnlyMemory<byte>? _onItsWay;
    byte[]? _refused;

    /// <inheritdoc cref="SafeFile.WasDamaged"/>
    public bool WasDamaged { get; private set; }

    /// <summary>Ends when the text is on the device; it must stay as it is until then. What was there before stays whole as long.</summary>
    public Task WriteAsync(ReadOnlyMemory<byte> json)
    {
        _onItsWay = json;
        return _newest = _writer.Enqueue(() =>
        {
            _refused = null;
            try
            {
                _indented.ResetWrittenCount();
                Indent(json, _indented);
                _file.Write(_indented.WrittenSpan);
            }
            catch
            {
                _refused = json.ToArray();
                throw;
            }
        });
    }

    public Task Delete()
    {
        _onItsWay = null;
        return _newest = _writer.Enqueue(() =>
        {
            _refused = null;
            _file.Delete();
        });
    }

    /// <summary>The newest text out of which `parse` makes something; see <see cref="SafeFile.Read"/>.</summary>
    public T? Read<T>(Func<string, T?> parse) where T : class
    {
        WasDamaged = false;
        if (!_newest.IsCompleted) return _onItsWay is { } text ? parse(Encoding.UTF8.GetString(text.Span)) : null;
        if (_refused is not null) return parse(Encoding.UTF8.GetString(_refused));
        T? read = _file.Read(parse);
        WasDamaged = _file.WasDamaged;
        return read;
    }

    /// <summary>Waits for what is still on its way: the program may end with the game. The next game can go on with this writer.</summary>
    public void Dispose() => _writer.Finished.Wait(TimeSpan.FromSeconds(LongestWaitSeconds));

    /// <summary>For those who open the file, and for tools that compare two of them line by line.</summary>
    public static void Indent(ReadOnlyMemory<byte> json, IBufferWriter<byte> into)
    {
        using JsonDocument document = JsonDocument.Parse(json, new() { MaxDepth = 200 });
        using var writer = new Utf8JsonWriter(into, new() { Indented = true, Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, MaxDepth = 200 });
        document.WriteTo(writer);
    }
}
