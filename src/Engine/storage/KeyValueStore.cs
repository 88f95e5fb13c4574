using System.Globalization;

namespace Engine;

/// <summary>Small settings of this device, all in one file. Keys are data and never become file names.</summary>
public sealed class KeyValueStore : IDisposable
{
    public const string FileName = "settings.json";

    readonly WireJson _json = new();
    readonly SafeFile _file;
    readonly Dictionary<string, string> _values;
    readonly DiskWriter _writer = new();
    readonly Lock _order = new();
    bool _changed;

    /// <summary>The newest text that was to be written, and its number.</summary>
    volatile Edition _newest = new(0, "");

    // The numbers of the last texts that came onto the device, and that were tried.
    int _written,
        _tried;
    bool _isClosed;

    public KeyValueStore(IFiles files)
    {
        _file = new SafeFile(files, FileName);
        _values = _file.Read(text => _json.Read<Dictionary<string, string>>(text)) ?? [];
    }

    public bool Has(string key) => _values.ContainsKey(key);

    /// <summary>Empty when there is none.</summary>
    public string GetText(string key) => _values.GetValueOrDefault(key, "");

    public int GetInt(string key, int fallback = 0) =>
        int.TryParse(GetText(key), CultureInfo.InvariantCulture, out int number) ? number : fallback;

    public float GetFloat(string key, float fallback = 0) =>
        float.TryParse(GetText(key), CultureInfo.InvariantCulture, out float number) ? number : fallback;

    public void SetText(string key, string value)
    {
        if (_values.TryGetValue(key, out string? old) && old == value)
            return;
        _values[key] = value;
        _changed = true;
    }

    public void SetInt(string key, int value) => SetText(key, value.ToString(CultureInfo.InvariantCulture));

    public void SetFloat(string key, float value) => SetText(key, value.ToString("R", CultureInfo.InvariantCulture));

    public void Delete(string key) => _changed |= _values.Remove(key);

    /// <summary>Deletes all values whose keys begin with this.</summary>
    public void DeleteAll(string start)
    {
        foreach (string key in _values.Keys.Where(key => key.StartsWith(start, StringComparison.Ordinal)).ToArray())
            Delete(key);
    }

    /// <summary>
    /// Writes all changes. They are on the device when it returns true. After a failure, which is logged, the next call
    /// tries again.
    /// </summary>
    public bool Flush()
    {
        TakeEdition();
        return Write(_newest);
    }

    /// <summary>
    /// Writes all changes beside the game, for values that change while a finger drags them. A text is skipped when
    /// there is a newer one by the time of its turn.
    /// </summary>
    public void FlushSoon()
    {
        if (!TakeEdition())
            return;
        Edition mine = _newest;
        _writer.Enqueue(() =>
        {
            lock (_order)
                if (mine == _newest)
                    Write(mine);
        });
    }

    /// <summary>
    /// Writes what is left, so that the next game can read the file at once. Nothing is written after this.
    /// </summary>
    public void Dispose()
    {
        TakeEdition();
        lock (_order)
        {
            // What the disk has just refused to write it would refuse again.
            if (_newest.Number > _tried)
                Write(_newest);
            _isClosed = true;
        }
    }

    bool TakeEdition()
    {
        if (!_changed)
            return false;
        _newest = new(_newest.Number + 1, _json.Write(_values));
        _changed = false;
        return true;
    }

    bool Write(Edition edition)
    {
        lock (_order)
        {
            if (edition.Number <= _written)
                return true;
            if (_isClosed)
                return false;
            _tried = edition.Number;
            try
            {
                _file.Write(edition.Text);
            }
            catch (Exception problem) when (problem is IOException or UnauthorizedAccessException)
            {
                Log.Error($"[storage] {_file.Name} could not be written", problem);
                return false;
            }
            _written = edition.Number;
            return true;
        }
    }

    sealed record Edition(int Number, string Text);
}
