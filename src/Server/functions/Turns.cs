namespace Server;

/// <summary>
/// Lets each account have only a few requests before the store at a time, so that nobody waits behind the thousands of a single
/// one. Its others stand in a line of its own.
/// </summary>
sealed class Turns
{
    const int AtOnce = 8, LongestLine = 256;

    readonly Dictionary<string, Line> _lines = [];

    /// <exception cref="LineTooLongException">Nothing was done.</exception>
    public async Task<T> Take<T>(string uid, Func<Task<T>> work)
    {
        Line line = Join(uid);
        try
        {
            await line.Turn.WaitAsync();
            try { return await work(); }
            finally { line.Turn.Release(); }
        }
        finally { Leave(uid, line); }
    }

    Line Join(string uid)
    {
        lock (_lines)
        {
            if (!_lines.TryGetValue(uid, out Line? line)) _lines.Add(uid, line = new());
            if (line.Length >= LongestLine) throw new LineTooLongException();
            line.Length++;
            return line;
        }
    }

    void Leave(string uid, Line line)
    {
        lock (_lines)
            if (--line.Length == 0) _lines.Remove(uid);
    }

    sealed class Line
    {
        public readonly SemaphoreSlim Turn = new(AtOnce);
        public int Length;
    }
}

/// <summary>Somebody asks for more than his share.</summary>
sealed class LineTooLongException : Exception;
