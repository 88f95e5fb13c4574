using Engine;

/// <summary>
/// A disk that may lose power at any moment. Of what has changed since the last flush, the later part may then be gone.
/// </summary>
public sealed class ForgetfulFiles : IFiles
{
    public const string NoPower = "The power is gone.";

    // Saves are written beside the game, which keeps its settings meanwhile.
    readonly Lock _oneAtATime = new();
    Dictionary<string, byte[]> _now = [],
        _safe = [];
    readonly List<Dictionary<string, byte[]>> _since = [];

    /// <summary>
    /// The power goes in the last of that many more calls that change something. With <see cref="int.MaxValue"/> it
    /// stays.
    /// </summary>
    public int CallsLeft { get; set; } = int.MaxValue;

    /// <summary>A file that is there and can't be read.</summary>
    public string? Unreadable { get; set; }

    /// <summary>A file that another program keeps from being deleted.</summary>
    public string? Locked { get; set; }

    /// <summary>Called before each write: a slow disk takes its time there.</summary>
    public Action? Writes { get; set; }

    public byte[]? Read(string name)
    {
        lock (_oneAtATime)
            return name == Unreadable ? throw new IOException("The disk is tired.") : _now.GetValueOrDefault(name);
    }

    public bool Has(string name)
    {
        lock (_oneAtATime)
            return _now.ContainsKey(name);
    }

    public IReadOnlyList<string> Names()
    {
        lock (_oneAtATime)
            return [.. _now.Keys];
    }

    public void Write(string name, ReadOnlySpan<byte> content)
    {
        Writes?.Invoke();
        lock (_oneAtATime)
        {
            if (CallsLeft == 1)
                _now[name] = content[..(content.Length / 2)].ToArray();
            Change();
            _now[name] = content.ToArray();
            Remember();
        }
    }

    /// <summary>No call that counts: what is lost with the power must not decide when it goes.</summary>
    public void Append(string name, ReadOnlySpan<byte> content)
    {
        lock (_oneAtATime)
        {
            if (CallsLeft <= 0)
                throw new IOException(NoPower);
            _now[name] = [.. _now.GetValueOrDefault(name, []), .. content];
        }
    }

    public void Move(string from, string to)
    {
        lock (_oneAtATime)
        {
            Change();
            _now[to] = _now[from];
            _now.Remove(from);
            Remember();
        }
    }

    public void Delete(string name)
    {
        if (name == Locked)
            throw new UnauthorizedAccessException($"{name} is in use.");
        lock (_oneAtATime)
        {
            Change();
            _now.Remove(name);
            Remember();
        }
    }

    public void Flush()
    {
        lock (_oneAtATime)
        {
            Change();
            _safe = new(_now);
            _since.Clear();
        }
    }

    /// <summary>The power comes back: the disk shows one of the states since the last flush.</summary>
    public void Restart(Random chance)
    {
        int state = chance.Next(-1, _since.Count);
        _now = new(state < 0 ? _safe : _since[state]);
        _safe = new(_now);
        _since.Clear();
        CallsLeft = int.MaxValue;
    }

    void Remember() => _since.Add(new(_now));

    void Change()
    {
        if (CallsLeft == int.MaxValue || --CallsLeft > 0)
            return;
        Remember();
        throw new IOException(NoPower);
    }
}
