using System.Text.Json;

/// <summary>
/// How the values of one type are written and read. Never changes once it is made. Writing is compiled at full speed at
/// once: otherwise the first saves after each start take three times as long.
/// </summary>
abstract class WireValue
{
    public abstract void Write(Utf8JsonWriter into, object? value);

    /// <summary>`present` is the value that is there; only records keep parts of it.</summary>
    public abstract object Read(ref Utf8JsonReader from, object? present);

    /// <summary>What a null inside a list becomes, since lists have no gaps.</summary>
    public abstract object Absent { get; }

    protected static JsonException Expected(string what, in Utf8JsonReader from) =>
        new($"expected {what}, found {from.TokenType}");
}
