/*
 * Appends events to a file from a background task. Write puts an event into _waiting and starts
 * WriteAll if none is running; WriteAll swaps the two lists, so that the slow disk work happens
 * outside the lock, and ends when nothing waits. Append turns a batch into bytes and changes files
 * when a line would pass MostBytes. The lock guards _waiting, _isWriting and _writing, while
 * _lines and _length belong to the one running writer.
 */
using System.Buffers;
using System.Text.Encodings.Web;
using System.Text.Json;
using Engine;

namespace OutGame.Analytics;

/// <summary>
/// Keeps events beside the save, one line of JSON each, and never sends them anywhere. When the file is full it takes
/// the place of the one before it. Writing happens beside the game.
/// </summary>
public sealed class EventFile(IFiles files) : IAnalyticsSink
{
    public const string Name = "events.jsonl",
        Earlier = "events-before.jsonl";

    const int MostBytes = 2_500_000;

    /// <summary>A disk that doesn't answer must not fill the memory.</summary>
    const int MostWaiting = 20_000;

    readonly Lock _lock = new();
    readonly ArrayBufferWriter<byte> _lines = new();
    List<(string Name, AnalyticsParam[] Parameters)> _waiting = [],
        _taken = [];
    Task _writing = Task.CompletedTask;
    bool _isWriting;
    long? _length;

    public Task Finished
    {
        get
        {
            lock (_lock)
                return _writing;
        }
    }

    public void Write(string eventName, AnalyticsParam[] parameters)
    {
        lock (_lock)
        {
            if (_waiting.Count >= MostWaiting)
                return;
            _waiting.Add((eventName, parameters));
            if (_isWriting)
                return;
            _isWriting = true;
            _writing = Task.Run(WriteAll);
        }
    }

    public void SetProperty(string name, string value) => Write("user_property", [AnalyticsParam.Of(name, value)]);

    void WriteAll()
    {
        while (true)
        {
            lock (_lock)
            {
                (_waiting, _taken) = (_taken, _waiting);
                // The flag falls under the same lock that saw the empty list, so an event added
                // right afterwards starts a new task and isn't left lying.
                if (_taken.Count == 0)
                {
                    _isWriting = false;
                    return;
                }
            }
            try
            {
                Append(_taken);
            }
            catch (Exception problem)
            {
                // A full disk or a folder that is gone costs these lines and nothing else.
                if (problem is not (IOException or UnauthorizedAccessException))
                    Log.Error($"[events] {Name} could not be written", problem);
                // After a failure it is unknown how much reached the disk, so the next batch
                // measures the file again.
                _length = null;
            }
            _taken.Clear();
        }
    }

    void Append(List<(string Name, AnalyticsParam[] Parameters)> events)
    {
        _length ??= files.Read(Name)?.Length ?? 0;
        _lines.ResetWrittenCount();
        foreach ((string name, AnalyticsParam[] parameters) in events)
        {
            // Where this line begins. If it passes the limit, the bytes before it still go to the
            // full file, and the line itself opens the new one.
            int before = _lines.WrittenCount;
            WriteLine(name, parameters);
            if (_length + _lines.WrittenCount <= MostBytes)
                continue;
            files.Append(Name, _lines.WrittenSpan[..before]);
            // Copied, because the buffer it lies in is reset and written over below.
            byte[] first = _lines.WrittenSpan[before..].ToArray();
            files.Move(Name, Earlier);
            _length = 0;
            _lines.ResetWrittenCount();
            _lines.Write(first);
        }
        files.Append(Name, _lines.WrittenSpan);
        _length += _lines.WrittenCount;
    }

    void WriteLine(string name, AnalyticsParam[] parameters)
    {
        using (
            var line = new Utf8JsonWriter(
                _lines,
                new() { Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, SkipValidation = true }
            )
        )
        {
            line.WriteStartObject();
            line.WriteString("event", name);
            foreach (AnalyticsParam parameter in parameters)
                parameter.WriteTo(line);
            line.WriteEndObject();
        }
        _lines.Write("\n"u8);
    }
}
