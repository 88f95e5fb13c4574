using System.Buffers;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;
using OutGame.Backend;

/// <summary>
/// Writes the save beside the game, in the order in which it was given, and in one step with it what the server still
/// has to learn of it. It knows what is still on its way, and what a full disk refused, so that a game that begins anew
/// goes on with the newest.
/// </summary>
public sealed class LocalSaveWriter : IDisposable
{
    readonly IFiles _files;
    readonly SafeFile _file;
    readonly SafeStep _step;
    readonly DiskWriter _writer = new();
    readonly ArrayBufferWriter<byte> _indented = new();
    Task _newest = Task.CompletedTask;
    ReadOnlyMemory<byte>? _onItsWay;
    byte[]? _refused;

    public LocalSaveWriter(IFiles files, string name)
    {
        _files = files;
        _file = new(files, name);
        Queue = new(files);
        _step = new(files, "together", [_file, .. Queue.All]);
    }

    /// <summary>The game's own, unless it goes on with that of the game before.</summary>
    public static LocalSaveWriter Instance =>
        Game.Own(static () => new LocalSaveWriter(Game.Of<IFiles>(), SaveLoadDataManager.FileName));

    public OutboundFiles Queue { get; }

    /// <inheritdoc cref="SafeFile.WasDamaged"/>
    public bool WasDamaged { get; private set; }

    /// <inheritdoc cref="SafeFile.IsRefused"/>
    public bool IsRefused => _file.IsRefused;

    /// <summary>
    /// Ends when the text is on the device; it must stay as it is until then. What was there before stays whole as
    /// long.
    /// </summary>
    /// <param name="queue">As it was when the text was taken; null when the disk has it.</param>
    public Task WriteAsync(ReadOnlyMemory<byte> json, OutboundText? queue = null)
    {
        _onItsWay = json;
        _newest = _writer.Enqueue(() =>
        {
            _refused = null;
            try
            {
                _indented.ResetWrittenCount();
                Indent(json, _indented);
                Write((_file, _indented.WrittenMemory), queue);
            }
            catch
            {
                _refused = json.ToArray();
                throw;
            }
        });
        return _newest;
    }

    /// <summary>Alone, while no save is there that could hold the same changes.</summary>
    public Task WriteAsync(OutboundText queue) => _writer.Enqueue(() => Write(null, queue));

    public Task Delete()
    {
        _onItsWay = null;
        _newest = _writer.Enqueue(() =>
        {
            _refused = null;
            _file.Delete();
        });
        return _newest;
    }

    /// <summary>
    /// Somebody else plays here from now on. What was played before stays on the disk under another name.
    /// </summary>
    public Task PutAside()
    {
        _onItsWay = null;
        _newest = _writer.Enqueue(() =>
        {
            if (_refused is { } newest)
                _file.Write(newest);
            _refused = null;
            _file.PutAside();
        });
        return _newest;
    }

    /// <summary>
    /// Somebody else plays here from now on, and finds what he has played on this device before. The game of the other
    /// one waits for him.
    /// </summary>
    /// <param name="from">Whose save lies here; empty when there is none.</param>
    /// <param name="to">Null for somebody new.</param>
    /// <returns>False when all is as it was.</returns>
    public bool Change(string from, string? to)
    {
        SafeFile? own = to is null ? null : Of(to);
        bool hasNothing = from.Length == 0 && own is not { IsThere: true };
        if (IsRefused || hasNothing)
            return false;
        // What the game before was still writing would come after this.
        FinishWriting();
        if (_refused is { } newest)
            _file.Write(newest);
        if (from.Length > 0)
            _file.MoveTo(Of(from));
        own?.MoveTo(_file);
        _refused = null;
        _onItsWay = null;
        return true;
    }

    /// <summary>The newest text out of which `parse` makes something; see <see cref="SafeFile.Read"/>.</summary>
    public T? Read<T>(Func<string, T?> parse)
        where T : class
    {
        WasDamaged = false;
        if (!_newest.IsCompleted)
            return _onItsWay is { } text ? parse(Encoding.UTF8.GetString(text.Span)) : null;
        if (_refused is not null)
            return parse(Encoding.UTF8.GetString(_refused));
        FinishStep();
        T? read = _file.Read(parse);
        WasDamaged = _file.WasDamaged;
        return read;
    }

    /// <summary>Waits for what is still on its way to the disk. One that hangs holds nobody for long.</summary>
    public void FinishWriting() => _writer.Finish();

    /// <summary>The program may end with the game. The next game can go on with this writer.</summary>
    public void Dispose() => FinishWriting();

    /// <summary>
    /// Puts the files of the last save in their places, if the program was stopped before it could. Call it before any
    /// of them is read.
    /// </summary>
    public void FinishStep()
    {
        try
        {
            _step.Finish();
        }
        catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
        {
            Log.Error("[save] the last save is not in its place yet", problem);
        }
    }

    /// <summary>For those who open the file, and for tools that compare two of them line by line.</summary>
    public static void Indent(ReadOnlyMemory<byte> json, IBufferWriter<byte> into)
    {
        using JsonDocument document = JsonDocument.Parse(json, new() { MaxDepth = WireJson.MaxDepth });
        using var writer = new Utf8JsonWriter(
            into,
            new()
            {
                Indented = true,
                Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping,
                MaxDepth = WireJson.MaxDepth,
            }
        );
        document.WriteTo(writer);
    }

    /// <summary>Known by a mark: whole names of accounts belong into no file's name.</summary>
    SafeFile Of(string uid) =>
        new(
            _files,
            $"{_file.Name}.of-{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(uid)).AsSpan(0, 8))}"
        );

    void Write((SafeFile File, ReadOnlyMemory<byte> Text)? save, OutboundText? queue)
    {
        var texts = new List<(SafeFile, ReadOnlyMemory<byte>)>();
        if (save is not null)
            texts.Add(save.Value);
        if (queue is not null)
            texts.AddRange(Queue.ToWrite(queue));
        _step.Write([.. texts]);
        if (queue is not null)
            Queue.Wrote(queue);
    }
}
