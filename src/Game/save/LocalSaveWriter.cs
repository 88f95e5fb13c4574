using System.Buffers;
using System.Security.Cryptography;
using System.Text;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;
using OutGame.Auth;
using OutGame.Backend;

/// <summary>
/// Writes saves to the disk, beside the game and in order. Messages that wait for the server are written in one step
/// with them. A game that begins anew also reads its save here. So it finds the newest one, even if that is still being
/// written or was refused by a full disk.
/// </summary>
public sealed class LocalSaveWriter : IDisposable
{
    readonly IFiles _files;
    readonly SafeFile _file;
    readonly SafeStep _step;
    readonly DiskWriter _writer = new();
    readonly ArrayBufferWriter<byte> _indented = new();

    /// <summary>Ends when the newest change of the file is on the disk.</summary>
    Task _newest = Task.CompletedTask;

    /// <summary>
    /// The newest text that was to be written; null when the file was deleted or put aside since then.
    /// </summary>
    ReadOnlyMemory<byte>? _onItsWay;

    /// <summary>The newest text, if the disk has refused it.</summary>
    byte[]? _refused;

    public LocalSaveWriter(IFiles files, string name)
    {
        _files = files;
        _file = new(files, name);
        Queue = new(files);
        _step = new(files, "together", [_file, .. Queue.All]);
    }

    /// <summary>Each game makes its own, unless it was given the writer of the game before.</summary>
    public static LocalSaveWriter Instance =>
        Game.Own(static () => new LocalSaveWriter(Game.Of<IFiles>(), SaveLoadDataManager.FileName));

    public OutboundFiles Queue { get; }

    /// <inheritdoc cref="SafeFile.WasDamaged"/>
    public bool WasDamaged { get; private set; }

    /// <inheritdoc cref="SafeFile.IsRefused"/>
    public bool IsRefused => _file.IsRefused;

    /// <summary>
    /// Ends when the text is on the disk. Until then the caller must not change the text, and the previous file stays
    /// whole.
    /// </summary>
    /// <param name="queue">The messages for the server at the same moment; null when the disk has them already.</param>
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
                Write(_indented.WrittenMemory, queue);
            }
            catch
            {
                _refused = json.ToArray();
                throw;
            }
        });
        return _newest;
    }

    /// <summary>Writes the messages for the server alone, while no save is loaded.</summary>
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
    /// Called when somebody begins a new game and leaves the account that has played here. The account's save stays on
    /// the disk, under a name that no game looks for.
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
    /// Called when another account begins to play here. Each account has its own save on this device: the current one
    /// is put aside, and that of the new account takes its place.
    /// </summary>
    /// <param name="from">The account that the current save belongs to; empty when there is no save.</param>
    /// <param name="to">The account that begins; null for a new player.</param>
    /// <returns>False when nothing was moved.</returns>
    public bool Change(string from, string? to)
    {
        SafeFile? own = to is null ? null : Of(to);
        bool hasNothing = from.Length == 0 && own is not { IsThere: true };
        if (IsRefused || hasNothing)
            return false;
        // Otherwise a save that is still being written would land in the new account's file.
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

    /// <summary>Waits until all saves are on the disk, but not for long if the disk hangs.</summary>
    public void FinishWriting() => _writer.Finish();

    /// <summary>The program may end together with the game. A next game can still use this writer.</summary>
    public void Dispose() => FinishWriting();

    /// <summary>
    /// Puts the files of the last save in their places, if the program was stopped before it could do so. Must be
    /// called before any of them is read.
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

    /// <summary>For people who open the file, and for tools that compare two of them line by line.</summary>
    static void Indent(ReadOnlyMemory<byte> json, IBufferWriter<byte> into)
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

    /// <summary>The save of an account that isn't playing now. The file's name doesn't say whose it is.</summary>
    SafeFile Of(string uid) => new(_files, $"{_file.Name}.of-{AccountMark.Of(uid)}");

    void Write(ReadOnlyMemory<byte>? save, OutboundText? queue)
    {
        var texts = new List<(SafeFile, ReadOnlyMemory<byte>)>();
        if (save is { } text)
            texts.Add((_file, text));
        if (queue is not null)
            texts.AddRange(Queue.ToWrite(queue));
        _step.Write([.. texts]);
        if (queue is not null)
            Queue.Wrote(queue);
    }
}
