using Engine;

namespace Server;

/// <summary>The player who asks, and all that the server keeps of him.</summary>
public sealed class Account
{
    readonly WireJson _json;
    readonly Dictionary<string, (object Record, string? Text)> _records = [];

    internal Account(string id, DateTimeOffset now, bool isDeveloper, IEntries entries, WireJson json) =>
        (Id, Now, IsDeveloper, Entries, _json) = (id, now, isDeveloper, entries, json);

    public string Id { get; }

    /// <summary>The same for the whole request.</summary>
    public DateTimeOffset Now { get; }

    /// <summary>Marked on the server, or this is a server for developers.</summary>
    public bool IsDeveloper { get; }

    internal IEntries Entries { get; }

    /// <summary>
    /// The account's record of that kind, or a new one. What is changed in it is kept when the function has answered. It is found
    /// by the name of its class, so who renames that loses what all players had.
    /// </summary>
    public T Get<T>() where T : class, new()
    {
        string name = typeof(T).Name;
        if (_records.TryGetValue(name, out (object Record, string? Text) known)) return (T)known.Record;
        string? text = Entries.Find(name);
        T record = text is null ? new T() : _json.Read<T>(text) ?? new T();
        _records.Add(name, (record, text));
        return record;
    }

    internal void Save()
    {
        foreach ((string name, (object record, string? before)) in _records)
            if (_json.Write(record) is var text && text != before) Entries.Put(name, text);
    }
}
